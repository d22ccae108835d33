/*
 * Stores the parameters one after another in a single byte vector. A map, built once from the
 * parameter tables, gives the place of each id, and an unknown id makes the lookup throw
 * `std::out_of_range`. Numbers are kept with the highest byte first. On top of the raw numbers,
 * values apply a parameter's offset and scale, and texts may be packed. Items of commands are
 * resolved by walking through arrays and collections, guided by numbers that may themselves be
 * stored here.
 */
#include "frame/positioner/DeviceMemory.h"

#include "positioner/parameters/ParameterTables.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <map>
#include <stdexcept>

namespace {

struct Place
{
    const ParameterDefinition* definition;
    std::size_t offset;
    std::size_t size;
};

// Four packed characters take three bytes, so a length of 32 needs 24. The length should be a
// multiple of four, as the division drops the rest.
std::size_t GetSize(const ParameterDefinition& definition)
{
    switch (definition.type) {
    case EValueType::PackedAscii:
        return definition.attributes.length / 4 * 3;
    case EValueType::Ascii:
        return definition.attributes.length;
    default:
        return GetValueTypeInfo(definition.type).size;
    }
}

/// Returns the place of each parameter. It is the same in all memories.
const std::map<std::int32_t, Place>& GetPlaces()
{
    static const auto places = [] {
        std::map<std::int32_t, Place> all;
        std::size_t end = 0;
        const auto add = [&](ParameterTable table) {
            for (const ParameterDefinition& definition : table) {
                const std::size_t size = GetSize(definition);
                // Ids must be unique. For a duplicate, `emplace` would keep the first place while
                // `end` still moved on, and the vector, sized from the map, would be too short.
                all.emplace(definition.id, Place{&definition, end, size});
                end += size;
            }
        };
        add(standardHartParameters);
        for (const ParameterTable* table : deviceParameters)
            add(*table);
        return all;
    }();
    return places;
}

const Place& GetPlace(std::int32_t id)
{
    return GetPlaces().at(id);
}

// An unknown group gives the same empty result as a group without members.
std::span<const GroupMember> GetMembers(std::int32_t groupId)
{
    for (const auto groups : {arrays, collections}) {
        const auto group = std::ranges::find(groups, groupId, &GroupDefinition::id);
        if (group != groups.end())
            return group->members;
    }
    return {};
}

const GroupMember* FindMember(std::int32_t groupId, std::int32_t number)
{
    const auto members = GetMembers(groupId);
    const auto member = std::ranges::find(members, number, &GroupMember::number);
    return member == members.end() ? nullptr : &*member;
}

// An enumeration without a default starts with its first listed value, because 0 may not be in the
// list.
double GetDefault(const ParameterDefinition& definition)
{
    const ParameterAttributes& attributes = definition.attributes;
    if (attributes.defaultValue)
        return *attributes.defaultValue;
    return IsEnumeration(definition.type) && !attributes.values.empty() ? attributes.values.front().value : 0;
}

// Keeps the lowest six bits: 'A' (0x41) becomes 0x01. A lower-case 'a' (0x61) would become 0x21,
// the same as '!'.
std::uint8_t Pack(char character)
{
    // Only upper-case letters, digits and signs from 0x20 to 0x5F can be packed.
    return static_cast<std::uint8_t>(character) & 0x3F;
}

} // namespace

DeviceMemory::DeviceMemory()
{
    // The vector needs its full size before the first value is set. The map is sorted by id, but
    // the offsets follow the tables, so the first id may lie anywhere.
    for (const auto& [id, place] : GetPlaces())
        m_bytes.resize(m_bytes.size() + place.size);

    // Dates get no default here and keep the zeros from `resize`.
    for (const auto& [id, place] : GetPlaces()) {
        const ValueClass valueClass = GetValueTypeInfo(place.definition->type).valueClass;
        if (valueClass == ValueClass::Text)
            SetText(id, "");
        else if (valueClass != ValueClass::Calendar)
            SetNumber(id, GetDefault(*place.definition));
    }
}

// The span looks into this memory. It shows later changes and must not outlive the object.
std::span<const std::uint8_t> DeviceMemory::GetBytes(std::int32_t id) const
{
    const Place& place = GetPlace(id);
    return std::span(m_bytes).subspan(place.offset, place.size);
}

void DeviceMemory::SetBytes(std::int32_t id, std::span<const std::uint8_t> bytes)
{
    const Place& place = GetPlace(id);
    if (bytes.size() != place.size)
        throw std::length_error("The value of a parameter has another size");
    std::ranges::copy(bytes, m_bytes.begin() + static_cast<std::ptrdiff_t>(place.offset));
}

// Returns the number without offset and scale. It collects at most four bytes; in a longer
// parameter, the first ones would be shifted out.
double DeviceMemory::GetNumber(std::int32_t id) const
{
    std::uint32_t bits = 0;
    for (const std::uint8_t byte : GetBytes(id))
        bits = bits << 8 | byte;

    const ValueTypeInfo& type = GetValueTypeInfo(GetDefinition(id).type);
    if (type.valueClass == ValueClass::Floating)
        return std::bit_cast<float>(bits);
    if (type.valueClass == ValueClass::Signed) {
        // Moves the sign bit to the top and back to extend it. The single byte 0xFE is shifted by
        // 24 bits and becomes -2.
        const int unusedBits = 32 - 8 * type.size;
        return static_cast<std::int32_t>(bits << unusedBits) >> unusedBits;
    }
    return bits;
}

// Numbers that aren't floating are rounded, with halves going away from zero. Nothing checks the
// range: 300 in a parameter of one byte is stored as 44.
void DeviceMemory::SetNumber(std::int32_t id, double value)
{
    const Place& place = GetPlace(id);
    const bool isFloating = GetValueTypeInfo(place.definition->type).valueClass == ValueClass::Floating;
    auto bits = isFloating ? std::bit_cast<std::uint32_t>(static_cast<float>(value))
                           : static_cast<std::uint32_t>(std::llround(value));
    for (std::size_t i = place.size; i > 0; --i) {
        m_bytes[place.offset + i - 1] = static_cast<std::uint8_t>(bits);
        bits >>= 8;
    }
}

// This changes the first byte, while `HasBits` tests the last. They are the same only in
// parameters of one byte, so use it for those.
void DeviceMemory::SetBits(std::int32_t id, std::uint8_t bits, bool isSet)
{
    std::uint8_t& byte = m_bytes[GetPlace(id).offset];
    byte = static_cast<std::uint8_t>(isSet ? byte | bits : byte & ~bits);
}

// With an offset of -50 and a scale of 0.1, the raw number 250 reads as 20.
double DeviceMemory::GetValue(std::int32_t id) const
{
    const ParameterAttributes& attributes = GetDefinition(id).attributes;
    return (GetNumber(id) + attributes.offset) * attributes.scale;
}

void DeviceMemory::SetValue(std::int32_t id, double value)
{
    const ParameterAttributes& attributes = GetDefinition(id).attributes;
    // This reverses `GetValue`, so the scale must not be 0. An integer parameter rounds the
    // result, and the value read back may differ slightly.
    SetNumber(id, value / attributes.scale - attributes.offset);
}

void DeviceMemory::SetText(std::int32_t id, std::string_view text)
{
    const ParameterDefinition& definition = GetDefinition(id);
    const bool isPacked = definition.type == EValueType::PackedAscii;
    std::string characters(text);
    // Packed texts are padded with spaces, because a zero character would be packed like '@'.
    characters.resize(definition.attributes.length, isPacked ? ' ' : '\0');

    std::vector<std::uint8_t> bytes;
    if (!isPacked)
        bytes.assign(characters.begin(), characters.end());
    // Four packed characters take three bytes.
    for (std::size_t i = 0; isPacked && i < characters.size(); i += 4) {
        // "ABCD" has the codes 1, 2, 3 and 4, which give the bytes 0x04, 0x20 and 0xC4. The loop
        // reads four characters at a time, so the length must be a multiple of four.
        std::uint32_t bits = 0;
        for (std::size_t j = 0; j < 4; ++j)
            bits = bits << 6 | Pack(characters[i + j]);
        for (const int shift : {16, 8, 0})
            bytes.push_back(static_cast<std::uint8_t>(bits >> shift));
    }
    SetBytes(id, bytes);
}

std::optional<std::int32_t> DeviceMemory::FindParameter(const CTransactionItem& item) const
{
    // A step holds either the member's number or the id of a parameter that contains it. In the
    // second case, the same item can stand for another parameter after a write.
    const auto follow = [this](std::int32_t groupId, IndexStep step) {
        return FindMember(groupId, step.isReference ? static_cast<std::int32_t>(GetNumber(step.value)) : step.value);
    };

    std::int32_t id = item.parameterId;
    for (const IndexStep step : std::span<const IndexStep>(item.path)) {
        const GroupMember* member = follow(id, step);
        // Such a member names another group and a step within it, so a second lookup is needed to
        // reach the parameter.
        if (member && member->step != NoStep)
            member = follow(member->parameterId, member->step);
        if (!member)
            return std::nullopt;
        id = member->parameterId;
    }
    return id;
}

const ParameterDefinition& DeviceMemory::GetDefinition(std::int32_t id)
{
    return *GetPlace(id).definition;
}

std::int32_t DeviceMemory::GetId(std::u16string_view name)
{
    // The name must match exactly. The search goes through the whole map, so keep the id if you
    // need it often.
    for (const auto& [id, place] : GetPlaces()) {
        if (place.definition->name == name)
            return id;
    }
    throw std::out_of_range("The device has no parameter of this name");
}

bool DeviceMemory::HasElement(std::int32_t arrayId, std::int32_t number)
{
    // A group without members accepts any number, and so does an unknown id.
    return GetMembers(arrayId).empty() || FindMember(arrayId, number);
}
