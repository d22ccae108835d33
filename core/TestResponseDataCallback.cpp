/*
 * Passes the output of a running test to the compare control, and its questions to a dialog. Axis
 * ranges and measured points are packed into small XML documents, each sent with its own update
 * code. The test is stopped by an exception: a cancelled question and a closed compare window both
 * end in `EndTest`. This sets a flag before it throws, so whoever runs the test can tell the
 * user's wish from a real failure.
 */
#include "core/TestResponseDataCallback.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "framework/DTMBaseImpl.h"
#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/threads/Clock.h"
#include "positioner/ParameterIds.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/UserDialog.h"
#include "runtime/XmlBuilder.h"

void CTestResponseDataCallback::AcknowledgeMessageWithCancel(std::u16string_view message)
{
    ThrowExceptionIfCompareUiClosed();
    // Any answer but Ok ends the test. As `EndTest` throws, the control is told of a confirmation
    // only after Ok.
    if (Ask(message, Fdt::MessageButtons::OkCancel) != Fdt::PressedButton::Ok)
        EndTest(u"User cancel test");
    m_instance.GetUIManager().NotifyControl(CompareControl, UpdateCode::TestConfirmed, {});
}

void CTestResponseDataCallback::AcknowledgeMessage(std::u16string_view message)
{
    // The answer doesn't matter here. The compare window isn't checked either, so the message
    // appears even after the window was closed.
    Ask(message, Fdt::MessageButtons::Ok);
}

Fdt::PressedButton CTestResponseDataCallback::Ask(std::u16string_view message, Fdt::MessageButtons buttons)
{
    return CUserDialog(m_instance.GetContainerServices())
        .ShowDialog(Fdt::MessageType::Information, m_instance.GetStatus().GetTag(), message, buttons,
                    Fdt::DefaultButton::Ok);
}

void CTestResponseDataCallback::Wait(std::chrono::seconds duration)
{
    // The window is checked only before the sleep. If it closes meanwhile, the next call that
    // checks it ends the test.
    ThrowExceptionIfCompareUiClosed();
    GetClock().Sleep(duration);
}

void CTestResponseDataCallback::SendXAxisInfo(double increment, double minimum, double maximum)
{
    CXmlBuilder builder;
    builder.AddElement(u"xAxisInfo");
    builder.SetAttribute(Ui::Attribute::XIncrement, CConversions::double_to_string(increment));
    builder.SetAttribute(Ui::Attribute::Min, CConversions::double_to_string(minimum));
    builder.SetAttribute(Ui::Attribute::Max, CConversions::double_to_string(maximum));
    Send(UpdateCode::TestResponseXAxis, builder.GetXml());
}

void CTestResponseDataCallback::SendYAxisInfo(const IVirtualMemory& dataSet)
{
    using namespace ParameterIds;
    CXmlBuilder builder;
    builder.AddElement(u"yAxisInfo");
    // Only the first pair names its type, and the others take theirs from it. The limits are read
    // as 8-bit integers, so the axis gets whole numbers.
    for (const auto& [name, id] : {std::pair(Ui::Attribute::ApAxisMin, lvStepApAxisMinVal),
                                   {Ui::Attribute::ApAxisMax, lvStepApAxisMaxVal},
                                   {Ui::Attribute::TpAxisMin, lvStepTpAxisMinVal},
                                   {Ui::Attribute::TpAxisMax, lvStepTpAxisMaxVal}})
        builder.SetAttribute(name, dataSet.GetPrimitiveParameter(id).GetValueWrapper().GetInt8());
    Send(UpdateCode::TestResponseYAxis, builder.GetXml());
}

void CTestResponseDataCallback::SendTestResponseData(double targetPosition, double actualPosition)
{
    CXmlBuilder builder;
    builder.AddElement(u"TestResponseData");
    builder.SetAttribute(Ui::Attribute::TargetPosition, CConversions::double_to_string(targetPosition));
    builder.SetAttribute(Ui::Attribute::ActualPosition, CConversions::double_to_string(actualPosition));
    Send(UpdateCode::TestResponseData, builder.GetXml());
}

void CTestResponseDataCallback::Send(UpdateCode code, const Text& text)
{
    // With the check here, each axis or point that is sent can end the test.
    ThrowExceptionIfCompareUiClosed();
    m_instance.GetUIManager().NotifyControl(CompareControl, code, text);
}

void CTestResponseDataCallback::ThrowExceptionIfCompareUiClosed()
{
    // This refers to the owner's atomic flag and isn't a copy, so a window closed by another
    // thread is noticed.
    if (!m_isCompareViewOpen)
        EndTest(u"Compare UI closed");
}

void CTestResponseDataCallback::EndTest(std::u16string_view reason)
{
    // This must precede the throw. Nothing in this class resets it, so an object serves one test.
    m_hasUserEndedTest = true;
    throw CBaseException(SourceLocation(), Text(reason), Text());
}
