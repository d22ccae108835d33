#pragma once

#include <QString>
#include <string>
#include <string_view>

inline QString ToQt(std::u16string_view text)
{
    return QString::fromUtf16(text.data(), static_cast<qsizetype>(text.size()));
}

/// Use it for buttons and tabs, which would otherwise take an "&" for the mark of a shortcut.
inline QString ToQtLabel(std::u16string_view text)
{
    return ToQt(text).replace(u'&', QLatin1String("&&"));
}

inline std::u16string FromQt(const QString& text)
{
    return text.toStdU16String();
}
