#include "positioner/parameters/ParameterTables.h"
#include "tests/runtime/InstalledTexts.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>

namespace {

/// Collects the keys that have no text.
class MissingTexts
{
public:
    void Check(std::u16string_view key, std::u16string_view name)
    {
        const std::u16string fullKey = ExpandKey(key, name);
        if (!fullKey.empty() && !InstalledTexts().HasText(fullKey))
            m_keys.insert(ToUtf8(fullKey));
    }

    void Check(const ParameterTable& table)
    {
        for (const auto& parameter : table) {
            Check(parameter.attributes.label, parameter.name);
            Check(parameter.attributes.help, parameter.name);
            Check(parameter.attributes.unit, parameter.name);
            for (const auto& value : parameter.attributes.values) {
                Check(value.description, parameter.name);
                Check(value.help, parameter.name);
            }
        }
    }

    void Check(std::span<const GroupDefinition> groups)
    {
        for (const auto& group : groups) {
            for (const auto& member : group.members) {
                Check(member.description, group.name);
                Check(member.help, group.name);
            }
        }
    }

    const std::set<std::string>& Keys() const { return m_keys; }

private:
    std::set<std::string> m_keys;
};

} // namespace

TEST(ParameterTextsTests, EveryKeyOfTheTablesHasAText)
{
    MissingTexts missing;
    missing.Check(standardHartParameters);
    for (const auto* table : deviceParameters)
        missing.Check(*table);
    missing.Check(collections);
    missing.Check(arrays);
    for (const auto& image : images)
        missing.Check(image.path, image.name);
    EXPECT_EQ(missing.Keys(), std::set<std::string>());
}

TEST(ParameterTextsTests, NamePicturesThatAreInstalled)
{
    const auto folder = GetModuleDirectory(&InstalledTexts());
    for (const auto* key : {u"DeviceImage_ImagePath", u"NE107_Icon_ImagePath_0", u"NE107_Icon_ImagePath_1",
                            u"NE107_Icon_ImagePath_2", u"NE107_Icon_ImagePath_3", u"NE107_Icon_ImagePath_4"}) {
        const std::filesystem::path picture = CombinePath(folder, InstalledTexts().GetText(key));
        EXPECT_TRUE(std::filesystem::is_regular_file(picture)) << picture;
    }
}
