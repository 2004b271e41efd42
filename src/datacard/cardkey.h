// How windows and notices name a data card. Never by a pointer: cards are read anew with each load, deleted and
// replaced by others of another kind.
#pragma once

#include <QHashFunctions>

struct CardKey {
    quint32 KU = 0;
    quint64 IdKN = 0;
    bool future = false; // the card of its own that describes the future state

    CardKey inState(bool isFuture) const { return {KU, IdKN, isFuture}; }
    bool operator==(const CardKey &) const = default;
};

inline size_t qHash(const CardKey &key, size_t seed = 0)
{
    return qHashMulti(seed, key.KU, key.IdKN, key.future);
}
