#include "toolkit/forms/altletters.h"

#include <QKeyEvent>
#include <QVariant>
#include <QWidget>

static bool isOnEachKeyboard(QChar c)
{
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// Where the & stands, or -1.
static qsizetype markIn(const QString &text)
{
    for (qsizetype i = text.indexOf('&'); i >= 0 && i + 1 < text.size(); i = text.indexOf('&', i + 2))
        if (isOnEachKeyboard(text[i + 1]))
            return i;
    return -1;
}

namespace {

class AltLetterFilter : public QObject {
protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::KeyPress)
            return false;
        const auto &press = *static_cast<QKeyEvent *>(event);
        return press.modifiers().testFlag(Qt::AltModifier) && !press.modifiers().testFlag(Qt::ControlModifier) // AltGr
               && press.text().size() == 1 && isOnEachKeyboard(press.text().front());
    }
};

} // namespace

void ignoreAltLetters(QWidget &box)
{
    static AltLetterFilter filter;
    box.installEventFilter(&filter);
}

QString readyForLetter(const QString &text)
{
    return QString(text).replace('&', "&&");
}

static QString withoutMark(const QString &text)
{
    const qsizetype mark = markIn(text);
    return mark < 0 ? text : QString(text).remove(mark, 1);
}

QString withoutAltLetter(const QString &text)
{
    return withoutMark(text).replace("&&", "&");
}

// Buttons and labels have it in common.
static QString textOf(const QWidget *control)
{
    return control->property("text").toString();
}

void giveAltLetters(const QList<QWidget *> &controls)
{
    QString taken;
    const auto take = [&taken](QChar letter) {
        const bool isFree = isOnEachKeyboard(letter) && !taken.contains(letter, Qt::CaseInsensitive);
        if (isFree)
            taken += letter;
        return isFree;
    };
    QList<QWidget *> others;
    for (QWidget *control : controls) {
        const QString text = textOf(control);
        const qsizetype mark = markIn(text);
        if (mark >= 0 && take(text[mark + 1]))
            continue;
        if (mark >= 0)
            control->setProperty("text", withoutMark(text));
        others += control;
    }

    const auto beginsText = [](const QString &, qsizetype i) { return i == 0; };
    const auto beginsWord = [](const QString &text, qsizetype i) { return i > 0 && !text[i - 1].isLetterOrNumber(); };
    const auto isAny = [](const QString &, qsizetype) { return true; };
    for (bool (*const isWanted)(const QString &, qsizetype) : {+beginsText, +beginsWord, +isAny})
        others.removeIf([&](QWidget *control) {
            const QString text = textOf(control);
            for (qsizetype i = 0; i < text.size(); ++i)
                if (isWanted(text, i) && take(text[i])) {
                    control->setProperty("text", QString(text).insert(i, '&'));
                    return true;
                }
            return false;
        });
}
