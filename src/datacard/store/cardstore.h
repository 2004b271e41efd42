// The data cards of a valuation with their files. Those of the open one are g_DKarty, which belongs to the UI thread:
//
//     DKartaBase *card = g_DKarty.find(key);      // at each use anew; cardlists.h tells how to find and walk them
//     card->CenyRekap.Necenotvorna = true;
//     card->changed = true;
//     g_DKarty.Save(*card);                       // or saveSoon(), or leave it to the next save of the valuation
//
// Cards are made in cardcreation.h and cardchanges.h; what is done to all of them stands in allcards.h.
#pragma once

#include "datacard/store/cardlists.h"

class BackgroundSave;
class ChangedFiles;
class Progress2;

class DKarta_Manager : public CardLists {
public:
    DKarta_Manager();
    ~DKarta_Manager();

    QString folder; // of the files

    // ---- creating and deleting

    // An empty card that is marked as changed and not written yet; null when there is one of that kind and key.
    DKartaBase *Create(CardKind kind, const CardKey &key);
    template <class Card> Card *Create(const CardKey &key) { return static_cast<Card *>(Create(Card::kind, key)); }
    // Deletes the card and its file, whichever there is. False when the file stays: so does the card, and the user knows.
    bool Delete(CardKind kind, const CardKey &key);
    // Takes back a new card that couldn't be written; no file is touched.
    void discard(const DKartaBase &card);
    // Forgets all cards and their folder; no file is touched.
    void DeleteAll();

    // ---- saving; a card that could not be written stays marked as changed

    // Writes the card if it has changed. False when that failed, and the user knows.
    bool Save(DKartaBase &card);
    // The same for all cards, with one message.
    bool SaveAll();
    // Leaves that to the caller's files, which he saves before the next event is handled.
    void addChanged(ChangedFiles &files);
    // Puts the rows of all cards in order, and marks those where one moved. True when there were any.
    bool sortRows();

    // Have all changed cards written in the background: at the user's next pause, or beginning now.
    void saveSoon();
    void saveInBackground();
    // Goes on with that for somebody who waits, and returns how many cards are left. A save must follow: it writes again,
    // and tells of, what has failed.
    std::size_t saveFurther();
    // Leaves the rest of that to a later save.
    void stopSaving();
    // Whether the disk has all cards as they are, and whether the last try of the above to bring them there failed.
    bool isSaved() const;
    bool hasFailedToSave() const;

    // ---- loading

    struct Unread {
        QStringList setAside; // damaged files, and cards of earlier versions: they make room at once
        QStringList others;   // these may be good, and stay
    };
    // Fills an empty store from its folder. Of the cards that the valuation had before, it copies those that aren't saved
    // or whose files are lost. Returns the files that it couldn't read. A job's second bar counts them all.
    Unread LoadAll(const CardLists &former = {}, Progress2 *job = nullptr);
    // Exchanges the cards of the two.
    void swapCards(DKarta_Manager &other);

private:
    QString pathOf(const DKartaBase &card) const;
    BackgroundSave &background();
    void finishBatch();

    std::unique_ptr<BackgroundSave> saver; // made when it is first needed
};

extern DKarta_Manager g_DKarty;
