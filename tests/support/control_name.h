// What a test calls a part of a window. It reads like what a person does:
//
//     press(view, "Vyplnit automaticky");                 // support/controls.h
//     type(tab, "šířka", "25");
//     type(tab, "Garáž: šířka", "25");                    // where other boxes of the form have such a field, too
//     typeInCell(grid(tab, "Ceny"), 0, "Výměra", "12,5"); // support/cells.h
//
// A control answers to its label, its own text, the title of its tip, and the name that FormItem::named gives it; an
// input without a label to the text, check box or radio button before it; any other without a name, such as a table, to
// the heading of its box. Blanks around the text don't count, nor do a colon, a full stop or a number in brackets at its
// end, and what is hidden answers only when nothing in sight does. Unless exactly one is left, the test fails and tells
// what there is.
#pragma once

#include <QString>

#include <string>

class QWidget;
struct QMetaObject;

class ControlName {
public:
    ControlName(const char *text)
        : text(text)
    {
    }
    ControlName(const QString &text)
        : text(text)
    {
    }

    // A widget of that type, or null.
    QWidget *findIn(const QWidget &window, const QMetaObject &type) const;
    std::string toString() const;

private:
    QString text;
};
