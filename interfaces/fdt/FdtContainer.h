#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Represents the frame as the owner of an instance. It knows the schemas, and locks and stores the data set.
class IFdtContainer : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1487-387B-11D4-86E1-00E0987270B9"_guid;

    /// Returns the folder with the schemas of all documents.
    virtual HRESULT GetXMLSchemaPath(Text* path) = 0;
    virtual HRESULT LockDataSet(const Text& systemTag, VariantBool* locked) = 0;
    virtual HRESULT UnlockDataSet(const Text& systemTag, VariantBool* unlocked) = 0;
    virtual HRESULT SaveRequest(const Text& systemTag, VariantBool* accepted) = 0;
};
