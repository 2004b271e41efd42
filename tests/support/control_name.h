// What a test calls a part of a window. It reads like what a person does:
//
//     press(view, "Vyplnit automaticky");                 // views/valuation/controls.h
//     type(tab, "šířka", "25");
//     type(tab, "Garáž: šířka", "25");                    // where other boxes of the form have such a field, too
//     typeInCell(grid(tab, "Ceny"), 0, "Výměra", "12,5"); // views/datacard/editor_fixture.h
//
// A control answers to its label, its own text, the title of its tip, and the name that FormItem::named gives it; one
// without any of them, such as a table, to the heading of its box. Blanks around the text and a colon or full stop at its
// end don't count, and what is hidden answers only when nothing in sight does. Unless exactly one is left, the test fails
// and tells what there is. Older forms have numbers, which name a control as well.
#pragma once

#include <QString>

#include <string>

class QWidget;
struct QMetaObject;

class ControlName {
public:
    ControlName(int number)
        : number(number)
    {
    }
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
    int number = 0;
    QString text;
};
