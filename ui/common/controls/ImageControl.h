#pragma once

#include "ui/common/controls/ControlBase.h"

#include <QPixmap>

/// Returns the path of a picture that a page names. A relative path starts at the folder of this library.
QString FindPicture(std::u16string_view path);

/// A picture from a file. It can work as a button.
class CFdtImageControl : public CFdtControlBase
{
public:
    CFdtImageControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

    /// Pages leave out the control when it has no picture.
    bool HasImage() const { return !m_picture.isNull(); }
    void UpdateEnableState() override;

protected:
    void ApplyData(const ControlData& answer) override;
    void paintEvent(QPaintEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    /// Keeps the old picture when the file can't be read as one.
    void Load(std::u16string_view path, QSize size);

    const std::int32_t m_actionId;
    std::u16string m_path;
    QSize m_size;
    QPixmap m_picture;
};
