// What a person wants to see of a valuation before he opens it.
#pragma once

#include "valuation/head.h"

#include <QScrollArea>

class FactList;
class PictureBox;
class QGridLayout;
class QLabel;

class ValuationSummary : public QScrollArea {
    Q_OBJECT

public:
    explicit ValuationSummary(QWidget *parent = nullptr);

    // Shows a valuation of that group, or nothing.
    void show(const PosudekHead *head, const QString &group);
    // Says in its place that several are selected.
    void showNumber(std::size_t valuations);

    QSize sizeHint() const override { return {300, 200}; }

private:
    QLabel *addText(int id, const QString &label = {});
    PictureBox *addPicture(int id, const QString &label, int height);
    FactList *addCounts();
    QWidget *addLock();
    void addRow(const QString &label, QWidget *value);

    QLabel *number; // of those that are selected
    QWidget *content;
    QGridLayout *rows;
    QLabel *holder; // who has locked it
    QWidget *lock;
    QLabel *damage;
    QLabel *numbers, *name, *subject, *address, *client, *bank;
    FactList *counts;
    PictureBox *bankLogo, *photo;
};
