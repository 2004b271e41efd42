// Finds deeds among the PDF files of a folder, where their names tell the deed's id and its proceeding.
#pragma once

#include <QStringList>

#include <vector>

class ListinyStore {
public:
    // The label names the store in messages.
    explicit ListinyStore(const QString &root = {}, const QString &label = {})
        : root(root)
        , label(label)
    {
    }

    // Lists the files of the folder and all folders below it, once or whenever it is forced.
    void Scan(bool force = false);

    // The files of a proceeding such as "V-1234/2020-101", by their paths below the root.
    QStringList FindByRizeni(const QString &rizeni) const;

    QString root;
    QString label;
    QStringList paths;        // below the root
    std::vector<quint64> ids; // for each path the deed's id, 0 when the name doesn't begin with one

private:
    bool scanned = false;
};
