#pragma once

#include "interfaces/ParameterAccess.h"

#include <cstdint>
#include <utility>

enum class CommandKind
{
    Upload,
    Download,
    ManageEditSession,
    Print,
    RunMethod,
    CloseConnection,
    PublishDataSet,
    ApplyOnlineParameters,
    RefreshCustomView,
    RunTestMethod,
};

/// Something that an instance does on its worker thread, as it talks to the device. The kind says which members count.
struct CommandRequest
{
    explicit CommandRequest(CommandKind commandKind, Text commandText = {})
        : kind(commandKind), text(std::move(commandText))
    {
    }
    virtual ~CommandRequest() = default;

    CommandKind kind;
    /// The invoke id, the text of the edit action, the name of the method, or a number.
    Text text;

    std::int32_t dataSetCode = 0;
    EditSessionAction action = EditSessionAction::CheckConsistency;
    /// Who asked for the parameter, and may cancel it.
    Text requester;
    /// The control that gets the pages of the method.
    Text controlKey;
};

// What `CWorkerQueue::RemoveIf` is to remove.

struct CFlushPredicate
{
    template <typename Item>
    bool operator()(const Item&) const
    {
        return true;
    }
};

/// Matches the edit actions of one kind: those of one requester, or all.
class CManageEditSessionPredicate
{
public:
    CManageEditSessionPredicate(EditSessionAction action, Text requester, bool all)
        : m_action(action), m_requester(std::move(requester)), m_all(all)
    {
    }
    bool operator()(const CommandRequest& request) const
    {
        return request.kind == CommandKind::ManageEditSession && request.action == m_action &&
               (m_all || request.requester == m_requester);
    }

private:
    EditSessionAction m_action;
    Text m_requester;
    bool m_all;
};
