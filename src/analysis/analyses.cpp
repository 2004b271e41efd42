#include "analysis/analyses.h"

#include "foundation/files.h"
#include "foundation/user.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

#include <QDir>

Analyzy g_Analyzy;

static constexpr quint32 purple = 0xff800080, blue = 0xff0000ff, green = 0xff008000;
static constexpr char marketFileName[] = "/Porovnavaci.xml", rentFileName[] = "/Vynosova.xml";

Analyzy::Analyzy()
    : PI(*this, {.name = "PI", .colour = purple})
    , PP(*this, {.name = "PP", .sales = true, .colour = blue})
    , PI_P(*this, {.name = "PI_P", .land = true, .colour = purple})
    , PP_P(*this, {.name = "PP_P", .land = true, .sales = true, .colour = blue})
    , VI(*this, {.name = "VI", .rent = true, .colour = green})
    , VI_P(*this, {.name = "VI_P", .rent = true, .land = true, .colour = green})
{
}

std::vector<const AnalyzaList *> Analyzy::listsOf(bool rent) const
{
    auto &self = const_cast<Analyzy &>(*this);
    const std::vector<AnalyzaList *> found = rent ? self.rentLists() : self.marketLists();
    return {found.begin(), found.end()};
}

std::vector<const AnalyzaList *> Analyzy::listsInUse(bool rent, const MetodikaCena &methods) const
{
    std::vector<const AnalyzaList *> used = listsOf(rent);
    std::erase_if(used, [&methods](const AnalyzaList *list) { return !list->kind.isUsedBy(methods); });
    return used;
}

int Analyzy::Renumber()
{
    int changed = 0;
    for (const auto &analysis : {marketLists(), rentLists()}) {
        quint32 counter = 1;
        for (AnalyzaList *list : analysis)
            changed += list->Renumber(counter);
    }
    return changed;
}

AddedListing Analyzy::AddFromWeb(PorovnavaciDB &listing, bool landWhenUncategorised, const MetodikaCena &methods)
{
    if (listing.typ == ListingType::Unknown)
        return {AddedListing::UnknownType, "Nerozpoznán typ nemovitosti"};
    if (listing.typ != ListingType::Sale && listing.typ != ListingType::Rent)
        return {AddedListing::BadType, "Interní chyba -3"};

    const quint32 code = listing.kategorie_druh;
    const bool rent = listing.typ == ListingType::Rent;
    const bool land = code == category::None ? landWhenUncategorised : isLandCategory(code);
    AnalyzaList &list = rent ? (land ? VI_P : VI) : (land ? PI_P : PI);
    if (!list.kind.isUsedBy(methods))
        return {
            AddedListing::MethodOff,
            QString("Není povolena %1 metoda %2.").arg(rent ? "výnosová" : "porovnávací", land ? "pozemků" : "staveb")};

    if (list.findSame(listing))
        return {AddedListing::Duplicate, "Inzerce se stejným url už je vložena."};

    listing.ID = list.add(listing).id();
    return {AddedListing::Added, {}, &list};
}

// ---- files

QStringList Analyzy::readFiles(const QString &root)
{
    folder = root;
    QStringList unreadable;
    for (AnalyzaList *list : lists()) {
        list->folder = existingPath(root + '/' + list->kind.name);
        CreateFolderChecked(list->folder);
        unreadable += list->Load();
    }
    for (const auto &[file, name] : {std::pair(&marketFile, marketFileName), std::pair(&rentFile, rentFileName)}) {
        *file = {};
        if (const QString path = existingPath(root + name); LoadFileAsRoot(*file, path) == FileForeign)
            unreadable += path;
    }
    return unreadable;
}

void Analyzy::adopt(Analyzy &read, PosudekData &valuation)
{
    folder = read.folder;
    const auto own = lists(), others = read.lists();
    for (std::size_t i = 0; i < own.size(); ++i) {
        own[i]->folder = others[i]->folder;
        own[i]->items = std::move(others[i]->items);
    }
    *valuation.marketEvaluation = marketFile = read.marketFile;
    *valuation.rentEvaluation = rentFile = read.rentFile;
    Renumber();
}

QString Analyzy::unreadableText(const QStringList &paths)
{
    QString text;
    for (const QString &path : paths)
        text += "  SELHALO načtení souboru analýzy  " + QDir::toNativeSeparators(path) + "\r\n";
    return text + "  Než takový soubor nahradí nový, uloží se vedle něj jeho kopie.\r\n";
}

void Analyzy::Load(PosudekData &valuation, const CardLists &cards)
{
    Analyzy read;
    const QStringList unreadable = read.readFiles(valuation.folders.analyzy);
    adopt(read, valuation);
    EvaluatePorovnavaci(valuation, cards);
    EvaluateVynosova(valuation, cards);
    if (!unreadable.isEmpty())
        user::warn(unreadableText(unreadable), "Analýzy");
}

void Analyzy::addChanged(const PosudekData &valuation, ChangedFiles &files)
{
    if (folder.isEmpty())
        return;
    for (AnalyzaList *list : lists())
        list->addChanged(files);

    const auto add = [&](const AnalyzaVyhodnoceni &evaluation, Filed<AnalyzaVyhodnoceni> &file, const char *name) {
        if (!sameFields<AnalyzaVyhodnoceni>(evaluation, file))
            file = {evaluation, true};
        if (file.changed)
            files.add(file, existingPath(folder + name));
    };
    add(*valuation.marketEvaluation, marketFile, marketFileName);
    add(*valuation.rentEvaluation, rentFile, rentFileName);
}

bool Analyzy::Save(const PosudekData &valuation)
{
    ChangedFiles files;
    addChanged(valuation, files);
    return files.save();
}

void Analyzy::Clear()
{
    folder.clear();
    for (AnalyzaList *list : lists())
        list->Clear();
}
