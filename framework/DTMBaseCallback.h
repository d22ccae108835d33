#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/com/Guid.h"
#include "platform/com/Variant.h"
#include "platform/text/Text.h"

#include <cstdint>

class CDeviceType;
class CDTMInformationDocument;
class CDTMParameterDocument;

namespace Xml {
class Document;
}

enum class StatusChange : std::int32_t
{
    State = 1,
    BeginImport = 2,
    EndImport = 3,
    BeginExport = 4,
    EndExport = 5,
    StatusText = 6,
};

enum class CommunicationRelease
{
    Refused,
    Done,
    /// The concrete DTM tells the frame itself when it is done.
    Deferred,
};

enum class FunctionResult
{
    Failed,
    Succeeded,
    /// The concrete DTM reports the end to the frame itself.
    Deferred,
};

/// The generic DTM asks the concrete one for everything that depends on the device.
///
/// A concrete DTM overrides what it needs. It refuses a call by its result or an exception. All are called on the
/// frame's thread, except `Callback_GetTag`. That is called on any thread and under a lock, so it must not call other
/// objects.
class IDTMBaseCallback
{
public:
    virtual ~IDTMBaseCallback() = default;

    /// This is called first.
    virtual void Callback_InitializeLogging() {}
    virtual void Callback_SetLanguage(const Text&) {}
    virtual Text Callback_GetTag() const { return u"_tag_not_available"; }
    virtual Text Callback_GetVersionInfo() const { return u""; }
    virtual Guid Callback_GetClassID() const { return {}; }

    virtual bool Callback_IsDeviceTypeSupported(const CDeviceType&) { return false; }
    /// Replaces the stored description of a supported device type by the driver's own. It is called when the stored one
    /// is damaged.
    virtual void Callback_RenewDeviceType(CDeviceType&) {}
    /// This is also called for a stored instance, before its data are read.
    virtual void Callback_InitNew(const CDeviceType&) {}
    virtual bool Callback_SetCommunication() { return true; }
    virtual CommunicationRelease Callback_PrepareToReleaseCommunication() { return CommunicationRelease::Done; }
    virtual bool Callback_ReleaseCommunication() { return true; }
    /// This is the last chance to refuse the release. User interfaces may still be open and store what the user has
    /// changed.
    virtual bool Callback_PrepareToRelease() { return true; }
    /// This is called when the user interfaces have been closed. The instance ends then.
    virtual void Callback_Release() {}
    virtual bool Callback_PrepareToDelete() { return true; }
    /// This is always called for the steps of storing and loading. A new state or status text is reported only on
    /// request (`CDTMStatusImpl::TellOwner`), on the thread that set it.
    virtual void Callback_OnStatusChanged(StatusChange) {}

    /// Returns the whole information document. When it is empty, `Callback_FillInformationDocument` is called to write
    /// it.
    virtual Text Callback_GetInformation() { return u""; }
    virtual void Callback_FillInformationDocument(CDTMInformationDocument&) {}
    virtual void Callback_FillParameterDocument(CDTMParameterDocument&) {}
    /// Returns whether the document has changed the instance.
    virtual bool Callback_SetParameterDocument(CDTMParameterDocument&) { return false; }
    virtual Text Callback_GetDeviceIdentificationInformation(const CDeviceType&, const Text& /*protocolId*/)
    {
        return u"";
    }

    virtual FunctionResult Callback_InvokeFunction(std::int32_t /*functionId*/, const Text& /*invokeId*/)
    {
        return FunctionResult::Failed;
    }
    /// Marks functions in the functions document as enabled or not.
    virtual void Callback_UpdateFunctionStatus(Xml::Document&, Fdt::OperationPhase) {}

    virtual Variant Callback_GetItem(const Text& /*name*/) { return {}; }
    virtual bool Callback_SetItem(const Text& /*name*/, const Variant& /*value*/) { return true; }
    virtual void Callback_OnChildParameterChanged(const Text& /*systemTag*/) {}
};
