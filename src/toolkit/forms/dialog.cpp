#include "toolkit/forms/dialog.h"

#include "toolkit/forms/altletters.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/forms/shown.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QShortcut>
#include <QStyle>

MyDialog::MyDialog(QWidget *parent)
    : QDialog(parent ? parent->window() : nullptr)
{
    auto *parts = new QVBoxLayout(this);
    parts->setContentsMargins(0, 0, 0, 0);
    parts->setSpacing(0);
    auto *scrolled = new QScrollArea;
    scrolled->setFrameShape(QFrame::NoFrame);
    scrolled->setWidgetResizable(true);
    scrolled->setFocusPolicy(Qt::NoFocus); // the first field has it
    scrolled->setWidget(&form);
    parts->addWidget(scrolled, 1);

    auto *bar = new QFrame;
    bar->setProperty("look", "bar");
    buttons = new QHBoxLayout(bar);
    buttons->setContentsMargins(look::wideSpacing, 10, look::wideSpacing, 10);
    buttons->setSpacing(look::spacing);
    buttons->addStretch(1);
    parts->addWidget(bar);
    form.onChange([this](int id) { OnDataChanged(id); });

    const auto addKey = [this](const char *keys) {
        auto *key = new QShortcut(QKeySequence(keys), this, this, &MyDialog::pressPrimaryButton);
        key->setAutoRepeat(false);
        return key;
    };
    saveKey = addKey("Ctrl+S");
    addKey("Ctrl+Return");
    addKey("Ctrl+Enter"); // that of the digits
}

void MyDialog::setSavesNothing()
{
    saveKey->setEnabled(false);
}

void MyDialog::pressPrimaryButton()
{
    for (auto *button : buttons->parentWidget()->findChildren<QPushButton *>())
        if (button->isVisible() && button->property("look") == "primary")
            return button->click(); // does nothing while it is disabled
}

int MyDialog::DoModalWithTitle(const QString &title)
{
    setWindowTitle(title);
    return exec();
}

FormItem &MyDialog::lowerButton(int id, const QString &text, const QString &icon, std::function<void()> action)
{
    return addButton(id, text, icon, [this, action = std::move(action)] {
        if (takeOverInput(this))
            action();
    });
}

FormItem &MyDialog::lowerLabel(int id, const QString &text)
{
    auto *label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setProperty("look", "label");
    label->setMinimumWidth(1); // it is cut before the buttons are
    buttons->insertWidget(0, label);
    return form.adopt(id, label);
}

FormItem &MyDialog::addButton(int id, const QString &text, const QString &icon, std::function<void()> action)
{
    auto *button = new QPushButton(readyForLetter(oneLine(text)));
    connect(button, &QPushButton::clicked, this, [action = std::move(action)] { action(); });
    buttons->addWidget(button);
    FormItem &item = form.adopt(id, button);
    return icon.isEmpty() ? item : item.icon(icon);
}

FormItem &MyDialog::okButton(int id, const QString &text, const QString &icon, std::function<void()> action)
{
    const auto confirm = [this, action = std::move(action)] {
        if (action)
            action();
        else
            accept();
    };
    FormItem &item = lowerButton(id, text, icon, confirm).primary().tip("Také klávesami Ctrl+Enter.");
    item.widget<QPushButton>()->setDefault(true);
    return item;
}

FormItem &MyDialog::cancelButton(int id, const QString &text)
{
    FormItem &item = addButton(id, text, "dialog-cancel", [this] { reject(); });
    exemptFromInput(item.widget());
    return item;
}

void MyDialog::done(int result)
{
    if (result == Rejected)
        abandonInput(this);
    else if (!takeOverInput(this))
        return;
    QDialog::done(result);
}

void MyDialog::keyPressEvent(QKeyEvent *event)
{
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isEnter && enterMovesFocus && !qobject_cast<QPushButton *>(focusWidget()))
        focusNextChild();
    else
        QDialog::keyPressEvent(event);
}

// The first one that isn't only shown. What is typed replaces what stands there, as after the tabulator.
void MyDialog::enterFirstField()
{
    const auto isOnlyShown = [this] {
        const auto *field = qobject_cast<QLineEdit *>(focusWidget());
        return field && field->isReadOnly();
    };
    focusNextChild();
    const QWidget *first = focusWidget();
    while (isOnlyShown()) {
        focusNextChild();
        if (focusWidget() == first)
            break;
    }
    if (auto *field = qobject_cast<QLineEdit *>(focusWidget()))
        field->selectAll();
}

// At first the dialog is as large as its form needs, as far as the screen has room for it.
void MyDialog::showEvent(QShowEvent *event)
{
    if (!event->spontaneous() && !testAttribute(Qt::WA_Resized))
        resize(fittingSize());
    QDialog::showEvent(event); // puts it into the middle
    if (!event->spontaneous() && !focusWidget())
        enterFirstField();
}

void MyDialog::growWithForm()
{
    if (!isVisible())
        return;
    resize(fittingSize().expandedTo(size()));
    const QPoint beyond = frameGeometry().bottomRight() - screen()->availableGeometry().bottomRight();
    move(pos() - QPoint(std::max(beyond.x(), 0), std::max(beyond.y(), 0)));
}

QSize MyDialog::fittingSize()
{
    const QSize room = screen()->availableSize() * 0.9;
    const int barHeight = buttons->parentWidget()->sizeHint().height();
    const int width = std::clamp(form.naturalSize().width(), std::min(420, room.width()), room.width());
    const int height = std::min(form.heightForWidth(width) + barHeight, room.height());
    // The scroll bar that is needed before this goes only when the form has room beside it.
    return {width + style()->pixelMetric(QStyle::PM_ScrollBarExtent), height};
}
