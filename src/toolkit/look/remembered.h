// Layouts ask for the same measures of texts again and again, and finding one out takes its time.
#pragma once

#include <QHash>

// Gives what is known of the key, or else measures it. When too much is known, it begins anew.
template <class Key, class Measure> int remembered(QHash<Key, int> &known, const Key &key, const Measure &measure)
{
    constexpr qsizetype most = 5000;
    if (const auto found = known.constFind(key); found != known.cend())
        return *found;
    if (known.size() == most)
        known.clear();
    return known[key] = measure();
}
