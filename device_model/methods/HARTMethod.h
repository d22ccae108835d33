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

/// Runs a method that is defined in the method tables.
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

    void ForgetCancel() override { m_library.ForgetCancel(); }
    void Cancel() override;
    void SetResponse(std::u16string_view response) override;

    bool AddAbortMethod(IMethod& method) override;
    bool HasAbortMethods() const override { return m_abortMethodCount != 0; }

protected:
    const MethodAttributes& GetAttributes() const;
    CHARTMethodEnvironment& GetEnvironment() { return m_environment; }
    /// Starts a run that fetches data for a window instead of running the body.
    CHARTBuiltInLibrary& BeginDataRun(IVirtualMemory& dataSet);

private:
    void Run(bool isAbortMethod);
    /// Returns false when the body ended early.
    bool RunBody(bool isAbortMethod);
    void RunAbortMethods();
    /// Returns the active data set, or a copy of it if the method wants one.
    IVirtualMemory& PrepareDataSet();
    void ShowStartScreen();
    void TellEnd();
    /// Tells the user why the method has ended, as he didn't end it himself.
    void ReportFailure(std::u16string_view reason);

    const MethodDefinition& m_definition;
    CHARTMethodEnvironment& m_environment;
    const std::u16string m_label;
    const std::u16string m_help;
    const std::u16string m_icon;
    const std::u16string m_buttonText;
    std::u16string m_controlKey;
    CHARTBuiltInLibrary m_library;
    /// This is the copy of the last run.
    std::optional<CVirtualMemory> m_workingCopy;

    std::array<IMethod*, 20> m_abortMethods{};
    std::atomic<std::size_t> m_abortMethodCount = 0;
    std::atomic<IMethod*> m_activeSubMethod = nullptr;
    std::atomic<bool> m_mustTellEnd = false;
};
