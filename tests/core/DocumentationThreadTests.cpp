/*
 * Prints the documentation of an offline and an online function on the worker while the test's own
 * thread keeps using the user interface service of the same device model. Print queues the build
 * as a command and runs the caller's work until the command's end sets an event, so both sides
 * overlap. Each finished document is checked against the frame schemas of the version in use. The
 * offline entry must not turn up in the online document, and the frame must not have been sent an
 * error message.
 */
#include "core/DocumentationService.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/IUIService.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "positioner/ParameterIds.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/core/WorkerFixture.h"
#include "tests/framework/FrameSchemas.h"

namespace {

class DocumentationThreadTests : public WorkerFixture
{
protected:
    DocumentationThreadTests()
    {
        m_instance->GetDeviceType() =
            CDeviceType(u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:VersionInformation "
                        u"name='ZV-Q50' version='1' vendor='Varnet' date='2025-06-30'/></fdt:DtmDeviceType>",
                        &m_instance->GetStatus());
        // Print passes nothing but a function id, so each id is registered twice: with the
        // function manager, and with the service, which ties it to a data set.
        CFunctionManager& functions = m_instance->GetFunctionManager();
        functions.AddActiveXFunction(OfflineFunction, u"Offline", OfflineControl, Availability::Always, Printable::Yes);
        functions.AddActiveXFunction(OnlineFunction, u"Online", OnlineControl, Availability::Always, Printable::Yes);
        m_service.RegisterLayoutDocumentation(OfflineFunction, DataSetId::Offline, u"Offline UI");
        m_service.RegisterLayoutDocumentation(OnlineFunction, DataSetId::Online, u"Online UI");
    }

    /// Builds the document on the worker, and does the work meanwhile as often as it can.
    template <typename Work>
    std::u16string Print(std::int32_t functionId, const Work& work)
    {
        std::u16string document;
        Threading::CEvent hasEnded{Threading::CEvent::Mode::ManualReset};
        // The command writes to locals of Print by reference. That holds because Print returns
        // only after onEnd has set the event.
        auto request = std::make_unique<CommandRequest>([&] {
            document = m_service.GetDocumentationForFunctionCall(CFunctionManager::BuildFunctionCall(functionId),
                                                                 UserRoles::All, UploadBeforePrint::Yes);
        });
        request->onEnd = [&](bool) { hasEnded.Set(); };
        EXPECT_TRUE(m_worker->QueueRequest(std::move(request)));
        // The work runs at least once, even if the build has ended by then. The wait is short and
        // pumps, so the worker's calls into this thread are served between two rounds of work.
        do
            work();
        while (!WaitForHandlePumping(hasEnded, std::chrono::milliseconds(1)));
        return document;
    }

    // Must stay before m_service, which takes the model when it is constructed; members are
    // initialized in the order of their declaration.
    IDeviceModel& m_model = m_worker->GetDevice().GetModel();
    CDocumentationService m_service{*m_instance, m_model};
};

} // namespace

// Commands travel through the frame's thread, which also shows pages and changes the offline data set meanwhile.
TEST_F(DocumentationThreadTests, PrintsWhileUserInterfacesAsk)
{
    IUIService& userInterfaces = m_model.GetUIService();
    // Compares the value of the control with tag 2 with the text that ask enters, so it tells the
    // two data sets apart.
    const auto isOfflineTag = [&](DataSetId dataSet) {
        return GetXMLLoader()
                   .LoadFromString(
                       userInterfaces.GetViewData(dataSet, u"<ListOfControls><Control tag='2'/></ListOfControls>"))
                   .SelectSingleNode(u"/ViewData/ControlData/@value")
                   .Value() == u"OFFLINE1";
    };
    const auto ask = [&] {
        EXPECT_EQ(userInterfaces.SetEngineeringValue(DataSetId::Offline, ParameterIds::tag, u"OFFLINE1"), u"");
        EXPECT_TRUE(isOfflineTag(DataSetId::Offline));
        EXPECT_FALSE(isOfflineTag(DataSetId::Online));
        // The results of these two calls don't matter, they just have to run while the worker
        // prints.
        userInterfaces.GetLayoutDescription(UserRoles::All, OfflineControl, DataSetId::Offline);
        userInterfaces.GetViewData(UserRoles::All, OnlineControl, DataSetId::Online, 1005007);
    };
    for (const std::string version : {"1.2", "1.2.1"}) {
        const FrameSchemas schemas(version);
        const std::u16string online = Print(OnlineFunction, ask);
        const std::u16string offline = Print(OfflineFunction, ask);
        for (const std::u16string& document : {online, offline}) {
            EXPECT_FALSE(document.empty());
            // The cut keeps a failure readable; an empty result stays empty.
            EXPECT_EQ(FrameSchemas::FindFault(document).substr(0, 500), "");
        }
        EXPECT_EQ(online.find(u"OFFLINE1"), std::u16string::npos);
    }
    EXPECT_THAT(m_frame->calls, testing::Not(testing::Contains(testing::StartsWith("OnErrorMessage"))));
}
