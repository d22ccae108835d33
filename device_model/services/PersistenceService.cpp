#include "device_model/services/PersistenceService.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "interfaces/DTMNotification.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"
#include "runtime/XmlBuilder.h"

namespace {

constexpr std::uint32_t documentVersion = 1;

struct StoredDataSet
{
    DataSetId id;
    std::u16string_view element;
};

constexpr StoredDataSet storedDataSets[] = {
    {DataSetId::Online, u"OnlineData"},
    {DataSetId::Offline, u"OfflineData"},
};

CBinaryBuffer ReadImage(const Xml::Document& document, std::u16string_view element)
{
    const Xml::Node node = document.SelectSingleNode(u"/DeviceModel/" + std::u16string(element));
    if (!node)
        throw CBaseException(SourceLocation(u"CPersistenceService::ReadImage"), ErrorCode::MissingXmlElement, element);
    CBinaryBuffer image;
    if (const std::u16string text = node.InnerText(); !text.empty())
        image.FromHexString(text);
    return image;
}

} // namespace

void CPersistenceService::RegisterAdditionalData(IPersistence& data, std::u16string_view name)
{
    m_additionalData.try_emplace(std::u16string(name), &data);
}

IPersistence* CPersistenceService::GetAdditionalData(std::u16string_view name) const
{
    const auto found = m_additionalData.find(name);
    return found == m_additionalData.end() ? nullptr : found->second;
}

void CPersistenceService::ReadFromXML(std::u16string_view text)
{
    std::u16string_view message = u"Error during loading Device Model data.";
    std::u16string_view failure = TextKey{u"PERSISTENCE_SERVICE_ERROR_LOADING_DATA"};
    try {
        const Xml::Document document = GetXMLLoader().LoadFromString(text);
        const std::u16string version = CXMLUtilities::GetAttributeValue(document, u"/DeviceModel", u"version");
        if (CConversions::to_ulong(version) != documentVersion) {
            message = u"Error during loading Device Model data: data version mismatch or invalid data!";
            failure = TextKey{u"PERSISTENCE_SERVICE_ERROR_DATA_VERSION_MISMATCH"};
            throw CBaseException(ErrorCode::UnexpectedFileContent, version);
        }

        CBinaryBuffer images[std::size(storedDataSets)];
        for (std::size_t i = 0; i < std::size(storedDataSets); ++i)
            images[i] = ReadImage(document, storedDataSets[i].element);
        for (std::size_t i = 0; i < std::size(storedDataSets); ++i) {
            IVirtualMemory& memory = m_parameters.GetVirtualMemory(storedDataSets[i].id);
            memory.SetImage(ImageView::Both, std::move(images[i]));
            memory.RunUpdaters();
        }

        for (const auto& [name, data] : m_additionalData) {
            if (const Xml::Node node = document.SelectSingleNode(u"/DeviceModel/AdditionalData/" + name))
                data->ReadFromXML(node.GetAttribute(name));
        }
        ClearDirty();
    } catch (...) {
        ReportCurrentException(message, failure);
    }
}

std::u16string CPersistenceService::WriteToXML() const
try {
    CXmlBuilder document;
    document.AddElement(u"DeviceModel");
    document.SetAttribute(u"version", documentVersion);
    for (const auto& [id, element] : storedDataSets) {
        document.AddElement(element);
        document.SetText(m_parameters.GetVirtualMemory(id).GetSavedImage().ToHexString());
        document.CloseElement();
    }
    // This element is always empty, but readers may expect it.
    document.AddElement(u"TestData");
    document.CloseElement();

    document.AddElement(u"AdditionalData");
    for (const auto& [name, data] : m_additionalData) {
        document.AddElement(name);
        document.SetAttribute(name, data->WriteToXML());
        document.CloseElement();
    }
    return u"<?xml version=\"1.0\"?>" + document.GetXml();
} catch (...) {
    ReportCurrentException(u"Error during saving Device Model data.",
                           TextKey{u"PERSISTENCE_SERVICE_ERROR_SAVING_DATA"});
}

bool CPersistenceService::IsDirty() const
{
    return m_parameters.GetVirtualMemory(DataSetId::Offline).IsModified();
}

void CPersistenceService::ClearDirty()
{
    m_parameters.GetVirtualMemory(DataSetId::Offline).ResetModified();
}

void CPersistenceService::ReportCurrentException(std::u16string_view message, std::u16string_view textKey) const
{
    const CBaseException error = CaptureCurrentException(SourceLocation(u"CPersistenceService"));
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, message, error.FormatText(u"%m %d"));
    m_notification.SignalError(GetLanguageText(textKey));
    throw error;
}
