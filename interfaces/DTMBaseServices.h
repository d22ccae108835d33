#pragma once

#include "platform/com/Unknown.h"
#include "platform/com/Variant.h"
#include "platform/text/Text.h"

class IDtmActiveXControl;

/// Offers what every user interface needs from its instance. It can be called in every state.
class IDTMBaseServices : public IUnknown
{
public:
    static constexpr Guid Iid = u"70EBB744-50D3-41DE-A132-2E4A967D6B4A"_guid;

    /// Asks the frame to close the control, after this call has returned.
    virtual HRESULT CloseRequest(const Text& invokeId) = 0;
    virtual HRESULT GetText(const Text& key, Text* text) = 0;
    virtual HRESULT LockDataSet(VariantBool* locked) = 0;
    virtual HRESULT UnlockDataSet(VariantBool* unlocked) = 0;
    virtual HRESULT GetVersionInfo(Text* versionInformation) = 0;
    virtual HRESULT GetDTMInfo(Text* information) = 0;
    virtual HRESULT GetProperty(const Text& name, Variant* value) = 0;
    virtual HRESULT SetProperty(const Text& name, const Variant& value, VariantBool* accepted) = 0;
    virtual HRESULT RegisterActiveXControl(const Text& key, const Text& invokeId, IDtmActiveXControl* control,
                                           VariantBool lockDataSet, VariantBool* registered) = 0;
    virtual HRESULT UnregisterActiveXControl(const Text& invokeId, VariantBool unlockDataSet, VariantBool* done) = 0;
};
