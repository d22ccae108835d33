#include "frame/MethodPage.h"
#include "frame/UserInterface.h"
#include "framework/FunctionManager.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/fdt/DtmDocumentation.h"
#include "interfaces/ui/DeviceIds.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/NativePath.h"
#include "platform/files/ReadFile.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/SkippingClock.h"

#include <fstream>
#include <gmock/gmock.h>

using namespace testing;
using namespace ParameterIds;

namespace {

constexpr std::int32_t travelShare = lvTvlHistogramPercent00 + 3;
constexpr std::int32_t category = statusmap_variable_000;
constexpr std::int32_t valveSetting = vDevValveParm02;

enum class Exchange
{
    None,
    /// The line is interrupted meanwhile, and a request gets no answer.
    Noticed,
    /// The channel keeps its connection, and nobody asks the device for a while.
    Silent,
};

/// Nobody may take for the device's what it has never told, or what another one has told.
class KnownValuesTests : public Test
{
protected:
    KnownValuesTests()
    {
        TestMachine().onRunProgram = [this](const auto& run) {
            m_report = ReadFile(NativePath(run.arguments[0])).value_or("");
            std::ofstream(NativePath(run.arguments[1])) << "%%EOF";
            return 0;
        };
    }
    ~KnownValuesTests() override { TestMachine().onRunProgram = nullptr; }

    void OpenWindow(const std::vector<std::int32_t>& refused = {})
    {
        m_window.reset();
        m_positioner.emplace();
        InstallValve("VALVE A", 4711);
        Refuse(refused);
        ASSERT_TRUE(m_positioner->Connect());
        m_window.emplace(m_positioner->instance, OnlineFunction);
        ASSERT_TRUE(m_window->CheckDevice());
    }
    /// The valve has spent all its time in one band. Nobody is told of the exchange.
    void InstallValve(const char* name, int id)
    {
        DeviceMemory& device = m_positioner->device.GetMemory();
        device.SetText(message, name);
        device.SetText(tag, name);
        device.SetNumber(device_id, id);
        for (int band = 0; band < 10; ++band)
            device.SetNumber(vDevDiagParm20 + band, band == 3 ? 3'000'000 : 0);
    }
    void Refuse(const std::vector<std::int32_t>& commands)
    {
        for (const std::int32_t command : commands)
            m_positioner->device.RefuseCommand(command, 6, 1000);
    }
    void ExchangeValve(Exchange exchange)
    {
        if (exchange == Exchange::Noticed) {
            m_positioner->channel->SetPluggedIn(false);
            m_window->SetValue(descriptor, u"LOST");
            EXPECT_FALSE(m_window->Apply());
            m_positioner->channel->SetPluggedIn(true);
        }
        InstallValve("VALVE B", 4712);
        m_clock.Skip(std::chrono::seconds(30));
    }

    /// Returns the document of the device.
    std::string Print() const
    {
        Text document;
        m_positioner->instance.Get<IDtmDocumentation>()->GetDocumentation(
            CFunctionManager::BuildFunctionCall(OnlineFunction), &document);
        return ToUtf8(document);
    }
    /// Returns all that the document says under the label of the parameter.
    std::string Print(std::int32_t id) const
    {
        const std::u16string label = GetLine(id).label;
        std::string values;
        for (const Xml::Node& variable : Xml::Parse(FromUtf8(Print())).document.SelectNodes(u"//DocumentVariable")) {
            if (variable.GetAttribute(u"fdt:name") == label)
                values += ToUtf8(variable.GetAttribute(u"fdt:display")) + ";";
        }
        return values;
    }
    PageLine GetLine(std::int32_t id) const { return m_window->GetParameters(std::vector{id}).at(0); }

    /// Returns what the user is told.
    std::string PrintPage(std::int32_t viewId)
    {
        m_report.clear();
        m_positioner->frame->TakeCalls();
        VariantBool isDone = VARIANT_FALSE;
        m_positioner->instance.Get<IDTMBaseServices>()->SetProperty(
            Ui::Property::PrintZVQ50Report, Text(Format(u"<ReportControlData viewId='%d'/>", viewId)), &isDone);
        return m_positioner->WaitForReport();
    }

    SkippingClock m_clock;
    std::optional<PositionerInstance> m_positioner;
    std::optional<UserInterface> m_window;
    std::string m_report;
};

} // namespace

TEST_F(KnownValuesTests, WhatNobodyKnowsIsNeitherShownNorPrinted)
{
    const std::string unread = "not read";
    const struct
    {
        std::vector<std::int32_t> refused;
        Exchange exchange;
        std::vector<std::pair<std::int32_t, std::string>> printed;
    } cases[] = {
        {{}, Exchange::None, {{message, "VALVE A"}, {travelShare, "100.0"}, {travelShare + 1, "0.0"}}},
        {{133}, Exchange::None, {{valveSetting, unread}, {travelShare, "100.0"}}},
        {{150}, Exchange::None, {{travelShare, unread}, {message, "VALVE A"}}},
        {{523}, Exchange::None, {{category, unread}, {message, "VALVE A"}}},
        {{12, 150}, Exchange::Noticed, {{message, unread}, {travelShare, unread}, {tag, "VALVE B"}}},
        {{12, 150}, Exchange::Silent, {{message, unread}, {travelShare, unread}, {tag, "VALVE B"}}},
    };
    for (const auto& [refused, exchange, printed] : cases) {
        SCOPED_TRACE(Message() << PrintToString(refused) << static_cast<int>(exchange));
        const bool isExchanged = exchange != Exchange::None;
        OpenWindow(isExchanged ? std::vector<std::int32_t>() : refused);
        if (isExchanged) {
            Print(message);
            ExchangeValve(exchange);
            Refuse(refused);
            EXPECT_THAT(Print(), Not(HasSubstr("VALVE A")));
        }
        for (const auto& [id, text] : printed) {
            EXPECT_THAT(Print(id), HasSubstr(text)) << id;
            EXPECT_EQ(GetLine(id).isAvailable, text != unread) << id;
            EXPECT_EQ(GetLine(id).value.empty(), text == unread) << id;
        }

        m_positioner->frame->TakeCalls();
        m_positioner->instance.CallFunction(ParametersReportFunction);
        EXPECT_THAT(m_positioner->WaitForReport(),
                    HasSubstr(refused.empty() ? "created.\"/>" : "Some values could not be read"));
        EXPECT_EQ(m_report.find(unread) == m_report.npos, refused.empty());
    }
}

/// Their pages show them greyed.
TEST_F(KnownValuesTests, ValuesReadBeforeArePrintedAsSuch)
{
    OpenWindow();
    EXPECT_THAT(Print(), Not(AnyOf(HasSubstr("not read"), HasSubstr("statusFlag"))));
    m_positioner->channel->SetPluggedIn(false);
    EXPECT_THAT(Print(), AllOf(Not(HasSubstr("not read")), HasSubstr("fdt:statusFlag=\"warning\"")));
    EXPECT_THAT(Print(message), HasSubstr("VALVE A"));
    m_positioner->channel->SetPluggedIn(true);

    constexpr std::int32_t readMessage = 12;
    Refuse({readMessage});
    m_positioner->instance.CallFunction(ParametersReportFunction);
    EXPECT_THAT(m_positioner->WaitForReport(), HasSubstr("Some values could not be read"));
    EXPECT_THAT(m_report, ContainsRegex("VALVE A[^<]* \\(read earlier\\)"));
}

// Printing runs the methods that read the histograms, and tells the user of lost answers itself, before and after.
TEST_F(KnownValuesTests, UserHearsOnceThatTheLineIsLostDuringPrinting)
{
    constexpr std::int32_t readHistogram = 150;
    OpenWindow();
    const auto isAfterHistograms = [hasRead = false](std::int32_t command) mutable {
        hasRead |= command == readHistogram;
        return hasRead && command != readHistogram;
    };
    m_positioner->line.After(isAfterHistograms, [this] { m_positioner->channel->SetPluggedIn(false); });
    m_positioner->frame->TakeCalls();
    EXPECT_THAT(Print(), HasSubstr("not read"));
    EXPECT_THAT(m_positioner->frame->TakeCalls(), Contains(StartsWith("OnErrorMessage")).Times(1));
}

/// 25 °C must never become 25 °F.
TEST_F(KnownValuesTests, ANumberNeverGetsAnotherUnit)
{
    constexpr std::int32_t writeVariable = 79;
    OpenWindow();
    EXPECT_THAT(Print(vTemp), Not(HasSubstr("not read")));
    const PageLine before = GetLine(vTemp);
    EXPECT_NE(before.value, u"");

    m_window->SetValue(vTempUnit, u"33");
    EXPECT_EQ(GetLine(vTemp).unit, before.unit) << "The device doesn't have the new unit yet.";

    m_positioner->line.After(writeVariable, [this] { m_positioner->channel->SetPluggedIn(false); });
    EXPECT_TRUE(m_window->Apply());
    EXPECT_EQ(GetLine(vTemp).value, u"");
    EXPECT_THAT(Print(vTemp), HasSubstr("not read"));

    m_positioner->channel->SetPluggedIn(true);
    EXPECT_THAT(Print(vTemp), Not(HasSubstr("not read")));
    EXPECT_EQ(GetLine(vTemp).unit, u"\u00B0F");
}

TEST_F(KnownValuesTests, ReportNeverBearsTheNameOfTheNextValve)
{
    constexpr std::int32_t histogramPage = 2000100;
    OpenWindow();
    Print(travelShare);
    EXPECT_THAT(PrintPage(histogramPage), HasSubstr(".pdf"));
    EXPECT_THAT(m_report, AllOf(HasSubstr("VALVE A"), HasSubstr("100.0")));

    ExchangeValve(Exchange::Silent);
    EXPECT_THAT(PrintPage(histogramPage), HasSubstr("Another device"));
    EXPECT_EQ(m_report, "");
    // It can be printed, but nobody has read its histogram.
    EXPECT_THAT(PrintPage(histogramPage), HasSubstr("Some values"));
    EXPECT_THAT(m_report, AllOf(HasSubstr("VALVE B"), HasSubstr("not read"), Not(HasSubstr("100.0"))));
}

TEST_F(KnownValuesTests, ProcedureNeverBeginsInTheNextValve)
{
    for (const Exchange exchange : {Exchange::Noticed, Exchange::Silent}) {
        SCOPED_TRACE(static_cast<int>(exchange));
        OpenWindow();
        ExchangeValve(exchange);
        m_positioner->frame->TakeCalls();
        bool hasBegun = false;
        const auto run = [&] {
            return m_window->RunMethod(u"fReadPstResult", [&](const MethodPage&) { hasBegun = true; });
        };
        EXPECT_TRUE(run());
        EXPECT_FALSE(hasBegun);
        EXPECT_THAT(m_positioner->frame->calls, Contains(HasSubstr("Another device")));
        EXPECT_TRUE(run());
        EXPECT_TRUE(hasBegun);
    }
}

TEST_F(KnownValuesTests, UserHearsWhyAValveTestDoesNotBeginInTheNextValve)
{
    OpenWindow();
    ExchangeValve(Exchange::Silent);
    m_positioner->frame->TakeCalls();
    VariantBool isDone = VARIANT_FALSE;
    m_positioner->instance.Get<IDTMBaseServices>()->SetProperty(Ui::Property::RunStepTest,
                                                                std::int32_t(Ui::TestMethod::FullStroke), &isDone);
    EXPECT_TRUE(ServeUntil([this] {
        Variant isWorking;
        m_positioner->instance.Get<IDTMBaseServices>()->GetProperty(Ui::Property::IsWorking, &isWorking);
        return isWorking == Variant(false);
    }));
    EXPECT_THAT(m_positioner->frame->TakeCalls(), Contains(HasSubstr("Another device")));
}

TEST_F(KnownValuesTests, StoredInstanceSaysNothingAboutTheDevice)
{
    OpenWindow();
    ASSERT_TRUE(m_window->RunMethod(u"fReadPstResult", [](const MethodPage&) {}));
    EXPECT_TRUE(GetLine(vPstResultCodeMsg).isAvailable);
    m_window->SetValue(vSp, u"50");
    m_window->SetValue(vSpSimulated, u"1");
    ASSERT_TRUE(m_window->Apply());
    const auto isCalibrationRefused = [](UserInterface& window) {
        bool isRefused = false;
        EXPECT_TRUE(window.RunMethod(u"fSpCalib4mA", [&](const MethodPage& page) {
            isRefused |= page.GetText().find(u"being simulated") != std::u16string::npos;
        }));
        return isRefused;
    };
    EXPECT_TRUE(isCalibrationRefused(*m_window));

    const auto file = CreateMemoryStream();
    ASSERT_TRUE(m_positioner->instance.Save(*file.Get()));
    file->Seek(0, IStream::Origin::Start, nullptr);
    m_window.reset();
    ASSERT_TRUE(m_positioner->instance.Disconnect());
    m_positioner->device.LosePower(); // This ends the simulation.
    Instance loaded(m_positioner->frame, PositionerInstance::Create(), u"LOADED");
    ASSERT_TRUE(loaded.Load(*file.Get()) && loaded.Configure());
    UserInterface window(loaded, OnlineFunction);
    EXPECT_FALSE(window.GetParameters(std::vector<std::int32_t>{vPstResultCodeMsg}).at(0).isAvailable);
    ASSERT_TRUE(loaded.Connect(m_positioner->channel.Get()));
    EXPECT_FALSE(isCalibrationRefused(window));
}

// Other masters show a text of zeros as "@@@@".
TEST_F(KnownValuesTests, ATextThatWasNeverReadIsEmptiedWithBlanks)
{
    OpenWindow();
    DeviceMemory& device = m_positioner->device.GetMemory();
    DeviceMemory expected = device;
    expected.SetText(message, "");
    EXPECT_EQ(m_window->SetValue(message, u""), u"");
    EXPECT_TRUE(m_window->Apply());
    EXPECT_THAT(device.GetBytes(message), ElementsAreArray(expected.GetBytes(message)));
}
