// The ribbon category "Právní vztahy": which legal relations of one ownership sheet its view and the map show.
#pragma once

#include "toolkit/frame/commands.h"
#include "valuation/open/loadedsheet.h"

#include <array>
#include <span>

class RelationCommands {
public:
    // Adds the commands for the sheet of that key; shown is called after each change, to show what is left.
    RelationCommands(CommandHandlers &commands, const PropertyKey &sheet, std::function<void()> shown);
    RelationCommands(const RelationCommands &) = delete;

    // Finds out anew what there is to choose from.
    void update(LV_Item &sheet);

private:
    struct Count {
        int all = 0, shown = 0;
        void add(bool isShown);
        // "C - (3 / 12 záznamů)"
        QString text(const char *section) const;
    };
    struct Part {
        Count count;
        std::array<Count, 6> categories; // by their numbers, which begin with 1
    };
    using Change = std::function<void(JPV_Filter &filter, int value)>;
    using Show = std::function<void(CommandState &state, const LV_Item &sheet)>;

    void add(CommandId id, const Change &change, const Show &show);
    void addSection(CommandId id, const char *name, bool JPV_Filter::*shown, const Count &count, bool byOwner);
    void addCategories(CommandId id, std::span<const char *const> names, int JPV_Filter::*category,
                       bool JPV_Filter::*shown, const Part &part);
    void addOthersOnMap(CommandId id, const char *question, bool shown);

    void listOwners(LV_Item &sheet);
    void listPeople(LV_Item &sheet);
    Part count(const std::vector<KN_JPV> &part, const LV_Item &sheet) const;

    CommandHandlers &commands;
    const PropertyKey key;
    const std::function<void()> shown;

    Count b1, d1, e;
    Part c, d;
    QStringList owners, people; // their texts in the order of the choices
    std::vector<int> ownerChoices;
};
