/*
 * Carries changes of parameters and data set locks to an instance, in the opposite direction to
 * `IDtmEvents`.
 */
#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Receives the events of the frame.
class IFdtEvents : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1478-387B-11D4-86E1-00E0987270B9"_guid;

    // This gives no details of the change, unlike `OnParameterChanged`.
    virtual HRESULT OnChildParameterChanged(const Text& systemTag) = 0;
    virtual HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) = 0;
    virtual HRESULT OnLockDataSet(const Text& systemTag, const Text& userName) = 0;
    // Unlike `OnLockDataSet`, this hands back a result.
    virtual HRESULT OnUnlockDataSet(const Text& systemTag, const Text& userName, VariantBool* result) = 0;
};
