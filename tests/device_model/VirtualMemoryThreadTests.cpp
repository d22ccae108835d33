#include "device_model/EnumParameter.h"
#include "device_model/UpdaterBase.h"
#include "tests/device_model/DataSetFixture.h"

#include <array>
#include <thread>

using enum EValueType;

namespace {

constexpr int rounds = 2000;

constexpr CPossibleEnumValue straight[] = {{0, u"open"}, {1, u"closed"}};
constexpr CPossibleEnumValue swapped[] = {{0, u"closed"}, {1, u"open"}};
constexpr EnumValues straightValues = straight;
constexpr EnumValues swappedValues = swapped;

constexpr ParameterDefinition number{1, u"number", UInt32};
constexpr ParameterDefinition choice{2, u"choice", Enum8, ParameterHandling::ReadWrite, {.values = straight}};
constexpr ParameterDefinition text{3, u"text", Ascii, ParameterHandling::ReadWrite, {.length = 32}};

/// Exchanges the names of the choices with every value of the number.
class ChoiceUpdater final : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;
    void Update() override
    {
        const bool isOdd = m_memory.GetPrimitiveParameter(1).GetValueWrapper().GetUInt32() % 2;
        static_cast<CEnumParameter*>(m_memory.GetParameter(2))->SetEnumValues(isOdd ? swappedValues : straightValues);
    }
};

} // namespace

using VirtualMemoryThreadTests = DataSetFixture;

TEST_F(VirtualMemoryThreadTests, EditsWhileResponsesArrive)
{
    factory.CreateParameter(number).AddUpdater(std::make_unique<ChoiceUpdater>(memory));
    const auto& choices = static_cast<CEnumParameter&>(factory.CreateParameter(choice));
    CPrimitiveParameter& name = factory.CreateParameter(text);
    // The user interface takes notifications from any thread; this recording one doesn't.
    memory.SetUIManager(nullptr);
    memory.BeginEdit();

    std::jthread device([&] {
        for (int i = 0; i < rounds; ++i) {
            const auto byte = static_cast<std::uint8_t>(i);
            memory.SetParameterRawValue(1, std::array{byte, byte, byte, byte});
        }
    });
    for (int i = 0; i < rounds; ++i) {
        name.SetFromEngineeringValue(i % 2 ? u"a text" : u"another text");
        EXPECT_EQ(choices.GetEnumValues().size(), 2u);
        const std::uint32_t value = memory.GetPrimitiveParameter(1).GetValueWrapper().GetUInt32();
        EXPECT_EQ(value % 0x01010101, 0u);
        i % 3 ? memory.CancelEdit() : memory.ApplyEdit();
        memory.GetImage(ImageView::Stored).ToHexString();
    }
    device.join();
    EXPECT_EQ(memory.GetPrimitiveParameter(1).GetRawValue().size(), 4u);
}
