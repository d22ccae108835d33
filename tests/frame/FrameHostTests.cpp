#include "frame/FrameHost.h"
#include "frame/Instance.h"
#include "interfaces/fdt/PersistStreamInit.h"
#include "platform/com/Stream.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Apartment.h"
#include "platform/xml/Document.h"
#include "tests/platform/TemporaryFolder.h"

#include <gmock/gmock.h>

using namespace testing;

namespace {

TEST(FrameHostTests, LocksEachInstanceOnce)
{
    const auto frame = MakeCom<FrameHost>();
    const auto lock = [&](const Text& systemTag) {
        VariantBool locked = VARIANT_FALSE;
        return frame->LockDataSet(systemTag, &locked) == S_OK && IsTrue(locked);
    };
    const auto unlock = [&](const Text& systemTag) {
        VariantBool unlocked = VARIANT_FALSE;
        return frame->UnlockDataSet(systemTag, &unlocked) == S_OK && IsTrue(unlocked);
    };

    frame->answers["LockDataSet"] = VARIANT_FALSE;
    EXPECT_FALSE(lock(u"A"));
    frame->answers.clear();
    EXPECT_TRUE(lock(u"A"));
    EXPECT_FALSE(lock(u"A"));
    EXPECT_TRUE(lock(u"B"));
    EXPECT_TRUE(unlock(u"A"));
    EXPECT_FALSE(unlock(u"A"));
    EXPECT_THAT(frame->calls, ElementsAre("LockDataSet(A)", "LockDataSet(A)", "LockDataSet(A)", "LockDataSet(B)",
                                          "UnlockDataSet(A)", "UnlockDataSet(A)"));
}

TEST(FrameHostTests, AnswersDialogsAsTheUserWould)
{
    const auto frame = MakeCom<FrameHost>();
    const auto ask = [&] {
        Text answer;
        frame->UserDialog(u"A",
                          u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml'><FDTUserMessage messageDefault='buttonNo'/>"
                          u"</FDT>",
                          &answer);
        return ToUtf8(Xml::Parse(answer).document.SelectSingleNode(u"//@resultMessage").Value());
    };

    frame->pressedButtons = {Fdt::DefaultButton::Yes};
    EXPECT_EQ(ask(), "buttonYes");
    EXPECT_EQ(ask(), "buttonNo");

    Text answer;
    EXPECT_EQ(frame->UserDialog(u"A", u"no document", &answer), E_INVALIDARG);
}

TEST(FrameHostTests, WaitsForACallBehindOthers)
{
    const Threading::ApartmentScope apartment;
    const auto frame = MakeCom<FrameHost>();
    const auto post = [&] {
        Threading::Apartment::Current()->Post([&] { frame->OnProgress(u"A", u"Reading", 10, VARIANT_TRUE); });
    };

    frame->reactions["OnProgress"] = [&] { frame->OnUploadFinished(u"1", VARIANT_TRUE); };
    post();
    EXPECT_EQ(frame->WaitForCall("OnUploadFinished(1"), "OnUploadFinished(1, yes)");
    EXPECT_THAT(frame->calls, ElementsAre("OnProgress(A, Reading, 10, yes)", "OnUploadFinished(1, yes)"));
}

TEST(FrameHostTests, OffersWhatItsVersionHas)
{
    const auto offersScanResults = [](Fdt::Version version) {
        return static_cast<bool>(MakeCom<FrameHost>(version).Query<IDtmScanResultEvents>());
    };
    EXPECT_FALSE(offersScanResults(Fdt::Version::V1_2));
    EXPECT_TRUE(offersScanResults(Fdt::Version::V1_2_1));
}

/// An upload ends on another thread while the first file is being written, and publishes another image.
class InstanceInTransfer : public ComObject<IPersistStreamInit>
{
public:
    HRESULT Save(IStream* stream, bool clearDirty) override
    {
        const HRESULT result = WriteExactly(*stream, image.data(), static_cast<std::uint32_t>(image.size()));
        isDirty = isDirty && !clearDirty;
        if (image != "what was read") {
            image = "what was read";
            isDirty = true;
        }
        return result;
    }
    HRESULT IsDirty() override { return isDirty ? S_OK : S_FALSE; }
    HRESULT GetClassID(Guid*) override { return E_NOTIMPL; }
    HRESULT Load(IStream*) override { return E_NOTIMPL; }
    HRESULT GetSizeMax(std::uint64_t*) override { return E_NOTIMPL; }
    HRESULT InitNew() override { return E_NOTIMPL; }

    std::string image = "what was before";
    bool isDirty = true;
};

TEST(SaveToFileTests, InstanceIsOnlySavedWhenTheFileHasAllOfIt)
{
    const TemporaryFolder folder;
    const auto instance = MakeCom<InstanceInTransfer>();
    const auto save = [&] { SaveToFile(instance.Query<IUnknown>(), folder.Path() / "file"); };
    save();
    EXPECT_TRUE(instance->isDirty);
    save();
    EXPECT_FALSE(instance->isDirty);
    EXPECT_EQ(folder.Read("file"), instance->image);
}

} // namespace
