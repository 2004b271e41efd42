// Explains a part of a form: a heading, a text, and perhaps a link.
#pragma once

#include <QFrame>

#include <functional>

class QLabel;

class InfoBox : public QFrame {
    Q_OBJECT
public:
    enum Kind { Information, Safe, Warning, Danger };
    explicit InfoBox(const QString &heading, const QString &text, Kind kind = Information, QWidget *parent = nullptr);

    void setHeading(const QString &heading);
    void setText(const QString &text);
    // A line below the text that does something when it is clicked.
    void setLink(const QString &text, std::function<void()> action);

private:
    QLabel *heading, *text, *link = nullptr;
};
