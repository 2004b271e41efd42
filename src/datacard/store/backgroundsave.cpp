#include "datacard/store/backgroundsave.h"

#include "datacard/card.h"
#include "datacard/store/cardfile.h"
#include "foundation/changedfiles.h"

#include <QPointer>
#include <QScopeGuard>

// Few cards are copied within a millisecond, and soon written when something else needs their files. The disk confirms many
// together sooner, but copying them interrupts a typing user.
static constexpr std::size_t smallBatch = 64, largeBatch = 1024;

BackgroundSave::BackgroundSave(Source source)
    : source(std::move(source))
{
    pause.setSingleShot(true);
    pause.setInterval(std::chrono::milliseconds(700));
    connect(&pause, &QTimer::timeout, this, &BackgroundSave::start);
}

BackgroundSave::~BackgroundSave()
{
    stop();
}

void BackgroundSave::startAfterPause()
{
    pause.start();
}

// A round that has begun goes on to its end, or the last cards might never have their turn.
void BackgroundSave::start()
{
    pause.stop();
    needsAnotherRound = isInRound;
    if (isInRound)
        return;
    isInRound = true;
    waiting = source();
    writeNextBatch(smallBatch);
}

void BackgroundSave::writeNextBatch(std::size_t size)
{
    ChangedFiles files;
    for (; !waiting.empty() && batch.size() < size; waiting.pop_front()) {
        const CardPointer card = waiting.front().card.lock();
        if (!card || !card->changed)
            continue;
        const Copy &copy = batch.emplace_back(Copy{waiting.front(), copyOf(*card)});
        addIfChanged(files, *copy.card, copy.original.path);
        card->changed = false;
    }
    if (batch.empty())
        return endRound();

    const auto goOn = [this, number = ++batchNumber] {
        if (number != batchNumber) // stopped since
            return;
        finishBatch();
        writeNextBatch(smallBatch);
    };
    writer = std::async(std::launch::async, [this, goOn, files = std::move(files)]() mutable {
        const auto tellTheEnd = qScopeGuard([&] { QMetaObject::invokeMethod(this, goOn, Qt::QueuedConnection); });
        files.save(OnFailure::KeepSilent);
    });
}

std::size_t BackgroundSave::goOn()
{
    ++batchNumber; // the batches don't follow each other by themselves any more
    if (!writer.valid() || writer.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        finishBatch();
        if (waiting.empty())
            stop();
        else
            writeNextBatch(largeBatch);
    }
    return waiting.size() + batch.size();
}

void BackgroundSave::finishBatch()
{
    if (writer.valid())
        std::exchange(writer, {}).wait();
    for (const Copy &copy : std::exchange(batch, {}))
        if (const CardPointer card = copy.original.card.lock(); card && copy.card->changed) {
            card->changed = true;
            failed.push_back(copy.original);
        }
}

void BackgroundSave::stop()
{
    finishBatch();
    ++batchNumber;
    pause.stop();
    waiting.clear();
    failed.clear();
    isInRound = needsAnotherRound = isFailing = false;
}

// What has failed is tried once more, with one message for all. Who has read it isn't interrupted again until saving has
// worked once more; the tries go on.
void BackgroundSave::endRound()
{
    isInRound = false;
    if (std::exchange(needsAnotherRound, false))
        startAfterPause();
    const std::vector<Unsaved> unwritten = std::exchange(failed, {});
    isFailing = !unwritten.empty();
    if (std::exchange(hasTold, !unwritten.empty()))
        return;
    ChangedFiles files;
    for (const Unsaved &unsaved : unwritten)
        if (const CardPointer card = unsaved.card.lock())
            addIfChanged(files, *card, unsaved.path);
    const QPointer alive(this); // the valuation may be closed while the message is shown
    if (files.save() && alive)
        hasTold = isFailing = false;
}
