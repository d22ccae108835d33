#pragma once

#include "core/CommandRequest.h"
#include "core/DataSetEdits.h"
#include "core/OnlineSession.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UserRoles.h"
#include "platform/text/Text.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

class CDeviceWorker;
class CMethodRuns;
class ICommunicationOptimizer;
class IUIService;

/// Serves `IParameterAccess`: answers from the data sets at once, and queues what needs the device.
class CParameterAccess
{
public:
    CParameterAccess(CDeviceWorker& worker, const CTransfers& transfers, CMethodRuns& methodRuns)
        : m_worker(worker), m_edits(worker, transfers), m_methodRuns(methodRuns)
    {
    }

    Text GetLayoutDescription(const Text& progId, DataSetCode dataSetCode);
    Text GetViewLayoutDescription(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId);
    Text GetViewDataByViewId(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId);
    Text GetViewData(DataSetCode dataSetCode, const Text& controls);
    Text GetParameterDescription(DataSetCode dataSetCode, std::int32_t parameterId);
    ParameterTypeClass GetParameterTypeClass(DataSetCode dataSetCode, std::int32_t parameterId);
    /// Returns why the value was refused, or an empty text when it was accepted.
    Text SetParameterValue(DataSetCode dataSetCode, std::int32_t parameterId, const Text& value);

    // These return whether the request was accepted.
    bool RequestParameterRead(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    bool RequestParameterWrite(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    /// Cancels the queued requests of one requester, or of all when `requester` is null.
    void CancelRequests(CommandRequest::Kind kind, const Text* requester);

    bool ManageEditSession(DataSetCode dataSetCode, EditSessionAction action, const Text& text);
    /// While this many requests are queued, further edit actions that need the worker are refused.
    void SetMaxRequestCount(std::uint32_t count) { m_maxRequestCount = count; }

    /// Returns nothing for a function that has no data set.
    static std::optional<DataSetCode> FindDataSetCode(const Text& functionCall);

private:
    IUIService& GetUIService();
    ICommunicationOptimizer& GetOptimizer();
    UserRoles GetUserRoles() const;

    bool QueueEditAction(DataSetCode dataSetCode, EditSessionAction action, const Text& text);
    bool QueueRead(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    bool QueueWrite(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId, bool first);
    void QueueConsistencyCheck(const Text& reason);
    bool QueueEditMethods(DataSetCode dataSetCode, std::function<void(COnlineSession&)> methods);

    void CommitDataSetEdit(DataSetCode dataSetCode);
    void ApplyParameterValue(const Text& applyData);
    void RefreshNavigation(DataSetCode dataSetCode);

    CDeviceWorker& m_worker;
    CDataSetEdits m_edits;
    CMethodRuns& m_methodRuns;
    std::uint32_t m_maxRequestCount = 20;
    /// Requests may outlive this object.
    const std::shared_ptr<CWaitingOrders> m_waitingOrders = std::make_shared<CWaitingOrders>();
};
