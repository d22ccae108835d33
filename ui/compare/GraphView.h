#pragma once

#include "platform/window/Plot.h"

#include <filesystem>

namespace Compare {

/// The answer of a valve to a test: the travel that was asked for and the one that was reached, over the time.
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
    /// At the next time of the test.
    void AddSample(double target, double actual);
    /// Ready for the next test.
    void Reset();

    /// Throws a standard exception when the file can't be written; it keeps its old content then.
    void Save(const std::filesystem::path& file) const;

    enum class LoadResult
    {
        Loaded,
        /// The graph is empty, as it is after the next one.
        NoFile,
        Damaged,
    };
    LoadResult Load(const std::filesystem::path& file);

private:
    double m_increment = 0.1;
};

} // namespace Compare
