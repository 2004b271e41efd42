// Rectangles of cells and their names, such as "A4:G20". Rows and columns count from 0.
#pragma once

#include <QString>

#include <optional>

struct CellRange {
    static constexpr int maxRows = 1'048'576, maxColumns = 16'384;

    int top = 0, left = 0, bottom = 0, right = 0;

    // Reads "B2", "A4:G20" or "$A$4:$G$20"; nothing for anything else.
    static std::optional<CellRange> named(const QString &name);
    // "A4:G20", with the anchor "$" before each column and row.
    QString name(const QString &anchor = {}) const;
};

// "A" for column 0, "AA" for 26.
QByteArray columnName(int column);
