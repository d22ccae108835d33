#pragma once

#include "platform/window/Plot.h"

#include <filesystem>

namespace Compare {

/// Shows a valve's response to a test: the target and the actual travel over time.
class CGraphView : public Plot
{
public:
    struct Range
    {
        double minimum = 0;
        double span = 0;
    };

    explicit CGraphView(QWidget* parent);

    void SetTimes(double first, double last, double increment);
    void SetTravel(Range target, Range actual);
    /// Adds a sample at the next point in time.
    void AddSample(double target, double actual);
    /// Clears the graph for the next test.
    void Reset();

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
    double m_increment = 0.1;
    bool m_hasNewSamples = false;
};

} // namespace Compare
