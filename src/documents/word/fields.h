// Fields of a Word document: an instruction, and between two marks the result that it gave last.
#pragma once

#include <QList>
#include <QString>

#include <pugixml.hpp>

struct WordField {
    QString instruction; // such as "SEQ Obrázek \* ARABIC"
    // The runs with its marks; a field that has never had a result lacks the one between instruction and result.
    pugi::xml_node begin, separator, end;

    // The first word of the instruction in capitals.
    QString name() const;
    // What follows a switch such as "\t", without quotation marks.
    QString argument(const QString &option) const;
    bool has(const QString &option) const;
};

// All complete fields below a node, in the order in which they end.
QList<WordField> fieldsIn(pugi::xml_node root);

// Write a field into a line, before one of its elements or at its end. The result goes between the two.
void beginField(pugi::xml_node line, pugi::xml_node before, const QByteArray &instruction);
void endField(pugi::xml_node line, pugi::xml_node before);
