#include "ui/compare/MainView.h"

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/ReportNames.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/window/ChoiceList.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/DropDownControls.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/NumericControl.h"
#include "ui/common/controls/PushButton.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/ReportRequest.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/UIController.h"

#include <QFile>
#include <QGroupBox>
#include <QLabel>
#include <QPointer>
#include <algorithm>

namespace fs = std::filesystem;

namespace Compare {

namespace {

constexpr QRect baselineArea(10, 30, 934, 285);
constexpr QRect currentArea(10, 343, 934, 285);
constexpr QRect testTypeArea(959, 30, 185, 65);
constexpr QRect parameterArea(959, 343, 185, 285);
constexpr int buttonTop = 642;
constexpr QSize buttonSize(131, 23);

constexpr RowGeometry narrowRow{.field = {111, 27}, .labelHeight = 15, .unitWidth = 20, .isLabelAbove = true};
constexpr RowGeometry narrowNumberRow{.field = {115, 27}, .labelHeight = 15, .unitWidth = 20, .isLabelAbove = true};

} // namespace

CMainView::CMainView(CUIController& controller, const CoreAccess& core)
    : CApplicationViewBase(Ui::Page::ValveTests, &controller), m_dispatcher(controller.GetDispatcher()), m_core(core)
{
    const auto addHeading = [this](int top) {
        auto* const label = new QLabel(widget());
        label->setTextFormat(Qt::PlainText);
        label->setFont(ControlFont(Font::Bold));
        label->setGeometry(10, top, baselineArea.width(), 18);
        return label;
    };
    m_baselineLabel = addHeading(8);
    m_currentLabel = addHeading(321);
    m_baseline = new CGraphView(widget());
    m_baseline->setGeometry(baselineArea);
    m_current = new CGraphView(widget());
    m_current->setGeometry(currentArea);

    auto* const testType = new QGroupBox(QStringLiteral("Test Type"), widget());
    testType->setGeometry(testTypeArea);
    m_testTypes = new ChoiceList(testType);
    m_testTypes->setGeometry(27, 28, 137, 24);
    for (const TestType& type : testTypes)
        m_testTypes->addItem(ToQt(type.label));
    m_testTypes->OnChosen([this] { Handle(&CMainView::OnTestTypeChanged); });
    m_parameters = new QGroupBox(widget());
    m_parameters->setGeometry(parameterArea);

    m_start = AddButton(QStringLiteral("Start Test"), 10, &CMainView::StartTest);
    m_saveBaseline = AddButton(QStringLiteral("Save as Baseline Data"), 160, &CMainView::SaveBaseline);
    m_saveCurrent = AddButton(QStringLiteral("Save as Current Data"), 310, &CMainView::SaveCurrent);
    m_print = AddButton(QStringLiteral("Print PDF Report"), 460, &CMainView::PrintReport);
    EnableControls(false);
    SetScrollSize({1154, 675});
}

PushButton* CMainView::AddButton(const QString& label, int left, void (CMainView::*action)())
{
    auto* const button = new PushButton(widget());
    button->setText(label);
    button->setGeometry(QRect(QPoint(left, buttonTop), buttonSize));
    connect(button, &QPushButton::clicked, this, [this, action] { Handle(action); });
    return button;
}

void CMainView::Handle(void (CMainView::*action)())
{
    m_dispatcher.Handle([this, action] {
        (this->*action)();
        return true;
    });
}

// Messages

std::u16string CMainView::GetText(std::u16string_view key) const
{
    return GetController()->GetTextResource().GetText(key);
}

void CMainView::Tell(std::u16string_view title, std::u16string_view text) const
{
    m_core.ShowMessage(Fdt::MessageType::Information, title, text);
}

bool CMainView::Ask(std::u16string_view title, std::u16string_view question) const
{
    const QPointer view(this);
    const Fdt::PressedButton answer = m_core.Ask(title, question, Fdt::MessageButtons::YesNo, Fdt::DefaultButton::No);
    return view ? answer == Fdt::PressedButton::Yes : throw ComError(E_POINTER);
}

// What can be used

void CMainView::EnableControls(bool isOnline)
{
    m_isOnline = isOnline;
    const auto enable = [this](QWidget& widget, bool isEnabled) {
        // Qt would pass the focus on to the next button, and the user's next key would press it.
        if (!isEnabled && widget.hasFocus())
            setFocus();
        widget.setEnabled(isEnabled);
    };
    enable(*m_testTypes, isOnline && !m_isTestRunning);
    for (PushButton* button : {m_start, m_saveBaseline, m_saveCurrent})
        enable(*button, isOnline && !m_isTestRunning);
    enable(*m_print, isOnline);
    if (isOnline)
        FollowValve(); // A different one may be connected after a break.
}

void CMainView::OnTestTypeChanged()
{
    const TestType& chosen = testTypes[std::max(m_testTypes->currentIndex(), 0)];
    if (&chosen == m_test)
        return;
    if (!MayDropCurve())
        return m_testTypes->setCurrentIndex(static_cast<int>(m_test - testTypes));
    m_test = &chosen;
    LoadGraphs();
    ShowTestParameters();
    m_saveCurrent->setVisible(m_test->saves != TestType::SavedGraphs::Baseline);
    m_saveBaseline->setVisible(m_test->saves != TestType::SavedGraphs::Current);
}

// The parameters of the test

void CMainView::ShowTestParameters()
{
    DeleteControls();
    m_parameters->setTitle(m_test->panel.showsResults ? QStringLiteral("PST Test Response")
                                                      : QStringLiteral("Test Parameters"));

    QPoint place = parameterArea.topLeft() + QPoint(15, 25);
    for (const TestParameter& parameter : m_test->panel.parameters) {
        ControlDescription description = ControlDescription::WithId(parameter.id);
        description.tag = PrintNumber(parameter.id);
        std::unique_ptr<CFdtControlBase> control;
        if (parameter.kind == TestParameter::Kind::Number)
            control = std::make_unique<CFdtNumericControl>(description, *this, GetController(), narrowNumberRow);
        else if (parameter.kind == TestParameter::Kind::Choice)
            control = std::make_unique<CFdtCustomComboBoxControl>(description, *this, GetController(), narrowRow);
        else
            control = std::make_unique<CFdtTextControl>(description, *this, GetController(), narrowRow);
        control->MoveTo(place);
        place.ry() += control->height() + 5;
        RegisterControl(std::move(control));
    }
    RequestViewData();
}

void CMainView::RequestViewData()
{
    ViewData values = m_core.GetViewData(BuildListOfControls());
    for (ControlData& item : values) {
        item.enabled = CConversions::bool_to_string(!m_isTestRunning && !m_test->panel.showsResults);
        if (!m_test->panel.showsResults)
            continue;
        // The core has those of the last test, but the graph may show another one.
        const auto result = m_current->GetResults().find(item.tag);
        const bool isKnown = result != m_current->GetResults().end();
        item.available = CConversions::bool_to_string(isKnown);
        item.value = isKnown ? result->second : u"";
    }
    SetControlData(values);
}

// The test

void CMainView::StartTest()
{
    if (!IsReadyToStart() || !MayDropCurve())
        return;
    if (m_current->HasUnsavedCurve())
        LoadGraphs();
    m_core.SetProperty(Ui::Property::RunStepTest, m_test->methodId);
    m_isTestRunning = true;
    EnableControls(m_isOnline);
    RequestViewData();
}

bool CMainView::IsReadyToStart() const
{
    // The test would use the former values, and the valve would move further than the user wants.
    if (HasBlockingInput()) {
        Tell(m_test->label, GetText(TextKey{u"COMPARE_WRONG_SETTINGS"}) + u"\n" + ListRefusedSettings());
        return false;
    }
    // The test would begin at some later time, when the user no longer expects it.
    if (CConversions::to_bool(m_core.GetTextProperty(Ui::Property::IsDeviceBusy))) {
        Tell(m_test->label, GetText(TextKey{u"COMPARE_DEVICE_BUSY"}));
        return false;
    }
    return true;
}

std::u16string CMainView::ListRefusedSettings() const
{
    std::u16string list;
    const ViewData settings = m_core.GetViewData(BuildListOfControls());
    for (const auto& [id, control] : GetControls()) {
        const auto setting = std::ranges::find(settings, control->GetTag(), &ControlData::tag);
        if (!control->IsBlocking() || setting == settings.end())
            continue;
        const auto kept = control->KeepEntry();
        const auto reason = kept ? kept->entry.refusal : setting->semanticError;
        list += Format(u"\n%s: %s", setting->label.value_or(u""), reason.value_or(u""));
    }
    return list;
}

void CMainView::OnTestEnded()
{
    m_isTestRunning = false;
    // A test that never began has no results, while the core may still have those of the one before.
    if (m_test->panel.showsResults && m_current->HasUnsavedCurve())
        m_current->SetResults(ReadResults());
    EnableControls(m_isOnline);
    RequestViewData();
}

CGraphView::Results CMainView::ReadResults() const
{
    CGraphView::Results results;
    for (const ControlData& item : m_core.GetViewData(BuildListOfControls())) {
        if (item.value && !item.value->empty())
            results.emplace(item.tag, *item.value);
    }
    return results;
}

bool CMainView::OnNotification(UpdateCode code, const std::u16string& text)
{
    switch (code) {
    case UpdateCode::GraphTestFinished:
        OnTestEnded();
        return true;
    case UpdateCode::DeviceExchanged:
        RequestViewData();
        return true;
    case UpdateCode::TestConfirmed:
        m_current->Begin(GetFolderOfValve());
        ShowHeading(GraphKind::Current);
        RequestViewData();
        return true;
    case UpdateCode::TestResponseXAxis:
    case UpdateCode::TestResponseYAxis:
    case UpdateCode::TestResponseData:
        ShowResponse(code, text);
        return true;
    default:
        return false;
    }
}

void CMainView::ShowResponse(UpdateCode code, const std::u16string& text)
try {
    const Xml::Document document = Xml::Parse(text).document;
    const auto read = [&](std::u16string_view name) {
        return CConversions::to_double(document.DocumentElement().GetAttribute(name));
    };
    const auto readRange = [&](std::u16string_view minimum, std::u16string_view maximum) {
        return CGraphView::Range{read(minimum), read(maximum) - read(minimum)};
    };
    using namespace Ui::Attribute;
    if (code == UpdateCode::TestResponseXAxis)
        m_current->SetTimes(read(Min), read(Max), read(XIncrement));
    else if (code == UpdateCode::TestResponseYAxis)
        m_current->SetTravel(readRange(TpAxisMin, TpAxisMax), readRange(ApAxisMin, ApAxisMax));
    else
        m_current->AddSample(read(TargetPosition), read(ActualPosition));
} catch (const std::exception&) {
    // Ignore a sample that isn't a number.
}

// Files

fs::path CMainView::GetFolderOfValve() const
{
    return m_core.GetTextProperty(Ui::Property::GetTestResponseFolder);
}

fs::path CMainView::GetFile(GraphKind kind) const
{
    return m_current->GetFolder() / MakeGraphFileName(*m_test, kind);
}

void CMainView::LoadGraphs()
{
    m_current->Begin(GetFolderOfValve());
    LoadGraph(GraphKind::Baseline);
    LoadGraph(GraphKind::Current);
}

void CMainView::LoadGraph(GraphKind kind)
{
    CGraphView& graph = kind == GraphKind::Baseline ? *m_baseline : *m_current;
    const fs::path file = GetFile(kind);
    if (graph.Load(file) == CGraphView::LoadResult::Damaged)
        ShowHeading(kind, GetText(TextKey{u"COMPARE_FILE_DAMAGED"}) + u" " + file.filename().u16string());
    else
        ShowHeading(kind);
}

void CMainView::FollowValve()
{
    const bool isFormer = m_current->GetFolder() != GetFolderOfValve();
    if (m_current->HasUnsavedCurve()) {
        ShowHeading(GraphKind::Current, isFormer ? GetText(TextKey{u"COMPARE_FORMER_VALVE"}) : u"");
    } else if (isFormer) {
        LoadGraphs();
        RequestViewData();
    }
}

void CMainView::ShowHeading(GraphKind kind, std::u16string_view remark)
{
    const bool isBaseline = kind == GraphKind::Baseline;
    QString heading = isBaseline ? QStringLiteral("Baseline") : QStringLiteral("Current");
    if (!remark.empty())
        heading += QStringLiteral(" - ") + ToQt(remark);
    (isBaseline ? m_baselineLabel : m_currentLabel)->setText(heading);
}

bool CMainView::MayDropCurve() const
{
    return !m_current->HasUnsavedCurve() || Ask(m_test->label, GetText(TextKey{u"COMPARE_ASK_DROP_CURVE"}));
}

bool CMainView::MaySave(const fs::path& file, std::u16string_view kind) const
{
    if (!m_current->HasLine()) {
        Tell(kind, GetText(TextKey{u"COMPARE_NOTHING_TO_SAVE"}));
        return false;
    }
    return !fs::exists(file) || Ask(kind, u"Do you want to overwrite the existing " + std::u16string(kind) + u" of \"" +
                                              std::u16string(m_test->label) + u"\"?");
}

bool CMainView::SaveGraph(const fs::path& file)
{
    try {
        m_current->Save(file);
        return true;
    } catch (...) {
        LogCurrentException(u"");
        m_core.ShowMessage(Fdt::MessageType::Stop, GetText(TextKey{u"COMPARE_SAVE_FAILED_TITLE"}),
                           GetText(TextKey{u"COMPARE_SAVE_FAILED"}) + u"\n" + DescribeCurrentException().ToString());
        return false;
    }
}

void CMainView::SaveBaseline()
{
    const fs::path file = GetFile(GraphKind::Baseline);
    if (!MaySave(file, u"Baseline Data") || !SaveGraph(file))
        return;
    LoadGraph(GraphKind::Baseline);
    FollowValve();
}

void CMainView::SaveCurrent()
{
    const fs::path file = GetFile(GraphKind::Current);
    if (!MaySave(file, u"Current Data") || !SaveGraph(file))
        return;
    ArchiveGraphFile(file);
    PruneArchive(file);
    FollowValve();
}

void CMainView::AddResults(Xml::Node& report, std::u16string_view elementName, const CGraphView& graph) const
{
    if (!m_test->panel.showsResults || !graph.HasLine())
        return;
    for (const ControlData& item : m_core.GetViewData(BuildListOfControls())) {
        const auto result = graph.GetResults().find(item.tag);
        const bool isKnown = result != graph.GetResults().end();
        CXMLUtilities::AddElement(
            report, elementName,
            {{Ui::Attribute::Label, item.label.value_or(u"")},
             {Ui::Attribute::Value, isKnown ? result->second : GetText(TextKey{u"VALUE_NOT_READ"})},
             {Ui::Attribute::Unit, isKnown ? item.unit.value_or(u"") : u""}});
    }
}

void CMainView::PrintReport()
{
    // The core has read the pictures when the call returns, so they can be deleted.
    struct Pictures
    {
        std::vector<std::u16string> files;
        ~Pictures()
        {
            for (const std::u16string& file : files)
                QFile::remove(ToQt(file));
        }
    } pictures;
    RequestReport(m_core, GetController()->GetTextResource(), GetViewId(), [&](Xml::Node& report) {
        const struct
        {
            const CGraphView& graph;
            Ui::XmlName image;
            Ui::XmlName result;
        } graphs[] = {
            {*m_baseline, Ui::Attribute::BaselineImage, Ui::Element::BaselineResult},
            {*m_current, Ui::Attribute::CurrentGraphImage, Ui::Element::CurrentResult},
        };
        for (const auto& [graph, image, result] : graphs) {
            pictures.files.push_back(m_core.GetTextProperty(Ui::Property::TempImageFileName));
            graph.SaveImage(fs::path(pictures.files.back()));
            report.SetAttribute(image, pictures.files.back());
            AddResults(report, result, graph);
        }
        report.SetAttribute(Ui::Attribute::ValveFolder, m_current->GetFolder().u16string());
        report.SetAttribute(Ui::Attribute::TestType, static_cast<std::int32_t>(m_test->test));
    });
}

} // namespace Compare
