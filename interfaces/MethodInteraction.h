#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Runs the methods of the device and passes the user's answers to them.
class IMethodInteraction : public IUnknown
{
public:
    static constexpr Guid Iid = u"71CBCEDA-2813-4B89-A42A-5C6A45A381AF"_guid;

    /// `controlKey` is the ProgID of the control that gets the method's pages.
    virtual HRESULT RunMethod(const Text& controlKey, const Text& methodName, VariantBool* started) = 0;
    virtual HRESULT CancelMethod(VariantBool* done) = 0;
    virtual HRESULT SetMethodResponse(const Text& response, VariantBool* done) = 0;
};
