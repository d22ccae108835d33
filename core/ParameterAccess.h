#pragma once

#include "core/CommandRequest.h"
#include "core/DataSetEdits.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UserRoles.h"
#include "platform/text/Text.h"

#include <cstdint>
#include <functional>
#include <optional>

class CDeviceWorker;
class COnlineSession;
class ICommunicationOptimizer;
class IUIService;

/// Serves `IParameterAccess`: answers from the data sets at once, and queues what needs the device.
class CParameterAccess
{
public:
    explicit CParameterAccess(CDeviceWorker& worker) : m_worker(worker), m_edits(worker) {}

    Text GetLayoutDescription(const Text& progId, std::int32_t dataSetCode);
    Text GetViewLayoutDescription(const Text& progId, std::int32_t dataSetCode, std::int32_t viewId);
    Text GetViewDataByViewId(const Text& progId, std::int32_t dataSetCode, std::int32_t viewId);
    Text GetViewData(std::int32_t dataSetCode, const Text& controls);
    Text GetParameterDescription(std::int32_t dataSetCode, std::int32_t parameterId);
    ParameterTypeClass GetParameterTypeClass(std::int32_t dataSetCode, std::int32_t parameterId);
    /// Answers why the value was refused; empty when it was taken.
    Text SetParameterValue(std::int32_t dataSetCode, std::int32_t parameterId, const Text& value);

    // These answer whether the request was accepted.
    bool RequestParameterRead(std::int32_t dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    bool RequestParameterWrite(std::int32_t dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    /// Reads or writes of one requester, or of all.
    void CancelRequests(CommandRequest::Kind kind, const Text* requester);

    bool ManageEditSession(std::int32_t dataSetCode, EditSessionAction action, const Text& text);
    /// While so many requests wait, edit actions that need the device are refused.
    void SetMaxRequestCount(std::uint32_t count) { m_maxRequestCount = count; }

    /// Nothing for a function without data set.
    static std::optional<std::int32_t> FindDataSetCode(const Text& functionCall);

private:
    IUIService& GetUIService();
    ICommunicationOptimizer& GetOptimizer();
    UserRoles GetUserRoles() const;

    bool QueueEditAction(std::int32_t dataSetCode, EditSessionAction action, const Text& text);
    bool QueueRead(std::int32_t dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    bool QueueWrite(std::int32_t dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    void QueueConsistencyCheck();
    bool QueueEditMethods(std::int32_t dataSetCode, std::function<void(COnlineSession&)> methods);

    void CommitDataSetEdit(std::int32_t dataSetCode);
    void ApplyParameterValue(const Text& applyData);
    void RefreshNavigation(std::int32_t dataSetCode);

    CDeviceWorker& m_worker;
    CDataSetEdits m_edits;
    std::uint32_t m_maxRequestCount = 20;
};
