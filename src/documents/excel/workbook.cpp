#include "documents/excel/workbook.h"

#include "documents/excel/listranges.h"
#include "documents/excel/sheetwriter.h"
#include "documents/excel/templatesheet.h"
#include "documents/package/lastwriter.h"
#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "platform/documentlock.h"
#include "platform/platform.h"

#include <QDir>
#include <QStringList>

using pugi::xml_node;

namespace {

// A template's package while it is being filled.
class Filling {
public:
    bool read(const QByteArray &bytes, QString *error);
    // False when the template has no such sheet with cells.
    bool hasSheet(int index);
    void activate(int index);
    void forgetResults();
    void fill(int index, const SheetContent &content, CellFormats &formats);

    Package package;
    QString main; // the name of the part that lists the sheets

private:
    struct Tab {
        xml_node entry;
        QString part;
    };

    QList<Tab> tabs;
};

bool Filling::read(const QByteArray &bytes, QString *error)
{
    if (!package.parse(bytes, error))
        return false;
    main = package.relatedPart({}, "officeDocument");
    for (const xml_node entry : package.xml(main).child("sheets").children("sheet"))
        tabs += Tab{entry, package.relation(main, entry.attribute("r:id").value()).target};
    if (tabs.isEmpty())
        return fail(error, "Soubor není sešitem Excelu.");
    const QString strings = package.relatedPart(main, "sharedStrings");
    const bool isWhole = package.isWhole(main) && package.isWhole(package.relatedPart(main, "styles"))
                         && (strings.isEmpty() || package.isWhole(strings));
    return isWhole || fail(error, "Soubor je poškozený.");
}

bool Filling::hasSheet(int index)
{
    return package.xml(tabs.value(index).part).child("sheetData");
}

// The child of that name, made in its place when it is missing.
static xml_node childBefore(xml_node parent, const char *name, const QByteArrayList &laterOnes)
{
    if (const xml_node present = parent.child(name))
        return present;
    const xml_node later = parent.find_child([&](xml_node child) { return laterOnes.contains(child.name()); });
    return later ? parent.insert_child_before(name, later) : parent.append_child(name);
}

void Filling::activate(int index)
{
    const xml_node views = childBefore(package.editXml(main), "bookViews", {"sheets"});
    setXmlAttribute(childBefore(views, "workbookView", {}), "activeTab", index);
    tabs[index].entry.remove_attribute("state"); // it may have been hidden
    // Two selected sheets would be a group, in which typing goes into both.
    for (int i = 0; i < tabs.size(); ++i) {
        const xml_node view = package.xml(tabs[i].part).child("sheetViews").child("sheetView");
        if (view && view.attribute("tabSelected").as_bool() != (i == index)) {
            package.editXml(tabs[i].part);
            setXmlAttribute(view, "tabSelected", int(i == index));
        }
    }
}

// The results of the template's formulas are those of an empty list, and not every program calculates anew unasked.
void Filling::forgetResults()
{
    for (const Tab &tab : tabs)
        for (const xml_node row : package.xml(tab.part).child("sheetData"))
            for (xml_node cell : row)
                if (cell.child("f") && cell.child("v")) {
                    package.editXml(tab.part);
                    cell.remove_child("v");
                    cell.remove_attribute("t");
                }
    const xml_node calculation =
        childBefore(package.editXml(main), "calcPr",
                    {"oleSize", "customWorkbookViews", "pivotCaches", "smartTagPr", "smartTagTypes", "webPublishing",
                     "fileRecoveryPr", "webPublishObjects", "extLst"});
    setXmlAttribute(calculation, "fullCalcOnLoad", 1);
    // A list of all formulas that Excel makes anew when it is missing, but calls damaged when it is out of date.
    package.removeRelated(main, "calcChain");
}

void Filling::fill(int index, const SheetContent &content, CellFormats &formats)
{
    const Tab &tab = tabs[index];
    const xml_node sheet = package.editXml(tab.part);
    for (const auto &[first, last] : content.hiddenColumns)
        hideColumns(sheet, first, last);
    if (content.list) {
        stretchSheetRanges(package, tab.part, *content.list);
        stretchNamedRanges(package.editXml(main), tab.entry.attribute("name").value(), *content.list,
                           content.rows.empty() ? 0 : content.rows.rbegin()->first);
    }
    package.replace(tab.part, filledSheet(sheet, content, formats));
}

} // namespace

bool Workbook::open(const QString &templatePath, QString *error)
{
    *this = {};
    if (const int code = ReadFileBytes(templatePath, templateBytes); code != 0)
        return fail(error, platform::errorText(code));
    return Filling().read(templateBytes, error);
}

bool Workbook::openOwn(const QString &templateName, QString *error)
{
    const QString path = programData("Sablony/" + templateName);
    QString reason;
    return open(path, &reason)
           || fail(error, "Nelze načíst šablonu " + QDir::toNativeSeparators(path) + "\r\n" + reason);
}

bool Workbook::save(const QString &path, QString *error) const
{
    // Asked to open it again, that program would only bring its window with the old figures to the front.
    if (const auto lock = platform::lockOf(path))
        return fail(error, "Soubor je otevřený v jiném programu. Zavřete jej a export zopakujte.\r\n\r\n"
                               + lock->explanation());
    Filling filling;
    if (!filling.read(templateBytes, error))
        return false;
    const auto has = [&](int index) {
        return filling.hasSheet(index) || fail(error, QString("Šablona nemá list č. %1.").arg(index + 1));
    };
    if (activeSheet) {
        if (!has(*activeSheet))
            return false;
        filling.activate(*activeSheet);
    }
    filling.forgetResults();
    CellFormats formats(filling.package, filling.package.relatedPart(filling.main, "styles"));
    for (const auto &[index, sheet] : sheets) {
        if (!has(index))
            return false;
        if (sheet.content.overflows)
            return fail(error, "Údaje se nevejdou na list sešitu.");
        filling.fill(index, sheet.content, formats);
    }
    nameThisProgram(filling.package);
    const QByteArray bytes = filling.package.toBytes(error);
    return !bytes.isEmpty() && writeFileSafely(path, bytes, error);
}
