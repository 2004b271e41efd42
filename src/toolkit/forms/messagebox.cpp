#include "toolkit/forms/messagebox.h"

#include "foundation/job.h"
#include "toolkit/forms/dialogowner.h"
#include "toolkit/forms/repeatguard.h"
#include "toolkit/forms/shown.h"
#include "toolkit/look/look.h"

#include <QCheckBox>
#include <QDialog>
#include <QGuiApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScreen>
#include <QSettings>

using user::Answer;
using user::Buttons;

struct AnswerButton {
    Buttons buttons;
    Answer answer;
    const char *text;
};

static constexpr AnswerButton answerButtons[] = {
    {Buttons::Ok, Answer::Ok, "OK"},
    {Buttons::OkCancel, Answer::Ok, "OK"},
    {Buttons::OkCancel, Answer::Cancel, "&Storno"},
    {Buttons::YesNo, Answer::Yes, "&Ano"},
    {Buttons::YesNo, Answer::No, "&Ne"},
    {Buttons::YesNoCancel, Answer::Yes, "&Ano"},
    {Buttons::YesNoCancel, Answer::No, "&Ne"},
    {Buttons::YesNoCancel, Answer::Cancel, "&Storno"},
};

static QIcon iconOf(user::Icon icon)
{
    switch (icon) {
    case user::Icon::Information: return look::icon("dialog-information", look::Colour::Active);
    case user::Icon::Question: return look::icon("dialog-question", look::Colour::Active);
    case user::Icon::Warning: return look::icon("dialog-warning", look::Colour::Warning);
    case user::Icon::Error: return look::icon("dialog-error", look::Colour::Danger);
    }
    return {};
}

// The answer of Enter. What warns should not be agreed to by accident.
static Answer proposedAnswer(const user::Message &message)
{
    const bool warns = message.icon == user::Icon::Warning || message.icon == user::Icon::Error;
    if (message.buttons == Buttons::Ok || message.buttons == Buttons::OkCancel)
        return Answer::Ok;
    if (message.proposesNo)
        return user::refusalOf(message);
    return warns ? Answer::No : Answer::Yes;
}

static constexpr int widestText = 560;

static QLabel *textLabel(const QString &text)
{
    auto *label = new QLabel(linesOf(text));
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    label->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    // As wide as its longest line, within reason.
    const int natural = label->fontMetrics().size(0, label->text()).width() + 8;
    label->setMinimumWidth(std::clamp(natural, 260, widestText));
    return label;
}

class MessageBox : public QDialog {
public:
    explicit MessageBox(const user::Message &message, QWidget *besideButtons = nullptr, QWidget *belowText = nullptr)
        : QDialog(dialogOwner())
        , answer(refusalOf(message))
        , choices(belowText)
    {
        setWindowTitle(message.caption.isEmpty() ? QString("MerixCORE") : message.caption);
        setWindowFlag(Qt::WindowContextHelpButtonHint, false);
        auto *parts = new QVBoxLayout(this);
        parts->setContentsMargins(20, 18, 20, look::wideSpacing);
        parts->setSpacing(18);
        parts->addLayout(contents(message), 1);
        if (belowText)
            parts->addWidget(belowText, 100);
        QBoxLayout *lowerRow = buttons(message);
        if (besideButtons)
            lowerRow->insertWidget(0, besideButtons);
        parts->addLayout(lowerRow);
        proposed->setFocus();
        ignoreRepeats(*this);
    }

    Answer answer; // that of Esc and of the window's close button until a button is clicked

protected:
    // An answer's letter is enough, without Alt, unless it was typed into a list of choices. Ctrl+A wants to select
    // something, not to agree.
    void keyPressEvent(QKeyEvent *event) override
    {
        const bool isTyped = choices && choices->isAncestorOf(focusWidget());
        const bool isAlone =
            event->modifiers() == Qt::AltModifier || (event->modifiers() == Qt::NoModifier && !isTyped);
        for (auto *button : findChildren<QPushButton *>())
            if (const QKeySequence letter = button->shortcut();
                isAlone && !letter.isEmpty() && letter == QKeySequence(int(Qt::ALT) | event->key()))
                return button->click();
        QDialog::keyPressEvent(event);
    }

private:
    const QWidget *choices;
    QPushButton *proposed = nullptr;

    QLayout *contents(const user::Message &message)
    {
        auto *icon = new QLabel;
        icon->setPixmap(iconOf(message.icon).pixmap(QSize(32, 32), devicePixelRatioF()));
        auto *texts = new QVBoxLayout;
        texts->setSpacing(look::spacing);
        if (!message.heading.isEmpty()) {
            QLabel *heading = textLabel(message.heading);
            heading->setProperty("look", "message");
            texts->addWidget(heading);
        }
        texts->addWidget(createText(message.text), 1);
        auto *row = new QHBoxLayout;
        row->setSpacing(look::wideSpacing);
        row->addWidget(icon, 0, Qt::AlignTop);
        row->addLayout(texts, 1);
        return row;
    }

    // What is too long for the screen scrolls. A label would also take many seconds for thousands of lines.
    QWidget *createText(const QString &text) const
    {
        const int room = screen()->availableSize().height() * 2 / 3;
        if (text.count('\n') * fontMetrics().lineSpacing() < room) {
            QLabel *label = textLabel(text);
            label->setTextInteractionFlags(Qt::TextSelectableByMouse);
            if (label->heightForWidth(label->minimumWidth()) <= room)
                return label;
            delete label;
        }
        auto *scrolled = new QPlainTextEdit(linesOf(text));
        scrolled->setReadOnly(true);
        scrolled->setMinimumSize(widestText, room);
        return scrolled;
    }

    QBoxLayout *buttons(const user::Message &message)
    {
        auto *row = new QHBoxLayout;
        row->setSpacing(look::spacing);
        row->addStretch(1);
        for (const AnswerButton &entry : answerButtons) {
            if (entry.buttons != message.buttons)
                continue;
            auto *button = new QPushButton(entry.text);
            button->setMinimumWidth(84);
            row->addWidget(button);
            connect(button, &QPushButton::clicked, this, [this, given = entry.answer] {
                answer = given;
                accept();
            });
            if (entry.answer == proposedAnswer(message)) {
                button->setProperty("look", "primary");
                button->setDefault(true);
                proposed = button;
            }
        }
        return row;
    }
};

user::Answer showMessageBox(const user::Message &message)
{
    Answer answer{};
    const auto show = [&] {
        MessageBox box(message);
        // The question may come from the midst of work that shows a WaitCursor.
        QGuiApplication::setOverrideCursor(Qt::ArrowCursor);
        box.exec();
        QGuiApplication::restoreOverrideCursor();
        answer = box.answer;
    };
    onUiThread(show);
    return answer;
}

user::Answer askWithChoices(const user::Message &question, QWidget &choices)
{
    MessageBox box(question, nullptr, &choices);
    box.exec();
    choices.setParent(nullptr);
    return box.answer;
}

void showHint(const user::Message &message, const QString &setting)
{
    if (QSettings().value(setting).toBool())
        return;
    auto *never = new QCheckBox("Nezobrazovat tuto informaci nikdy znovu");
    MessageBox box(message, never);
    box.exec();
    if (never->isChecked())
        QSettings().setValue(setting, 1);
}

void installMessageBox()
{
    user::install(showMessageBox);
}
