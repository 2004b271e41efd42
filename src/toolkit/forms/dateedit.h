// A day, typed as people write it or chosen from a calendar. An empty box is no date.
#pragma once

#include "toolkit/forms/valueedit.h"

class DateEdit : public ValueEdit {
    Q_OBJECT
public:
    explicit DateEdit(QWidget *parent = nullptr);

protected:
    Typed read() const override { return typedDate(text(), valueBefore()); }
    QString textOf(const QVariant &value) const override;
    bool isComplete() const override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void showCalendar();
};
