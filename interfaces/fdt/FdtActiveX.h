/*
 * Asks for a user interface to be opened or closed, and learns through `accepted` whether the
 * request was taken.
 */
#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Opens and closes the user interfaces of an instance.
class IFdtActiveX : public IUnknown
{
public:
    static constexpr Guid Iid = u"5959F485-2C51-4A55-80A7-DD3C45D8BAF2"_guid;

    virtual HRESULT OpenActiveXControlRequest(const Text& systemTag, const Text& functionCall,
                                              VariantBool* accepted) = 0;
    // This takes an invoke id, not the system tag used for opening.
    virtual HRESULT CloseActiveXControlRequest(const Text& invokeId, VariantBool* accepted) = 0;
};
