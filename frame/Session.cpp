#include "frame/Session.h"

#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"

#include <ostream>

namespace {

/// Ends the step with the reason unless it has succeeded.
void Demand(bool hasSucceeded, std::u16string_view reason)
{
    if (!hasSucceeded)
        throw CBaseException(SourceLocation(u"Session"), Text(reason), Text());
}

/// Why the step has ended. Call it inside `catch (...)`.
Text ReasonOfFailure()
try {
    throw;
} catch (const ComError& error) {
    return error.Description().IsEmpty() ? error.ErrorMessage() : error.Description();
} catch (...) {
    return CaptureCurrentException(SourceLocation(u"Session")).GetErrorText();
}

} // namespace

struct Session::Step
{
    std::string_view title;
    /// Null for a step that nobody has written yet.
    void (Session::*take)();
};

const Session::Step Session::Steps[] = {
    {"Install the driver", &Session::RegisterDriver},
    {"Create an instance of the driver", &Session::CreateInstance},
    {"Choose the type of the device", &Session::ChooseDeviceType},
    {"Configure the instance", &Session::Configure},
    {"Connect it to the device", &Session::Connect},
    {"Check that it is the expected device", nullptr},
    {"Read all parameters from the device", &Session::Upload},
    {"Show the process variables", nullptr},
    {"Change the message", nullptr},
    {"Write all parameters to the device", &Session::Download},
    {"Change a limit while online", nullptr},
    {"Go offline", &Session::Disconnect},
    {"Save the instance to a file", &Session::Save},
    {"Load the file in a new instance", &Session::LoadAgain},
    {"Compare the two instances", &Session::Compare},
};

Session::Session(std::filesystem::path driver, ComPtr<IFdtCommunication> channel, std::ostream& output)
    : m_driver(std::move(driver)), m_channel(std::move(channel)), m_output(output)
{
    ShowMessages();
}

void Session::PrintSteps(std::ostream& output)
{
    for (const Step& step : Steps)
        output << "  " << step.title << (step.take ? "" : " (not written yet)") << '\n';
}

bool Session::Run()
{
    for (const Step& step : Steps) {
        if (!step.take)
            continue;
        m_output << step.title << std::endl;
        try {
            (this->*step.take)();
        } catch (...) {
            m_output << "  This has failed: " << ToUtf8(ReasonOfFailure()) << '\n';
            return false;
        }
    }
    return true;
}

void Session::ShowMessages()
{
    m_frame->reactions["OnErrorMessage"] = [this] {
        m_output << "  The driver reports: " << ToUtf8(m_frame->arguments[1]) << '\n';
    };
    m_frame->reactions["OnProgress"] = [this] {
        m_output << "  " << ToUtf8(m_frame->arguments[2]) << " % " << ToUtf8(m_frame->arguments[1]) << std::endl;
    };
    m_frame->reactions["UserDialog"] = [this] {
        const Xml::Document message = Xml::Parse(m_frame->arguments[1]).document;
        m_output << "  The driver tells the user:\n";
        for (const Xml::Node& line : message.SelectNodes(u"//TextLine/@fdt:string"))
            m_output << "    " << ToUtf8(line.Value()) << '\n';
    };
}

void Session::RegisterDriver()
{
    ClassRegistry& registry = ClassRegistry::Instance();
    registry.SetFile(m_folder.Path() / "classes");
    ClassRegistry::RegisterLibrary(m_driver);
    const auto drivers = registry.FindCategory(IDtm::Category);
    Demand(!drivers.empty(), u"The library holds no device driver.");
    m_classId = drivers.front().classId;
    m_output << "  " << ToUtf8(drivers.front().progId) << '\n';
}

ComPtr<IDtm> Session::CreateDtm() const
{
    return ClassRegistry::Instance().CreateInstance<IDtm>(m_classId);
}

void Session::CreateInstance()
{
    m_device.emplace(m_frame, CreateDtm(), u"DEVICE");
    Demand(m_device->StartNew(), u"The driver doesn't start.");
}

void Session::ChooseDeviceType()
{
    const std::vector<Text> deviceTypes = m_device->GetDeviceTypes();
    Demand(!deviceTypes.empty(), u"The driver names no device type.");
    Demand(m_device->SetDeviceType(deviceTypes.front()), u"The driver refuses its own device type.");
}

void Session::Configure()
{
    Demand(m_device->Configure(), u"The driver refuses the user.");
}

void Session::Connect()
{
    Demand(m_device->Connect(m_channel.Get()), u"The driver refuses the channel to the device.");
}

void Session::Upload()
{
    Demand(m_device->Upload(), u"The parameters could not be read.");
}

void Session::Download()
{
    Demand(m_device->Download(), u"The parameters could not be written.");
}

void Session::Disconnect()
{
    Demand(m_device->Disconnect(), u"The driver doesn't give back the channel to the device.");
}

void Session::Save()
{
    const auto file = OpenFileStream(PathText(m_folder.Path() / "device"), FileStreamMode::CreateNew);
    Demand(m_device->Save(*file.Get()), u"The driver could not save the instance.");
}

void Session::LoadAgain()
{
    const auto file = OpenFileStream(PathText(m_folder.Path() / "device"), FileStreamMode::Read);
    m_loadedDevice.emplace(m_frame, CreateDtm(), u"LOADED");
    Demand(m_loadedDevice->Load(*file.Get()), u"The driver could not load the instance.");
    Demand(m_loadedDevice->Configure(), u"The driver refuses the user.");
}

void Session::Compare()
{
    const Text parameters = m_device->GetParameters();
    Demand(!parameters.IsEmpty(), u"The instance has no parameters.");
    Demand(m_loadedDevice->GetParameters() == parameters, u"The loaded instance differs from the stored one.");
    m_output << "  Nothing was lost.\n";
}
