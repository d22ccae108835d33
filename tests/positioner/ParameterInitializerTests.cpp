#include "device_model/ImageParameter.h"
#include "device_model/ParameterPath.h"
#include "device_model/PrimitiveParameter.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/parameters/ParameterTables.h"
#include "tests/device_model/DataSetFixture.h"

#include <numeric>
#include <ranges>

namespace {

class ParameterInitializerTests : public DataSetFixture
{
protected:
    ParameterInitializerTests() { CHARTParameterInitializer(memory, &services).Initialize(); }

    std::size_t CountNotifyingParameters()
    {
        TakeNotifications();
        for (const auto id : memory.GetRegisteredParameterIds()) {
            if (auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory.FindParameter(id)))
                parameter->SetVisible(true);
        }
        return TakeNotifications().size();
    }

    std::u16string Show(std::int32_t id) const { return memory.GetPrimitiveParameter(id).GetEngineeringValue(); }
};

std::size_t CountMembers(std::span<const GroupDefinition> groups)
{
    return std::transform_reduce(groups.begin(), groups.end(), std::size_t{0}, std::plus(),
                                 [](const GroupDefinition& group) { return group.members.size(); });
}

} // namespace

// Stored instances hold bare bytes: a parameter that moves makes all that follow it unreadable.
TEST_F(ParameterInitializerTests, KeepsTheLayoutOfStoredInstances)
{
    std::vector<std::int32_t> expectedIds = {1, 2, 0};
    for (const auto& [first, last] : {std::pair{4, 384},
                                      {800, 803},
                                      {386, 392},
                                      {810, 829},
                                      {395, 767},
                                      {41000, 41021},
                                      {46000, 46021},
                                      {50000, 50001},
                                      {60000, 60001}}) {
        for (auto id = first; id <= last; ++id)
            expectedIds.push_back(id);
    }
    EXPECT_EQ(memory.GetRegisteredParameterIds(), expectedIds);

    std::map<std::int32_t, std::size_t> offsets;
    std::size_t end = 0;
    for (const auto id : expectedIds) {
        offsets[id] = end;
        if (memory.FindParameter(id)->GetKind() == ParameterKind::Primitive)
            end += memory.FindParameter(id)->GetSize();
    }
    const std::pair<std::int32_t, std::size_t> anchors[] = {
        {1, 0},      {2, 1},      {0, 7},      {4, 8},      {90, 220},   {91, 223},   {139, 271},  {140, 272},
        {203, 483},  {204, 484},  {237, 572},  {238, 652},  {253, 682},  {254, 686},  {306, 788},  {307, 789},
        {335, 823},  {336, 824},  {346, 834},  {347, 835},  {382, 975},  {383, 979},  {803, 984},  {829, 1036},
        {395, 1038}, {396, 1039}, {437, 1234}, {438, 1236}, {444, 1242}, {651, 1449}, {652, 1450}, {659, 1457},
        {685, 1484}, {686, 1485}, {709, 1513}, {733, 1610}, {734, 1613}, {750, 1629}, {751, 1630}, {767, 1690},
    };
    for (const auto& [id, offset] : anchors)
        EXPECT_EQ(offsets[id], offset) << id;
    EXPECT_EQ(end - offsets[709], 193U);
    EXPECT_EQ(end, 1706U);
    EXPECT_EQ(memory.GetImage(ImageView::Stored).GetSize(), end);
}

TEST_F(ParameterInitializerTests, HasAllRowsOfTheTables)
{
    const std::pair<std::int32_t, std::size_t> codeTableSizes[] = {{654, 174}, {655, 14}, {656, 47},
                                                                   {657, 7},   {658, 6},  {659, 288}};
    for (const auto& [id, size] : codeTableSizes)
        EXPECT_EQ(memory.GetPrimitiveParameter(id).GetAttributes().values.size(), size) << id;

    const auto isStatusEntry = [](const ParameterDefinition& row) {
        return row.name.starts_with(u"statusmap_variable_") && row.attributes.values.size() == 6;
    };
    EXPECT_EQ(std::ranges::count_if(statusMap, isStatusEntry), 208);
    EXPECT_EQ(CountMembers(collections), 136U);
    EXPECT_EQ(CountMembers(arrays), 465U);
    EXPECT_EQ(CountNotifyingParameters(), 784U);
}

TEST_F(ParameterInitializerTests, StartsWithTheDefaultValues)
{
    const std::pair<std::int32_t, std::u16string_view> cases[] = {
        {210, u"100.0"}, // a raw value, not one to be scaled
        {204, u"0"},     // below its range
        {80, u"57"},     // the first choice, not the smallest
        {444, u"6"},     {654, u"32"},    {705, u"21843"}, {688, u"8"}, {696, u"0"},
        {712, u"7"},     {399, u"100.0"}, {420, u"-10"},   {400, u"3"}, {417, u"1"},
    };
    for (const auto& [id, text] : cases)
        EXPECT_EQ(Show(id), text) << id;
}

TEST_F(ParameterInitializerTests, LeadsFromDynamicVariablesToDeviceVariables)
{
    const IndexPath primaryValue = {0, 36, 0};
    EXPECT_EQ(ResolveParameterPath(memory, 46021, primaryValue)->GetName(), u"vApValue");
    memory.GetPrimitiveParameter(762).GetValueWrapper().SetUInt8(2);
    EXPECT_EQ(ResolveParameterPath(memory, 46021, primaryValue)->GetName(), u"vMv");
}

TEST_F(ParameterInitializerTests, ShowsTheTemperatureInItsChosenUnit)
{
    auto& temperature = memory.GetPrimitiveParameter(67);
    const auto celsius = temperature.GetUnit();
    memory.GetPrimitiveParameter(68).GetValueWrapper().SetUInt8(33);
    EXPECT_NE(temperature.GetUnit(), celsius);
}
