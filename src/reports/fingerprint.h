// What a report tells, as a checksum for each of its chapters: the text, the tables and the pictures, but neither maps nor
// looks. Made anew from a valuation of today, it shows what would be printed differently.
#pragma once

#include <QStringList>

class Report;

// Lines of a checksum and the chapter's title. The pages' header belongs to the first one.
QString fingerprintOf(const Report &report, const QString &header);
// The titles of the chapters that differ, in their order.
QStringList differingChapters(const QString &written, const QString &today);
