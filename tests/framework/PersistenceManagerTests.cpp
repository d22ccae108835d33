/*
 * Checks how an instance is published, saved to a stream and loaded again, and which calls the
 * frame sees meanwhile. Configure fills an instance under the data set lock and publishes it, Save
 * and Load carry it through memory streams as plain bytes, and Describe turns its values into one
 * string, so that two instances, or one before and after a failure, can be compared. Where changed
 * values are expected in the saved bytes, Publish has to run between the change and Save. The last
 * tests follow the lock, which the frame gets back after a save and not already when the instance
 * unlocks.
 */
#include "framework/PersistenceManager.h"
#include "platform/com/Stream.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/StreamWrapper.h"
#include "tests/framework/TestInstance.h"
#include "tests/support/ErrorOf.h"
#include "tests/support/StreamBytes.h"

#include <gmock/gmock.h>
#include <random>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Stands at the start of the streams from version 1 on; a stream of version 0 goes without it.
constexpr std::u16string_view Identifier = u"786733B6-1A38-4008-8279-35199C31106C";

/// Takes only so many bytes.
class FullStream : public ComObject<IStream>
{
public:
    // The room counts for all writes together, not for each one.
    explicit FullStream(std::uint32_t room) : m_room(room) {}

    HRESULT Read(void*, std::uint32_t, std::uint32_t*) override { return E_NOTIMPL; }
    HRESULT Seek(std::int64_t, Origin, std::uint64_t*) override { return E_NOTIMPL; }
    // A full stream still answers S_OK and tells the shortfall through written alone, so a caller
    // that checks just the HRESULT would miss it. With room for 10 bytes, two writes of 8 take 8
    // and then 2, and later ones take 0. The pointer written must not be null.
    HRESULT Write(const void*, std::uint32_t size, std::uint32_t* written) override
    {
        *written = std::min(size, m_room);
        m_room -= *written;
        return S_OK;
    }

private:
    std::uint32_t m_room;
};

// With true as the second argument the instance counts as unchanged afterwards, provided that the
// whole image could be written. An error leaves this function as an exception, so no bytes are
// returned then.
std::string Save(TestInstance& instance)
{
    const auto stream = CreateMemoryStream();
    instance.Persistence().Save(*stream.Get(), true);
    return Bytes(stream);
}

// Reading starts at the first of the bytes. The stream is a temporary that lives until the end of
// the statement, so it is there for the whole call.
void Load(TestInstance& instance, std::string_view bytes)
{
    instance.Persistence().Load(*StreamOf(bytes).Get());
}

/// Everything that an instance stores, to compare it.
std::string Describe(TestInstance& instance)
{
    // The items of the repository are not part of the string; a test that cares about them has to
    // compare them itself, as the first one does with "channel".
    return ToUtf8(Format(u"%s|%s|%s|%s|%d|%d", (*instance).GetDeviceType().WriteToXML(), instance.tag.GetValue(),
                         instance.address.WriteToXML(), instance.data.GetValue(),
                         static_cast<int>((*instance).GetStatus().GetDataSetState()),
                         (*instance).GetStatus().IsModifiedInDevice() ? 1 : 0));
}

// ASSERT_TRUE needs a function that returns void, and it leaves just this one: the calling test
// goes on with a half configured instance.
void Configure(TestInstance& instance)
{
    instance.InitNew();
    ASSERT_TRUE(instance.Persistence().LockDataSet());
    instance.tag.SetValue(u"FV-101");
    instance.address.SetSlaveAddress(7);
    instance.data.SetValue(u"<DeviceModel/>");
    (*instance).GetStatus().SetDataSetState(Fdt::DataSetState::ValidModified);
    (*instance).GetStatus().SetIsModifiedInDevice(true);
    instance.Persistence().GetRepository().SetItem(u"channel", std::int32_t(3));
    instance.Persistence().Publish();
    // The frame's lock outlasts this call, because what was published has not been saved yet. The
    // next successful Save therefore reports the change and unlocks the data set, and tests that
    // count calls must allow for that.
    instance.Persistence().UnlockDataSet();
}

} // namespace

TEST(PersistenceManagerTests, StoresTheSameBytesAfterLoading)
{
    TestInstance original;
    Configure(original);
    const std::string bytes = Save(original);
    EXPECT_FALSE(original.Persistence().IsDirty());
    // The size is exact and not just an upper bound, which the test with the short streams relies
    // on.
    EXPECT_EQ(original.Persistence().GetSizeMax(), bytes.size());

    TestInstance copy;
    Load(copy, bytes);
    EXPECT_EQ(Describe(copy), Describe(original));
    EXPECT_EQ(copy.Persistence().GetRepository().GetItem(u"channel"), Variant(std::int32_t(3)));
    EXPECT_FALSE(copy.Persistence().IsDirty());
    EXPECT_EQ(Save(copy), bytes);
    // One Load and one Save leave one pair of events each, in this order.
    EXPECT_THAT(copy.events, ElementsAre(StatusChange::BeginImport, StatusChange::EndImport, StatusChange::BeginExport,
                                         StatusChange::EndExport));

    // Also when it is written anew.
    copy.Persistence().Publish(CPersistenceManager::Serialise::Always, CPersistenceManager::SaveRequest::None);
    // Serialise::Always builds the image again although nothing has changed, so equal bytes now
    // show that the loaded values, and not just a kept copy of the image, lead to the same result.
    EXPECT_EQ(Save(copy), bytes);
}

TEST(PersistenceManagerTests, ReadsAllVersionsAndStoresThemAsTheyWere)
{
    // The versions grow by fields at fixed places: version 0 is just device type, tag, address and
    // data, version 1 puts a header before them, and versions 2, 3 and 4 each add a DWORD behind
    // the device type. Version 5 is written here like version 4 except for its number.
    for (const std::uint32_t version : {0, 1, 2, 3, 4, 5}) {
        SCOPED_TRACE(version);
        const auto stream = CreateMemoryStream();
        CStreamWrapper writer(stream);
        if (version > 0) {
            writer.WriteString(Identifier);
            writer.WriteDWORD(version);
            writer.WriteDWORD(3);
        }
        writer.WriteString(TestInstance::DeviceType);
        // This value is expected back as AllDataLoaded; streams of versions 0 and 1 have no such
        // field and leave the state at Default.
        if (version >= 2)
            writer.WriteDWORD(3);
        // The 1 is expected back as modified in the device. Without the field the answer is false.
        if (version >= 3)
            writer.WriteDWORD(1);
        if (version >= 4)
            writer.WriteDWORD(0);
        writer.WriteString(u"FV-102");
        writer.WriteString(u"<BusInformation xmlns='x-schema:DTMParameterSchema.xml'><SlaveAddress slaveAddress='5'/>"
                           u"</BusInformation>");
        writer.WriteString(u"data");
        const std::string bytes = Bytes(stream);

        TestInstance instance;
        // What else the stream holds is none of the instance's.
        const auto longer = StreamOf("before" + bytes + "more");
        // Skips the 6 bytes of "before": Load has to begin at the current position and must not
        // rewind.
        longer->Seek(6, IStream::Origin::Start, nullptr);
        instance.Persistence().Load(*longer.Get());
        // The stream is 4 bytes longer than this number, so it marks the end of the image, and
        // "more" has been left unread.
        EXPECT_EQ(CStreamWrapper(longer).GetDataSize(), 6 + bytes.size());

        EXPECT_EQ(instance.tag.GetValue(), u"FV-102");
        EXPECT_EQ(instance.address.GetSlaveAddress(), 5);
        EXPECT_EQ(instance.data.GetValue(), u"data");
        EXPECT_EQ((*instance).GetStatus().GetDataSetState(),
                  version >= 2 ? Fdt::DataSetState::AllDataLoaded : Fdt::DataSetState::Default);
        EXPECT_EQ((*instance).GetStatus().IsModifiedInDevice(), version >= 3);
        // Loading does not convert an old image: what was read as version 1 is saved as version 1
        // again.
        EXPECT_EQ(Save(instance), bytes);
        EXPECT_EQ(ErrorOf([&] { Load(instance, bytes.substr(0, bytes.size() - 1)); }), ErrorCode::StreamError);
    }
}

TEST(PersistenceManagerTests, RefusesDamagedStreamsAndStaysAsItWas)
{
    TestInstance source;
    Configure(source);
    const std::string bytes = Save(source);

    TestInstance instance;
    instance.InitNew();
    instance.tag.SetValue(u"FV-200");
    const std::string before = Describe(instance);
    // The new tag has not been published when this image is taken. Values and image are therefore
    // kept apart, and a refused Load must leave both alone.
    const std::string image = Save(instance);
    // Any error will do, since the damage decides where reading fails. The same instance serves
    // for all attempts, so a trace left by one would show in the next.
    const auto expectRefusal = [&](std::string_view damaged) {
        EXPECT_NE(ErrorOf([&] { Load(instance, damaged); }), ErrorCode());
        EXPECT_EQ(Describe(instance), before);
        EXPECT_EQ(Save(instance), image);
    };

    // Goes through each incomplete beginning, from the empty stream up to one byte less than the
    // whole; the whole image would load.
    for (std::size_t size = 0; size < bytes.size(); ++size) {
        SCOPED_TRACE(size);
        expectRefusal(std::string_view(bytes).substr(0, size));
    }

    // The fixed seed makes each run try the same noise, so a failure can be repeated.
    std::minstd_rand random(1);
    for (int i = 0; i < 200; ++i) {
        std::string noise(random() % 400, '\0');
        std::ranges::generate(noise, [&] { return static_cast<char>(random()); });
        expectRefusal(noise);
        // Behind 84 good bytes the noise is met later in the reading than when it stands alone.
        // Noise may have any length from 0 to 399; with 0 this is simply a stream cut short.
        expectRefusal(bytes.substr(0, 84) + noise);
    }

    // The last part refuses what it reads: those before it get back what they had.
    instance.data.onRead = [&, isFirst = true]() mutable {
        // The flag lives in the lambda and lets just the first call throw. A further read, such as
        // one that puts the old state back, must succeed.
        if (std::exchange(isFirst, false))
            throw std::runtime_error("no device data");
    };
    expectRefusal(bytes);
    // The tag was changed before the refusals and is still unpublished. WhenChanged must notice
    // that, so a failed Load may not make the instance forget its pending change.
    instance.Persistence().Publish(CPersistenceManager::Serialise::WhenChanged, CPersistenceManager::SaveRequest::None);
    Load(source, Save(instance));
    EXPECT_EQ(source.tag.GetValue(), u"FV-200");

    TestInstance fresh;
    // This instance has had no InitNew. A failed Load must leave it as empty as before, so that
    // the next Load can still bring it into use.
    EXPECT_EQ(ErrorOf([&] { Load(fresh, std::string_view(bytes).substr(0, bytes.size() - 1)); }),
              ErrorCode::StreamError);
    EXPECT_TRUE((*fresh).GetDeviceType().IsEmpty());
    Load(fresh, bytes);
    EXPECT_EQ(fresh.tag.GetValue(), u"FV-101");
}

/// An instance with such a tag or address could neither connect nor exchange documents with the frame.
TEST(PersistenceManagerTests, RefusesNamesAndAddressesThatNoInstanceCanUse)
{
    // An empty element gives a BusInformation without any slave address.
    const auto setAddress = [](TestInstance& instance, std::u16string_view element) {
        instance.address.Parse(
            Format(u"<BusInformation xmlns='x-schema:DTMParameterSchema.xml'>%s</BusInformation>", element));
    };
    for (const std::function<void(TestInstance&)>& damage : std::initializer_list<std::function<void(TestInstance&)>>{
             [](auto& instance) { instance.tag.SetValue(u"FV\x0001"); },
             [&](auto& instance) { setAddress(instance, u"<SlaveAddress slaveAddress='300'/>"); },
             [&](auto& instance) { setAddress(instance, u""); },
         }) {
        TestInstance source;
        Configure(source);
        damage(source);
        // Neither the change nor Publish objects to these values; it is Load that has to refuse
        // them. SaveRequest::None leaves the frame out of it.
        source.Persistence().Publish(CPersistenceManager::Serialise::WhenChanged,
                                     CPersistenceManager::SaveRequest::None);
        TestInstance instance;
        Configure(instance);
        const std::string before = Describe(instance);
        EXPECT_NE(ErrorOf([&] { Load(instance, Save(source)); }), ErrorCode());
        EXPECT_EQ(Describe(instance), before);
    }
}

TEST(PersistenceManagerTests, KeepsTheLastImageWhenTheInstanceCannotBeWritten)
{
    TestInstance instance;
    Configure(instance);
    const std::string good = Save(instance);
    instance.frame->calls.clear();

    instance.data.onWrite = [] { throw std::runtime_error("no memory"); };
    ASSERT_TRUE(instance.Persistence().LockDataSet());
    instance.tag.SetValue(u"FV-102");
    EXPECT_NE(ErrorOf([&] { instance.Persistence().Publish(); }), ErrorCode());
    // The failed Publish reports an error and asks for no save.
    EXPECT_THAT(instance.frame->TakeCalls(),
                ElementsAre("LockDataSet(FV)", testing::StartsWith("OnErrorMessage(FV, ")));

    // The frame gets the last good image, and hears that this is not all. It need not keep the lock for more.
    EXPECT_TRUE(instance.Persistence().IsDirty());
    instance.Persistence().UnlockDataSet();
    const auto stream = CreateMemoryStream();
    // The error comes after the bytes have been written, so the stream is complete with the older
    // state, and the instance still counts as changed.
    EXPECT_EQ(ErrorOf([&] { instance.Persistence().Save(*stream.Get(), true); }), ErrorCode::StreamError);
    EXPECT_EQ(Bytes(stream), good);
    EXPECT_TRUE(instance.Persistence().IsDirty());
    EXPECT_THAT(instance.frame->TakeCalls(), ElementsAre("SaveRequest(FV)", "UnlockDataSet(FV)"));

    // What has failed is written as soon as it can be, also without a further change.
    instance.data.onWrite = {};
    ASSERT_TRUE(instance.Persistence().LockDataSet());
    instance.Persistence().Publish();
    TestInstance copy;
    Load(copy, Save(instance));
    EXPECT_EQ(copy.tag.GetValue(), u"FV-102");
}

TEST(PersistenceManagerTests, IsNotSavedByAStreamThatIsTooShort)
{
    TestInstance instance;
    Configure(instance);
    instance.frame->calls.clear();

    // Covers a stream that takes nothing, one that takes a part, and one that lacks just the last
    // byte.
    for (const std::uint32_t room : {0u, 10u, instance.Persistence().GetSizeMax() - 1}) {
        const auto stream = MakeCom<FullStream>(room);
        EXPECT_EQ(ErrorOf([&] { instance.Persistence().Save(*stream.Get(), true); }), ErrorCode::StreamError);
        EXPECT_TRUE(instance.Persistence().IsDirty());
        // A failed save neither reports the change nor gives the lock back, so the frame can try
        // again, as the next round does.
        EXPECT_THAT(instance.frame->TakeCalls(), IsEmpty());
    }
    Save(instance);
    EXPECT_FALSE(instance.Persistence().IsDirty());
    EXPECT_THAT(instance.frame->TakeCalls(), ElementsAre("OnParameterChanged(FV, )", "UnlockDataSet(FV)"));
}

/// What the frame sees of the lock.
TEST(PersistenceManagerTests, KeepsTheLockUntilTheFrameHasSaved)
{
    using Step = void (*)(TestInstance&);
    const Step lock = [](auto& instance) { instance.Persistence().LockDataSet(); };
    const Step unlock = [](auto& instance) { instance.Persistence().UnlockDataSet(); };
    const Step change = [](auto& instance) { instance.tag.SetValue(u"new"); };
    const Step publish = [](auto& instance) { instance.Persistence().Publish(); };
    const Step save = [](auto& instance) { Save(instance); };
    const Step reportLock = [](auto& instance) { instance.Persistence().SetDataSetLocked(true); };
    const Step reportUnlock = [](auto& instance) { instance.Persistence().SetDataSetLocked(false); };
    const Step reportWithinCalls = [](auto& instance) {
        // The frame reports the lock while the instance is still waiting for the answer to its own
        // request. Such a report must not be taken for the lock of somebody else.
        instance.frame->reactions["LockDataSet"] = [&instance] { instance.Persistence().SetDataSetLocked(true); };
        instance.frame->reactions["UnlockDataSet"] = [&instance] { instance.Persistence().SetDataSetLocked(false); };
    };
    // Gives the frame's lock back at once, even with two locks held and a save pending. The unlock
    // after it then makes no call, and the save reports just the change.
    const Step giveBack = [](auto& instance) { instance.Persistence().ReturnLock(); };
    const Step saveAtOnce = [](auto& instance) {
        // Saves while Publish is still within its call to the frame. The last unlock then finds
        // nothing unsaved and needs no second request.
        instance.frame->reactions["SaveRequest"] = [&instance] { Save(instance); };
    };
    // After a refusal, neither publishing nor unlocking makes a call, since the instance holds no
    // lock of the frame.
    const Step refuseLock = [](auto& instance) { instance.frame->answers["LockDataSet"] = VARIANT_FALSE; };
    const Step refuseUnlock = [](auto& instance) { instance.frame->answers["UnlockDataSet"] = VARIANT_FALSE; };

    const std::string locked = "LockDataSet(FV)";
    const std::string unlocked = "UnlockDataSet(FV)";
    const std::string request = "SaveRequest(FV)";
    const std::string saved = "OnParameterChanged(FV, )";
    // Locks are counted: two locks and two unlocks make one call of each kind. After lock, change,
    // publish and unlock there are two requests, one from publishing and one from the unlock that
    // found the image unsaved; the frame's lock stays until the save step, which adds the report
    // and the unlock. A lock reported before the instance has its own belongs to somebody else and
    // silences all these calls until it is reported as gone.
    const struct
    {
        std::vector<Step> steps;
        std::vector<std::string> calls;
    } cases[] = {
        {{lock, lock, unlock, unlock}, {locked, unlocked}},
        {{unlock}, {}},
        {{lock, publish, unlock}, {locked, unlocked}},
        {{lock, change, publish, unlock}, {locked, request, request}},
        {{lock, change, publish, unlock, save}, {locked, request, request, saved, unlocked}},
        {{lock, change, publish, unlock, lock, save, unlock}, {locked, request, request, saved, unlocked}},
        {{saveAtOnce, lock, change, publish, unlock}, {locked, request, saved, unlocked}},
        {{change, publish}, {}},
        // A report of a lock is about the instance's own one while it has that, or asks for it.
        {{lock, reportLock, change, publish, unlock}, {locked, request, request}},
        {{reportWithinCalls, lock, change, publish, unlock, save, lock},
         {locked, request, request, saved, unlocked, locked}},
        {{reportLock, lock, change, publish, unlock}, {}},
        {{reportLock, reportUnlock, lock, unlock}, {locked, unlocked}},
        {{lock, lock, change, publish, giveBack, unlock, save}, {locked, request, unlocked, saved}},
        {{refuseLock, lock, change, publish, unlock}, {locked}},
        {{refuseUnlock, lock, unlock, unlock},
         {locked, unlocked,
          "OnErrorMessage(FV, " + ToUtf8(CBaseException(ErrorCode::DataSetNotUnlockable).GetErrorText()) + ")"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        TestInstance instance;
        instance.InitNew();
        // Begins with a saved instance and an empty list, so that what InitNew leaves behind
        // cannot cause a request or a call that the steps did not.
        Save(instance);
        instance.frame->calls.clear();
        for (const Step step : c.steps)
            step(instance);
        EXPECT_EQ(instance.frame->calls, c.calls);
    }
}
