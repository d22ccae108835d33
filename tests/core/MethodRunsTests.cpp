#include "core/MethodRuns.h"
#include "frame/MethodPage.h"
#include "frame/UserInterface.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/framework/FakeControl.h"
#include "tests/support/SkippingClock.h"

#include <gtest/gtest.h>

namespace {

constexpr std::u16string_view resetCounter = u"fOperCntReset";
constexpr std::u16string_view readCounters = u"fReadDiagVariables";

/// The user closes a window during its procedure, opens it again, and starts the next one. The former still has to end.
class MethodRunsTests : public testing::Test
{
public:
    MethodRunsTests()
    {
        EXPECT_TRUE(m_positioner.Connect());
        EXPECT_TRUE(UserInterface(m_positioner.instance, UserInterface::OnlineFunction).CheckDevice());
        m_former->reaction = [this] { AnswerPage(); };
        VariantBool isDone = VARIANT_FALSE;
        m_services->RegisterActiveXControl(OnlineControl, u"former", m_former.Get(), VARIANT_FALSE, &isDone);
        m_positioner.channel->TakeCalls();
    }

    void WaitUntilAsked()
    {
        EXPECT_TRUE(ServeUntil([this] { return !m_positioner.channel->TakeCalls().empty(); }));
    }
    bool IsWorking() const
    {
        Variant isWorking;
        m_services->GetProperty(Ui::Property::IsWorking, &isWorking);
        return isWorking == Variant(true);
    }
    void Start()
    {
        VariantBool isDone = VARIANT_FALSE;
        m_methods->RunMethod(OnlineControl, resetCounter, &isDone);
    }
    void CloseFormerWindow()
    {
        VariantBool isDone = VARIANT_FALSE;
        m_methods->CancelMethod(&isDone);
        m_services->UnregisterActiveXControl(u"former", VARIANT_FALSE, &isDone);
    }
    void ExpectPagesInNextWindow()
    {
        CloseFormerWindow();
        UserInterface next(m_positioner.instance, UserInterface::OnlineFunction);
        Threading::Apartment::Current()->Post([this] { m_positioner.channel->SendHeldAnswers(); });
        int pages = 0;
        EXPECT_TRUE(next.RunMethod(readCounters, [&](const MethodPage&) { ++pages; }));
        EXPECT_GT(pages, 0); // Otherwise, the window has heard of an end before the beginning.
        VariantBool isDone = VARIANT_FALSE;
        m_methods->CancelMethod(&isDone);
    }

private:
    void AnswerPage()
    {
        const std::string& update = m_former->updates.back();
        if (!update.starts_with("5000 "))
            return;
        const MethodPage page(FromUtf8(update.substr(5)));
        VariantBool isDone = VARIANT_FALSE;
        if (page.IsQuestion())
            m_methods->SetMethodResponse(page.Answer({}), &isDone);
    }

    const SkippingClock m_clock;

protected:
    PositionerInstance m_positioner;

private:
    const ComPtr<IMethodInteraction> m_methods = m_positioner.instance.Get<IMethodInteraction>();
    const ComPtr<IDTMBaseServices> m_services = m_positioner.instance.Get<IDTMBaseServices>();
    const ComPtr<FakeControl> m_former = MakeCom<FakeControl>();
};

} // namespace

TEST_F(MethodRunsTests, AWindowDoesNotHearTheEndOfAFormerOne)
{
    m_positioner.channel->SetReactions({HartChannel::Reaction::HoldAnswer});
    Start();
    WaitUntilAsked();
    ExpectPagesInNextWindow();
}

TEST_F(MethodRunsTests, AWindowDoesNotHearTheEndOfOneThatNeverBegan)
{
    m_positioner.channel->SetReactions({HartChannel::Reaction::HoldAnswer});
    EXPECT_TRUE(m_positioner.instance.BeginUpload());
    WaitUntilAsked();
    Start();
    ExpectPagesInNextWindow();
}

/// The first cancel has come too late for its own run.
TEST_F(MethodRunsTests, ACancelDoesNotEndTheNextRun)
{
    m_positioner.channel->SetReactions({HartChannel::Reaction::Answer, HartChannel::Reaction::HoldAnswer});
    Start();
    WaitUntilAsked();
    WaitUntilAsked(); // the last time
    CloseFormerWindow();
    m_positioner.channel->SendHeldAnswers();
    UserInterface next(m_positioner.instance, UserInterface::OnlineFunction);
    EXPECT_TRUE(ServeUntil([this] { return !IsWorking(); }));
    DeviceMemory& device = m_positioner.device.GetMemory();
    device.SetNumber(ParameterIds::vDevDiagParm1A, 5);
    EXPECT_TRUE(next.RunMethod(resetCounter, [](const MethodPage&) {}));
    EXPECT_EQ(device.GetNumber(ParameterIds::vDevDiagParm1A), 0);
}
