#include "framework/BusInformation.h"
#include "framework/SlaveAddressInfo.h"
#include "interfaces/FdtProtocols.h"

#include <gtest/gtest.h>

TEST(BusInformationTests, KnowsItsPlaceByProtocol)
{
    EXPECT_EQ(CreateBusInformation(u"FF"), nullptr);
    const auto bus = CreateBusInformation(u"036d1499-387b-11d4-86e1-00e0987270b9");
    const auto parse = [&](std::u16string_view address, std::u16string_view configuration) {
        bus->Parse(u"<p:BusInformation xmlns:p='x-schema:DTMParameterSchema.xml'><p:MasterSlaveBus busAddress='" +
                   std::u16string(address) + u"' busMasterConfigurationPart='" + std::u16string(configuration) +
                   u"'/></p:BusInformation>");
    };
    parse(u"7", u"0A");
    const auto copy = bus->Clone();
    EXPECT_TRUE(copy->IsEqual(*bus));
    copy->ReadFromXML(bus->WriteToXML());
    EXPECT_TRUE(copy->IsEqual(*bus));
    parse(u"007", u"0A");
    EXPECT_TRUE(copy->IsEqual(*bus));
    EXPECT_EQ(bus->WriteToXML(), copy->WriteToXML());
    EXPECT_EQ(bus->GetBusAddress(), 7);
    parse(u"7", u"0B");
    EXPECT_FALSE(copy->IsEqual(*bus));
    parse(u"8", u"0A");
    EXPECT_FALSE(copy->IsEqual(*bus));
    EXPECT_FALSE(CSlaveAddressInfo().IsEqual(*CreateBusInformation(Fdt::ProfibusProtocol)));
}

TEST(BusInformationTests, CopiesTheFormsThatOthersRegister)
{
    static constexpr CBusInformation::Form form = {u"rack", u"Rack", u"slot", u""};
    auto prototype = std::make_unique<CBusInformation>(form);
    prototype->Parse(u"<BusInformation xmlns='x-schema:DTMParameterSchema.xml'><Rack slot='4'/></BusInformation>");
    const std::u16string expected = prototype->WriteToXML();
    GetUserDefinedBusInfos().Register(form.protocolId, std::move(prototype));
    const auto created = CreateBusInformation(u"rack");
    ASSERT_NE(created, nullptr);
    EXPECT_EQ(created->WriteToXML(), expected);
    EXPECT_EQ(CreateBusInformation(u"RACK"), nullptr);
}
