// The file of a data card. Its name tells which card it holds: "S_612952_1234.xml", for the future state with a "B"
// before it.
#pragma once

#include "datacard/store/cardlists.h"

class ChangedFiles;

struct CardFile {
    CardKind kind;
    CardKey key;

    // None for a name that the program wouldn't give to a card.
    static std::optional<CardFile> named(const QString &name);
    QString name() const;
    QString pathIn(const QString &folder) const { return folder + '/' + name(); }
};

// By their names.
std::vector<CardFile> cardFilesIn(const QString &folder);

// Podil_Hodnota of a card from a file of an earlier version, which held no share.
constexpr double unknownShare = -1;

struct CardReading {
    enum Result {
        Read,
        Missing,
        Useless,  // damaged, or a card of an earlier version
        Unopened, // it may be a good one, and is copied aside before it is written over
    };
    Result result = Missing;
    CardPointer card;
};
// From any thread. Kind, key and state of the card are those of the file's name, whatever stands in it.
CardReading readCard(const CardFile &file, const QString &folder);

// Takes the card's file along if the card has changed.
void addIfChanged(ChangedFiles &files, DKartaBase &card, const QString &path);
