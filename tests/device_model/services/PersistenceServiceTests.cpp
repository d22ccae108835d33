#include "device_model/services/IPersistenceService.h"
#include "interfaces/Persistence.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/ProcessLog.h"

using namespace SmallDevice;

namespace {

class StoredText final : public IPersistence
{
public:
    void ReadFromXML(std::u16string_view stored) override { text = stored; }
    std::u16string WriteToXML() const override { return text; }
    bool IsDirty() const override { return false; }
    void ClearDirty() override {}

    std::u16string text;
};

class PersistenceServiceTests : public DeviceModelFixture
{
protected:
    PersistenceServiceTests()
    {
        SetValue(First, 0xAB);
        GetMemory(DataSetId::Online).ApplyEdit();
        SetValue(First, 0xCD, DataSetId::Offline);
        GetMemory(DataSetId::Offline).ApplyEdit();
    }

    IPersistence& persistence = model.GetPersistenceService().GetPersistence();
};

} // namespace

TEST_F(PersistenceServiceTests, BringsBothDataSetsBack)
{
    StoredText more;
    more.text = u"<a b='\"'/>";
    model.GetPersistenceService().RegisterAdditionalData(more, u"More");
    SetValue(Second, 77, DataSetId::Offline); // Not applied, so not stored.
    EXPECT_TRUE(persistence.IsDirty());
    const std::u16string text = persistence.WriteToXML();

    for (const auto id : {DataSetId::Online, DataSetId::Offline})
        GetMemory(id).SetImage(ImageView::Both, {});
    more.text.clear();
    persistence.ReadFromXML(text);

    EXPECT_EQ(GetValue(First), 0xABU);
    EXPECT_EQ(GetValue(First, ImageView::Working), 0xABU);
    EXPECT_EQ(GetValue(First, ImageView::Stored, DataSetId::Offline), 0xCDU);
    EXPECT_EQ(GetValue(Second, ImageView::Working, DataSetId::Offline), 0U);
    EXPECT_EQ(more.text, u"<a b='\"'/>");
    EXPECT_FALSE(persistence.IsDirty());
}

TEST_F(PersistenceServiceTests, RefusesWhatItCannotReadAndKeepsWhatItHas)
{
    struct Case
    {
        std::u16string_view text;
        std::string error;
    };
    const std::string notLoaded = "error ##PERSISTENCE_SERVICE_ERROR_LOADING_DATA";
    const Case cases[] = {
        {u"", notLoaded},
        {u"<DeviceModel><OnlineData>00</OnlineData><OfflineData>00</OfflineData></DeviceModel>", notLoaded},
        {u"<DeviceModel version='1'><OnlineData>00</OnlineData></DeviceModel>", notLoaded},
        {u"<DeviceModel version='1'><OnlineData>00</OnlineData><OfflineData>0</OfflineData></DeviceModel>", notLoaded},
        {u"<DeviceModel version='1'><OnlineData>00</OnlineData><OfflineData>0G</OfflineData></DeviceModel>", notLoaded},
        {u"<DeviceModel version='2'><OnlineData>00</OnlineData><OfflineData>00</OfflineData></DeviceModel>",
         "error ##PERSISTENCE_SERVICE_ERROR_DATA_VERSION_MISMATCH"},
    };
    const ProcessLog log;
    for (const auto& [text, error] : cases) {
        EXPECT_THROW(persistence.ReadFromXML(text), CBaseException);
        EXPECT_EQ(instance.TakeEvents(), std::vector{error});
        EXPECT_EQ(GetValue(First), 0xABU);
        EXPECT_EQ(GetValue(First, ImageView::Stored, DataSetId::Offline), 0xCDU);
    }
    EXPECT_NE(log.GetNewEntries().find("data version mismatch"), std::string::npos);
}

TEST_F(PersistenceServiceTests, FillsShortImagesUp)
{
    persistence.ReadFromXML(u"<DeviceModel version='1'><OnlineData/><OfflineData>0011</OfflineData></DeviceModel>");
    EXPECT_EQ(GetValue(First), 0U);
    EXPECT_EQ(GetValue(First, ImageView::Stored, DataSetId::Offline), 0x11U);
    EXPECT_EQ(GetValue(Second, ImageView::Stored, DataSetId::Offline), 0U);
}
