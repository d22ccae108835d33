#pragma once

#include "frame/Instance.h"
#include "interfaces/fdt/DtmActiveXControl.h"

#include <QPointer>
#include <QWidget>

/// Shows a user interface of an instance in a window of the frame. The frame knows nothing about its library: it only
/// shows the interface, which may refuse to close.
class HostedControl
{
public:
    /// Returns whether the function has a user interface on this machine.
    static bool IsInstalled(const Instance& instance, const Text& functionCall);

    /// Throws a `ComError` when the user interface can't be opened.
    HostedControl(const Instance& instance, const Text& functionCall, Text invokeId, QWidget* parent);
    ~HostedControl();
    HostedControl(const HostedControl&) = delete;
    HostedControl& operator=(const HostedControl&) = delete;

    QWidget* GetWindow() const { return m_window; }
    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetFunctionCall() const { return m_functionCall; }

    /// Returns false when the user wants to continue. If it returns true, destroy the object.
    bool PrepareToClose();

private:
    ComPtr<IDtmActiveXControl> m_control;
    QPointer<QWidget> m_window;
    const Text m_invokeId;
    const Text m_functionCall;
};
