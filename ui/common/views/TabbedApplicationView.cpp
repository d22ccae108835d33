#include "ui/common/views/TabbedApplicationView.h"

#include "platform/window/QtText.h"
#include "ui/common/controls/UIController.h"

#include <QTabWidget>

CTabbedApplicationView::CTabbedApplicationView(std::int32_t viewId, IUIController* controller)
    : CApplicationViewBase(viewId, controller), m_tabs(new QTabWidget)
{
    setWidget(m_tabs);
    setWidgetResizable(true);
    connect(m_tabs, &QTabWidget::currentChanged, this, [this] {
        if (IsActive())
            ShowPage();
    });
}

void CTabbedApplicationView::AddPage(std::u16string_view label, std::unique_ptr<CApplicationViewBase> page)
{
    m_tabs->addTab(page.release(), ToQtLabel(label));
}

void CTabbedApplicationView::ShowPage()
{
    if (m_shownPage)
        m_shownPage->Deactivate();
    m_shownPage = GetCurrentPage();
    if (!m_shownPage)
        return;
    m_shownPage->Activate();
    CViewActivatedEvent event(m_shownPage->GetViewId());
    GetController()->HandleEvent(event);
}

void CTabbedApplicationView::Activate()
{
    CApplicationViewBase::Activate();
    ShowPage();
}

void CTabbedApplicationView::Deactivate()
{
    CApplicationViewBase::Deactivate();
    if (m_shownPage)
        m_shownPage->Deactivate();
    m_shownPage = nullptr;
}

void CTabbedApplicationView::SetControlData(const ViewData& values)
{
    if (CApplicationViewBase* const page = GetCurrentPage())
        page->SetControlData(values);
}

std::u16string CTabbedApplicationView::BuildListOfControls() const
{
    const CApplicationViewBase* const page = GetCurrentPage();
    return page ? page->BuildListOfControls() : CApplicationViewBase::BuildListOfControls();
}

bool CTabbedApplicationView::OnNotification(UpdateCode code, const std::u16string& text)
{
    CApplicationViewBase* const page = GetCurrentPage();
    return page && page->OnNotification(code, text);
}

const std::map<std::int32_t, CFdtControlBase*>& CTabbedApplicationView::GetControls() const
{
    const CApplicationViewBase* const page = GetCurrentPage();
    return page ? page->GetControls() : CApplicationViewBase::GetControls();
}

ViewSummarizedInfo CTabbedApplicationView::GetSummary() const
{
    ViewSummarizedInfo summary;
    for (const CApplicationViewBase* page : GetPages()) {
        if (page->GetViewState() > summary.state)
            summary = page->GetSummary();
    }
    summary.viewId = GetViewId();
    return summary;
}

void CTabbedApplicationView::UpdateEnableStates()
{
    for (CApplicationViewBase* page : GetPages())
        page->UpdateEnableStates();
}

void CTabbedApplicationView::BlockEvents()
{
    m_tabs->blockSignals(true);
    for (CApplicationViewBase* page : GetPages())
        page->BlockEvents();
}

CApplicationViewBase* CTabbedApplicationView::GetCurrentPage() const
{
    return static_cast<CApplicationViewBase*>(m_tabs->currentWidget());
}

std::vector<CApplicationViewBase*> CTabbedApplicationView::GetPages() const
{
    std::vector<CApplicationViewBase*> pages;
    for (int index = 0; index < m_tabs->count(); ++index)
        pages.push_back(static_cast<CApplicationViewBase*>(m_tabs->widget(index)));
    return pages;
}
