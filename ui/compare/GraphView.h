#pragma once

#include "platform/window/Plot.h"

#include <filesystem>
#include <map>
#include <string>

namespace Compare {

/// Shows a valve's response to a test: the target and the actual travel over time. The graph also knows whose response
/// it is, and what the device says of the test.
class CGraphView : public Plot
{
public:
    struct Range
    {
        double minimum = 0;
        double span = 0;
    };

    /// What the device tells after a test. The keys are the ids of the parameters.
    using Results = std::map<std::u16string, std::u16string>;

    explicit CGraphView(QWidget* parent);

    /// Clears the graph for a test of the valve that has its files in this folder.
    void Begin(const std::filesystem::path& folder);
    const std::filesystem::path& GetFolder() const { return m_folder; }
    void SetTimes(double first, double last, double increment);
    void SetTravel(Range target, Range actual);
    /// Adds a sample at the next point in time.
    void AddSample(double target, double actual);
    void SetResults(Results results) { m_results = std::move(results); }
    const Results& GetResults() const { return m_results; }

    /// Throws a standard exception when the file can't be written. An existing file then keeps its content.
    void Save(const std::filesystem::path& file);
    /// Returns whether the graph shows a test that no file has.
    bool HasUnsavedCurve() const { return m_hasNewSamples && HasLine(); }

    enum class LoadResult
    {
        Loaded,
        /// The graph is empty, as it is for `Damaged`.
        NoFile,
        Damaged,
    };
    LoadResult Load(const std::filesystem::path& file);

private:
    std::filesystem::path m_folder;
    Results m_results;
    double m_increment = 0.1;
    bool m_hasNewSamples = false;
};

} // namespace Compare
