#pragma once

#include "frame/Instance.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class IDTMBaseServices;
class IParameterAccess;

/// What a page shows of one parameter.
struct ShownValue
{
    std::int32_t parameterId = 0;
    std::u16string label;
    std::u16string value;
    std::u16string unit;

    friend bool operator==(const ShownValue&, const ShownValue&) = default;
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
    UserInterface(const Instance& instance, std::int32_t functionId);
    ~UserInterface();
    UserInterface(const UserInterface&) = delete;
    UserInterface& operator=(const UserInterface&) = delete;

    /// Also reads the device's settings that pages depend on.
    bool CheckDevice();

    /// By the page's title in the navigation; empty when there is none.
    std::vector<ShownValue> GetPage(std::u16string_view title) const;
    /// The same with values that the device has just sent.
    std::vector<ShownValue> ReadPage(std::u16string_view title);

    /// Answers why the value was refused; empty when it was taken.
    Text SetValue(std::int32_t parameterId, const Text& value);
    /// Stores what was typed, or writes it to the device.
    bool Apply();

private:
    class Control;

    const ComPtr<IDTMBaseServices> m_services;
    const ComPtr<IParameterAccess> m_parameters;
    const ComPtr<Control> m_control;
    const std::int32_t m_functionId;
    const Text m_invokeId;
    Text m_progId;
    std::int32_t m_dataSet = 0;
};
