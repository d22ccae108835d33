#include "device_model/methods/MethodExceptions.h"
#include "tests/device_model/methods/MethodBodyFixture.h"
#include "tests/support/Hex.h"

using testing::ElementsAre;
using namespace SmallDevice;

namespace {

constexpr auto NoResponse = CDataExchangeStatus::Kind::CommunicationStatus;

class HARTBuiltInLibraryTests : public MethodBodyFixture
{
protected:
    /// Why the work ended the method; nothing when it didn't.
    std::optional<AbortReason> GetAbortReason(const Body& work)
    {
        std::optional<AbortReason> reason;
        Run([&](CHARTBuiltInLibrary& library) {
            try {
                work(library);
            } catch (const CBuiltInAbortException& error) {
                reason = error.GetReason();
            }
        });
        return reason;
    }

    void AnswerAlways(CDataExchangeStatus status)
    {
        device.react = [status](std::int32_t) { return HartResponse{status, FromHex(u"0102")}; };
    }
};

} // namespace

TEST_F(HARTBuiltInLibraryTests, JudgesAnswersByItsMasks)
{
    struct Case
    {
        CDataExchangeStatus status;
        std::optional<AbortReason> reason;
        std::optional<AbortReason> reasonWithoutMasks;
    };
    const Case cases[] = {
        {{.value = 7}, {}, {}},
        {{.value = 16}, AbortReason::Status, {}},
        {{.deviceStatus = 0x80}, AbortReason::Status, {}},
        {{.deviceStatus = 0x40}, {}, {}},
        {{.kind = NoResponse, .value = 0x82}, AbortReason::Status, AbortReason::Status},
    };
    for (const auto& [status, reason, reasonWithoutMasks] : cases) {
        AnswerAlways(status);
        const auto send = [&, status = status](CHARTBuiltInLibrary& library) {
            const CommandStatus answer = library.Send(ReadPair);
            EXPECT_EQ(answer.responseCode, status.value);
            EXPECT_EQ(answer.deviceStatus, status.deviceStatus);
        };
        EXPECT_EQ(GetAbortReason([&](CHARTBuiltInLibrary& library) {
                      library.GetMasks().ResetMasks();
                      send(library);
                  }),
                  reason);
        EXPECT_EQ(GetAbortReason([&](CHARTBuiltInLibrary& library) {
                      library.GetMasks().ClearStatusMasks();
                      send(library);
                  }),
                  reasonWithoutMasks);
    }
}

TEST_F(HARTBuiltInLibraryTests, SendsAgainWhileAMaskWantsIt)
{
    int answers = 0;
    device.react = [&](std::int32_t) { return device.Refuse(++answers < 3 ? 14 : 7); };
    EXPECT_EQ(GetAbortReason([](CHARTBuiltInLibrary& library) {
                  library.GetMasks().responseCode.retry = 0x08;
                  EXPECT_EQ(library.Send(ReadPair).responseCode, 7);
              }),
              std::nullopt);
    EXPECT_EQ(answers, 3);

    AnswerAlways({.value = 14});
    device.TakeSentCommands();
    EXPECT_EQ(GetAbortReason([](CHARTBuiltInLibrary& library) { library.Send(ReadPair); }),
              AbortReason::RetriesExceeded);
    EXPECT_EQ(device.TakeSentCommands().size(), 4U);
}

// A lost answer must not pass for a status without a fault.
TEST_F(HARTBuiltInLibraryTests, KnowsNoStatusWithoutAnAnswer)
{
    constexpr std::uint8_t uniqueIdentifier = 0;
    std::vector<HartResponse> answers;
    device.react = [&](std::int32_t command) {
        if (command == uniqueIdentifier)
            return HartResponse{{}, FromHex(u"FE0000000000")};
        const HartResponse answer = answers.front();
        if (answers.size() > 1)
            answers.erase(answers.begin());
        return answer;
    };

    const HartResponse lost = {{.kind = NoResponse, .value = 0x82}};
    answers = {lost};
    EXPECT_EQ(GetAbortReason([](CHARTBuiltInLibrary& library) { library.GetMoreStatus(); }), AbortReason::NoAnswer);
    EXPECT_EQ(GetAbortReason([](CHARTBuiltInLibrary& library) { library.GetAdditionalStatus(); }),
              AbortReason::NoAnswer);

    answers = {lost, {{.value = 8}}, lost, {{}, {5}}};
    EXPECT_EQ(GetAbortReason([](CHARTBuiltInLibrary& library) { EXPECT_EQ(library.GetAdditionalStatus()[0], 5); }),
              std::nullopt);
}

// Some channels report a lost answer, and others throw.
TEST_F(HARTBuiltInLibraryTests, SaysThatAnAnswerWasLost)
{
    AnswerAlways({.kind = NoResponse, .value = 0x82});
    Run([](CHARTBuiltInLibrary& library) {
        try {
            library.Send(ReadPair);
            ADD_FAILURE();
        } catch (const CBuiltInAbortException& error) {
            EXPECT_EQ(ToUtf8(error.GetText()), "##DEVICE_COMMUNICATION_ERROR");
        }
    });
}

TEST_F(HARTBuiltInLibraryTests, ExplainsAnswers)
{
    Run([](CHARTBuiltInLibrary& library) {
        library.DisplayResponseStatus(ReadPair, 7);
        library.DisplayResponseStatus(ReadPair, 99);
        library.DisplayResponseStatus(4711, 7);
        library.DisplayXmtrStatus(First, 1);
    });
    EXPECT_THAT(user.pages, ElementsAre("##DISPLAY_RESPONSE_STATUS: ##protected", "##DISPLAY_RESPONSE_STATUS: 99",
                                        "##DISPLAY_RESPONSE_STATUS: 7", "Failed to get description.\r\n"));
}
