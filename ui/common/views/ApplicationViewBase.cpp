#include "ui/common/views/ApplicationViewBase.h"

#include "interfaces/ui/DocumentNames.h"
#include "platform/window/FieldInput.h"
#include "platform/xml/Document.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/ButtonControl.h"
#include "ui/common/controls/UIController.h"

#include <QAbstractButton>
#include <QFrame>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <algorithm>
#include <unordered_map>

CApplicationViewBase::CApplicationViewBase(std::int32_t viewId, IUIController* controller, QWidget* parent)
    : QScrollArea(parent), m_viewId(viewId), m_controller(controller)
{
    m_summary.viewId = viewId;
    setWidget(new QWidget);
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus);
    hide();
}

CApplicationViewBase::~CApplicationViewBase() = default;

void CApplicationViewBase::RegisterControl(std::unique_ptr<CFdtControlBase> control)
{
    if (!control || !m_controls.emplace(control->GetControlId(), control.get()).second)
        return;
    if (m_layoutManager)
        m_layoutManager->AddItem(*control);
    control->show();
    // The page is the control's parent and will delete it.
    control.release();
}

void CApplicationViewBase::DeleteControls()
{
    // One of the controls may have raised the current event, so they are deleted later.
    BlockEvents();
    for (const auto& [id, control] : m_controls) {
        control->hide();
        control->deleteLater();
    }
    m_controls.clear();
}

void CApplicationViewBase::Arrange()
{
    AlignButtons();
    if (m_layoutManager)
        m_layoutManager->Arrange();
    FitPage();
}

void CApplicationViewBase::AlignButtons()
{
    std::vector<CFdtButtonControl*> buttons;
    int width = 0;
    for (const auto& [id, control] : m_controls) {
        if (auto* const button = dynamic_cast<CFdtButtonControl*>(control)) {
            buttons.push_back(button);
            width = std::max(width, button->width());
        }
    }
    for (CFdtButtonControl* button : buttons)
        button->SetWidth(width);
}

void CApplicationViewBase::SetScrollSize(QSize size)
{
    m_scrollSize = size;
    SetScrollOffset({0, 0});
    FitPage();
}

void CApplicationViewBase::SetDivider(QRect place)
{
    delete m_divider;
    auto* const line = new QFrame(widget());
    line->setFrameStyle(QFrame::VLine | QFrame::Plain);
    line->setForegroundRole(QPalette::Mid);
    line->setGeometry(place);
    line->show();
    m_divider = line;
}

void CApplicationViewBase::FitPage()
{
    // Layouts don't count all columns, but users must be able to scroll to everything.
    QSize size = m_scrollSize;
    for (const auto& [id, control] : m_controls)
        size = size.expandedTo({control->geometry().right() + 1, control->geometry().bottom() + 1});
    widget()->resize(size.expandedTo(maximumViewportSize().boundedTo(viewport()->size())));
}

void CApplicationViewBase::resizeEvent(QResizeEvent* event)
{
    QScrollArea::resizeEvent(event);
    FitPage();
}

void CApplicationViewBase::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_F1 && m_controller)
        return m_controller->ShowHelp(m_viewId, m_helpContextId);
    // Otherwise a dialog around the window would press its default button.
    if (IsEnter(*event))
        return event->accept();
    QScrollArea::keyPressEvent(event);
}

void CApplicationViewBase::SetControlData(const ViewData& values)
{
    // Several controls can show the same parameter, one bit each.
    std::unordered_map<std::u16string_view, const ControlData*> dataOfTag;
    for (const ControlData& item : values)
        dataOfTag.try_emplace(item.tag, &item);

    try {
        const QScopedValueRollback isTakingData(m_isTakingData, true);
        bool hasGrown = false;
        for (const auto& [id, control] : m_controls) {
            const auto found = dataOfTag.find(control->GetTag());
            if (found == dataOfTag.end())
                continue;
            const int height = control->height();
            control->SetControlData(*found->second);
            hasGrown |= control->height() != height;
        }
        if (hasGrown) {
            const QPoint offset = GetScrollOffset();
            Arrange();
            SetScrollOffset(offset);
        }
    } catch (...) {
        UpdateViewState();
        throw;
    }
    UpdateViewState();
}

std::u16string CApplicationViewBase::BuildListOfControls() const
{
    const Xml::Document document = Xml::Document::Create();
    const Xml::Node list = CXMLUtilities::AddElement(document, Ui::Element::ListOfControls, {{u"id", m_viewId}});
    for (const auto& [id, control] : m_controls) {
        CXMLUtilities::AddElement(list, u"Control",
                                  {{Ui::Attribute::Tag, control->GetTag()},
                                   {Ui::Attribute::ShowInstanceDatasetIcon, control->IsShowInstanceDatasetIcon()}});
    }
    return list.ToXml();
}

ViewSummarizedInfo CApplicationViewBase::Summarize() const
{
    ViewSummarizedInfo summary{DataState::Normal, m_viewId, {}};
    for (const auto& [id, control] : m_controls) {
        if (control->GetDataState() > summary.state)
            summary = {control->GetDataState(), m_viewId, control->GetTag()};
    }
    return summary;
}

void CApplicationViewBase::UpdateViewState()
{
    // While controls take new data, each reports its state. The view reports its own once, at the end.
    if (m_isTakingData || !m_controller)
        return;
    ViewSummarizedInfo summary = Summarize();
    const bool isBlocked = HasBlockingInput();
    if (summary.state == m_summary.state && isBlocked == m_isShownBlocked)
        return;
    m_summary = std::move(summary);
    m_isShownBlocked = isBlocked;
    m_controller->UpdateViewState(m_viewId);
}

void CApplicationViewBase::UpdateEnableStates()
{
    for (const auto& [id, control] : m_controls)
        control->UpdateEnableState();
}

bool CApplicationViewBase::HasBlockingInput() const
{
    return std::ranges::any_of(m_controls, [](const auto& entry) { return entry.second->IsBlocking(); });
}

bool CApplicationViewBase::HasApplicableChanges() const
{
    return std::ranges::any_of(m_controls, [](const auto& entry) {
        return entry.second->IsModified() && entry.second->GetDataState() != DataState::SemanticError;
    });
}

void CApplicationViewBase::GiveUpEntries()
{
    for (const auto& [id, control] : m_controls)
        control->GiveUpEntry();
}

QPoint CApplicationViewBase::GetScrollOffset() const
{
    return {horizontalScrollBar()->value(), verticalScrollBar()->value()};
}

void CApplicationViewBase::SetScrollOffset(QPoint offset)
{
    horizontalScrollBar()->setValue(offset.x());
    verticalScrollBar()->setValue(offset.y());
}

void CApplicationViewBase::FocusFirstField()
{
    for (QWidget* field : widget()->findChildren<QWidget*>()) {
        const auto* const text = qobject_cast<const QLineEdit*>(field);
        const bool isEntry = !qobject_cast<QAbstractButton*>(field) && !(text && text->isReadOnly());
        if ((field->focusPolicy() & Qt::TabFocus) && field->isEnabled() && isEntry)
            return field->setFocus();
    }
    setFocus();
}

void CApplicationViewBase::BlockEvents()
{
    for (const auto& [id, control] : m_controls)
        control->BlockEvents();
}

CFdtControlBase* CApplicationViewBase::FindControl(std::int32_t controlId) const
{
    const auto control = m_controls.find(controlId);
    return control == m_controls.end() ? nullptr : control->second;
}

bool CApplicationViewBase::HasControlWithTag(std::u16string_view tag) const
{
    return std::ranges::any_of(GetControls(), [&](const auto& entry) { return entry.second->GetTag() == tag; });
}
