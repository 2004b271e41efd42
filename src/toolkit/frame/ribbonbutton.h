// A button of the ribbon: an icon above a text of up to two lines, or a small icon beside one line.
#pragma once

#include <QToolButton>

class RibbonButton : public QToolButton {
    Q_OBJECT

public:
    enum Form { Tall, Row };

    // Follows the action: its text, icon, menu and state.
    explicit RibbonButton(QAction *action, QWidget *parent = nullptr);
    // One that opens something, with a text and an icon of its own.
    RibbonButton(const QString &text, const QIcon &icon, QWidget *parent = nullptr);

    void setForm(Form form);
    int widthIn(Form form) const;
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;
    bool event(QEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void followAction();
    void paintTall(QPainter &painter, const QColor &colour);
    void paintRow(QPainter &painter, const QColor &colour);
    void paintArrow(QPainter &painter, const QPoint &centre, const QColor &colour);
    const QStringList &lines() const;
    bool hasArrow() const;

    QAction *action = nullptr;
    Form form = Tall;
    mutable QString wrapped; // the text that the lines were made of
    mutable QStringList wrappedLines;
};

// The words of a text in at most two lines, as narrow as they can be.
QStringList twoLines(const QString &text, const QFontMetrics &metrics);
