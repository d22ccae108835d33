#pragma once

#include "ui/common/controls/CustomDialogControl.h"

#include <QPixmap>
#include <QWidget>
#include <array>
#include <string_view>

class IUIController;
class QLabel;

/// The band on top: a picture of the device, three lines about it, and the maker's logo.
class CIdentificationArea : public QWidget
{
public:
    CIdentificationArea(IUIController& controller, QWidget* parent);

    void SetDeviceName(std::u16string_view text) { SetLine(0, text); }
    void SetDeviceDescription(std::u16string_view text) { SetLine(1, text); }
    void SetManufacturer(std::u16string_view text) { SetLine(2, text); }

    // These do nothing when there is no picture.
    void SetDevicePicture(const QPixmap& picture);
    void SetLogo(const QPixmap& picture);

    // These remove the old picture when the new one can't be loaded.
    void SetDevicePictureFile(std::u16string_view path);
    void SetLogoFile(std::u16string_view path);
    void SetBackgroundFile(std::u16string_view path);

    /// Sets what a click on the logo opens while private dialogs are allowed.
    void SetLogoLink(std::u16string_view address);
    void SetPictureLink(std::u16string_view address);

    /// Places a widget between the texts and the logo, and owns it. Long texts take its room.
    void SetExtraControl(CustomDialog* control);
    void ShowExtraControl(bool show);
    /// Passes a notification of the core to the extra control.
    void UpdateUI(UpdateCode code, const std::u16string& text);

protected:
    void resizeEvent(QResizeEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    class Picture;

    void SetLine(std::size_t line, std::u16string_view text);
    void Arrange();

    Picture* m_devicePicture;
    Picture* m_logo;
    std::array<QLabel*, 3> m_lines;
    QPixmap m_background;
    CustomDialog* m_extraControl = nullptr;
    bool m_showsExtraControl = false;
};
