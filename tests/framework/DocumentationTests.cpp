#include "framework/Documentation.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"

#include <gtest/gtest.h>

TEST(DocumentationTests, HoldsListsBeforeVariables)
{
    CDocumentation documentation;
    EXPECT_EQ(documentation.GetXML(), u"");
    EXPECT_THROW(documentation.PushVariableList(u""), CBaseException);
    EXPECT_THROW(documentation.AddDocumentVariable(u"", u"", {}), CBaseException);

    documentation.Initialize(u"Valve", {.name = u"ZV", .vendor = u"V", .version = u"1", .date = u"D"}, u"FV-101");
    documentation.AddDocumentVariable(u"a", u"1", {});
    documentation.AddRange(u"0", u"");
    documentation.AddRange(u"", u"");
    documentation.AddUnit(u"%");
    documentation.AddUnit(u"");
    documentation.PushVariableList(u"list");
    EXPECT_THROW(documentation.AddUnit(u"%"), CBaseException);
    documentation.AddDocumentVariable(u"b", u"2", Fdt::StatusFlag::Error);
    documentation.PushVariableList(u"inner");
    documentation.PopVariableList();
    documentation.PopVariableList();
    documentation.PopVariableList();
    documentation.AddGraphicDocumentVariable(u"c", u"c.png");
    EXPECT_EQ(ToUtf8(documentation.GetXML()),
              "<?xml version=\"1.0\"?>\r\n"
              "<FDT xmlns=\"x-schema:DTMDocumentationSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" "
              "xmlns:dtmInfo=\"x-schema:DTMInformationSchema.xml\" title=\"Valve\">"
              "<fdt:VersionInformation name=\"ZV\" vendor=\"V\" version=\"1\" date=\"D\"/>"
              "<DocumentVariables fdt:name=\"FV-101\">"
              "<DocumentVariables fdt:name=\"list\"><DocumentVariables fdt:name=\"inner\"/>"
              "<DocumentVariable fdt:name=\"b\" fdt:display=\"2\" fdt:statusFlag=\"error\"/></DocumentVariables>"
              "<DocumentVariable fdt:name=\"a\" fdt:display=\"1\">"
              "<fdt:Unit><fdt:EnumeratorVariable><fdt:Variable><fdt:EnumeratorEntry index=\"1\" name=\"%\"/>"
              "</fdt:Variable></fdt:EnumeratorVariable></fdt:Unit>"
              "<fdt:Ranges><fdt:Range><fdt:LowerRange><fdt:NumberData number=\"0\"/></fdt:LowerRange>"
              "<fdt:UpperRange><fdt:NumberData number=\"\"/></fdt:UpperRange></fdt:Range></fdt:Ranges>"
              "</DocumentVariable><GraphicReference title=\"c\" path=\"c.png\"/></DocumentVariables></FDT>\r\n");
}
