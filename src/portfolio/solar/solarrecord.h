// The roofs of one building, the panels that would fit on them, and what the user made of them.
//
// Each building has a file in the valuation's folder SOLAR, named by its id in the cadastre:
//
//     Solar_Nem record;
//     if (LoadSolarNem(folder, id, record) == FileOk) {
//         record.Panely[0].switchedOff = record.changed = true;
//         SaveSolarNem(record);
//     }
#pragma once

#include "foundation/geo/wkt.h"

// One surface of a roof.
struct Solar_Strecha {
    static constexpr const char *element = "Strecha";
    static std::span<const Field> fields();
    static constexpr quint32 Sloped = 1; // all other types are flat

    quint32 TYP_STRECHY = 0;
    quint32 AZIMUTH = 0;       // degrees from the north
    double PLOCHA_STRECHY = 0; // m²
    geo::Polygon Strecha_Poly;
};

struct Solar_Panel {
    static constexpr const char *element = "Panel";
    static std::span<const Field> fields();
    static constexpr int NoRoof = -1;

    geo::Polygon Poly;
    int roof = NoRoof; // index of the roof that it lies on
    bool switchedOff = false;
};

// A point in a panel that the user switched off. It outlives the panels, which each import replaces.
struct Solar_Mark {
    static constexpr const char *element = "Mark";
    static std::span<const Field> fields();

    double x = 0;
    double y = 0;
};

struct Solar_Nem {
    static constexpr const char *element = "Nem_Solar";
    static std::span<const Field> fields();

    quint32 KU = 0;
    quint32 Obec = 0;
    quint32 CastObce = 0;
    quint64 IdKn_s = 0;  // the building in the cadastre
    quint64 Ruian_s = 0; // and in the territorial register
    quint64 IdKn_p = 0;  // the parcel under it
    quint32 TYPBUD_KOD = 0;
    quint32 ZPVYBU_KOD = 0;
    geo::MultiPolygon Stavba_MPoly;
    geo::Polygon Parcela_Poly;
    std::vector<Solar_Strecha> Strechy;
    std::vector<Solar_Panel> Panely;
    // How far roofs and panels are drawn to the east and north of their place, in decimetres on the ground.
    qint32 ShiftX = 0;
    qint32 ShiftY = 0;
    std::vector<Solar_Mark> PanelMark;
    bool solar_check = false;    // reviewed
    bool solar_nevhodne = false; // unsuitable for panels

    geo::Box box; // around the building, or its parcel, and the roofs
    QString path; // of the file that it was read from; without one it is never saved
    bool changed = false;

    // The user has looked at the building and found it unsuitable.
    bool isRejected() const { return solar_check && solar_nevhodne; }

    // Finds each panel's roof, switches off the first panel around each mark that no earlier mark took, and grows the box
    // by the roofs.
    void AssignPanels();
    // Replaces the marks by one in the middle of each panel that is switched off.
    void RebuildMarks();

    void afterRead(XmlNode node);
};

QString solarFilePath(const QString &solarFolder, quint64 buildingId);

// Reads a building's file and assigns its panels. Unless the result is FileOk the record is empty; a file with an
// outline that can't be read counts as foreign.
FileResult LoadSolarNem(const QString &solarFolder, quint64 buildingId, Solar_Nem &record);
// The same without assigning the panels, which takes most of the time: for those who need only flags, shift or marks.
FileResult readSolarFile(const QString &solarFolder, quint64 buildingId, Solar_Nem &record);

// Writes a changed record to where it came from. When that fails, the user is told, the record stays marked as changed
// and the result is false.
bool SaveSolarNem(Solar_Nem &record);
