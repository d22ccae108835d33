#pragma once

#include "frame/Instance.h"
#include "frame/PageLine.h"
#include "frame/ResponseChart.h"
#include "interfaces/ui/DataSetCode.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class IDTMBaseServices;
class IMethodInteraction;
class IParameterAccess;
class MethodPage;
enum class EditSessionAction : std::int32_t;

/// Describes a page in the navigation of a user interface.
struct PageLink
{
    std::int32_t viewId = 0;
    /// Names the user interface and the titles down to the page, such as "Online/ZV-Q50/Process values".
    std::u16string path;
};

/// Works with an instance as one of its user interfaces does: it reads pages and enters values. It knows only what the
/// instance tells it.
///
/// Steps return whether they have succeeded. Those that need the device wait for it.
class UserInterface
{
public:
    /// These are the ids of functions from the instance's list. The first two edit parameters.
    static constexpr std::int32_t OfflineFunction = 2;
    static constexpr std::int32_t OnlineFunction = 3;
    /// This function draws how the valve responds to tests.
    static constexpr std::int32_t CompareFunction = 200;
    UserInterface(const Instance& instance, std::int32_t functionId);
    ~UserInterface();
    UserInterface(const UserInterface&) = delete;
    UserInterface& operator=(const UserInterface&) = delete;

    /// Checks which device is connected, and reads the settings on which its pages depend.
    bool CheckDevice();

    std::u16string_view GetName() const { return m_functionId == OnlineFunction ? u"Online" : u"Offline"; }
    /// Returns the pages in the order of the navigation, each before those below it.
    std::vector<PageLink> GetPages() const;
    /// Returns the pages whose path ends with the name. A page that is in several places is returned only once.
    std::vector<PageLink> FindPages(std::u16string_view name) const;

    /// Reads the values of a page from the device.
    bool ReadValues(std::int32_t viewId);
    std::vector<PageLine> GetPage(std::int32_t viewId) const;
    /// Returns a line for each parameter, as on a page.
    std::vector<PageLine> GetParameters(std::span<const std::int32_t> ids) const;

    /// Returns why the value was refused, or an empty text when it was accepted.
    Text SetValue(std::int32_t parameterId, const Text& value);
    /// Stores the entered values, or writes them to the device.
    bool Apply();
    /// Applies the entered values and doesn't wait.
    bool BeginApply();
    /// Gives up what was entered, and what still waits to be written.
    void Cancel();
    /// Gives up what was entered and not applied, as a window does that closes.
    void Discard();

    /// Runs a method of the device and agrees to all its questions.
    bool RunMethod(const Text& name, const std::function<void(const MethodPage&)>& read);
    /// Returns the samples that the instance has drawn. There are none when the test didn't start.
    std::vector<ResponseSample> RunTest(std::int32_t methodId);

private:
    class Control;

    /// Returns whether the instance is busy with a request, or has one waiting.
    bool IsWorking() const;
    bool ManageEdit(EditSessionAction action);
    std::vector<PageLine> GetLines(const std::vector<Xml::Node>& controls) const;

    const ComPtr<IDTMBaseServices> m_services;
    const ComPtr<IParameterAccess> m_parameters;
    const ComPtr<IMethodInteraction> m_methods;
    const ComPtr<Control> m_control;
    const std::int32_t m_functionId;
    const Text m_invokeId;
    Text m_progId;
    DataSetCode m_dataSet = DataSetCode::Unset;
};
