#pragma once

#include "ui/common/views/ApplicationViewBase.h"

class QTabWidget;

/// A view with several pages on tabs. The edit model sees only the shown page, and the worst state of all pages.
class CTabbedApplicationView : public CApplicationViewBase
{
public:
    CTabbedApplicationView(std::int32_t viewId, IUIController* controller);

    /// The first added page is shown.
    void AddPage(std::u16string_view label, std::unique_ptr<CApplicationViewBase> page);

    void Activate() override;
    void Deactivate() override;
    void SetControlData(const ViewData& values) override;
    std::u16string BuildListOfControls() const override;
    bool OnNotification(UpdateCode code, const std::u16string& text) override;
    const std::map<std::int32_t, CFdtControlBase*>& GetControls() const override;
    ViewSummarizedInfo GetSummary() const override;
    void UpdateEnableStates() override;
    bool HasBlockingInput() const override { return false; }
    bool HasApplicableChanges() const override { return false; }
    void BlockEvents() override;

private:
    CApplicationViewBase* GetCurrentPage() const;
    std::vector<CApplicationViewBase*> GetPages() const;
    void ShowPage();

    QTabWidget* m_tabs;
    CApplicationViewBase* m_shownPage = nullptr;
};
