#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/CommunicationErrorXml.h"

#include <gtest/gtest.h>

TEST(CommunicationErrorXmlTests, WritesOnlyWhatIsKnown)
{
    const auto load = [](std::u16string_view xml) { return Xml::Parse(xml).document.DocumentElement(); };
    EXPECT_EQ(load(CreateCommunicationErrorXml(Fdt::CommunicationError::NoConnection, u"T")).ToXml(),
              load(u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:CommunicationError "
                   u"communicationError='noConnection' tag='T'/></FDT>")
                  .ToXml());
    EXPECT_EQ(
        load(CreateCommunicationErrorXml(Fdt::CommunicationError::Abort, u"", u"5", u"lost", u"x-schema:Hart.xml"))
            .ToXml(),
        load(u"<FDT xmlns='x-schema:Hart.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:CommunicationError "
             u"communicationError='abort' tag='' errorCode='5' descriptor='lost'/></FDT>")
            .ToXml());
}

TEST(CommunicationErrorXmlTests, RecognisesItselfWhateverThePrefix)
{
    EXPECT_TRUE(IsCommunicationErrorXml(CreateCommunicationErrorXml(Fdt::CommunicationError::Abort, u"T")));
    EXPECT_TRUE(IsCommunicationErrorXml(u"<a><CommunicationError xmlns='x-schema:FDTDataTypesSchema.xml'/></a>"));
    EXPECT_FALSE(IsCommunicationErrorXml(u"<a><CommunicationError/></a>"));
    EXPECT_THROW(IsCommunicationErrorXml(u"<a>"), CBaseException);
}
