"""Prints what openpyxl, a reader of its own, finds in a workbook: one "name=value" a line."""
import sys
import warnings

import openpyxl

warnings.simplefilter("error")  # what it would have to repair
book = openpyxl.load_workbook(sys.argv[1])
results = openpyxl.load_workbook(sys.argv[1], data_only=True)
print(f"active={book.active.title}")
names = book.defined_names  # a list before version 3.1
for defined in names.values() if isinstance(names, dict) else names.definedName:
    print(f"{defined.name}={defined.attr_text}")
for sheet in book:
    facts = {
        "selected": sheet.sheet_view.tabSelected, "frozen": sheet.freeze_panes, "filter": sheet.auto_filter.ref,
        "size": openpyxl.load_workbook(sys.argv[1], read_only=True)[sheet.title].calculate_dimension(),
        "tables": [(table.ref, table.autoFilter.ref, table.totalsRowCount) for table in sheet.tables.values()],
        "conditions": [str(rule.sqref) for rule in sheet.conditional_formatting],
        "columns": " ".join(f"{span.min}-{span.max}:{span.width:g}{'h' * span.hidden}" for span in sheet.column_dimensions.values()),
    }
    for row in sheet.iter_rows():
        facts[f"height{row[0].row}"] = sheet.row_dimensions[row[0].row].height
        for cell in row:
            result = f" -> {results[sheet.title][cell.coordinate].value!r}" if cell.data_type == "f" else ""
            facts[cell.coordinate] = repr(cell.value) + result
            facts[cell.coordinate + " format"] = cell.number_format + " bold" * bool(cell.font.b) + " quoted" * cell.quotePrefix
    for name, value in facts.items():
        print(f"{sheet.title}!{name}={value}")
