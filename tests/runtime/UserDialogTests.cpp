/*
 * Tests how a dialog call becomes an FDTUserMessage document, goes to the frame, and comes back as
 * a pressed button. ScriptedFrame plays the user: it keeps the document it was shown and returns a
 * prepared answer or throws. Message sends the expected document through the same parser and
 * serializer, so that quotes and escapes are written alike on both sides of a comparison.
 */
#include "interfaces/ContainerServices.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/UserDialog.h"

#include <gtest/gtest.h>

namespace {

/// A frame whose user has already made up his mind.
class ScriptedFrame : public IContainerServices
{
public:
    Text UserDialog(const Text& message) override
    {
        // Stored before the failure below, so even a broken frame has recorded the question.
        shown = Xml::Parse(message).document;
        if (isBroken)
            throw ComError(E_FAIL);
        return answer;
    }

    bool OpenActiveXRequest(const Text&) override { return false; }
    bool CloseActiveXRequest(const Text&) override { return false; }
    bool LockDataSet() override { return false; }
    bool UnlockDataSet() override { return false; }
    ComPtr<IUnknown> GetDTMForSystemTag(const Text&) override { return nullptr; }
    bool ReleaseDTMForSystemTag(const Text&) override { return false; }
    bool IsProtocolRequired(const Text&, std::u16string_view) override { return false; }
    std::vector<Text> GetLinkedDTMs(const Text&, const Text&) override { return {}; }
    ComPtr<IFdtContainer> GetFdtContainer() override { return nullptr; }
    std::vector<Text> GetChildren(const Text&) override { return {}; }
    void DeleteChild(const Text&, const Text&) override {}
    Text CreateChild(const Text&, const Text&) override { return {}; }

    Text answer;
    bool isBroken = false;
    Xml::Document shown;
};

// The text line is fixed to X, so a test that compares with this must show its dialog with the
// text X.
std::u16string Message(std::u16string_view attributes)
{
    return Xml::Parse(std::u16string(u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' "
                                     u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><FDTUserMessage ")
                          .append(attributes)
                          .append(u"><TextLine fdt:string='X'/></FDTUserMessage></FDT>"))
        .document.DocumentElement()
        .ToXml();
}

} // namespace

TEST(UserDialogTests, InformsWithOneButton)
{
    ScriptedFrame frame;
    CUserDialog(frame).ShowDialog(Fdt::MessageType::Information, u"Valve's <&>", u"X");
    // The title arrives escaped: the markup characters of the message cannot break the document,
    // and the apostrophe survives.
    EXPECT_EQ(frame.shown.DocumentElement().ToXml(),
              Message(u"messageType='messageInformation' messageButtons='buttonsOk' messageDefault='buttonOk' "
                      u"title=\"Valve's &lt;&amp;>\""));

    // This overload returns no button that could stand for a failure, so the frame's error reaches
    // the caller.
    frame.isBroken = true;
    EXPECT_THROW(CUserDialog(frame).ShowDialog(Fdt::MessageType::Stop, u"T", u"X"), ComError);
}

TEST(UserDialogTests, AnswersThePressedButton)
{
    // Only the first reply names a button. An answer of nobutton, a missing attribute and an empty
    // text all count as None.
    struct
    {
        const char16_t* answer;
        Fdt::PressedButton pressed;
    } const cases[] = {
        {u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml'><FDTUserMessage resultMessage='buttonNo'/></FDT>",
         Fdt::PressedButton::No},
        {u"<FDT resultMessage='nobutton'/>", Fdt::PressedButton::None},
        {u"<FDT/>", Fdt::PressedButton::None},
        {u"", Fdt::PressedButton::None},
    };
    ScriptedFrame frame;
    const auto ask = [&] {
        return CUserDialog(frame).ShowDialog(Fdt::MessageType::Question, u"T", u"X", Fdt::MessageButtons::YesNo,
                                             Fdt::DefaultButton::Yes);
    };
    for (const auto& c : cases) {
        frame.answer = c.answer;
        EXPECT_EQ(ask(), c.pressed);
    }
    EXPECT_EQ(frame.shown.DocumentElement().ToXml(),
              Message(u"messageType='messageQuestion' messageButtons='buttonsYesNo' messageDefault='buttonYes' "
                      u"title='T'"));
    // When a button is asked for, a failing frame is not an error for the caller but reads as no
    // button pressed.
    frame.isBroken = true;
    EXPECT_EQ(ask(), Fdt::PressedButton::None);
}
