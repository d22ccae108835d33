#pragma once

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/DeviceIds.h"

#include <cstdint>
#include <span>
#include <string_view>

/// A parameter in the panel beside the graphs.
struct TestParameter
{
    enum class Kind
    {
        Number,
        Choice,
        Text,
    };

    std::int32_t id;
    Kind kind = Kind::Number;
};

/// What the panel shows for a test.
struct TestPanel
{
    std::span<const TestParameter> parameters;
    /// Results can't be edited.
    bool showsResults = false;
};

/// What the window knows of a valve test.
struct TestType
{
    enum class SavedGraphs
    {
        Both,
        Baseline,
        Current,
    };

    Ui::ValveTest test;
    std::u16string_view label;
    std::uint32_t methodId;
    // Parts of the file names.
    std::u16string_view baselineName;
    std::u16string_view currentName;
    TestPanel panel;
    SavedGraphs saves = SavedGraphs::Both;
};

namespace TestPanels {

using enum TestParameter::Kind;

constexpr TestParameter stepParameters[] = {{Ui::Parameter::HoldTime}};
constexpr TestParameter largeStepParameters[] = {{Ui::Parameter::HoldTime}, {Ui::Parameter::LargeStepStart, Choice}};
constexpr TestParameter smallStepParameters[] = {{Ui::Parameter::HoldTime}, {Ui::Parameter::SmallStepStart, Choice}};
constexpr TestParameter partialStrokeResults[] = {{Ui::Parameter::StrokeOperatingTime},
                                                  {Ui::Parameter::StrokeResponseTime},
                                                  {Ui::Parameter::StrokeDeadTime},
                                                  {Ui::Parameter::StrokeResult, Text}};
constexpr TestParameter traceParameters[] = {
    {Ui::Parameter::TraceStart}, {Ui::Parameter::TraceEnd}, {Ui::Parameter::TraceSpeed, Choice}};

constexpr TestPanel step{stepParameters};
constexpr TestPanel largeStep{largeStepParameters};
constexpr TestPanel smallStep{smallStepParameters};
constexpr TestPanel partialStroke{partialStrokeResults, true};
constexpr TestPanel trace{traceParameters};

} // namespace TestPanels

/// In the order of the list from which users choose. The normal partial stroke test is compared with the baseline one.
constexpr TestType testTypes[] = {
    {Ui::ValveTest::FullStroke, u"Full Stroke Time", Ui::TestMethod::FullStroke, u"stroke_time", u"stroke_time",
     TestPanels::step},
    {Ui::ValveTest::NormalStep, u"Normal Step Test", Ui::TestMethod::NormalStep, u"normal_step", u"normal_step",
     TestPanels::step},
    {Ui::ValveTest::LargeStep, u"Large Step Test", Ui::TestMethod::LargeStep, u"large_step", u"large_step",
     TestPanels::largeStep},
    {Ui::ValveTest::SmallStep, u"Small Step Test", Ui::TestMethod::SmallStep, u"small_step", u"small_step",
     TestPanels::smallStep},
    {Ui::ValveTest::BaselinePartialStroke, u"Baseline PST", Ui::TestMethod::BaselinePartialStroke, u"pst_base",
     u"pst_base", TestPanels::partialStroke, TestType::SavedGraphs::Baseline},
    {Ui::ValveTest::NormalPartialStroke, u"Normal PST", Ui::TestMethod::NormalPartialStroke, u"pst_base", u"pst_normal",
     TestPanels::partialStroke, TestType::SavedGraphs::Current},
    {Ui::ValveTest::Trace, u"Trace Test", Ui::TestMethod::Trace, u"trace", u"trace", TestPanels::trace},
};
