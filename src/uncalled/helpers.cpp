#include "uncalled/helpers.h"

#include "foundation/files.h"
#include "foundation/formula/formula.h"
#include "foundation/number.h"

double EvaluateFormula(const QString &text)
{
    return formulaResultOf(text).value;
}

int HttpDownloadFile(const HttpRequest &request, const QString &path)
{
    const HttpReply reply = httpFetch(request);
    if (reply.ok())
        return writeFileSafely(path, reply.body) ? 0 : -1;
    return reply.status ? reply.status : -1;
}

// ---- numbers

QString FormatGroupedByCode(double value, int code)
{
    return FormatGroupedPrec(value, code >= 1 && code <= 4 ? code : 0);
}

QString FormatGroupedInt(qint32 value)
{
    return FormatGroupedInt64(value);
}

// ---- ownership sheets

void FormatPartOfParcel(const KN_Parcela_Ex &parcel, QString &text)
{
    if (!parcel.hasBuildingPart)
        return;
    QString building = parcel.SOUCASTI_STAVBA.typeAndNumbers();
    if (parcel.SOUCASTI_STAVBA.CISLO_DOMOVNI.isEmpty())
        building.chop(1); // the blank before the numbers
    text = building + "  součástí parcely " + parcel.number();
}

QString FormatParcelLines(const KN_PS &right)
{
    QStringList lines;
    for (const KN_ParcelaBase &parcel : right.PARCELY)
        lines += parcel.FormatText();
    return lines.join("\r\n");
}

void WriteSchema(XmlNode node)
{
    const auto describe = [&node](const char *name, const char *meaning) {
        XmlNode element = node.add("xs:element");
        element.setAttribute("name", name);
        element.setAttribute("type", "xs:unsignedInt");
        element.add("xs:annotation").add("xs:documentation", meaning);
    };
    describe("KU_Kod", "Kód katastrálního území dle CUZK");
    describe("LV_Cislo", "Číslo listu vlastnictví v KN");
}

qint32 GetMaxDibavodZone(const LV_Item &sheet)
{
    qint32 worst = -1;
    sheet.forEachItem([&worst](const PropertyNotes &property) {
        if (property.inSubject)
            worst = std::max(worst, property.floodOfLand);
    });
    return worst;
}
