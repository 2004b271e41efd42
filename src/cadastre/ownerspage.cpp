#include "cadastre/ownerspage.h"

#include "foundation/html.h"

#include <QStringList>

static QString cellText(const HtmlElement &cell)
{
    return textContent(QString(cell.html).replace("<br>", " ")).simplified();
}

std::vector<ListedOwner> ParseOwnersTable(const QString &table)
{
    std::vector<ListedOwner> owners;
    for (const HtmlElement &row : findElements(table, "<tr", "</tr>"))
        if (const HtmlElement name = findElement(row.html, "<td", "</td>"))
            owners.push_back({cellText(name), cellText(findElement(row.html, "<td", "</td>", name.end))});
    return owners;
}

std::optional<QString> readOwnersPage(const QString &page)
{
    if (page.contains("<div id=\"ctl00_bodyPlaceHolder_panelPrihlaseniCaptcha\">")
        || !page.contains("<h2>Vlastníci, jiní oprávnění</h2>"))
        return {};
    const HtmlElement table = findElement(page, "<table summary=\"Vlastníci, jiní oprávnění\"", "</table>");
    if (!table)
        return {};
    const std::vector<ListedOwner> owners = ParseOwnersTable(table.html);
    QStringList lines;
    if (owners.size() > 2)
        lines += QString("%1 vlastníků").arg(owners.size());
    for (const ListedOwner &owner : owners)
        lines += owner.share.isEmpty() ? owner.name : owner.name + "    " + owner.share;
    return lines.join("\r\n");
}
