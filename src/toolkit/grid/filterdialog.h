// Lets the user choose the texts of a column that its filter lets through.
#pragma once

#include <QDialog>

#include <optional>
#include <set>

class Grid;

class FilterDialog : public QDialog {
public:
    FilterDialog(const QStringList &texts, QWidget *parent);

    // The texts that pass, or nothing when all do.
    std::optional<std::set<QString>> chosen() const;

private:
    Grid *list;
};
