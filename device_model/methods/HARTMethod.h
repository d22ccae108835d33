#pragma once

#include "device_model/VirtualMemory.h"
#include "device_model/methods/HARTBuiltInLibrary.h"
#include "device_model/methods/IMethod.h"

#include <array>
#include <atomic>
#include <cstddef>
#include <optional>

struct MethodAttributes;
struct MethodDefinition;

/// A method that is defined by a row of the method tables.
class CHARTMethod : public IMethod
{
public:
    /// The definition must outlive the method.
    CHARTMethod(const MethodDefinition& definition, CHARTMethodEnvironment& environment);

    std::int32_t GetId() const override;
    std::u16string_view GetName() const override;
    std::u16string_view GetLabel() const override { return m_label; }
    std::u16string_view GetHelp() const override { return m_help; }
    std::u16string_view GetIcon() const override { return m_icon; }
    std::u16string_view GetButtonText() const override { return m_buttonText; }
    bool HasButton() const override;

    void Execute(std::u16string_view controlKey, IMethod* parent) override;
    std::u16string GetControlKey() const override { return m_controlKey; }

    void Cancel() override;
    void SetResponse(std::u16string_view response) override;

    bool AddAbortMethod(IMethod& method) override;
    bool HasAbortMethods() const override { return m_abortMethodCount != 0; }

protected:
    const MethodAttributes& GetAttributes() const;
    CHARTMethodEnvironment& GetEnvironment() { return m_environment; }
    /// For what the method does besides its body.
    CHARTBuiltInLibrary& BeginDataRun(IVirtualMemory& dataSet);

private:
    void Run(bool isAbortMethod);
    /// Returns whether it came to its last line.
    bool RunBody(bool isAbortMethod);
    void RunAbortMethods();
    /// The active data set, or a copy of it.
    IVirtualMemory& PrepareDataSet();
    void ShowStartScreen();
    /// The user didn't end the method, so he must be told why it has ended.
    void ReportFailure(std::u16string_view reason);

    const MethodDefinition& m_definition;
    CHARTMethodEnvironment& m_environment;
    const std::u16string m_label;
    const std::u16string m_help;
    const std::u16string m_icon;
    const std::u16string m_buttonText;
    std::u16string m_controlKey;
    CHARTBuiltInLibrary m_library;
    /// Of the last run.
    std::optional<CVirtualMemory> m_workingCopy;

    std::array<IMethod*, 20> m_abortMethods{};
    std::atomic<std::size_t> m_abortMethodCount = 0;
    std::atomic<IMethod*> m_activeSubMethod = nullptr;
    /// Only a user interface that closes cancels a run. Otherwise the user presses a button of the page.
    std::atomic<bool> m_hasUserLeft = false;
};
