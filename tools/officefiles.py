"""What the scripts that make the Word and the Excel templates share: the look, and how a package is written."""
import os
import zipfile

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "resources", "data", "Sablony")

FONT = "Arial"  # has the same widths on every system, and so the same pages
INK = "1F3A5F"  # headings and the rule below the page header
LINE = "B8C4D2"  # lines of tables
SHADE = "EAF0F6"  # headings of tables
QUIET = "5B6B7D"  # page header and footer

R = "http://schemas.openxmlformats.org/officeDocument/2006/relationships"
HEAD = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'


def relations(targets):
    entries = "".join(f'<Relationship Id="rId{i}" Type="{R}/{type}" Target="{file}"/>' for i, (type, file) in enumerate(targets, 1))
    return HEAD + f'<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">{entries}</Relationships>'


def write_package(name, main, kind, content, related):
    """Writes a template from its main part and those that belong to it: (relation, file beside it, kind, content)."""
    folder, main_file = main.split("/")
    kinds = [(main, kind)] + [(f"{folder}/{file}", kind) for _, file, kind, _ in related]
    overrides = "".join(f'<Override PartName="/{part}" ContentType="application/vnd.openxmlformats-officedocument.{kind}+xml"/>'
                        for part, kind in kinds)
    files = {
        "[Content_Types].xml": HEAD + '<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types">'
        '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>'
        f'<Default Extension="xml" ContentType="application/xml"/>{overrides}</Types>',
        "_rels/.rels": relations([("officeDocument", main)]),
        main: content,
        f"{folder}/_rels/{main_file}.rels": relations([(type, file) for type, file, _, _ in related]),
    }
    files.update({f"{folder}/{file}": content for _, file, _, content in related})
    target = os.path.join(FOLDER, name)
    os.makedirs(os.path.dirname(target), exist_ok=True)
    with zipfile.ZipFile(target, "w", zipfile.ZIP_DEFLATED) as package:
        for path, content in files.items():
            entry = zipfile.ZipInfo(path, (2026, 1, 1, 0, 0, 0))  # the same input gives the same file
            entry.compress_type = zipfile.ZIP_DEFLATED
            package.writestr(entry, content)
