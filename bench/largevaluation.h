// A large valuation: 200 ownership sheets with 10,000 parcels.
#pragma once

#include "foundation/folders.h"
#include "valuation/identity.h"
#include "valuation/open/openvaluation.h"

#include <QFile>
#include <QTemporaryDir>

constexpr int sheetCount = 200, parcelsOfSheet = 50;
constexpr quint32 territory = 612952; // of the farm

// A farm's sheet with its legal relations and the first so many of its parcels; each gets a number and ids of its own.
class SheetFiles {
public:
    SheetFiles()
    {
        QFile file(SAMPLES_DIR "/farm.xml");
        if (!file.open(QIODevice::ReadOnly))
            qFatal("no sample");
        text = file.readAll();
        const QByteArray end = "</PARCELA>";
        qsizetype last = 0;
        for (int parcel = 0; parcel < parcelsOfSheet; ++parcel)
            last = text.indexOf(end, last) + end.size();
        text.remove(last, text.indexOf("</POZEMKY>") - last);
    }
    void write(int number, const QString &path) const
    {
        const QByteArray digits = QByteArray::number(number).rightJustified(3, '0');
        QByteArray sheet = text;
        sheet.replace("<CISLO_LV>48<", "<CISLO_LV>" + digits + '<');
        for (const char *end : {"</ID>", "</id>", "</HJPV_ID>", "</TEL_ID>", "</tel_id>"})
            sheet.replace(QByteArray("707") + end, digits + end);
        QFile file(path);
        if (!file.open(QIODevice::WriteOnly) || file.write(sheet) != sheet.size())
            qFatal("a sheet can't be written");
    }

private:
    QByteArray text;
};

// Creates it in that folder and leaves it open; returns what opens it again.
inline PosudekBase createLargeValuation(PosudekData &valuation, const QTemporaryDir &place)
{
    folders().data = place.path() + "/DATA";
    folders().temp = place.path() + "/temp";
    PosudekBase identity;
    identity.nazev = "Pozemková držba";
    if (!valuation.Create(identity, "OCENENI"))
        qFatal("the valuation can't be created");

    const SheetFiles files;
    std::vector<PosudekData::NewFile> sheets;
    for (int number = 1; number <= sheetCount; ++number) {
        sheets.push_back({place.path() + QString("/LV-%1.xml").arg(number)});
        files.write(number, sheets.back().path);
    }
    valuation.AddLVFiles(PosudekLVitem::Sheet, sheets);
    valuation.Save();
    valuation.Close();
    valuation.Open(identity, "OCENENI"); // for the first time: everything is valued from now on
    valuation.Save();
    return identity;
}
