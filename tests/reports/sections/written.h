// What a writer has written, as a text to search: a line for each heading, paragraph, fact, row and picture.
#pragma once

#include "foundation/job.h"
#include "reports/report.h"

#include <gmock/gmock.h>

class Written {
public:
    explicit Written(const std::function<void(Report &)> &write)
    {
        Progress2 job;
        Report report(job);
        write(report);
        for (const Report::Block &block : report.blocks())
            std::visit([this](const auto &content) { add(content); }, block);
        log = job.log();
    }

    int count(const char *part) const { return int(QString::fromStdString(text).count(part)); }

    std::string text; // cells are parted by " | ", and all blanks are plain ones
    QString log;
    bool hasContent = false; // beside headings that would vanish

private:
    void line(QString line, bool isContent = true)
    {
        text += line.replace(QChar(0x00A0), ' ').toStdString() + '\n';
        hasContent |= isContent;
    }
    void add(const Report::Heading &heading) { line("# " + heading.title, heading.isFixed); }
    void add(const Report::Paragraphs &paragraphs) { line(paragraphs.lines.join('\n')); }
    void add(Report::Page) {}
    void add(const QList<Report::Result> &) {}
    void add(const Report::PictureTable &table) { add(table.table); }
    void add(const Facts &facts)
    {
        for (const Fact &fact : facts)
            line(fact.label + " | " + fact.value);
    }
    void add(const Table &table)
    {
        for (const Table::Row &row : table.rows)
            line(joined(row.cells, " | "));
    }
    void add(const Report::Figures &figures)
    {
        for (const Figure &figure : figures.figures)
            line((figures.isLarge ? "[large] " : "[small] ") + figure.caption);
    }
    void add(const Report::File &file)
    {
        for (const auto &[title, value] : file.values.texts.asKeyValueRange())
            line(title + " | " + value);
    }
};
