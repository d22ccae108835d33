/*
 * Tests the loader with schemas and documents written to a temporary folder: parse errors,
 * validation, the schema cache, namespaces and external entities. The loader keeps its last error,
 * its cache and the switch for externals from call to call, so the order of steps within a test
 * matters. DetailsOf turns a failed call into the text of its details, which the tests then
 * compare.
 */
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/XMLLoader.h"
#include "tests/platform/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::StartsWith;

namespace {

// A schema is known by x-schema: and its bare file name, whatever folder it was found in.
constexpr std::u16string_view valves = u"x-schema:Valves.xml";
constexpr const char* valveSchema = "<Schema><ElementType name='valve' content='empty'/></Schema>";

/// Schema files as a frame installs them.
class XMLLoaderTests : public testing::Test
{
protected:
    void Write(const char* name, const char* content) const { m_folder.Write(name, content); }
    std::u16string Folder() const { return PathText(m_folder.Path()); }

    // Also insists on the code InvalidXml. If the call throws nothing, the returned text makes the
    // caller's comparison fail; exceptions of another type pass through.
    template <typename Call>
    static std::string DetailsOf(Call call)
    {
        try {
            call();
        } catch (const CBaseException& error) {
            EXPECT_EQ(error.GetCode(), ErrorCode::InvalidXml);
            return ToUtf8(error.GetDetails());
        }
        return "no error";
    }

    CXMLLoaderImpl m_loader;

private:
    const TemporaryFolder m_folder;
};

} // namespace

TEST_F(XMLLoaderTests, ReportsWhereATextIsBroken)
{
    const auto details = DetailsOf([&] { m_loader.LoadFromString(u"<a>\n<b></a>"); });
    EXPECT_THAT(details, StartsWith("Error #: "));
    EXPECT_THAT(details, testing::HasSubstr("\n Line #: 2\n LinePos #: "));
    EXPECT_THAT(details, testing::HasSubstr("\n Reason in File #: "));
    EXPECT_EQ(details, ToUtf8(m_loader.GetLastError()));

    // Validation::Off drops only the check against schemas; the text must still be well-formed.
    EXPECT_FALSE(m_loader.IsValid(u"broken", u"<a>", Validation::Off));
    EXPECT_TRUE(m_loader.IsValid(u"whole", u"<a/>", Validation::On));
    EXPECT_THAT(DetailsOf([&] { m_loader.Validate(u"broken", u"<a>", Validation::Off); }),
                StartsWith("XML validation at -->broken<-- failed!\nError #: "));

    EXPECT_THAT(DetailsOf([&] { m_loader.LoadFromFile(Folder() + u"\\missing.xml", Validation::Off); }),
                testing::HasSubstr("missing.xml"));
    m_loader.Reset();
    EXPECT_EQ(m_loader.GetLastError(), u"");
}

TEST_F(XMLLoaderTests, ChecksDocumentsAgainstTheSchemasOfAFolder)
{
    Write("Valves.xml", valveSchema);
    Write("more/Pumps.XML", "<Schema><ElementType name='pump'/></Schema>");
    Write("more/Notes.txt", valveSchema);
    Write("Broken.xml", "<Schema>");
    Write(".old/Tanks.xml", valveSchema);
    Write("\xFC.xml", valveSchema); // A name from a system that had no UTF-8.
    const std::u16string_view pump = u"<valve xmlns='x-schema:Valves.xml'><pump/></valve>";
    // With no schema to hold it against, the document passes even though validation is on.
    EXPECT_TRUE(m_loader.IsValid(u"no schemas yet", pump, Validation::On));

    // True means that at least one schema was new. The broken file does not spoil the result, and
    // the second run finds nothing to add.
    EXPECT_TRUE(m_loader.AddSchemasFromFolder(Folder(), true));
    EXPECT_FALSE(m_loader.AddSchemasFromFolder(Folder(), true));
    // The schema declares the content of valve as empty, so the pump inside is refused.
    EXPECT_FALSE(m_loader.IsValid(u"a pump in a valve", pump, Validation::On));
    EXPECT_TRUE(m_loader.IsValid(u"not asked", pump, Validation::Off));
    EXPECT_TRUE(m_loader.IsValid(u"no namespace", u"<pump/>", Validation::On));

    const auto schemas = m_loader.GetSchemaCache();
    EXPECT_TRUE(schemas->Contains(valves));
    EXPECT_TRUE(schemas->Contains(u"x-schema:Pumps.XML"));
    // Notes has the wrong extension, Broken is not well-formed, and Tanks lies in a folder whose
    // name starts with a dot. The extension in capitals of Pumps.XML is accepted.
    for (const auto* uri : {u"x-schema:Notes.txt", u"x-schema:Broken.xml", u"x-schema:Tanks.xml"})
        EXPECT_FALSE(schemas->Contains(uri));
}

TEST_F(XMLLoaderTests, AddsSchemasByName)
{
    Write("Valves.xml", valveSchema);
    // The folder may end in a separator or not. A missing file is skipped as long as another one
    // is added.
    EXPECT_TRUE(m_loader.AddSchemas(Folder() + u"\\", {u"Missing.xml", u"Valves.xml"}));
    EXPECT_FALSE(m_loader.AddSchemas(Folder(), {u"Missing.xml", u"Valves.xml"}));
    m_loader.Reset();
    EXPECT_FALSE(m_loader.GetSchemaCache());

    const auto schemas = std::make_shared<Xml::SchemaCache>();
    // The loader fills the cache it was given instead of a copy, so the new schema shows up
    // through the caller's pointer.
    m_loader.SetSchemaCache(schemas);
    EXPECT_TRUE(m_loader.AddSchemas(Folder(), {u"Valves.xml"}));
    EXPECT_TRUE(schemas->Contains(valves));
}

TEST_F(XMLLoaderTests, FindsTheNamespaceOfADocument)
{
    const auto document = m_loader.LoadFromString(u"<a><b xmlns='x-schema:Valves.xml'/></a>");
    // The namespace counts wherever it occurs; here only the inner element has it, not the root.
    m_loader.CheckNamespace(document, valves);
    EXPECT_EQ(DetailsOf([&] { m_loader.CheckNamespace(document, u"x-schema:Pumps.xml"); }), "x-schema:Pumps.xml");
    EXPECT_THROW(m_loader.CheckNamespace({}, valves), ComError);
}

TEST_F(XMLLoaderTests, BindsThePrefixesOfQueries)
{
    CNamespaceManager namespaces;
    namespaces.AddNamespace(u"v", valves);
    const auto document =
        m_loader.LoadFromString(u"<a xmlns='x-schema:Valves.xml'><b/></a>", Validation::Off, namespaces);
    EXPECT_EQ(document.SelectionNamespaces(), u"xmlns:v='x-schema:Valves.xml' ");
    // XPath has no default namespace, so the elements are found only through the prefix bound
    // here, although the document itself uses none.
    EXPECT_TRUE(document.SelectSingleNode(u"/v:a/v:b"));

    const auto common = m_loader.LoadFromString(u"<a/>", Validation::Off, CFdtCommonNamespaceManager());
    EXPECT_THAT(ToUtf8(common.SelectionNamespaces()),
                StartsWith("xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:dtmInfo='"));
}

TEST_F(XMLLoaderTests, ReadsOtherFilesOnlyWhenToldTo)
{
    Write("texts.xml", "<text/>");
    Write("main.xml", "<!DOCTYPE a [<!ENTITY texts SYSTEM 'texts.xml'>]><a>&texts;</a>");
    Write("more/main.xml", "<!DOCTYPE a [<!ENTITY texts SYSTEM '../texts.xml'>]><a>&texts;</a>");
    const auto load = [&](std::u16string_view name, Validation validation) {
        return m_loader.LoadFromFile(Folder().append(name), validation);
    };

    // Externals are off until asked for, and an entity that cannot be read fails the load instead
    // of leaving a gap.
    EXPECT_THROW(load(u"/main.xml", Validation::Off), CBaseException);
    m_loader.SetResolveExternals(true);
    EXPECT_TRUE(load(u"/main.xml", Validation::Off).SelectSingleNode(u"/a/text"));
    // Even with externals on, the entity may not lead out of the document's own folder through
    // '..'.
    EXPECT_THROW(load(u"/more/main.xml", Validation::Off), CBaseException);
    EXPECT_THROW(load(u"/main.xml", Validation::On), CBaseException);
}
