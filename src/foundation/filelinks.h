// Whoever may write into a shared folder, or sends a valuation, can lay a link there to any file of the user's. An office
// links settings and cards on purpose.
#pragma once

#include <QByteArray>
#include <QStringList>

// Whether the file lies among what is the user's alone, where nobody else can lay a link.
bool isUsersOwn(const QString &path);

// Whether the file is a record of the same kind as that content.
bool holdsSameKind(const QString &path, const QByteArray &content);

// Where a link leads, or a remark for people where a share doesn't tell; empty for what is no link.
QString targetOfLink(const QString &path);

// Tells the user which links have given way to new files, once whoever writes has ended: he may wait for that thread.
void tellReplacedLink(const QString &link, const QString &target);

// The links in a folder that lead out of it, by their names below it. Copies and archives take along what lies there.
QStringList linksLeadingOut(const QString &folder);
// Whether it may go along, after a question that names it and says what happens otherwise. True when there is nothing.
bool mayTakeAlong(const QString &folder, const QStringList &links, const QString &otherwise);
// They and what they lead to, for people.
QString namesOfLinks(const QString &folder, const QStringList &links);
