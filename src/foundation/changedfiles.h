// Saves the files of many records together, because a disk confirms several at a time.
//
//     ChangedFiles files;
//     files.add(head, headPath);
//     for (Card &card : cards)
//         files.add(card, pathOf(card));
//     files.save();
#pragma once

#include "foundation/record.h"

// Who tries again by himself need not tell the user every time.
enum class OnFailure { Tell, KeepSilent };

class ChangedFiles {
public:
    // Takes the record's file along if the record has changed. It must stay in its place until save(),
    // which writes it as it is then.
    template <Record R> void add(R &record, const QString &path)
    {
        if (record.changed)
            files.push_back({path, &recordType<R>(), &record, fileRootOf<R>(), &record.changed, {}});
    }

    bool isEmpty() const { return files.empty(); }
    // All of them lie in one folder, but are to be written into a copy of it.
    void moveTo(const QString &folder, const QString &former);

    // Writes the files, but for those that would come out as they are. When that fails for some, the user is told which,
    // their records stay marked as changed and the result is false.
    bool save(OnFailure onFailure = OnFailure::Tell);

private:
    struct File {
        QString path;
        const RecordType *type;
        const void *record;
        const char *root;
        bool *changed;
        QString error;
    };
    std::vector<File> files;
};
