// Small Word documents for tests.
#pragma once

#include <QString>
#include <QStringList>
#include <QTemporaryDir>

#include <pugixml.hpp>

class Sample {
public:
    // A document of our styles whose text is given in short: "Nadpis1:Title" is a paragraph of a style, "| a | b" a row
    // of a table, what begins with "<" is markup as it stands.
    QString document(const QString &name, const QStringList &lines, const QString &pageSettings = {}) const;
    QString path(const QString &name) const { return folder.filePath(name); }
    // A template of the program.
    static QString programTemplate(const QString &name);

    // The text of a document in the same short form.
    static QStringList lines(const QString &path);
    // What Word would call damaged: references to styles, lists, notes or parts that don't exist, numbers given twice,
    // malformed XML, lists out of the schema's order.
    static QStringList faults(const QString &path);
    // What a reader that isn't ours finds in it: a line for each paragraph and row, and the number of pictures.
    static QString foreignReading(const QString &path);
    // All values of an attribute below a node, such as {"w:num", "w:numId"}; every element when no name is given.
    static QStringList valuesOf(pugi::xml_node root, const char *element, const char *attribute);

private:
    QTemporaryDir folder;
};
