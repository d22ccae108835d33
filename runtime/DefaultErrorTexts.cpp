/*
 * Supplies a fixed English text for each listed error code from a map that the object owns.
 * Construction walks the constant table and passes every row through `SetText`, so the object is
 * complete as soon as it exists and depends on no file. `GetText` then looks only in the map and
 * not in the table, so a text replaced through `SetText` is the one returned from then on. A code
 * without an entry gives a marker text instead of an exception.
 */
#include "runtime/DefaultErrorTexts.h"

namespace {

// A row holds a plain pointer and not a `Text`, so the table can be a compile-time constant. The
// pointers refer to string literals, which last for the whole program, so nothing has to free
// them.
struct ErrorText
{
    ErrorCode code;
    const char16_t* text;
};

// The order of the rows doesn't matter, because the map sorts them by code. Each code should stand
// here once: of two rows with the same code, the later one would replace the earlier. A new error
// code needs a row of its own, or `GetText` answers with its marker.
constexpr ErrorText errorTexts[] = {
    {ErrorCode::NotSpecified, u"Not specified"},
    {ErrorCode::InvalidIndex, u"Invalid index"},
    {ErrorCode::InvalidConversion, u"Invalid conversion"},
    {ErrorCode::OutOfMemory, u"Out of memory"},
    {ErrorCode::UnknownError, u"Unknown error"},
    {ErrorCode::InternalError, u"Internal implementation error"},
    {ErrorCode::InvalidStateTransition, u"Invalid state transition"},
    {ErrorCode::MissingResource, u"Missing Resource"},
    {ErrorCode::LanguageNotSupported, u"Language is not supported"},
    {ErrorCode::MissingRegistryEntry, u"Missing Registry Entry"},
    {ErrorCode::StreamError, u"Stream error"},
    {ErrorCode::InvalidKey, u"Invalid Key"},
    {ErrorCode::ItemNotFound, u"Item was not found in the collection"},
    {ErrorCode::RejectedByStateMachine, u"Operation rejected by the state machine"},
    {ErrorCode::InvalidXml, u"Invalid XML format"},
    {ErrorCode::NoSchemaPath, u"FDT schema path is not available"},
    {ErrorCode::NotInitialized, u"Class is not initialized"},
    {ErrorCode::DataSetLocked, u"DataSet is locked"},
    {ErrorCode::FunctionNotFound, u"Function not found"},
    {ErrorCode::NotSupported, u"Not supported"},
    {ErrorCode::NoActiveXControl, u"Function does not support an ActiveX control"},
    {ErrorCode::NoDocumentation, u"Function does not support documentation"},
    {ErrorCode::ComObjectNotCreated, u"Failed to create a COM object"},
    {ErrorCode::InvalidActiveXProgId, u"The ActiveX ProgId is not valid"},
    {ErrorCode::NoProtocols, u"No protocols available"},
    {ErrorCode::HasOpenViews, u"DTM has open view(s)"},
    {ErrorCode::DtmIsBusy, u"DTM is busy"},
    {ErrorCode::DtmNotInTopology, u"DTM is not found in the topology"},
    {ErrorCode::InterfaceNotSupported, u"Requested interface is not supported"},
    {ErrorCode::ParametersNotAccepted, u"The parameter document was not accepted"},
    {ErrorCode::InvalidCommunicationPointer, u"Invalid Communication Pointer"},
    {ErrorCode::ObjectNotCreated, u"Cannot create object"},
    {ErrorCode::ThreadNotCreated, u"Failed to create thread"},
    {ErrorCode::MissingXmlAttribute, u"Missing attribute in XML"},
    {ErrorCode::InvalidCommunicationReference, u"Invalid communication reference"},
    {ErrorCode::InvokeIdModified, u"InvokeId was modified"},
    {ErrorCode::InterfaceNotRegistered, u"Interface cannot be registered to the global interface table"},
    {ErrorCode::CaughtComError, u"Caught COM wrapper exception"},
    {ErrorCode::CaughtStandardException, u"Caught standard C++ exception"},
    {ErrorCode::InvalidArgument, u"Invalid function argument"},
    {ErrorCode::MissingXmlElement, u"Expected XML element not found"},
    {ErrorCode::TypeMismatch, u"Type mismatch"},
    {ErrorCode::UnknownType, u"Unknown type"},
    {ErrorCode::InvalidCommunicationData, u"Invalid communication data"},
    {ErrorCode::InformationNotAvailable, u"Requested information is not available"},
    {ErrorCode::ProtocolNotSupported, u"Protocol is not supported"},
    {ErrorCode::InvalidXPath, u"Invalid XPath"},
    {ErrorCode::InvalidCharacterInTag, u"Tag contains an invalid character"},
    {ErrorCode::UnknownParameter, u"Unknown Parameter"},
    {ErrorCode::DataSetNotLockable, u"DataSet cannot be locked"},
    {ErrorCode::DataSetNotUnlockable,
     u"DataSet cannot be unlocked. Please ask the administrator to clean up the database."},
    {ErrorCode::FdtCommunicationError, u"FDT communication error"},
    {ErrorCode::Dpv1Error, u"DPV1 error code"},
    {ErrorCode::Timeout, u"Timeout"},
    {ErrorCode::ConnectionAborted, u"Connection aborted"},
    {ErrorCode::RequestDenied, u"Request denied"},
    {ErrorCode::NoResponse, u"No response available"},
    {ErrorCode::ChannelParametersNotAccepted, u"Channel parameters not accepted"},
    {ErrorCode::NoJobForRequest, u"No job found for request"},
    {ErrorCode::UnsupportedFdtVersion, u"Unsupported FDT version"},
    {ErrorCode::MissingFile, u"Missing File"},
    {ErrorCode::SchemaVersionError, u"Schema version error"},
    {ErrorCode::ProtocolSchemaNotFound, u"Protocol specific schema not found"},
    {ErrorCode::DeviceTypeNotSupported, u"Device type not supported"},
    {ErrorCode::ChannelScanFailed, u"Channel scan operation failed"},
    {ErrorCode::ChannelProtected, u"Channel is protected and cannot be modified"},
    {ErrorCode::NotConnected, u"No connection is established"},
    {ErrorCode::UnexpectedResponse, u"Unexpected response received"},
    {ErrorCode::InsufficientMarshaling, u"Insufficient COM marshaling"},
    {ErrorCode::UnexpectedFileContent, u"The file content is unexpected"},
    {ErrorCode::ChannelNotFound, u"The requested channel object was not found"},
    {ErrorCode::FrameCallFailed, u"Call to Frame Application returned an error or was not accepted"},
    {ErrorCode::UnknownExportedVariable, u"Unknown exported variable detected in parameters document"},
    {ErrorCode::NoPermission, u"Permission not granted due to user level"},
};

} // namespace

CDefaultErrorTextsImpl::CDefaultErrorTextsImpl()
{
    // A virtual call made in a constructor reaches the version of the class being constructed. The
    // rows therefore go through the `SetText` below, even if a derived class overrides it.
    for (const auto& [code, text] : errorTexts)
        SetText(code, text);
}

void CDefaultErrorTextsImpl::SetText(ErrorCode code, Text text)
{
    // This also overwrites an existing entry, which `insert` would leave alone. Setting `Timeout`
    // again replaces the text that came from the table.
    m_texts.insert_or_assign(code, std::move(text));
}

Text CDefaultErrorTextsImpl::GetText(ErrorCode code) const
{
    // `operator[]` would add an entry for an unknown code, so it can't be used in this const
    // method. `find` leaves the map as it is.
    const auto entry = m_texts.find(code);
    // An unknown code yields this visible marker, so callers have no error case to handle, but
    // they must compare the text if they need to know.
    return entry == m_texts.end() ? Text(u"_not_found_") : entry->second;
}
