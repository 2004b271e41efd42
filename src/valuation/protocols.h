// Numbered protocols on the progress of a construction or on an insured event. Each has a folder of its own, named by
// its number, with its photographs and documents.
#pragma once

#include "foundation/changedfiles.h"
#include "foundation/codetable.h"

#include <memory>

struct Protokol {
    static constexpr const char *element = "Protokol";
    static std::span<const Field> fields();

    static const CodeTable TypTable;

    quint32 Poradi = 0;
    quint32 TypKod = 0;
    Text<100> TypText;
    DateDMY Vyhotoveni;
    DateDMY Prohlidka;
    Text<100> ProhlidkaPritomnost;
    Text<100> Poznamka;

    bool changed = false;
};

// The protocols of a valuation. Each keeps its place in memory until it is deleted.
class Protokoly {
public:
    // Reads all protocols below the folder, once until clear().
    void load(const QString &folder);
    // Creates a protocol with its folder; one that exists is left alone. 0, or -1 after the user was told why not.
    int add(const QString &folder, quint32 number);
    // Moves a protocol with its folder to the recycle bin. 0, or -1 after the user was told why not.
    int remove(const QString &folder, quint32 number);
    // Adds the files of the protocols that have changed.
    void addChanged(ChangedFiles &files, const QString &folder);
    void clear();

    // Null when there is none of that number.
    Protokol *find(quint32 number) const;
    // One more than the highest.
    quint32 nextNumber() const;
    const std::vector<std::unique_ptr<Protokol>> &list() const { return protocols; }

private:
    std::vector<std::unique_ptr<Protokol>> protocols;
    bool loaded = false;
};

// The folder of one protocol below that of all.
QString protocolFolder(quint32 number, const QString &folder);
// Writes one protocol if it has changed; false when it could not be written.
bool saveProtocol(Protokol &protocol, const QString &folder);
