#include "device_model/INotificationFilter.h"
#include "device_model/IParameterObserver.h"
#include "device_model/NumericParameter.h"
#include "device_model/UpdaterBase.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/support/ManualClock.h"

#include <array>

using enum EValueType;
using enum ParameterHandling;

namespace {

using Ids = std::vector<std::int32_t>;
using Notifications = std::vector<std::pair<UpdateCode, std::u16string>>;

constexpr std::int32_t followers[] = {3};
constexpr CPossibleEnumValue units[] = {{32, u"degC"}, {33, u"degF"}};
constexpr ParameterDefinition first{1, u"first", UInt16, Read};
constexpr ParameterDefinition second{2, u"second", Float, Write, {.dependentParameters = followers}};
constexpr ParameterDefinition third{3, u"third", UInt8, ReadWrite, {.unitParameter = 4}};
constexpr ParameterDefinition unit{4, u"unit", Enum8, None, {.values = units}};
constexpr ImageDefinition image{60000, u"image", u"picture"};

class CountingUpdater final : public CUpdaterBase
{
public:
    CountingUpdater(IVirtualMemory& memory, int& runs, bool fails = false)
        : CUpdaterBase(memory), m_runs(runs), m_fails(fails)
    {
    }
    void Update() override
    {
        ++m_runs;
        if (m_fails)
            throw std::runtime_error("no element");
    }

private:
    int& m_runs;
    bool m_fails;
};

class RecordingObserver final : public IParameterObserver
{
public:
    void OnParameterEdited(std::int32_t, DataSetId) override { ++edits; }
    void OnParameterValueSet(std::int32_t, DataSetId) override { ++newValues; }
    int edits = 0;
    int newValues = 0;
};

class VirtualMemoryTests : public DataSetFixture
{
protected:
    VirtualMemoryTests()
    {
        for (const ParameterDefinition* definition : {&first, &second, &third, &unit})
            factory.CreateParameter(*definition);
        factory.CreateImageParameter(image);
        memory.BeginEdit();
    }
    CValueWrapper& Value(std::int32_t id) { return memory.GetPrimitiveParameter(id).GetValueWrapper(); }
};

TEST_F(VirtualMemoryTests, LaysValuesInTheOrderOfCreation)
{
    Value(1).SetUInt16(0x1234);
    Value(3).SetUInt8(0x56);
    EXPECT_EQ(memory.GetImage(ImageView::Working).ToHexString(), u"34120000000056"
                                                                 u"20");
    EXPECT_EQ(memory.GetImage(ImageView::Stored).ToHexString(), u"00000000000000"
                                                                u"20");
}

TEST_F(VirtualMemoryTests, KeepsEditsApartUntilTheyAreApplied)
{
    EXPECT_FALSE(memory.ApplyEdit());
    Value(1).SetUInt16(7);
    Value(3).SetUInt8(8);
    EXPECT_EQ(memory.GetEditedParameterIds(), (Ids{1, 3}));
    EXPECT_EQ(memory.GetPrimitiveParameter(1).GetRawValue(), ValueBytes(2));

    Value(3).CommitEdit();
    EXPECT_EQ(memory.GetEditedParameterIds(), (Ids{1}));
    EXPECT_FALSE(memory.IsModified());

    EXPECT_TRUE(memory.ApplyEdit());
    EXPECT_FALSE(memory.ApplyEdit());
    EXPECT_TRUE(parameters.IsModified(DataSetId::Online));

    Value(1).SetUInt16(9);
    EXPECT_TRUE(memory.CancelEdit());
    EXPECT_EQ(Value(1).GetUInt16(), 7);
}

TEST_F(VirtualMemoryTests, FillsUpAnImageThatIsTooShort)
{
    CBinaryBuffer stored;
    stored.FromHexString(u"0102");
    memory.SetImage(ImageView::Both, stored);
    EXPECT_EQ(Value(1).GetUInt16(), 0x0201);
    EXPECT_EQ(Value(4).GetUInt8(), 0);
}

TEST_F(VirtualMemoryTests, StoresNewBytesBesideAnEdit)
{
    RecordingObserver observer;
    CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(2);
    parameter.AddValueObserver(observer);
    const std::array<std::uint8_t, 4> bytes{0, 0, 0x80, 0x3F};

    parameter.GetValueWrapper().SetFloat(5);
    EXPECT_EQ(TakeNotifications(), (Notifications{{UpdateCode::ViewsOutdated, u"2"}}));
    EXPECT_FALSE(memory.GetPrimitiveParameter(3).IsValueValid());

    ManualClock clock;
    memory.SetParameterRawValue(2, bytes);
    EXPECT_EQ(parameter.GetEngineeringValue(ImageView::Stored), u"1.00");
    EXPECT_EQ(parameter.GetEngineeringValue(), u"5.00");
    EXPECT_EQ(parameter.GetTimeStamp(), std::chrono::floor<std::chrono::seconds>(clock.CurrentTime()));
    EXPECT_EQ(TakeNotifications(),
              (Notifications{{UpdateCode::ValueRefreshed, u"2"}, {UpdateCode::ValueRefreshed, u"3"}}));

    memory.SetParameterRawValue(2, bytes);
    EXPECT_EQ(TakeNotifications(), (Notifications{{UpdateCode::ValueRefreshed, u"2"}}));
    EXPECT_EQ(observer.edits, 1);
    EXPECT_EQ(observer.newValues, 1);

    parameter.InvalidateValue();
    memory.SetParameterRawValue(2, bytes);
    EXPECT_TRUE(parameter.IsValueValid());
    EXPECT_EQ(observer.newValues, 2);

    EXPECT_THROW(memory.SetParameterRawValue(2, std::span(bytes).first(3)), std::length_error);
}

// A page that is refreshed again and again reads what the user is just editing, too.
TEST_F(VirtualMemoryTests, AnAnswerEndsAnEntryOnlyWhenItIsEqual)
{
    const auto answer = [&](std::uint8_t value) { memory.SetParameterRawValue(3, std::span(&value, 1)); };
    memory.ForgetDeviceValues();
    for (const EntryEnd end : {EntryEnd::ByEqualAnswer, EntryEnd::ByUser}) {
        answer(0);
        Value(3).SetUInt8(8);
        Value(3).MarkAsEntered(end);
        for (const std::uint8_t other : {0, 7}) {
            answer(other);
            EXPECT_EQ(Value(3).GetUInt8(), 8);
            EXPECT_EQ(memory.GetEditedParameterIds(), (Ids{3}));
        }
        answer(8);
        EXPECT_EQ(memory.HasEditChanges(), end == EntryEnd::ByUser);
        answer(9);
        EXPECT_EQ(Value(3).GetUInt8(), end == EntryEnd::ByUser ? 8 : 9);
        memory.CancelEdit();
    }
}

TEST_F(VirtualMemoryTests, RunsEveryUpdaterThoughOneFails)
{
    int runs = 0;
    CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(3);
    parameter.AddUpdater(std::make_unique<CountingUpdater>(memory, runs, true));
    parameter.AddUpdater(std::make_unique<CountingUpdater>(memory, runs));
    EXPECT_EQ(memory.GetParameterIdsWithUpdaters(), (Ids{3}));

    Value(3).SetUInt8(1);
    Value(3).SetUInt8(1);
    EXPECT_EQ(runs, 2);
    EXPECT_EQ(TakeNotifications(), (Notifications{{UpdateCode::ViewsOutdated, u"3"}}));

    memory.CancelEdit();
    EXPECT_EQ(runs, 4);
    parameter.SetUpdating(false);
    memory.RunUpdaters();
    EXPECT_EQ(runs, 4);

    for (const std::int32_t id : {1, 4})
        memory.GetPrimitiveParameter(id).AddUpdater(std::make_unique<CountingUpdater>(memory, runs));
    memory.GetPrimitiveParameter(4).SetUpdateRank(1);
    EXPECT_EQ(memory.GetParameterIdsWithUpdaters(), (Ids{4, 1, 3}));
}

TEST_F(VirtualMemoryTests, TellsOfNewDescriptionsWhenAsked)
{
    static constexpr CNumericRange range{0, 5};
    auto& parameter = dynamic_cast<CNumericParameter&>(memory.GetPrimitiveParameter(3));
    parameter.SetRange(range);
    EXPECT_TRUE(TakeNotifications().empty());

    parameter.SetChangeNotification(true);
    parameter.SetRange(range);
    parameter.SetVisible(false);
    EXPECT_EQ(TakeNotifications(),
              (Notifications{{UpdateCode::DescriptionChanged, u"3"}, {UpdateCode::DescriptionChanged, u"3"}}));
    EXPECT_EQ(parameter.GetMaximumText(), u"5");
}

TEST_F(VirtualMemoryTests, PassesOnTextsThatAreNoIds)
{
    struct NobodyWants final : INotificationFilter
    {
        bool Accept(std::int32_t, const Text&) const override { return false; }
    } filter;
    memory.SetNotificationFilter(&filter);
    for (const std::u16string_view text : {u"3", u"", u"-3", u"3 "})
        memory.NotifyByText(UpdateCode::ViewsOutdated, text);
    EXPECT_EQ(TakeNotifications(), (Notifications{{UpdateCode::ViewsOutdated, u""},
                                                  {UpdateCode::ViewsOutdated, u"-3"},
                                                  {UpdateCode::ViewsOutdated, u"3 "}}));
    memory.SetNotificationFilter(nullptr);
    memory.NotifyByText(UpdateCode::ViewsOutdated, u"3");
    EXPECT_EQ(TakeNotifications(), (Notifications{{UpdateCode::ViewsOutdated, u"3"}}));
}

TEST_F(VirtualMemoryTests, TakesTheUnitFromAnotherParameter)
{
    EXPECT_EQ(memory.GetPrimitiveParameter(3).GetUnit(), u"##degC");
    Value(4).SetUInt8(33);
    EXPECT_EQ(memory.GetPrimitiveParameter(3).GetUnit(), u"##degF");
}

TEST_F(VirtualMemoryTests, FindsParametersByKind)
{
    EXPECT_EQ(memory.GetReadableParameterIds(), (Ids{1, 3}));
    EXPECT_EQ(memory.GetRegisteredParameterIds(), (Ids{1, 2, 3, 4, 60000}));
    EXPECT_EQ(memory.GetParameter(99), nullptr);
    EXPECT_THROW(memory.GetPrimitiveParameter(99), std::runtime_error);
    EXPECT_THROW(memory.GetPrimitiveParameter(60000), std::runtime_error);
    EXPECT_THROW(memory.GetNumericParameter(60000), std::runtime_error);
    EXPECT_EQ(services.GetNameLookup().GetIDForName(u"third"), 3);

    CPrimitiveParameter& replaced = memory.GetPrimitiveParameter(1);
    factory.CreateParameter(first);
    EXPECT_NE(&memory.GetPrimitiveParameter(1), &replaced);
    EXPECT_EQ(replaced.GetName(), u"first");
    EXPECT_EQ(memory.GetRegistrationCount(), 6U);
}

TEST_F(VirtualMemoryTests, ComparesDataSets)
{
    CVirtualMemory other(services, u"OfflineParameters", DataSetKind::Offline);
    CParameterFactory otherFactory(other);
    for (const ParameterDefinition* definition : {&first, &second, &third, &unit})
        otherFactory.CreateParameter(*definition);
    EXPECT_EQ(memory.GetDifferingParameterIds(other), Ids());

    other.GetPrimitiveParameter(2).GetValueWrapper().SetFloat(1);
    EXPECT_EQ(memory.GetDifferingParameterIds(other), (Ids{2}));
}

TEST_F(VirtualMemoryTests, GoesByDataSetIds)
{
    CVirtualMemory other(services, u"OfflineParameters", DataSetKind::Offline);
    EXPECT_FALSE(parameters.AddVirtualMemory(other, DataSetId::Online));
    EXPECT_EQ(other.GetLock(), nullptr);
    EXPECT_THROW(parameters.SetActiveVirtualMemory(DataSetId::Offline), std::runtime_error);
    EXPECT_EQ(parameters.GetActiveDataSetId(), DataSetId::Online);

    EXPECT_TRUE(parameters.AddVirtualMemory(other, DataSetId::Offline));
    parameters.SelectVirtualMemory(other);
    EXPECT_EQ(&parameters.GetActiveVirtualMemory(), &other);
    EXPECT_EQ(other.GetLock(), memory.GetLock());
}

} // namespace
