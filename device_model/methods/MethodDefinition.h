#pragma once

#include <cstdint>
#include <string_view>

class CHARTBuiltInLibrary;
class IControlNotifier;
class IHistogramDataCallback;
class ITestResposneCallback;

struct MethodAttributes
{
    // Text keys; a "*" in front stands for the name of the method.
    std::u16string_view label = u"*_Label";
    std::u16string_view help = u"*_Help";
    /// The picture and the text on its button. Without both, the button shows the label.
    std::u16string_view icon = u"";
    std::u16string_view buttonText = u"";
    /// Whether pages show a button for it.
    bool hasButton = true;
    /// Whether a run begins with a page that says what the method does.
    bool showsStartScreen = true;
    /// Whether a run works on a copy of the active data set, so that it leaves no traces there. Commands still carry
    /// the values of the original.
    bool usesWorkingCopy = false;

    // What the method does besides its body: one of them at most. See DataMethods.h.
    void (*test)(CHARTBuiltInLibrary&, ITestResposneCallback&) = nullptr;
    void (*readHistogram)(CHARTBuiltInLibrary&, IHistogramDataCallback&) = nullptr;
    void (*readGridData)(CHARTBuiltInLibrary&, IControlNotifier&) = nullptr;
};

/// The constant part of a method: a row of a table.
struct MethodDefinition
{
    std::int32_t id;
    std::u16string_view name;
    /// What happens when a user starts it. It catches no exceptions; `CHARTMethod` handles them.
    void (*body)(CHARTBuiltInLibrary& library);
    MethodAttributes attributes{};
};
