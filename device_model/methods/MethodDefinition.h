#pragma once

#include <cstdint>
#include <string_view>

class CHARTBuiltInLibrary;
class IControlNotifier;
class IHistogramDataCallback;
class ITestResposneCallback;

struct MethodAttributes
{
    // These are text keys. A "*" at the start stands for the name of the method.
    std::u16string_view label = u"*_Label";
    std::u16string_view help = u"*_Help";
    /// These are the picture and the text on the method's button. If both are empty, the button shows the label.
    std::u16string_view icon = u"";
    std::u16string_view buttonText = u"";
    /// Says whether pages show a button for the method.
    bool hasButton = true;
    /// Says whether a run begins with a page that explains the method.
    bool showsStartScreen = true;
    /// Says whether a run works on a copy of the active data set, so that it leaves no traces there. Commands still
    /// carry the values of the original.
    bool usesWorkingCopy = false;

    // These fetch data for a window (see DataMethods.h). A method can have only one of them.
    void (*test)(CHARTBuiltInLibrary&, ITestResposneCallback&) = nullptr;
    void (*readHistogram)(CHARTBuiltInLibrary&, IHistogramDataCallback&) = nullptr;
    void (*readGridData)(CHARTBuiltInLibrary&, IControlNotifier&) = nullptr;
};

/// Describes a method. It is a row of a constant table.
struct MethodDefinition
{
    std::int32_t id;
    std::u16string_view name;
    /// Does the work of the method. It doesn't catch exceptions, as `CHARTMethod` handles them.
    void (*body)(CHARTBuiltInLibrary& library);
    MethodAttributes attributes{};
};
