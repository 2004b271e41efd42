// Writes changed cards while the user goes on working. It lives on the UI thread, where it takes copies of a few cards
// at a time; other threads see only those. As just one such batch is ever on its way, no older state of a card can
// overtake a newer one, and whoever else touches the files has only to finishBatch() first.
//
// A card counts as saved from the moment of its copy, and as changed again when writing that fails.
#pragma once

#include "datacard/store/cardlists.h"

#include <QTimer>

#include <deque>
#include <future>

class BackgroundSave : public QObject {
public:
    struct Unsaved {
        std::weak_ptr<DKartaBase> card; // may be deleted before its turn
        QString path;
    };
    using Source = std::function<std::deque<Unsaved>()>;

    // The source tells which cards have changed.
    explicit BackgroundSave(Source source);
    ~BackgroundSave() override;

    // Writes all that has changed: once this hasn't been called for a moment, or beginning now.
    void startAfterPause();
    void start();
    // Goes on for somebody who waits, without waiting itself. Returns how many cards are left; what has failed stays
    // marked as changed, and he will tell of it.
    std::size_t goOn();
    // Waits for the cards that are being written; the others follow later.
    void finishBatch();
    // The same, but nothing follows. What isn't written is marked as changed.
    void stop();

    // While this is so, cards that count as saved may not be on the disk yet.
    bool isWriting() const { return !batch.empty(); }
    // The last round couldn't write them all, and nobody has stopped to do so himself.
    bool hasFailed() const { return isFailing; }

private:
    struct Copy {
        Unsaved original;
        CardPointer card;
    };

    void writeNextBatch(std::size_t size);
    void endRound();

    Source source;
    QTimer pause;
    std::deque<Unsaved> waiting;
    std::vector<Copy> batch; // belongs to the writer while there is one
    std::future<void> writer;
    int batchNumber = 0;
    std::vector<Unsaved> failed;
    bool isInRound = false;
    bool needsAnotherRound = false;
    bool isFailing = false;
    bool hasTold = false; // of a failure, and no round has succeeded since
};
