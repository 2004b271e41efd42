// Where a grid finds the records that its rows show.
#pragma once

#include "toolkit/grid/row.h"

#include <functional>
#include <type_traits>

struct GridRecords {
    std::function<void(const std::function<void(void *record)> &visit)> each;
    std::function<void *(int row)> at; // null when the list has become shorter meanwhile
    std::function<void(const void *record, GridRow &row)> complete;

    // The look-up returns the list itself, or a list of pointers.
    template <class LookUp> static GridRecords from(LookUp lookUp)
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
        return records;
    }
    template <class LookUp, class Complete> static GridRecords from(LookUp lookUp, Complete complete)
    {
        using Item = std::remove_reference_t<decltype(lookUp()[0])>;
        using Record = std::remove_const_t<std::remove_pointer_t<Item>>;
        GridRecords records = from(lookUp);
        records.complete = [complete](const void *record, GridRow &row) {
            complete(*static_cast<const Record *>(record), row);
        };
        return records;
    }
};
