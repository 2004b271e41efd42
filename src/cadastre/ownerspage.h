// The page on which the cadastre's public viewer lists the owners of a property.
#pragma once

#include <QString>

#include <optional>
#include <vector>

struct ListedOwner {
    QString name;  // with the address
    QString share; // empty for the whole
};

// The first two cells of each row that has cells; headings aren't any.
std::vector<ListedOwner> ParseOwnersTable(const QString &table);

// A line for each owner, and their number above more than two. None for any other page of the viewer, and while it asks
// the user to prove that he is a person.
std::optional<QString> readOwnersPage(const QString &page);
