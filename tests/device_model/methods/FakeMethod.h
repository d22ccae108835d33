#pragma once

#include "device_model/methods/IMethod.h"

/// A method that does nothing.
class FakeMethod : public IMethod
{
public:
    FakeMethod(std::int32_t id, std::u16string_view name, std::u16string_view label = u"",
               std::u16string_view help = u"")
        : m_id(id), m_name(name), m_label(label), m_help(help)
    {
    }

    std::int32_t GetId() const override { return m_id; }
    std::u16string_view GetName() const override { return m_name; }
    std::u16string_view GetLabel() const override { return m_label; }
    std::u16string_view GetHelp() const override { return m_help; }
    std::u16string_view GetIcon() const override { return icon; }
    std::u16string_view GetButtonText() const override { return buttonText; }
    bool HasButton() const override { return hasButton; }
    void Execute(std::u16string_view, IMethod*) override {}
    std::u16string GetControlKey() const override { return {}; }
    void ForgetCancel() override {}
    void Cancel() override {}
    void SetResponse(std::u16string_view) override {}
    bool AddAbortMethod(IMethod&) override { return false; }
    bool HasAbortMethods() const override { return false; }

    std::u16string_view icon = u"";
    std::u16string_view buttonText = u"";
    bool hasButton = true;

private:
    const std::int32_t m_id;
    const std::u16string_view m_name;
    const std::u16string_view m_label;
    const std::u16string_view m_help;
};
