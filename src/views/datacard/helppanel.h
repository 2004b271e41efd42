// The information boxes of a tab, in a column that scrolls by itself, so that long texts push no work out of sight.
#pragma once

#include <QScrollArea>

class QVBoxLayout;

class HelpPanel : public QScrollArea {
public:
    HelpPanel();

    // Returns the new box.
    QWidget *add(const QString &heading, const QString &text);
    bool isEmpty() const;

protected:
    bool event(QEvent *event) override;

private:
    QVBoxLayout *boxes;
};
