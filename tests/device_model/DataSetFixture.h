#pragma once

#include "device_model/CommonServices.h"
#include "device_model/ParameterFactory.h"
#include "device_model/Parameters.h"
#include "device_model/VirtualMemory.h"
#include "interfaces/ControlNotifier.h"
#include "runtime/LanguageSupport.h"

#include <gtest/gtest.h>
#include <string>
#include <utility>
#include <vector>

/// Writes down what a data set tells the user interfaces.
class RecordingUIManager final : public IControlNotifier
{
public:
    void NotifyControl(const Text& controlKey, UpdateCode code, const Text& text) override
    {
        notifications.emplace_back(controlKey.ToString(), code, text.ToString());
    }
    void NotifyAllControls(UpdateCode code, const Text& text) override { NotifyControl(Text(), code, text); }

    std::vector<std::tuple<std::u16string, UpdateCode, std::u16string>> notifications;
};

/// An online data set without parameters.
class DataSetFixture : public testing::Test
{
protected:
    DataSetFixture()
    {
        parameters.AddVirtualMemory(memory, DataSetId::Online);
        parameters.SetActiveVirtualMemory(DataSetId::Online);
        memory.SetUIManager(&manager);
        memory.AddControlKey(u"UI");
    }

    /// The notifications since the last call: the code and the parameter.
    std::vector<std::pair<UpdateCode, std::u16string>> TakeNotifications()
    {
        std::vector<std::pair<UpdateCode, std::u16string>> taken;
        for (const auto& [control, code, text] : std::exchange(manager.notifications, {}))
            taken.emplace_back(code, text);
        return taken;
    }

    CCommonServices services;
    CParameters parameters;
    RecordingUIManager manager;
    CVirtualMemory memory{services, u"OnlineParameters", DataSetKind::Online};
    CParameterFactory factory{memory, &services};
};
