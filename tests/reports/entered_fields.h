// Which fields of a record reach the reader. Each field of its file is changed in turn, so a new one is missed until it is
// printed or listed as one that nobody enters.
#pragma once

#include "foundation/xml.h"

#include <QRegularExpression>
#include <QSet>

class EnteredFields {
public:
    // The expressions tell paths such as "/Vymery/Vymera/patro" that can't be entered, or needn't be printed.
    explicit EnteredFields(const QStringList &others)
        : others(others.join('|'))
    {
    }

    // The path begins with the name. What is worked out from the record is settled after each change, and `print` returns
    // all that the reader gets.
    template <class R>
    void tryAllOf(R &record, const QString &name, const std::function<void()> &settle,
                  const std::function<QString()> &print)
    {
        settle();
        const R original = record;
        const QByteArray stored = bytesOf(record);
        const QString before = print();
        XmlDocument document;
        const XmlNode root = document.createRoot("record");
        WriteXml(record, root);
        for (const pugi::xpath_node &found : root.handle().select_nodes(".//*[not(*)]")) {
            const pugi::xml_node leaf = found.node();
            const QString path = name + pathOf(leaf);
            if (shown.contains(path) || path.contains(others))
                continue;
            const QByteArray value = leaf.child_value();
            for (const QByteArray &other : otherValues(value)) {
                leaf.text().set(other.constData());
                ReadXml(record, root);
                settle();
                if (bytesOf(record) != stored) { // else it is a result, and was worked out anew
                    entered += path;
                    if (print() != before)
                        shown += path;
                }
                record = original;
            }
            leaf.text().set(value.constData());
        }
    }

    std::string lost() const
    {
        QStringList paths = (entered - shown).values();
        paths.sort();
        return paths.join('\n').toStdString();
    }
    qsizetype count() const { return shown.size(); }

private:
    // The parts of a parcel or a building count as one.
    static QString pathOf(pugi::xml_node node)
    {
        static const QRegularExpression part(R"((?<=^Plocha|_cast)[\dZ]$)");
        return node.parent().parent() ? pathOf(node.parent()) + '/' + QString(node.name()).remove(part) : QString();
    }
    // A switch knows only 0 and 1, a code a few more.
    static QByteArrayList otherValues(const QByteArray &value)
    {
        if (value.contains('-') && value.size() == 10)
            return {"2025-03-09"};
        bool isNumber = false;
        const double number = value.toDouble(&isNumber);
        if (!isNumber)
            return {value + "x"};
        const auto more = [&](int by) { return QByteArray::number(number + by, 'f', value.contains('.') ? 4 : 0); };
        return {number == 0 ? "1" : "0", more(1), more(2)};
    }
    template <class R> static QByteArray bytesOf(const R &record)
    {
        XmlDocument document;
        WriteXml(record, document.createRoot("record"));
        return document.toBytes();
    }

    const QRegularExpression others;
    QSet<QString> entered, shown;
};
