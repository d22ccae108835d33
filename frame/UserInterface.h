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

/// A page in the navigation of a user interface.
struct PageLink
{
    std::int32_t viewId = 0;
    /// "Online/ZV-Q50/Process values": the user interface, and the titles from the top down to the page's own.
    std::u16string path;
};

/// Plays a user interface of an instance: it reads pages as a user does, and types values into them. It knows nothing
/// but what the instance tells it.
///
/// Steps answer whether they have succeeded. Those that need the device wait for it.
class UserInterface
{
public:
    /// Of a function from the instance's list, which has two that edit parameters.
    static constexpr std::int32_t OfflineFunction = 2;
    static constexpr std::int32_t OnlineFunction = 3;
    /// Draws how the valve responds to tests.
    static constexpr std::int32_t CompareFunction = 200;
    UserInterface(const Instance& instance, std::int32_t functionId);
    ~UserInterface();
    UserInterface(const UserInterface&) = delete;
    UserInterface& operator=(const UserInterface&) = delete;

    /// Also reads the device's settings that pages depend on.
    bool CheckDevice();

    std::u16string_view GetName() const { return m_functionId == OnlineFunction ? u"Online" : u"Offline"; }
    /// In the order of the navigation, each before those below it.
    std::vector<PageLink> GetPages() const;
    /// Those whose path ends with the name. A page that stands in several places is found once.
    std::vector<PageLink> FindPages(std::u16string_view name) const;

    /// Has the device send what a page shows of it.
    bool ReadValues(std::int32_t viewId);
    std::vector<PageLine> GetPage(std::int32_t viewId) const;
    /// A line for each, as on a page.
    std::vector<PageLine> GetParameters(std::span<const std::int32_t> ids) const;

    /// Answers why the value was refused; empty when it was taken.
    Text SetValue(std::int32_t parameterId, const Text& value);
    /// Stores what was typed, or writes it to the device.
    bool Apply();

    /// Runs a method of the device, and agrees to all that it asks.
    bool RunMethod(const Text& name, const std::function<void(const MethodPage&)>& read);
    /// Answers what the instance has drawn; nothing when the test didn't begin.
    std::vector<ResponseSample> RunTest(std::int32_t methodId);

private:
    class Control;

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
