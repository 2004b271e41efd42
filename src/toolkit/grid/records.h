// Where a grid finds the records that its rows show.
#pragma once

#include "toolkit/grid/row.h"

#include <functional>
#include <type_traits>

// The type of the records in the list that a look-up returns.
template <class LookUp>
using RecordOf = std::remove_cv_t<std::remove_pointer_t<std::remove_cvref_t<decltype(std::declval<LookUp>()()[0])>>>;

struct GridRecords {
    std::function<void(const std::function<void(void *record)> &visit)> each;
    std::function<void *(int row)> at; // null when the list has become shorter meanwhile
    std::function<void(const void *record, GridRow &row)> complete;
    std::function<const void *()> list; // tells one list from another; unset when the look-up makes it anew each time

    const void *presentList() const { return list ? list() : nullptr; }

    // The look-up returns the list itself, or a list of pointers.
    template <class LookUp>
    static GridRecords from(LookUp lookUp, std::function<void(const RecordOf<LookUp> &, GridRow &)> complete)
    {
        using Item = std::remove_reference_t<decltype(lookUp()[0])>;
        static_assert(std::is_pointer_v<Item> || std::is_reference_v<decltype(lookUp())>,
                      "return the list, not a copy of it");
        static constexpr auto addressOf = [](Item &item) {
            if constexpr (std::is_pointer_v<Item>)
                return const_cast<void *>(static_cast<const void *>(item));
            else
                return const_cast<void *>(static_cast<const void *>(&item));
        };
        GridRecords records;
        records.each = [lookUp](const std::function<void(void *)> &visit) {
            for (auto &item : lookUp())
                visit(addressOf(item));
        };
        records.at = [lookUp](int row) -> void * {
            auto &&list = lookUp();
            return std::size_t(row) < std::size(list) ? addressOf(list[std::size_t(row)]) : nullptr;
        };
        if constexpr (std::is_reference_v<decltype(lookUp())>)
            records.list = [lookUp]() -> const void * { return &lookUp(); };
        if (complete)
            records.complete = [complete](const void *record, GridRow &row) {
                complete(*static_cast<const RecordOf<LookUp> *>(record), row);
            };
        return records;
    }
};
