/*
 * Checks that a parameter document reflects the state of an instance, that it leaves XML loaded
 * from outside alone, and that a slave address is parsed completely or not at all. The first test
 * fills one document repeatedly while the instance changes between the fills, then reads the
 * values back through the document and a separate address object.
 */
#include "framework/DTMParameterDocument.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "tests/framework/TestInstance.h"

#include <gtest/gtest.h>

namespace {

void Fill(CDTMParameterDocument& document, TestInstance& instance)
{
    CDTMBaseImpl& parts = *instance;
    document.FillTemplate(
        {parts.GetStatus(), parts.GetPersistenceManager(), parts.GetDeviceType(), parts.GetChannels(), instance});
}

} // namespace

TEST(DTMParameterDocumentTests, SaysHowTheInstanceStands)
{
    TestInstance instance;
    instance.InitNew();
    CDTMParameterDocument document;
    Fill(document, instance);
    const std::u16string once = document.GetXML();
    Fill(document, instance);
    // A second fill of an unchanged instance replaces the first and adds nothing to it.
    EXPECT_EQ(document.GetXML(), once);
    EXPECT_FALSE(document.HasExportedVariables());
    EXPECT_THROW(document.IsModifiedInDevice(), CBaseException) << "frames of version 1.2 don't know it";
    EXPECT_NE(once.find(u"storageState=\"transient\""), std::u16string::npos);

    // Until here the storage state was transient; after the save the next fill reports it as
    // persistent.
    instance.Persistence().Save(*CreateMemoryStream().Get(), true);
    (*instance).GetStatus().SetFdtVersion(Fdt::Version::V1_2_1);
    (*instance).GetStatus().SetIsModifiedInDevice(true);
    (*instance).GetStatus().SetDataSetState(Fdt::DataSetState::AllDataLoaded);
    instance.tag.SetValue(u"FV-101");
    instance.address.SetSlaveAddress(9);
    Fill(document, instance);
    EXPECT_EQ(document.GetTag(), u"FV-101");
    EXPECT_EQ(document.GetDataSetState(), Fdt::DataSetState::AllDataLoaded);
    EXPECT_TRUE(document.IsModifiedInDevice());
    EXPECT_NE(document.GetXML().find(u"storageState=\"persistent\""), std::u16string::npos);

    CSlaveAddressInfo address;
    document.GetBusInformation(address);
    EXPECT_EQ(address.GetSlaveAddress(), 9);
}

TEST(DTMParameterDocumentTests, LeavesWhatTheFrameHasWritten)
{
    CDTMParameterDocument document;
    document.LoadXML(u"<FDT xmlns='x-schema:DTMParameterSchema.xml'><DtmDevice tag='{FV}'/></FDT>");
    // Braces are keys only in templates. In a loaded document they are plain text, even if they
    // look like a key.
    EXPECT_EQ(document.GetTag(), u"{FV}");
}

TEST(SlaveAddressInfoTests, TakesADocumentAsAWhole)
{
    const auto document = [](std::u16string_view slaveAddress) {
        return Format(u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                      u"<DtmDevice><BusInformation>%s</BusInformation></DtmDevice></FDT>",
                      slaveAddress);
    };
    CSlaveAddressInfo address;
    // Without an address the getter throws instead of answering some default number.
    EXPECT_THROW(address.GetSlaveAddress(), CBaseException);
    // The leading zero doesn't make the number octal: '012' is 12, not 10. Reading leaves the
    // object clean, and the write access survives until it is written again.
    address.ReadFromXML(document(u"<SlaveAddress slaveAddress='012' fdt:writeAccess='1'/>"));
    EXPECT_FALSE(address.IsDirty());
    EXPECT_EQ(address.GetSlaveAddress(), 12);
    const std::u16string stored = address.WriteToXML();
    EXPECT_NE(stored.find(u"fdt:writeAccess=\"1\""), std::u16string::npos);

    // A missing or unreadable number makes the parse throw, and the former address, its attributes
    // and the clean mark all stay.
    for (const auto* damaged : {u"<SlaveAddress/>", u"<SlaveAddress slaveAddress='abc'/>"}) {
        EXPECT_THROW(address.Parse(document(damaged)), CBaseException);
        EXPECT_EQ(address.WriteToXML(), stored);
        EXPECT_FALSE(address.IsDirty());
    }
    address.SetSlaveAddress(13);
    EXPECT_TRUE(address.IsDirty());
    // No SlaveAddress element at all is valid, unlike a damaged one: it removes the 13 set before,
    // so the getter throws again.
    address.Parse(document(u""));
    EXPECT_THROW(address.GetSlaveAddress(), CBaseException);
}
