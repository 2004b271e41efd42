// Letters over the ribbon for those who work without a mouse: Alt or F10 shows them at the categories, a letter
// opens its category and shows those of its commands. Escape goes one step back.
#pragma once

#include <QObject>
#include <QPointer>

#include <functional>
#include <vector>

class QKeyEvent;
class QLabel;
class Ribbon;

class KeyTips : public QObject {
    Q_OBJECT

public:
    explicit KeyTips(Ribbon &ribbon);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    struct Tip {
        QChar key;
        std::function<void()> choose;
        QPointer<QLabel> label;
    };

    bool keyPressed(const QKeyEvent &event);
    void showCategories();
    void showCommands(const QList<QWidget *> &stops);
    void add(const QString &text, QWidget *over, const QPoint &centre, std::function<void()> choose);
    QChar freeKey(const QString &text) const;
    void hide();
    void use(QWidget *widget);

    Ribbon &ribbon;
    std::vector<Tip> tips;
    bool atCommands = false;
    bool altAlone = false;
    QPointer<QWidget> slider; // the one that the arrow keys move; Escape or Enter returns to where the user was
    QPointer<QWidget> beforeSlider;
};
