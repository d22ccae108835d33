#include "positioner/commands/ParameterCommands.h"

#include "positioner/ParameterIds.h"
#include "positioner/commands/CommandTables.h"
#include "positioner/parameters/ParameterTables.h"

#include <algorithm>
#include <optional>

namespace {

std::span<const GroupMember> FindMembers(std::int32_t groupId)
{
    for (const auto groups : {arrays, collections}) {
        const auto group = std::ranges::find(groups, groupId, &GroupDefinition::id);
        if (group != groups.end())
            return group->members;
    }
    return {};
}

/// Returns nothing when a step depends on a value, so that the path can lead to different parameters.
std::optional<std::int32_t> FollowFixedSteps(std::int32_t id, std::span<const IndexStep> steps)
{
    for (const IndexStep step : steps) {
        const auto members = FindMembers(id);
        const auto member = std::ranges::find(members, step.value, &GroupMember::number);
        if (step.isReference || member == members.end() || member->step != NoStep)
            return std::nullopt;
        id = member->parameterId;
    }
    return id;
}

/// Returns the parameter whose value selects what the item stands for, or 0 when there is none.
std::int32_t GetIndexParameter(const CTransactionItem& item)
{
    const std::span<const IndexStep> steps = item.path;
    return !steps.empty() && steps.front().isReference ? steps.front().value : 0;
}

/// Lists the parameters of one transaction.
class TransactionLister
{
public:
    TransactionLister(const CTransaction& transaction, CommandUse use, CCommandIdentifier identifier,
                      std::vector<ParameterCommand>& commands)
        : m_items(use == CommandUse::Read ? transaction.response : transaction.request)
        , m_direction(use == CommandUse::Read ? TransferDirection::Read : TransferDirection::Write)
        , m_identifier(std::move(identifier))
        , m_commands(commands)
    {
    }

    void Run()
    {
        for (const CTransactionItem& item : m_items) {
            if (item.constant || IsMereSelection(item.parameterId))
                continue;
            if (const std::int32_t index = GetIndexParameter(item))
                AddElements(item, index);
            else if (const auto id = FollowFixedSteps(item.parameterId, item.path))
                Add(*id, {0, 0});
        }
    }

private:
    /// Returns whether the parameter only selects others. That is so for an index that is sent with a written element,
    /// and for a code that names a device variable to read. The device doesn't store their values.
    bool IsMereSelection(std::int32_t id) const
    {
        if (m_direction == TransferDirection::Read)
            return id >= ParameterIds::device_variable_code_1 && id <= ParameterIds::device_variable_code_8;
        return std::ranges::count(m_items, id, GetIndexParameter) != 0;
    }

    void AddElements(const CTransactionItem& item, std::int32_t index)
    {
        const auto furtherSteps = std::span<const IndexStep>(item.path).subspan(1);
        for (const GroupMember& element : FindMembers(item.parameterId)) {
            if (const auto id = FollowFixedSteps(element.parameterId, furtherSteps))
                Add(*id, {index, element.number});
        }
    }

    void Add(std::int32_t id, ParameterPreset index)
    {
        m_identifier.index = index;
        m_commands.push_back({id, m_direction, m_identifier});
    }

    TransactionItems m_items;
    TransferDirection m_direction;
    CCommandIdentifier m_identifier;
    std::vector<ParameterCommand>& m_commands;
};

} // namespace

std::vector<ParameterCommand> ListParameterCommands()
{
    // The device sends its status with every answer.
    std::vector<ParameterCommand> commands = {{ParameterIds::device_status, TransferDirection::Read, {0, 0}}};
    for (const CommandTable* table : deviceCommands) {
        for (const auto& [command, uses] : *table) {
            for (std::int32_t i = 0; i < std::ssize(uses); ++i) {
                if (uses[i] != CommandUse::Action)
                    TransactionLister(command.transactions[i], uses[i], {command.number, i}, commands).Run();
            }
        }
    }
    return commands;
}
