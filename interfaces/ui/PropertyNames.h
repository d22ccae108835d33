#pragma once

#include <string_view>

/// Controls read and write these properties of an instance with `IDTMBaseServices::GetProperty` and `SetProperty`.
namespace Ui::Property {

// These can be read. An unknown name has an empty value.
constexpr std::u16string_view Manufacturer = u"Manufacturer";
constexpr std::u16string_view CompanyLogoPath = u"CompanyLogoPath";
constexpr std::u16string_view CompanyHomePageURL = u"CompanyHomePageURL";
constexpr std::u16string_view DeviceImagePath = u"DeviceImagePath";
constexpr std::u16string_view AboutViewURL = u"ABOUT_VIEW_URL";
constexpr std::u16string_view DTMVersion = u"DTMVersion";
constexpr std::u16string_view DeviceCategory = u"DeviceCategory";
constexpr std::u16string_view LanguageCode = u"LanguageCode";
/// This is a number of milliseconds.
constexpr std::u16string_view CyclicTimeInterval = u"CyclicTimeInterval";
/// This holds the states of the offline pages as `ApplicationView` elements.
constexpr std::u16string_view OfflineUIIcons = u"OfflineUIIcons";
/// This tells whether the user has changed stored parameters and not applied them yet.
constexpr std::u16string_view HasUnappliedChanges = u"HasUnappliedChanges";
constexpr std::u16string_view IsIdentityCheckNeeded = u"IsIdentityCheckNeeded";
constexpr std::u16string_view IsConsistencyUploadNeeded = u"IsConsistencyUploadNeeded";
/// This tells whether a procedure or a transfer is running, or waits for its turn.
constexpr std::u16string_view IsDeviceBusy = u"IsDeviceBusy";
/// This tells whether the instance still has something to do in the device.
constexpr std::u16string_view IsWorking = u"IsWorking";
/// This tells whether a device hasn't answered after a procedure, and may still be in a test mode, locked, or held at a
/// fixed current. The instance ends this as soon as the device answers.
constexpr std::u16string_view MustRestoreDevice = u"MustRestoreDevice";
/// This lists the names of the parameters that a download writes.
constexpr std::u16string_view DownloadedParameters = u"DownloadedParameters";
/// This tells whether the last download has filled the stored values with some of the device's.
constexpr std::u16string_view HasTakenOverValues = u"HasTakenOverValues";
constexpr std::u16string_view TemperatureUnit = u"vTempUnit";
/// This names a new file for a picture in a report. The control removes the file once it has asked for the report.
constexpr std::u16string_view TempImageFileName = u"TempImageFileName";
/// Recorded tests of this device are stored in this folder, which is created if it doesn't exist.
constexpr std::u16string_view GetTestResponseFolder = u"GetTestResponseFolder";

// These can be written. An unknown name fails.
constexpr std::u16string_view MaxNumberOfWorkerQueueItems = u"MaxNumberOfWorkerQueueItems";
/// The value is the id of a function.
constexpr std::u16string_view PrintRequest = u"PrintRequest";
/// The value is the number of a help page.
constexpr std::u16string_view ShowHelp = u"ShowHelp";
/// The value is the id of a parameter.
constexpr std::u16string_view SynchronizeParameter = u"SynchronizeParameter";
/// The value tells what to print; see ReportNames.h. The call only begins the report, and a message tells the user its
/// end. The control may remove its pictures as soon as the call returns.
constexpr std::u16string_view PrintZVQ50Report = u"PrintZVQ50Report";
/// The value is the id of a view that shows a histogram or a log. A notification brings the data.
constexpr std::u16string_view RefreshCustomView = u"RefreshCustomView";
/// The value is the id of a graph test.
constexpr std::u16string_view RunStepTest = u"RunStepTest";
/// The value tells whether the window that draws graph tests is open.
constexpr std::u16string_view SetCompareViewStatus = u"SetCompareViewStatus";

} // namespace Ui::Property
