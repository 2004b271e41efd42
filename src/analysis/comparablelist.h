// One of the six lists of comparables, with its folder. Whatever adds, deletes or switches a comparable sorts and numbers
// all lists anew, so keep the id of a comparable and find it at each use.
#pragma once

#include "analysis/comparable.h"
#include "datacard/areas/categorylist.h"
#include "foundation/changedfiles.h"

class Analyzy;
struct MetodikaCena;

struct ListKind {
    const char *name; // of its folder
    bool rent, land;
    bool sales;     // recorded ones, as opposed to offers
    quint32 colour; // of its marks on maps, ARGB

    // Whether the method that the list serves is on.
    bool isUsedBy(const MetodikaCena &methods) const;
};

class AnalyzaList {
public:
    AnalyzaList(Analyzy &owner, const ListKind &kind);

    const ListKind kind;
    std::vector<AnalyzaItem> items; // by category, then by id
    QString folder;                 // empty while no valuation is open

    // Null when it isn't in the list.
    AnalyzaItem *find(const QUuid &id);
    // The comparable that was made from the same sale or advert; null when there is none.
    const AnalyzaItem *findSame(const KN_CenovyUdaj &sale) const;
    const AnalyzaItem *findSame(const PorovnavaciDB &advert) const;
    bool holds(const KN_CenovyUdaj &sale) const { return findSame(sale); }
    // The categories of the comparables with their counts; that of those without one only by force.
    KategorieList CountKategorie(bool force = false) const;
    // The active comparables that lie within that distance of the subject.
    Whereabouts GetBoundsNear(const geo::Box &subject, double maxDistance,
                              double radius = AnalyzaItem::usualRadius) const;

    // ---- changing

    // An empty comparable with a new id, marked as changed and not written yet.
    AnalyzaItem &AddItem(const std::optional<Kategorie> &kategorie = {});
    // A comparable with these data and a new id, calculated and written.
    AnalyzaItem &add(const PorovnavaciDB &data, const KN_CenovyUdaj &sale = {});
    // The same from a recorded sale. False when the list holds that already.
    bool AddCenovyUdaj(const KN_CenovyUdaj &sale);
    // Takes it out with its files; the user hears of one that stays.
    void DeleteItem(QUuid id);
    // One that is switched off stays in the list, without a number and outside the statistics.
    void SetDisabled(QUuid id, bool disabled);
    // Sorts the list and numbers it from the counter on. True when a number has changed.
    bool Renumber(quint32 &counter);

    // ---- files; a record that could not be written stays marked as changed, and the user knows

    bool Save();
    bool Save(AnalyzaItem &item);
    // Leaves that to the caller's files.
    void addChanged(ChangedFiles &files);
    // Reads the folder in place of what the list held. Returns the files that can't be read.
    QStringList Load();
    // Forgets the comparables and the folder; no file is touched.
    void Clear();

    // Index 0 is the main photograph, 1 to 5 are further ones; any other has no path. The view shows the first five.
    static constexpr int lastPhoto = 5, shownPhotos = 5;
    QString GetPhotoPath(const QUuid &id, int index) const;

private:
    AnalyzaItem &insert(AnalyzaItem item);
    void addChanged(ChangedFiles &files, AnalyzaItem &item) const;
    QString pathOf(const char *prefix, const QUuid &id) const;

    Analyzy &owner;
};
