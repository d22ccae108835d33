#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Records changes for the audit trail. A transaction groups changes that belong together.
class IDtmAuditTrailEvents : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1479-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT OnStartTransaction(const Text& systemTag, VariantBool* accepted) = 0;
    virtual HRESULT OnAuditTrailEvent(const Text& systemTag, const Text& event) = 0;
    virtual HRESULT OnEndTransaction(const Text& systemTag, VariantBool* accepted) = 0;
};
