#pragma once

#include "framework/DTMParameterDocument.h"
#include "platform/com/ComPtr.h"
#include "platform/text/Text.h"

class CBusInformation;
class IContainerServices;
class IDtmParameter;

/// Gives access to another instance of the frame by its system tag. The instance is requested from the frame when it is
/// first needed, and released when the proxy is destroyed.
class CDTMProxy
{
public:
    /// The services must outlive the proxy.
    CDTMProxy(IContainerServices& container, Text systemTag);
    ~CDTMProxy();
    CDTMProxy(const CDTMProxy&) = delete;
    CDTMProxy& operator=(const CDTMProxy&) = delete;

    const Text& GetSystemTag() const { return m_systemTag; }

    /// Throws DtmNotInTopology when the frame doesn't know the instance.
    ComPtr<IUnknown> LoadDTM();
    CDTMParameterDocument GetParameterDocument();
    /// Throws ParametersNotAccepted when the instance refuses the document.
    void SetParameterDocument(const CDTMParameterDocument& document);
    /// Also throws ParametersNotAccepted when the instance keeps another address.
    void SetBusInformation(const CBusInformation& busInformation);

private:
    ComPtr<IDtmParameter> GetParameterAccess();

    IContainerServices& m_container;
    const Text m_systemTag;
    ComPtr<IUnknown> m_dtm;
};
