#include "ui/common/shell/Picture.h"

#include "platform/files/NativePath.h"
#include "platform/window/QtText.h"

#include <QGuiApplication>

QPixmap LoadPicture(std::u16string_view path, int maximumHeight)
{
    return FitPicture(QPixmap(QString::fromStdString(NativePath(path).string())), maximumHeight);
}

QPixmap FitPicture(QPixmap picture, int maximumHeight)
{
    if (picture.isNull() || picture.height() <= maximumHeight)
        return picture;
    // Use the screen's full resolution to keep the picture sharp.
    const qreal ratio = qMin(qGuiApp->devicePixelRatio(), qreal(picture.height()) / maximumHeight);
    picture = picture.scaledToHeight(qRound(maximumHeight * ratio), Qt::SmoothTransformation);
    picture.setDevicePixelRatio(ratio);
    return picture;
}
