#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

class IFdtCommunication;
class IFdtContainer;

/// Guides an instance from its first call to its release. A refused call returns S_OK, with VARIANT_FALSE as its
/// result.
class IDtm : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1481-387B-11D4-86E1-00E0987270B9"_guid;
    /// Classes of instances are registered in this category.
    static constexpr Guid Category = u"036D1490-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT Environment(const Text& systemTag, IFdtContainer* container, VariantBool* result) = 0;
    virtual HRESULT InitNew(const Text& deviceType, VariantBool* result) = 0;
    virtual HRESULT Config(const Text& userInformation, VariantBool* result) = 0;
    virtual HRESULT SetCommunication(IFdtCommunication* communication, VariantBool* result) = 0;
    virtual HRESULT PrepareToRelease(VariantBool* result) = 0;
    virtual HRESULT PrepareToReleaseCommunication(VariantBool* result) = 0;
    virtual HRESULT ReleaseCommunication(VariantBool* result) = 0;
    virtual HRESULT PrepareToDelete(VariantBool* result) = 0;
    virtual HRESULT SetLanguage(std::int32_t languageId, VariantBool* result) = 0;
    virtual HRESULT GetFunctions(const Text& operationPhase, Text* functions) = 0;
    virtual HRESULT InvokeFunctionRequest(const Text& invokeId, const Text& functionCall, VariantBool* result) = 0;
    virtual HRESULT PrivateDialogEnabled(VariantBool enabled, VariantBool* result) = 0;
};
