/*
 * Builds a user message as XML, has the frame show it and reads the pressed button from the XML
 * answer. Both overloads go through Ask, which fills a template, validates the result and makes
 * the blocking call. They differ in how they treat the answer and failures.
 */
#include "runtime/UserDialog.h"

#include "interfaces/ContainerServices.h"
#include "platform/threads/Apartment.h"
#include "runtime/BaseException.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

namespace {

constexpr std::u16string_view messageTemplate =
    u"<?xml version='1.0'?>"
    u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
    u"<FDTUserMessage messageType='' messageButtons='' messageDefault='' title='' ><TextLine fdt:string=''/>"
    u"</FDTUserMessage></FDT>";

} // namespace

void CUserDialog::ShowDialog(Fdt::MessageType type, std::u16string_view title, std::u16string_view text)
{
    // The answer is dropped. Calling Ask instead of the other overload lets exceptions reach the
    // caller.
    Ask(type, title, text, Fdt::MessageButtons::Ok, Fdt::DefaultButton::Ok);
}

// The try block spans the whole body, so a failure in building, validating, showing or reading the
// answer ends as `None`.
Fdt::PressedButton CUserDialog::ShowDialog(Fdt::MessageType type, std::u16string_view title, std::u16string_view text,
                                           Fdt::MessageButtons buttons, Fdt::DefaultButton defaultButton) noexcept
try {
    const Xml::Document answer = GetXMLLoader().LoadFromString(Ask(type, title, text, buttons, defaultButton));
    return StringToButton(CXMLUtilities::GetNodeValue(answer, u"//@resultMessage", Presence::Mandatory));
} catch (...) {
    LogCurrentException({});
    return Fdt::PressedButton::None;
}

Text CUserDialog::Ask(Fdt::MessageType type, std::u16string_view title, std::u16string_view text,
                      Fdt::MessageButtons buttons, Fdt::DefaultButton defaultButton)
{
    const Xml::Document message = GetXMLLoader().LoadFromString(messageTemplate);
    CXMLUtilities::SetNodeValue(message, u"//TextLine/@fdt:string", text);
    CXMLUtilities::SetNodeValue(message, u"//FDTUserMessage/@title", title);
    CXMLUtilities::SetNodeValue(message, u"//FDTUserMessage/@messageType", MessageTypeToString(type));
    CXMLUtilities::SetNodeValue(message, u"//FDTUserMessage/@messageButtons", MessageButtonsToString(buttons));
    CXMLUtilities::SetNodeValue(message, u"//FDTUserMessage/@messageDefault", ButtonToString(defaultButton));

    const std::u16string xml = message.ToXml();
    // Checks the same string that the frame receives. Validate throws on a fault, so the frame
    // isn't called then.
    GetXMLLoader().Validate(SourceLocation(u"CUserDialog::ShowDialog").ToString(), xml, Validation::On);
    // Marks the wait for the user as idle time, in which a worker thread can do its idle work.
    const Threading::IdleTime idleTime;
    return m_frame.UserDialog(xml);
}
