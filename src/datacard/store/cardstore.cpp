#include "datacard/store/cardstore.h"

#include "datacard/card.h"
#include "datacard/store/backgroundsave.h"
#include "datacard/store/cardfile.h"
#include "foundation/changedfiles.h"
#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/parallel.h"
#include "foundation/setaside.h"

#include <atomic>

DKarta_Manager g_DKarty;

DKarta_Manager::DKarta_Manager() = default;
DKarta_Manager::~DKarta_Manager() = default;

QString DKarta_Manager::pathOf(const DKartaBase &card) const
{
    return CardFile{card.GetKind(), keyOf(card)}.pathIn(folder);
}

// ---- creating and deleting

DKartaBase *DKarta_Manager::Create(CardKind kind, const CardKey &key)
{
    if (kind == CardKind::None || find(kind, key))
        return nullptr;
    DKartaBase *card = add(makeCard(kind), key);
    card->KU = key.KU;
    card->IdKN = key.IdKN;
    card->changed = card->inSubject = true;
    if (key.future)
        card->CenyRekap.SB_stav = DKarta_Ceny::FutureState;
    // A file of that name holds somebody's work, which wasn't seen: perhaps its disk was away.
    keepAsideBeforeWriting(pathOf(*card));
    return card;
}

bool DKarta_Manager::Delete(CardKind kind, const CardKey &key)
{
    if (kind == CardKind::None)
        return true;
    finishBatch();
    const QString path = CardFile{kind, key}.pathIn(folder);
    const bool mayHaveFile = FileExists(path) || !FileExists(folder);
    if (mayHaveFile && !DeleteFileChecked(path))
        return false;
    remove(kind, key);
    return true;
}

void DKarta_Manager::discard(const DKartaBase &card)
{
    finishBatch();
    remove(card.GetKind(), keyOf(card));
}

void DKarta_Manager::DeleteAll()
{
    saver.reset();
    static_cast<CardLists &>(*this) = {};
    folder.clear();
}

// ---- saving

bool DKarta_Manager::Save(DKartaBase &card)
{
    finishBatch();
    ChangedFiles files;
    addIfChanged(files, card, pathOf(card));
    return files.save();
}

bool DKarta_Manager::SaveAll()
{
    ChangedFiles files;
    addChanged(files);
    return files.save();
}

void DKarta_Manager::addChanged(ChangedFiles &files)
{
    stopSaving();
    for (DKartaBase *card : all())
        if (card->changed)
            addIfChanged(files, *card, pathOf(*card));
}

bool DKarta_Manager::sortRows()
{
    std::atomic<bool> hasMoved = false;
    const std::vector<DKartaBase *> cards = all();
    forEachInParallel(cards, [&hasMoved](DKartaBase *card) {
        if (card->sortRows())
            hasMoved = card->changed = true;
    });
    return hasMoved;
}

BackgroundSave &DKarta_Manager::background()
{
    const auto unsaved = [this] {
        std::deque<BackgroundSave::Unsaved> cards;
        for (const bool future : {false, true})
            for (const CardKind kind : kinds)
                for (const CardPointer &card : listOf(kind, future))
                    if (card->changed)
                        cards.push_back({card, pathOf(*card)});
        return cards;
    };
    if (!saver)
        saver = std::make_unique<BackgroundSave>(unsaved);
    return *saver;
}

void DKarta_Manager::saveSoon()
{
    background().startAfterPause();
}

void DKarta_Manager::saveInBackground()
{
    background().start();
}

std::size_t DKarta_Manager::saveFurther()
{
    return background().goOn();
}

void DKarta_Manager::stopSaving()
{
    if (saver)
        saver->stop();
}

bool DKarta_Manager::isSaved() const
{
    return !(saver && saver->isWriting()) && std::ranges::none_of(all(), &DKartaBase::changed);
}

bool DKarta_Manager::hasFailedToSave() const
{
    return saver && saver->hasFailed();
}

void DKarta_Manager::finishBatch()
{
    if (saver)
        saver->finishBatch();
}

// ---- loading

DKarta_Manager::Unread DKarta_Manager::LoadAll(const CardLists &former, Progress2 *job)
{
    const std::vector<CardFile> files = cardFilesIn(folder);
    std::vector<CardReading> readings(files.size());
    if (job) {
        job->SetLine2("Načítání datových karet");
        job->setPosition(1, 0);
        job->setRange(1, int(files.size()));
    }
    inParallel(files.size(), [&](std::size_t index) {
        const DKartaBase *known = former.find(files[index].kind, files[index].key);
        readings[index] =
            known && known->changed ? CardReading{CardReading::Read, copyOf(*known)} : readCard(files[index], folder);
        if (job)
            job->advance(1);
    });

    reserve(files.size());
    Unread unread;
    for (std::size_t index = 0; index < files.size(); ++index) {
        const auto path = [&] { return files[index].pathIn(folder); };
        switch (readings[index].result) {
        case CardReading::Read: add(std::move(readings[index].card), files[index].key); break;
        case CardReading::Useless: (setAside(path()) ? unread.setAside : unread.others) << path(); break;
        case CardReading::Unopened: unread.others << path(); break;
        case CardReading::Missing: break;
        }
    }

    for (const DKartaBase *card : former.all())
        if (const CardKey key = former.keyOf(*card); !find(card->GetKind(), key))
            add(copyOf(*card), key)->changed = true;
    return unread;
}

void DKarta_Manager::swapCards(DKarta_Manager &other)
{
    stopSaving();
    other.stopSaving();
    std::swap<CardLists>(*this, other);
}
