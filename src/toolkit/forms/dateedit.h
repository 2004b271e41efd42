// A day, typed as people write it or chosen from a calendar. An empty box is no date. Who leaves something else in it is
// told, and stays in it.
#pragma once

#include "foundation/date.h"
#include "toolkit/forms/lineedit.h"

class DateEdit : public LineEdit {
    Q_OBJECT
public:
    explicit DateEdit(QWidget *parent = nullptr);

    void setDate(const DateDMY &date);
    // The last complete date that was shown, typed or chosen.
    const DateDMY &date() const { return current; }
    bool check() override;

signals:
    void dateEdited();

protected:
    void focusOutEvent(QFocusEvent *event) override;
    void leave() override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    DateDMY typed() const;
    void accept(const DateDMY &date);
    void showCalendar();

    DateDMY current;
    QAction *calendar;
};
