#pragma once

#include "interfaces/ui/CustomViewNames.h"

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

constexpr TestParameter holdTime{419};
constexpr TestParameter stepParameters[] = {holdTime};
constexpr TestParameter largeStepParameters[] = {holdTime, {416, Choice}};
constexpr TestParameter smallStepParameters[] = {holdTime, {417, Choice}};
constexpr TestParameter partialStrokeResults[] = {{434}, {435}, {436}, {766, Text}};
constexpr TestParameter traceParameters[] = {{398}, {399}, {400, Choice}};

constexpr TestPanel step{stepParameters};
constexpr TestPanel largeStep{largeStepParameters};
constexpr TestPanel smallStep{smallStepParameters};
constexpr TestPanel partialStroke{partialStrokeResults, true};
constexpr TestPanel trace{traceParameters};

} // namespace TestPanels

/// In the order of the list from which users choose. The normal partial stroke test is compared with the baseline one.
constexpr TestType testTypes[] = {
    {Ui::ValveTest::FullStroke, u"Full Stroke Time", 20027, u"stroke_time", u"stroke_time", TestPanels::step},
    {Ui::ValveTest::NormalStep, u"Normal Step Test", 20028, u"normal_step", u"normal_step", TestPanels::step},
    {Ui::ValveTest::LargeStep, u"Large Step Test", 20029, u"large_step", u"large_step", TestPanels::largeStep},
    {Ui::ValveTest::SmallStep, u"Small Step Test", 20030, u"small_step", u"small_step", TestPanels::smallStep},
    {Ui::ValveTest::BaselinePartialStroke, u"Baseline PST", 20050, u"pst_base", u"pst_base", TestPanels::partialStroke,
     TestType::SavedGraphs::Baseline},
    {Ui::ValveTest::NormalPartialStroke, u"Normal PST", 20051, u"pst_base", u"pst_normal", TestPanels::partialStroke,
     TestType::SavedGraphs::Current},
    {Ui::ValveTest::Trace, u"Trace Test", 20044, u"trace", u"trace", TestPanels::trace},
};
