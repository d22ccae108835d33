#include "frame/window/Printout.h"

#include "platform/files/AtomicFile.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"

#include <QBuffer>
#include <QPdfWriter>
#include <QTextDocument>
#include <algorithm>

namespace {

QString EscapedAttribute(const Xml::Node& node, std::u16string_view name)
{
    return node ? ToQt(node.GetAttribute(name)).toHtmlEscaped() : QString();
}

/// Returns the value with its unit. With a warning, the device has told it only before.
QString FormatValue(const Xml::Node& variable)
{
    const QString value = EscapedAttribute(variable, u"fdt:display") + ' ' +
                          EscapedAttribute(variable.SelectSingleNode(u"fdt:Unit//fdt:EnumeratorEntry"), u"name");
    return variable.GetAttribute(u"fdt:statusFlag") == u"warning" ? value.trimmed() + " (read earlier)" : value;
}

/// Returns a heading, the values below it, and the nested lists.
QString FormatList(const Xml::Node& list, int level)
{
    QString values;
    QString lists;
    for (const Xml::Node& node : list.Children()) {
        if (node.Name() == u"DocumentVariables")
            lists += FormatList(node, level + 1);
        else if (node.Name() == u"GraphicReference")
            values +=
                QString("<tr><td colspan=2><img src='%1' height=100></td></tr>").arg(EscapedAttribute(node, u"path"));
        else if (node.Name() == u"DocumentVariable")
            values += QString("<tr><td width='45%'>%1</td><td>%2</td></tr>")
                          .arg(EscapedAttribute(node, u"fdt:name"), FormatValue(node));
    }
    if (values.isEmpty() && lists.isEmpty())
        return {}; // a page with nothing but buttons
    const QString heading = QString("<h%1>%2</h%1>").arg(std::min(level, 4)).arg(EscapedAttribute(list, u"fdt:name"));
    return heading + "<table width='100%'>" + values + "</table>" + lists;
}

} // namespace

bool SavePrintout(const Text& documentation, const std::filesystem::path& file)
{
    const Xml::Document document = Xml::Parse(documentation).document;
    if (!document)
        return false;
    QTextDocument pages;
    pages.setDefaultFont(QFont("Liberation Sans", 9));
    pages.setHtml(FormatList(document.SelectSingleNode(u"/FDT/DocumentVariables"), 1));

    QBuffer output;
    output.open(QIODevice::WriteOnly);
    {
        QPdfWriter writer(&output);
        writer.setTitle(ToQt(document.DocumentElement().GetAttribute(u"title")));
        pages.print(&writer);
    }
    WriteFileAtomically(file, output.data().toStdString());
    return true;
}
