/*
 * Plays a fixed table of steps against a driver, from registering its library to comparing a saved
 * instance with its loaded copy. `Take` runs the steps in order and stops at the first that
 * throws; the steps report failure through `Demand`. They share the session's members: the class
 * id, the device's instance, the channel and the folder with the files. What the driver calls in
 * the frame meanwhile is handled by reactions that the constructor installs before the first step.
 */
#include "frame/Session.h"

#include "frame/FastClock.h"
#include "frame/MethodPage.h"
#include "frame/ResponseChart.h"
#include "frame/UserInterface.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/AtomicFile.h"
#include "platform/files/Paths.h"
#include "platform/files/ReadFile.h"
#include "platform/system/HostSystem.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"

#include <algorithm>
#include <ostream>
#include <sstream>
#include <string>
#include <utility>

namespace {

// This tag is both the key under which `Store` finds the instance in the frame and the name of its
// file, so saving and loading must use the same one.
constexpr std::u16string_view deviceTag = u"DEVICE";

/// Stands in for the user's folder for documents while it exists.
class DocumentsFolder : public HostSystem, public ScratchFolder
{
public:
    // The host system is one setting for the whole process and now points to this object. The
    // destructor must take it back, and two of these folders can't be in use at once.
    DocumentsFolder() { SetHostSystem(this); }
    ~DocumentsFolder() override { SetHostSystem(nullptr); }

    std::filesystem::path GetFolder(KnownFolder folder) const override
    {
        // Other folders still come from the real system.
        return folder == KnownFolder::Documents ? Path() : HostSystem::GetFolder(folder);
    }
};

/// Ends the step with the given reason if it has failed.
void Demand(bool hasSucceeded, std::u16string_view reason)
{
    // The exception is what ends a step: `Take` catches it and prints the reason.
    if (!hasSucceeded)
        throw CBaseException(SourceLocation(u"Session"), Text(reason), Text());
}

std::int32_t FindPage(const UserInterface& userInterface, std::u16string_view name)
{
    const std::vector<PageLink> pages = userInterface.FindPages(name);
    // A name that several pages share fails as well, because the choice between them would be
    // arbitrary.
    Demand(pages.size() == 1, u"The user interface lacks a page.");
    return pages.front().viewId;
}

/// The clock runs this many times as fast while the valve moves.
constexpr int valveHurry = 100;

void PrintIndented(std::ostream& output, std::u16string_view text)
{
    std::istringstream lines(ToUtf8(text));
    // Empty lines get no indentation, which avoids trailing spaces.
    for (std::string line; std::getline(lines, line);)
        output << (line.empty() ? "" : "  ") << line << '\n';
}

} // namespace

// Pairs the title that is printed with the member function that does the work.
struct Session::Step
{
    std::string_view title;
    void (Session::*take)();
};

// The order matters, as steps use what earlier ones have left: `CreateInstance` needs the class id
// from `RegisterDriver`, `LoadAgain` needs the file from `Save`, and `Compare` needs both
// instances. `ReadDevice` runs the table up to `Upload`, so whatever pages and reports need must
// not come after that entry.
const Session::Step Session::Steps[] = {
    {"Install the driver", &Session::RegisterDriver},
    {"Create an instance of the driver", &Session::CreateInstance},
    {"Choose the type of the device", &Session::ChooseDeviceType},
    {"Configure the instance", &Session::Configure},
    {"Connect it to the device", &Session::Connect},
    {"Check that it is the expected device", &Session::CheckDevice},
    {"Read all parameters from the device", &Session::Upload},
    {"Show the process values", &Session::ShowProcessValues},
    {"Change the message", &Session::ChangeMessage},
    {"Write all parameters to the device", &Session::Download},
    {"Change a limit while online", &Session::ChangeLimit},
    {"Calibrate the valve", &Session::Calibrate},
    {"Test a partial stroke of the valve", &Session::TestPartialStroke},
    {"Go offline", &Session::Disconnect},
    {"Save the instance to a file", &Session::Save},
    {"Load the file in a new instance", &Session::LoadAgain},
    {"Compare the two instances", &Session::Compare},
};

Session::Session(std::filesystem::path driver, ComPtr<HartChannel> channel, FastClock& clock, std::ostream& output)
    : m_driver(std::move(driver)), m_channel(std::move(channel)), m_clock(clock), m_output(output)
{
    // Time on the line isn't waited for: the clock jumps ahead by the duration and the telegram
    // goes out at once. A duration of 201,666 microseconds counts as 202 milliseconds. The
    // callback captures the clock and not the session, so the clock must live as long as the
    // channel uses it.
    m_channel->SetLine([&clock](std::chrono::microseconds duration, const std::function<void()>& send) {
        clock.Skip(std::chrono::round<std::chrono::milliseconds>(duration));
        send();
    });
    ShowMessages();
    StoreOnRequest();
}

void Session::PrintSteps(std::ostream& output)
{
    for (const Step& step : Steps)
        output << "  " << step.title << '\n';
}

bool Session::Run()
{
    return Take(Steps);
}

const Instance* Session::ReadDevice()
{
    // The table must contain `Upload`, since `end + 1` makes the range include that entry and is
    // valid only if it was found.
    const auto end = std::ranges::find(Steps, &Session::Upload, &Step::take);
    // The pointer leads into the session, so it must not be used after the session has ended.
    // Another call runs the steps anew and replaces the instance.
    return Take({std::begin(Steps), end + 1}) ? &*m_device : nullptr;
}

std::filesystem::path Session::PrintParameters(const std::filesystem::path& folder)
{
    constexpr std::int32_t printParameters = 700002;
    // This must exist before the driver prints, so that its request for the documents folder leads
    // here, and until the file has been copied.
    const DocumentsFolder documents;
    // If a step has failed, the function isn't called, as there may be no instance at all. The
    // output of the steps tells the actual reason.
    Demand(ReadDevice() && m_device->CallFunction(printParameters), u"The driver does not print.");
    // The search includes subfolders, so it doesn't depend on where below the documents folder the
    // driver puts its file. The first PDF file found is the result.
    for (const auto& file : std::filesystem::recursive_directory_iterator(documents.Path())) {
        if (file.path().extension() != ".pdf")
            continue;
        std::filesystem::create_directories(folder);
        const std::filesystem::path copy = folder / file.path().filename();
        WriteFileAtomically(copy, ReadFile(file.path()).value());
        return copy;
    }
    // This throws in any case. The return below only satisfies the compiler.
    Demand(false, u"The driver has printed nothing.");
    return {};
}

bool Session::Take(std::span<const Step> steps)
{
    for (const Step& step : steps) {
        // `std::endl` flushes, so the title is visible while a long step runs.
        m_output << step.title << std::endl;
        try {
            (this->*step.take)();
        } catch (...) {
            m_output << "  This has failed: " << ToUtf8(DescribeCurrentException()) << '\n';
            // Later steps build on this one, so the rest is skipped.
            return false;
        }
    }
    return true;
}

// The frame runs a reaction when the instance makes the call of that name. The reactions read the
// call's arguments from the frame by position, and they capture `this`, so they can be used only
// while the session lives.
void Session::ShowMessages()
{
    m_frame->reactions["OnErrorMessage"] = [this] {
        m_output << "  The driver reports: " << ToUtf8(m_frame->arguments[1]) << '\n';
    };
    m_frame->reactions["OnProgress"] = [this] {
        const Text& title = m_frame->arguments[1];
        const Text& percent = m_frame->arguments[2];
        // `exchange` returns the former percentage and stores the new one, so repeated reports of
        // the same progress print nothing. It runs for reports without a title too, and thus their
        // percentage is also remembered.
        const bool isNews = std::exchange(m_progress, percent) != percent;
        if (isNews && !title.IsEmpty())
            m_output << "  " << ToUtf8(title) << ": " << ToUtf8(percent) << " %" << std::endl;
    };
    m_frame->reactions["UserDialog"] = [this] {
        const Xml::Document message = Xml::Parse(m_frame->arguments[1]).document;
        m_output << "  The driver tells the user:\n";
        // The query selects the attributes themselves, so each node's value is one line of the
        // message.
        for (const Xml::Node& line : message.SelectNodes(u"//TextLine/@fdt:string"))
            m_output << "    " << ToUtf8(line.Value()) << '\n';
    };
}

void Session::StoreOnRequest()
{
    m_frame->reactions["SaveRequest"] = [this] {
        const Text systemTag = m_frame->arguments[0]; // a copy, as the instance calls the frame while it is stored
        // An exception becomes a refusal to the driver here instead of passing through its call.
        // The failure is printed, but it doesn't end the running step by itself.
        VariantBool isStored = VARIANT_TRUE;
        try {
            Store(systemTag);
        } catch (...) {
            m_output << "  Storing the instance has failed: " << ToUtf8(DescribeCurrentException()) << '\n';
            isStored = VARIANT_FALSE;
        }
        m_frame->answers["SaveRequest"] = isStored;
    };
}

std::filesystem::path Session::GetFile(const Text& systemTag) const
{
    return m_folder.Path() / ToUtf8(systemTag);
}

void Session::Store(const Text& systemTag) const
{
    // `at` throws for a tag that the frame doesn't know. That ends the step `Save`, while a
    // request from the driver is answered with `VARIANT_FALSE`.
    SaveToFile(m_frame->instances.at(systemTag.ToString()), GetFile(systemTag));
}

void Session::RegisterDriver()
{
    ClassRegistry& registry = ClassRegistry::Instance();
    // The file is set before the library registers, so that its classes are entered in the
    // session's own folder.
    registry.SetFile(m_folder.Path() / "classes");
    ClassRegistry::RegisterLibrary(m_driver);
    const auto drivers = registry.FindCategory(IDtm::Category);
    Demand(!drivers.empty(), u"The library holds no device driver.");
    // The first driver in the category is used. Both instances are later created from this class
    // id.
    m_classId = drivers.front().classId;
    m_output << "  " << ToUtf8(drivers.front().progId) << '\n';
}

ComPtr<IDtm> Session::CreateDtm() const
{
    return ClassRegistry::Instance().CreateInstance<IDtm>(m_classId);
}

void Session::CreateInstance()
{
    m_device.emplace(m_frame, CreateDtm(), deviceTag);
    Demand(m_device->StartNew(), u"The driver doesn't start.");
}

void Session::ChooseDeviceType()
{
    const std::vector<Text> deviceTypes = m_device->GetDeviceTypes();
    Demand(!deviceTypes.empty(), u"The driver names no device type.");
    // The first type on the list is good enough, as it comes from the driver itself and must be
    // accepted.
    Demand(m_device->SetDeviceType(deviceTypes.front()), u"The driver refuses its own device type.");
}

void Session::Configure()
{
    Demand(m_device->Configure(), u"The driver refuses the user.");
}

void Session::Connect()
{
    // The instance gets a plain pointer, while the session keeps its own reference to the channel.
    Demand(m_device->Connect(m_channel.Get()), u"The driver refuses the channel to the device.");
}

void Session::CheckDevice()
{
    UserInterface userInterface(*m_device, UserInterface::OnlineFunction);
    Demand(userInterface.CheckDevice(), u"It is another device, or it doesn't answer.");
}

void Session::Upload()
{
    Demand(m_device->Upload(), u"The parameters could not be read.");
}

void Session::ShowProcessValues()
{
    UserInterface userInterface(*m_device, UserInterface::OnlineFunction);
    const std::int32_t page = FindPage(userInterface, u"Process values");
    // The values must be read before `GetPage`, which shows what has arrived so far.
    Demand(userInterface.ReadValues(page), u"The device sends no values.");
    PrintPage(m_output, userInterface.GetPage(page));
}

/// Types a value into a field and applies it, as a user does.
void Session::Change(UserInterface& userInterface, std::u16string_view pageName, std::u16string_view label,
                     const Text& value)
{
    const std::int32_t page = FindPage(userInterface, pageName);
    Demand(userInterface.ReadValues(page), u"The device sends no values.");
    // Fetches the page anew at each call, so the second call shows what the user interface holds
    // after `Apply` and not the text that was typed. The line is returned as a copy because the
    // list ends with the lambda. Headings and buttons are refused, as they have no parameter to
    // set.
    const auto findField = [&] {
        const auto lines = userInterface.GetPage(page);
        const auto field = std::ranges::find(lines, label, &PageLine::label);
        Demand(field != lines.end() && field->parameterId, u"The page lacks the field.");
        return *field;
    };
    // This is kept from before the change, for the output at the end.
    const PageLine former = findField();
    const Text refusal = userInterface.SetValue(*former.parameterId, value);
    // The driver's own words serve as the reason. An empty text means that it accepts the value.
    Demand(refusal.IsEmpty(), refusal);
    Demand(userInterface.Apply(), u"The value was not stored.");
    m_output << "  " << ToUtf8(label) << " = " << ToUtf8(findField().value);
    m_output << " (it was " << ToUtf8(former.value) << ")\n";
}

void Session::ChangeMessage()
{
    UserInterface userInterface(*m_device, UserInterface::OfflineFunction);
    // The value is changed offline, in the instance. The step `Download` comes next in the table
    // and writes it to the device with all other parameters.
    Change(userInterface, u"Identification", u"Message", u"CHECKED IN MAY");
}

void Session::ChangeLimit()
{
    UserInterface userInterface(*m_device, UserInterface::OnlineFunction);
    // Unlike the message, this goes through the online user interface and needs the connection, so
    // the step must come before `Disconnect`.
    Change(userInterface, u"Cycle count", u"Cycle count: limit", u"5000");
}

void Session::Calibrate()
{
    // The clock runs fast only within this scope, so the steps after it have the usual speed
    // again.
    const FastClock::Hurry hurry(m_clock, valveHurry);
    UserInterface userInterface(*m_device, UserInterface::OnlineFunction);
    std::u16string lastText;
    bool isCalibrated = false;
    const auto print = [&](const MethodPage& page) {
        const std::u16string text = page.GetText();
        // Pages come again while the method waits, but `GetText` leaves out the remaining seconds,
        // so an unchanged text is printed once. Empty texts aren't remembered.
        if (!text.empty() && std::exchange(lastText, text) != text)
            PrintIndented(m_output, text);
        // Further pages may follow the one that reports success, so the flag must not fall back to
        // false.
        isCalibrated |= text == u"Calibration Completed";
    };
    // A method that runs to its end may still have failed to calibrate, so the message of success
    // is demanded as well.
    Demand(userInterface.RunMethod(u"fAuto1", print) && isCalibrated, u"The valve could not be calibrated.");
}

void Session::TestPartialStroke()
{
    constexpr std::int32_t partialStrokeTest = 20051;
    constexpr double secondsPerSample = 0.1;
    const FastClock::Hurry hurry(m_clock, valveHurry);
    UserInterface userInterface(*m_device, UserInterface::CompareFunction);
    const std::vector<ResponseSample> samples = userInterface.RunTest(partialStrokeTest);
    // A test without samples counts as failed, and there would be nothing to draw.
    Demand(!samples.empty(), u"The valve has not moved.");
    // With 0.1 seconds per sample, 600 samples give a time axis of 60 seconds.
    PrintResponse(m_output, samples, secondsPerSample);
    constexpr std::int32_t result[] = {766, 435, 436}; // The text of the outcome, the response time and the dead time
    PrintPage(m_output, userInterface.GetParameters(result));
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
    // This takes the same path as a `SaveRequest` from the driver, but here a failure ends the
    // step.
    Store(deviceTag);
}

void Session::LoadAgain()
{
    // The other tag keeps the two instances apart in the frame, so a request to save the copy
    // doesn't overwrite the file of the first.
    m_loadedDevice.emplace(m_frame, CreateDtm(), u"LOADED");
    m_loadedDevice->LoadFromFile(GetFile(deviceTag));
    Demand(m_loadedDevice->Configure(), u"The driver refuses the user.");
}

void Session::Compare()
{
    const Text parameters = m_device->GetParameters();
    // Two empty texts would be equal, so without this check the comparison below could succeed
    // with nothing to compare.
    Demand(!parameters.IsEmpty(), u"The instance has no parameters.");
    // Compares a page as a user sees it, with labels, values, units and faults. "Identification"
    // is the page whose message `ChangeMessage` has set, so a change made by the user is covered
    // too.
    const auto getFields = [](const Instance& instance) {
        const UserInterface userInterface(instance, UserInterface::OfflineFunction);
        return userInterface.GetPage(FindPage(userInterface, u"Identification"));
    };
    Demand(m_loadedDevice->GetParameters() == parameters && getFields(*m_loadedDevice) == getFields(*m_device),
           u"The loaded instance differs from the stored one.");
    m_output << "  Nothing was lost.\n";
}
