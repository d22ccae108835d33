/*
 * Reaches another instance through the frame and reads or replaces its parameter document as a
 * whole. Each access goes through LoadDTM, which keeps the instance after the first success, so
 * later calls reuse it until the destructor hands it back.
 */
#include "framework/channels/DTMProxy.h"

#include "framework/BusInformation.h"
#include "interfaces/ContainerServices.h"
#include "interfaces/fdt/DtmParameter.h"
#include "runtime/BaseException.h"

#include <utility>

namespace {

/// This path selects the whole document.
constexpr std::u16string_view parameterPath = u"FDT";

} // namespace

CDTMProxy::CDTMProxy(IContainerServices& container, Text systemTag)
    : m_container(container), m_systemTag(std::move(systemTag))
{
}

CDTMProxy::~CDTMProxy()
{
    // A proxy that never obtained the instance has nothing to release, which keeps requests and
    // releases paired.
    if (m_dtm)
        m_container.ReleaseDTMForSystemTag(m_systemTag);
}

ComPtr<IUnknown> CDTMProxy::LoadDTM()
{
    // Only a success is kept. After a failure the next call asks the frame again.
    if (!m_dtm)
        m_dtm = m_container.GetDTMForSystemTag(m_systemTag);
    if (!m_dtm)
        throw CBaseException(ErrorCode::DtmNotInTopology);
    return m_dtm;
}

ComPtr<IDtmParameter> CDTMProxy::GetParameterAccess()
{
    auto parameter = LoadDTM().Query<IDtmParameter>();
    if (!parameter) {
        throw CBaseException(ErrorCode::InterfaceNotSupported, u"IDtmParameter");
    }
    return parameter;
}

CDTMParameterDocument CDTMProxy::GetParameterDocument()
{
    Text xml;
    GetParameterAccess()->GetParameters(parameterPath, &xml);
    CDTMParameterDocument document;
    document.LoadXML(xml);
    return document;
}

void CDTMProxy::SetParameterDocument(const CDTMParameterDocument& document)
{
    VariantBool accepted = VARIANT_FALSE;
    const HRESULT result = GetParameterAccess()->SetParameters(parameterPath, document.GetXML(), &accepted);
    // A call can succeed and still report a refusal, so both results are checked.
    if (Failed(result) || !IsTrue(accepted))
        throw CBaseException(ErrorCode::ParametersNotAccepted);
}

void CDTMProxy::SetBusInformation(const CBusInformation& busInformation)
{
    // Starting from the current document keeps the other parameters, since the write replaces
    // everything.
    CDTMParameterDocument document = GetParameterDocument();
    document.SetBusInformation(busInformation);
    SetParameterDocument(document);

    // Reads the address back, because an instance may accept the document yet keep another
    // address. The clone provides an object of the right kind to fill.
    const auto kept = busInformation.Clone();
    GetParameterDocument().GetBusInformation(*kept);
    if (!kept->IsEqual(busInformation))
        throw CBaseException(ErrorCode::ParametersNotAccepted);
}
