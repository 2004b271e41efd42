// A part of a form: rows of controls, in a box with a heading or bare. It hides itself when nothing in it is shown.
#pragma once

#include <QWidget>

class QHBoxLayout;
class QLabel;
class RowsLayout;

class FormGroup : public QWidget {
    Q_OBJECT
public:
    FormGroup(bool boxed, QWidget *parent = nullptr);

    QLabel *title() const { return titleLabel; } // null for a bare one
    void addBesideTitle(QWidget *widget);
    // Stands beside the title, and keeps the group in sight for as long as it is shown itself.
    void setSwitch(QWidget *widget);
    RowsLayout *rows() const { return rowsLayout; }
    void update();

private:
    QLabel *titleLabel = nullptr;
    QWidget *box = nullptr, *headingSwitch = nullptr;
    QHBoxLayout *titleRow = nullptr;
    RowsLayout *rowsLayout;
};
