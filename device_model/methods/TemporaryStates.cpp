#include "device_model/methods/TemporaryStates.h"

#include <ranges>
#include <utility>

CommandStatus CTemporaryStates::Begin(std::int32_t command, std::int32_t transaction, const RestoringCommand& end)
{
    CommandEffect& effect = m_states.emplace_back(end).effect;
    return m_library.Send(command, transaction, effect);
}

bool CTemporaryStates::End() noexcept
{
    std::vector<RestoringCommand> commands;
    for (auto& [end, effect] : std::exchange(m_states, {}) | std::views::reverse) {
        if (!effect.isPossible)
            continue;
        end.restartCount = effect.restartCount;
        end.sign = m_sign;
        commands.push_back(end);
    }
    return commands.empty() || m_library.GetEnvironment().restorer.Restore(commands, m_warning);
}
