// Stores results and notes whether any of them is new, so that only cards that changed are written again.
#pragma once

#include <type_traits>

class Changes {
public:
    // True when the value differs. The comparison is exact; what is not a number always differs.
    template <class T> bool store(T &field, const std::type_identity_t<T> &value)
    {
        if (field == value)
            return false;
        field = value;
        return found = true;
    }
    // Takes over what another calculation reports.
    void note(bool changed) { found |= changed; }
    bool any() const { return found; }

private:
    bool found = false;
};
