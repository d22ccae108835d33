#include "core/DTMCoreImpl.h"

#include "core/SupportedLanguage.h"
#include "core/UserInterfaces.h"
#include "framework/DTMInformationDocument.h"
#include "platform/files/Paths.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

bool CDTMCoreImpl::OnFinalConstruct(std::u16string_view moduleFolder)
{
    m_moduleFolder = moduleFolder;
    m_settings = ReadSettings(CombinePath(moduleFolder, u"XML/DTMSettings.xml"));
    m_branding.Initialize(moduleFolder, u"XML/DTMInfo.xml");
    return Initialize();
}

void CDTMCoreImpl::Callback_InitializeLogging()
{
    InitializeLogging(m_settings.log);
}

void CDTMCoreImpl::Callback_SetLanguage(const Text& languageId)
{
    const Text current = GetLanguageSupport().GetLanguage();
    if (languageId == current)
        return;

    const std::u16string file = CombinePath(m_moduleFolder, u"NLS/Language.xml");
    const SupportedLanguage language = FindSupportedLanguage(file, languageId);
    if (language.id != current)
        GetLanguageSupport().SetLanguageFromFile(file, language.id, true);
    if (!language.isSupported) {
        throw CBaseException(SourceLocation(u"CDTMCoreImpl::Callback_SetLanguage"), u"Language ID not supported",
                             languageId);
    }
    if (language.id != current)
        GetUIManager().NotifyAllControls(UpdateCode::StatusChanged, u"<DTMInfo languageChanged='1'/>");
}

bool CDTMCoreImpl::Callback_IsDeviceTypeSupported(const CDeviceType& deviceType)
{
    CDTMInformationDocument known(GetStatus());
    known.LoadTemplate(m_branding.GetDTMInformation().ToXml());
    const std::u16string name = deviceType.GetVerInfo_Name();
    for (std::size_t i = 0; i < known.GetDeviceTypeCount(); ++i) {
        if (known.GetDeviceType(i).GetVerInfo_Name() == name)
            return true;
    }
    return false;
}

void CDTMCoreImpl::Callback_FillInformationDocument(CDTMInformationDocument& document)
{
    document.LoadTemplate(m_branding.GetDTMInformation().ToXml());
    for (std::size_t i = 0; i < document.GetDeviceTypeCount(); ++i) {
        CDeviceType deviceType = document.GetDeviceType(i);
        const std::u16string icon = m_branding.GetDeviceIconPath(deviceType.GetVerInfo_Name());
        if (!icon.empty())
            deviceType.AddDeviceIcon(std::nullopt, icon);
    }
}

Text CDTMCoreImpl::Callback_GetDeviceIdentificationInformation(const CDeviceType& deviceType, const Text& protocolId)
{
    return m_branding.GetDeviceIdentInformation(deviceType.GetVerInfo_Name(), protocolId).ToXml();
}

/// A stored instance that couldn't be read may come here again.
void CDTMCoreImpl::Callback_InitNew(const CDeviceType& deviceType)
{
    m_tag.SetValue(deviceType.GetVerInfo_Name());
    m_slaveAddress.SetSlaveAddress(0);
    if (std::exchange(m_hasDeviceType, true))
        return;

    RegisterUserInterfaces();
    GetPersistenceManager().AddPersistentObject(m_tag);
    GetPersistenceManager().AddPersistentObject(m_slaveAddress);
}

void CDTMCoreImpl::Callback_FillParameterDocument(CDTMParameterDocument& document)
{
    document.SetBusInformation(m_slaveAddress);
}

void CDTMCoreImpl::RegisterUserInterfaces()
{
    using enum Availability;
    CFunctionManager& functions = GetFunctionManager();
    functions.AddStandardFunction(OfflineFunction, Fdt::ApplicationId::OfflineParameterize, OfflineControl, Always,
                                  Printable::Yes);
    functions.AddStandardFunction(OnlineFunction, Fdt::ApplicationId::OnlineParameterize, OnlineControl,
                                  WithCommunication, Printable::Yes);
    functions.AddStandardFunction(CompareFunction, Fdt::ApplicationId::Diagnosis, CompareControl, WithCommunication,
                                  Printable::No);
    functions.AddActiveXFunction(AboutFunction, TextKey{u"DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL"}, AboutControl, Always,
                                 Printable::No);
}
