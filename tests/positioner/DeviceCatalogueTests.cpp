#include "device_model/HARTDeviceModel.h"
#include "device_model/ui/MenuNode.h"
#include "positioner/DeviceCatalogue.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/ParameterIds.h"
#include "positioner/commands/CommandTables.h"
#include "positioner/commands/ParameterCommands.h"
#include "positioner/menus/MenuTables.h"
#include "tests/device_model/services/FakeDevice.h"
#include "tests/device_model/services/FakeInstance.h"
#include "tests/support/Hex.h"
#include "tests/support/ManualClock.h"

#include <set>

namespace {

/// The whole model of the positioner, and a positioner that holds other values.
class DeviceCatalogueTests : public testing::Test
{
protected:
    DeviceCatalogueTests()
    {
        model.Initialize(CreateInitializers(model));
        CHARTParameterInitializer(device.memory, nullptr).Initialize();
        for (const CommandTable* table : deviceCommands) {
            for (const CommandDefinition& definition : *table)
                device.AddCommand(definition.command);
        }
    }

    ManualClock clock;
    FakeInstance instance;
    FakeDevice device;
    CHARTDeviceModel model{instance.GetInterfaces(device), u"Offline", u"Online"};
    IHARTCommunication& communication = model.GetCommunicationService();
    IVirtualMemory& online = model.GetParameters().GetVirtualMemory(DataSetId::Online);
};

/// The values of all parameters but indexes: each command sends its own.
std::map<std::int32_t, ValueBytes> GetSettings(FakeDevice& device)
{
    using namespace ParameterIds;
    std::map<std::int32_t, ValueBytes> settings;
    for (const std::int32_t id : device.memory.GetRegisteredParameterIds()) {
        const bool isVariableCode =
            id == device_variable_code || (id >= device_variable_code_1 && id <= device_variable_code_8);
        const CParameterBase& parameter = *device.memory.FindParameter(id);
        if (parameter.GetKind() == ParameterKind::Primitive && !isVariableCode &&
            !IsIndex(device.memory.GetPrimitiveParameter(id).GetTypeCode()))
            settings[id] = device.GetValue(id).GetBytes();
    }
    return settings;
}

/// Adds the parameters that a user can change on the pages.
void AddEditableParameters(std::span<const MenuNode> menus, const IVirtualMemory& dataSet, std::set<std::int32_t>& ids)
{
    for (const MenuNode& menu : menus) {
        for (const MenuItemInfo& item : menu.items) {
            if (item.kind == MenuItemKind::Parameter && !item.options.isReadOnly &&
                dataSet.GetPrimitiveParameter(item.id).GetHandling() != ParameterHandling::Read)
                ids.insert(item.id);
        }
        AddEditableParameters(menu.menus, dataSet, ids);
    }
}

} // namespace

TEST_F(DeviceCatalogueTests, ReadsEveryParameter)
{
    std::set<std::int32_t> ids;
    for (const ParameterCommand& command : ListParameterCommands())
        ids.insert(command.parameterId);
    for (const std::int32_t id : ids)
        EXPECT_TRUE(communication.ReadParameter(id)) << id;
    EXPECT_TRUE(instance.TakeEvents("error").empty());
}

// Many write commands carry dozens of values. After a transfer, the model holds only defaults for most of them.
TEST_F(DeviceCatalogueTests, WritesOneParameterAndNoOther)
{
    for (const auto& [id, value] : GetSettings(device)) {
        ValueBytes other = value;
        if (other.size() == 1)
            *other.begin() ^= 1;
        device.GetValue(id).SetBytes(other);
    }
    const CBinaryBuffer defaults = online.GetImage(ImageView::Stored);

    for (const ParameterCommand& command : ListParameterCommands()) {
        if (command.direction != TransferDirection::Write)
            continue;
        SCOPED_TRACE(command.parameterId);
        online.SetImage(ImageView::Both, defaults);
        auto expected = GetSettings(device);
        const CPrimitiveParameter& parameter = online.GetPrimitiveParameter(command.parameterId);
        if (const std::int32_t choice = parameter.GetAttributes().choiceParameter; choice != 0)
            online.SetParameterRawValue(choice, device.GetValue(choice).GetBytes());
        for (const std::int32_t meaning : parameter.FindUnknownMeanings())
            EXPECT_TRUE(communication.ReadParameter(meaning));
        EXPECT_TRUE(communication.WriteParameter(command.parameterId, ReadBack::No));
        const auto setting = expected.find(command.parameterId);
        if (setting != expected.end() && parameter.GetHandling() != ParameterHandling::Read)
            setting->second = parameter.GetRawValue();
        EXPECT_TRUE(GetSettings(device) == expected);
    }
    EXPECT_TRUE(instance.TakeEvents("error").empty());
}

TEST_F(DeviceCatalogueTests, TransfersTheIdentityOfTheInstance)
{
    device.react = [](std::int32_t command) {
        return command == 0 ? std::optional(HartResponse{{}, FromHex(u"FEB40B050501")}) : std::nullopt;
    };
    for (const std::int32_t id : model.GetDownloadService().GetParameterIds()) {
        ValueBytes bytes = device.GetValue(id).GetBytes();
        std::ranges::fill(bytes, 1);
        device.GetValue(id).SetBytes(bytes);
    }
    EXPECT_EQ(model.GetUploadService().PerformTransfer(), TransferResult::Completed);
    EXPECT_EQ(device.TakeSentCommands(), (std::vector<std::int32_t>{0, 13, 50, 20, 12}));
    EXPECT_EQ(model.GetDownloadService().PerformTransfer(), TransferResult::Completed);
    EXPECT_EQ(device.TakeSentCommands(), (std::vector<std::int32_t>{0, 13, 18, 22, 17}));
}

TEST_F(DeviceCatalogueTests, TransfersWhatUsersCanChangeOffline)
{
    device.react = [](std::int32_t command) {
        return command == 0 ? std::optional(HartResponse{{}, FromHex(u"FEB40B050501")}) : std::nullopt;
    };
    IVirtualMemory& offline = model.GetParameters().GetVirtualMemory(DataSetId::Offline);
    std::set<std::int32_t> ids;
    AddEditableParameters(BuildMenuNodes(offlineMenus), offline, ids);
    ASSERT_FALSE(ids.empty());

    // These bytes are also a date.
    const auto fill = [](CValueWrapper& value, std::uint8_t byte) {
        ValueBytes bytes = value.GetBytes();
        std::ranges::fill(bytes, byte);
        value.SetBytes(bytes);
        return bytes;
    };
    std::map<std::int32_t, ValueBytes> expected;
    for (const std::int32_t id : ids)
        expected[id] = fill(device.GetValue(id), 10);
    EXPECT_EQ(model.GetUploadService().PerformTransfer(), TransferResult::Completed);
    for (const std::int32_t id : ids)
        EXPECT_TRUE(offline.GetPrimitiveParameter(id).GetRawValue() == expected[id]) << "not uploaded: " << id;

    for (const std::int32_t id : ids)
        expected[id] = fill(offline.GetPrimitiveParameter(id).GetValueWrapper(), 11);
    EXPECT_EQ(model.GetDownloadService().PerformTransfer(), TransferResult::Completed);
    for (const std::int32_t id : ids)
        EXPECT_TRUE(device.GetValue(id).GetBytes() == expected[id]) << "not downloaded: " << id;
}

TEST_F(DeviceCatalogueTests, ShowsTheMenusOfThePositioner)
{
    IUIService& userInterfaces = model.GetUIService();
    for (const auto& [progId, dataSet] : {std::pair(u"ZorvikQ50_OfflineUI.UICtrl", DataSetId::Offline),
                                          std::pair(u"ZorvikQ50_OnlineUI.UICtrl", DataSetId::Online)})
        EXPECT_NE(userInterfaces.GetLayoutDescription(UserRoles::All, progId, dataSet).find(u"label="),
                  std::u16string::npos);
}
