#include "ui/common/shell/IdentificationArea.h"

#include "platform/system/HostSystem.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "ui/common/controls/UIController.h"
#include "ui/common/shell/Picture.h"

#include <QLabel>
#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include <string>

namespace {

constexpr int areaHeight = 70, margin = 3;
constexpr int pictureHeight = areaHeight - 2 * margin;
constexpr int firstLine = 8, lineHeight = 19;

} // namespace

/// A picture that may be a link.
class CIdentificationArea::Picture : public QLabel
{
public:
    Picture(IUIController& controller, QWidget* parent) : QLabel(parent), m_controller(controller) {}

    void Load(std::u16string_view path)
    {
        setPixmap(LoadPicture(path, pictureHeight));
        adjustSize();
    }

    void Set(const QPixmap& picture)
    {
        if (picture.isNull())
            return;
        setPixmap(FitPicture(picture, pictureHeight));
        adjustSize();
    }

    void SetLink(std::u16string_view address)
    {
        m_link = address;
        setCursor(m_link.empty() ? Qt::ArrowCursor : Qt::PointingHandCursor);
    }

protected:
    void mousePressEvent(QMouseEvent*) override {}
    void mouseReleaseEvent(QMouseEvent* event) override
    {
        if (event->button() == Qt::LeftButton && !m_link.empty() && m_controller.IsPrivateDialogEnabled())
            GetHostSystem().OpenFile(std::filesystem::path(m_link));
    }

private:
    IUIController& m_controller;
    std::u16string m_link;
};

CIdentificationArea::CIdentificationArea(IUIController& controller, QWidget* parent)
    : QWidget(parent), m_devicePicture(new Picture(controller, this)), m_logo(new Picture(controller, this))
{
    setFixedHeight(areaHeight);
    for (QLabel*& line : m_lines) {
        line = new QLabel(this);
        line->setTextFormat(Qt::PlainText);
    }
    m_lines[0]->setFont(ControlFont(Font::Bold));
}

void CIdentificationArea::SetLine(std::size_t line, std::u16string_view text)
{
    m_lines[line]->setText(ToQt(text));
    Arrange();
}

void CIdentificationArea::SetDevicePicture(const QPixmap& picture)
{
    m_devicePicture->Set(picture);
    Arrange();
}

void CIdentificationArea::SetLogo(const QPixmap& picture)
{
    m_logo->Set(picture);
    Arrange();
}

void CIdentificationArea::SetDevicePictureFile(std::u16string_view path)
{
    m_devicePicture->Load(path);
    Arrange();
}

void CIdentificationArea::SetLogoFile(std::u16string_view path)
{
    m_logo->Load(path);
    Arrange();
}

void CIdentificationArea::SetBackgroundFile(std::u16string_view path)
{
    m_background = LoadPicture(path, areaHeight);
    update();
}

void CIdentificationArea::SetLogoLink(std::u16string_view address)
{
    m_logo->SetLink(address);
}

void CIdentificationArea::SetPictureLink(std::u16string_view address)
{
    m_devicePicture->SetLink(address);
}

void CIdentificationArea::SetExtraControl(CustomDialog* control)
{
    delete m_extraControl;
    m_extraControl = control;
    if (control)
        control->setParent(this);
    ShowExtraControl(control != nullptr);
}

void CIdentificationArea::ShowExtraControl(bool show)
{
    m_showsExtraControl = show;
    Arrange();
}

void CIdentificationArea::UpdateUI(UpdateCode code, const std::u16string& text)
{
    if (m_extraControl)
        m_extraControl->UpdateUI(code, text);
}

void CIdentificationArea::Arrange()
{
    m_devicePicture->move(margin, margin);
    m_logo->move(width() - m_logo->width() - margin, margin);

    const int textLeft = m_devicePicture->width() + 20;
    int textWidth = width() - m_logo->width() - m_devicePicture->width() - 40;
    if (m_extraControl) {
        int widestLine = 0;
        for (const QLabel* line : m_lines)
            widestLine = std::max(widestLine, line->sizeHint().width());
        const int leftWidth = textWidth - m_extraControl->width();
        const bool hasRoom = m_showsExtraControl && widestLine + 1 < leftWidth;
        m_extraControl->setGeometry(width() - m_extraControl->width() - m_logo->width() - 2 * margin, 0,
                                    m_extraControl->width(), height());
        m_extraControl->setVisible(hasRoom);
        if (hasRoom)
            textWidth = leftWidth;
    }
    for (int i = 0; i < static_cast<int>(m_lines.size()); ++i)
        m_lines[i]->setGeometry(textLeft, firstLine + i * lineHeight, std::max(0, textWidth), lineHeight);
}

void CIdentificationArea::resizeEvent(QResizeEvent*)
{
    Arrange();
}

void CIdentificationArea::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), Qt::white);
    if (!m_background.isNull())
        painter.drawPixmap(rect(), m_background);
}
