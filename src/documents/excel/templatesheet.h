// The rows and cells that a template has in a sheet, and the formats that it gives to others.
#pragma once

#include <pugixml.hpp>

#include <map>
#include <vector>

struct TemplateRow {
    pugi::xml_node node; // empty for a row that the template doesn't have
    std::map<int, pugi::xml_node> cells;
};

class TemplateSheet {
public:
    // Reads a sheet's root element. Rows and cells that were known by their order alone get their names.
    explicit TemplateSheet(pugi::xml_node sheet);

    // The row at that place, an empty one when there is none.
    const TemplateRow &row(int index) const;
    // The format that shows at a column of a row: the cell's own one, or else that of what is around it.
    int format(const TemplateRow &row, int column) const;
    // The format of the whole row, or else of the whole column.
    int formatAround(const TemplateRow &row, int column) const;

    std::map<int, TemplateRow> rows;

private:
    std::vector<int> columnFormats;
};

// Hides columns in a sheet's root element; they keep their widths and formats.
void hideColumns(pugi::xml_node sheet, int first, int last);
