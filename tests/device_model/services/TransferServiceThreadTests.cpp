/*
 * Uploads run on a worker thread while the test's own thread saves the data set, cancels, queries
 * the optimizer and marks the online data inconsistent. Both threads share the fixture's model and
 * communication, and the worker ends the other loop through an atomic flag. Afterwards the counts
 * must show that each transfer ended as completed or canceled, with no third result.
 */
#include "device_model/ICommunicationOptimizer.h"
#include "device_model/services/IOnlineConsistencyService.h"
#include "device_model/services/IPersistenceService.h"
#include "device_model/services/ITransferService.h"
#include "interfaces/Persistence.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/Hex.h"

#include <atomic>
#include <thread>

using namespace SmallDevice;

using TransferServiceThreadTests = DeviceModelFixture;

// The worker talks to the device while the frame's thread saves, cancels and asks which reads are worth queueing.
TEST_F(TransferServiceThreadTests, TheFrameMayDoItsWorkDuringATransfer)
{
    device.react = [](std::int32_t command) {
        return command == 0 ? std::optional(HartResponse{{}, FromHex(u"000000000000")}) : std::nullopt;
    };
    ITransferService& upload = model.GetUploadService();
    for (const std::int32_t id : {First, Element1, Name})
        upload.AddParameter(id);

    constexpr int transfers = 200;
    // Plain integers suffice, since the worker alone writes them and they are read after it has
    // been joined.
    int completed = 0;
    int canceled = 0;
    std::atomic<bool> isWorking = true;
    std::jthread worker([&] {
        for (int i = 0; i < transfers; ++i) {
            const TransferResult result = upload.PerformTransfer();
            completed += result == TransferResult::Completed;
            canceled += result == TransferResult::Canceled;
            communication.WriteParameter(First, ReadBack::Dependents);
            model.GetOnlineConsistencyService().CreateConsistentOnlineDataSet();
        }
        isWorking = false;
    });
    for (int i = 0; isWorking; ++i) {
        EXPECT_NE(model.GetPersistenceService().GetPersistence().WriteToXML(), u"");
        communication.GetOptimizer().IsReadRequired(i % 2 == 0 ? Element0 : Element1);
        communication.GetOptimizer().UnmarkCommandParameters(Element0);
        if (i % 8 == 0)
            upload.Cancel();
        model.GetOnlineConsistencyService().MarkInconsistent();
    }
    // Needed before the counts are read: the jthread's destructor would join only at the end of
    // the scope, after the comparison.
    worker.join();
    EXPECT_EQ(completed + canceled, transfers);
}
