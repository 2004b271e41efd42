#include "toolkit/forms/formitem.h"

#include "toolkit/forms/altletters.h"
#include "toolkit/forms/form.h"
#include "toolkit/forms/formgroup.h"
#include "toolkit/forms/infobox.h"
#include "toolkit/forms/infosign.h"
#include "toolkit/forms/letterformenu.h"
#include "toolkit/forms/longtextedit.h"
#include "toolkit/forms/numberedit.h"
#include "toolkit/forms/shown.h"

#include <QAbstractButton>
#include <QFontInfo>
#include <QKeyEvent>
#include <QLabel>
#include <QToolButton>

FormItem::FormItem(Form &form, int id, QWidget *control, QLabel *label)
    : form(form)
    , number(id)
    , control(control)
    , label(label)
{
}

// Words that don't fit a control are slips in the code of its form, which should be told plainly.
template <class Widget> Widget *FormItem::mustBe() const
{
    if (auto *wanted = widget<Widget>())
        return wanted;
    qFatal("Control %d of a form is no %s", number, Widget::staticMetaObject.className());
}

RowsLayout::Cell &FormItem::changeCell() const
{
    if (!cell)
        qFatal("Control %d of a form doesn't stand in a row", number);
    rows->invalidate();
    return *cell;
}

// ---- the place

FormItem &FormItem::beside()
{
    changeCell().beginsRow = false;
    return *this;
}

FormItem &FormItem::fill()
{
    changeCell().fills = true;
    return *this;
}

FormItem &FormItem::columns(int columns)
{
    if (auto *edit = widget<LineEdit>())
        edit->setColumns(columns);
    else if (auto *combo = widget<ComboBox>()) {
        combo->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        combo->setMinimumContentsLength(columns);
    } else
        control->setMinimumWidth(columns * control->fontMetrics().averageCharWidth());
    return *this;
}

// ---- the look

FormItem &FormItem::heading()
{
    const bool isField = widget<QLineEdit>();
    look::restyle(control, "look", isField ? "heading" : "group");
    if (!isField)
        return *this;
    if (label)
        look::restyle(label, "look", "caption");
    changeCell().labelAbove = true;
    return fill();
}

FormItem &FormItem::font(double heightFactor, int weight)
{
    // A font that is set directly is lost when the form moves into another window.
    const int size = int(QFontInfo(form.font()).pixelSize() * heightFactor);
    control->setStyleSheet(QString("font-size: %1px; font-weight: %2;").arg(size).arg(weight));
    return *this;
}

FormItem &FormItem::alignRight()
{
    mustBe<QLineEdit>()->setAlignment(Qt::AlignRight);
    return *this;
}

FormItem &FormItem::result()
{
    look::restyle(control, "look", "result");
    return alignRight().readOnly();
}

FormItem &FormItem::unit(const QString &text)
{
    mustBe<NumberEdit>()->setUnit(text);
    return alignRight();
}

FormItem &FormItem::icon(const QString &name, int size)
{
    iconName = name;
    if (auto *button = widget<QAbstractButton>()) {
        const bool isPrimary = control->property("look") == "primary";
        button->setIcon(isPrimary ? look::icon(name, look::Colour::Sheet) : look::icon(name));
        button->setIconSize({size, size});
    } else if (auto *picture = widget<QLabel>())
        picture->setPixmap(look::icon(name).pixmap(QSize(size, size), form.devicePixelRatioF()));
    return *this;
}

FormItem &FormItem::primary()
{
    look::restyle(control, "look", "primary");
    return iconName.isEmpty() ? *this : icon(iconName);
}

FormItem &FormItem::tip(const QString &text)
{
    ownTip = text;
    showTip();
    return *this;
}

void FormItem::showTip()
{
    const QString tip = tipWithReason(tipOf(ownTip), reason);
    control->setToolTip(tip);
    if (label)
        label->setToolTip(tip);
}

FormItem &FormItem::info(const QString &text)
{
    if (!infoSign) {
        infoSign = new InfoSign;
        addAfter(infoSign);
    }
    infoSign->setText(text);
    control->setWhatsThis(tipOf(text)); // for Shift+F1
    apply();
    return *this;
}

FormItem &FormItem::link(const QString &text, std::function<void()> action)
{
    mustBe<InfoBox>()->setLink(text, std::move(action));
    return *this;
}

FormItem &FormItem::prompt(const QString &text, look::Colour colour)
{
    const Prompt prompt{oneLine(text), colour};
    if (auto *edit = widget<LineEdit>())
        edit->setPrompt(prompt);
    else if (auto *combo = widget<ComboBox>())
        combo->setPrompt(prompt);
    return *this;
}

FormItem &FormItem::named(const QString &name)
{
    control->setAccessibleName(name);
    return *this;
}

void FormItem::addAfter(QWidget *addition)
{
    if (auto *group = cell ? nullptr : qobject_cast<FormGroup *>(control->parentWidget()))
        group->addBesideTitle(addition);
    else
        rows->addAfter(changeCell(), addition);
}

// ---- what can be entered

FormItem &FormItem::max(qint64 maximum)
{
    mustBe<NumberEdit>()->setMaximum(maximum);
    return *this;
}

FormItem &FormItem::blankZero()
{
    mustBe<NumberEdit>()->setBlankZero(true);
    return *this;
}

FormItem &FormItem::grouped(int decimals)
{
    mustBe<NumberEdit>()->setGrouped(decimals);
    return alignRight();
}

FormItem &FormItem::money()
{
    mustBe<NumberEdit>()->setMoney();
    return alignRight();
}

FormItem &FormItem::lines(int fewest, int most)
{
    mustBe<LongTextEdit>()->setLines(fewest, std::max(fewest, most));
    return *this;
}

FormItem &FormItem::editable()
{
    Q_ASSERT_X(!field.isSet() || field.kind().kind == FieldKind::Text, "FormItem::editable",
               "a code can't keep what is written");
    mustBe<ComboBox>()->setWritable(field.isSet() ? field.kind().maxLength : 0);
    return *this;
}

FormItem &FormItem::decisive()
{
    mustBe<ComboBox>()->setDecisive();
    return *this;
}

FormItem &FormItem::keepUnknown()
{
    keepsUnknown = true;
    return *this;
}

QToolButton *FormItem::addSideButton(int buttonId, const QString &icon, const QString &tip)
{
    auto *button = new QToolButton;
    button->setAutoRaise(true);
    addAfter(button);
    FormItem &item = form.adopt(buttonId, button).icon(icon).tip(tip);
    if (label) // the same button may stand beside other fields, too
        item.named(linesOf(tip).section('\n', 0, 0) + ": " + withoutAltLetter(label->text()));
    item.owner = this;
    return button;
}

FormItem &FormItem::sideButton(int buttonId, const QString &icon, const QString &tip, std::function<void()> action)
{
    const QToolButton *button = addSideButton(buttonId, icon, tip);
    QObject::connect(button, &QToolButton::clicked, button, std::move(action));
    return *this;
}

namespace {

class LetterOpensMenu : public QObject {
public:
    explicit LetterOpensMenu(QToolButton *button)
        : QObject(button)
    {
        button->installEventFilter(this);
    }

private:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const auto *press = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
        if (!press || press->key() == Qt::Key_Space || !LetterForMenu::isLetter(*press))
            return false;
        const LetterForMenu letter(press->text());
        static_cast<QToolButton *>(watched)->click();
        return true;
    }
};

} // namespace

FormItem &FormItem::menuButton(int buttonId, const QString &tip, std::function<void()> openMenu)
{
    QToolButton *button = addSideButton(buttonId, "arrow-down", tip);
    QObject::connect(button, &QToolButton::clicked, button, std::move(openMenu));
    new LetterOpensMenu(button);
    return *this;
}

FormItem &FormItem::userTexts(int buttonId, const QString &key, UserTextPlace place, CodeTable builtIn)
{
    QToolButton *button = addSideButton(buttonId, "edit-paste", "Připravené texty");
    QObject::connect(button, &QToolButton::clicked, button,
                     [=, this] { ShowUserTextMenu(builtIn, key, button, *this, place); });
    return *this;
}

// ---- later on

bool FormItem::isText() const
{
    return widget<QLineEdit>() || widget<LongTextEdit>();
}

QWidget *FormItem::placeOfLetter() const
{
    if (widget<QAbstractButton>())
        return widget<QToolButton>() ? nullptr : control.data();
    QLabel *text = label ? label.data() : widget<QLabel>();
    const QWidget *box = text ? text->buddy() : nullptr;
    const bool canBeEntered = box && box->focusPolicy() & Qt::TabFocus && !box->isHidden() && !locked;
    return canBeEntered ? text : nullptr;
}

// Brings the widgets in line with what is set for the item and for the whole form.
void FormItem::apply()
{
    if (!control)
        return;
    const bool isLocked = locked || (form.isReadOnly && show);
    control->setVisible(isVisible());
    control->setEnabled(enabled && (isText() || !isLocked));
    if (auto *edit = widget<QLineEdit>()) {
        edit->setReadOnly(isLocked);
        edit->setFocusPolicy(locked ? Qt::ClickFocus : Qt::StrongFocus); // Tab goes from one input to the next
    } else if (auto *text = widget<LongTextEdit>())
        text->setReadOnly(isLocked);
    if (label) {
        label->setVisible(isVisible());
        label->setEnabled(enabled);
    }
    if (infoSign)
        infoSign->setVisible(isVisible() && !infoSign->toolTip().isEmpty());
    for (const auto &other : form.items)
        if (other->owner == this)
            other->apply();
}

void FormItem::forgetSteps()
{
    auto *combo = widget<ComboBox>();
    if (auto *longText = widget<LongTextEdit>())
        longText->document()->clearUndoRedoStacks();
    else if (auto *line = combo ? combo->lineEdit() : widget<QLineEdit>()) {
        const int caret = line->cursorPosition();
        line->setText(line->text());
        line->setCursorPosition(caret);
    }
}

void FormItem::setVisible(bool on)
{
    if (std::exchange(visible, on) == on)
        return;
    apply();
    form.updateGroups();
}

void FormItem::setEnabled(bool on, const QString &whyNot)
{
    if (std::exchange(enabled, on) != on)
        apply();
    const QString shown = on ? QString() : whyNot;
    if (std::exchange(reason, shown) != shown)
        showTip();
}

void FormItem::setReadOnly(bool on)
{
    if (std::exchange(locked, on) == on)
        return;
    apply();
    form.settleSoon();
}

void FormItem::setText(const QString &text)
{
    const QString before = this->text();
    if (auto *edit = widget<LineEdit>())
        edit->showText(text);
    else if (auto *longText = widget<LongTextEdit>())
        longText->showText(text);
    else if (auto *combo = widget<ComboBox>())
        combo->showText(text);
    else if (auto *button = widget<QAbstractButton>(); button && before != oneLine(text))
        button->setText(readyForLetter(oneLine(text)));
    else if (auto *shown = widget<QLabel>(); shown && before != linesOf(text))
        shown->setText(shown->buddy() ? readyForLetter(linesOf(text)) : linesOf(text));
    else if (auto *box = widget<InfoBox>())
        box->setText(text);
    const bool isPlaced = rows || widget<QAbstractButton>();
    if (isPlaced && !isText() && (widget<InfoBox>() || this->text() != before))
        form.settleSoon();
}

QString FormItem::text() const
{
    if (auto *edit = widget<QLineEdit>())
        return edit->text();
    if (auto *longText = widget<LongTextEdit>())
        return longText->text();
    if (auto *combo = widget<ComboBox>())
        return combo->currentText();
    if (auto *button = widget<QAbstractButton>())
        return withoutAltLetter(button->text());
    if (auto *shown = widget<QLabel>())
        return shown->buddy() ? withoutAltLetter(shown->text()) : shown->text();
    return {};
}

void FormItem::setLabel(const QString &text)
{
    const QString before = withoutAltLetter(label->text());
    if (before == oneLine(text))
        return;
    const bool isName = control->accessibleName() == before;
    label->setText(readyForLetter(oneLine(text)));
    if (isName)
        named(oneLine(text));
    form.settleSoon();
}

void FormItem::setItems(const ComboItems &items)
{
    mustBe<ComboBox>()->setItems(items);
    form.showValue(*this);
}

void FormItem::enterText(const QString &text)
{
    if (auto *longText = widget<LongTextEdit>()) {
        longText->selectAll();
        longText->insertPlainText(QString(text).replace("\r\n", "\n"));
        return; // the box reports it itself
    }
    if (auto *edit = widget<QLineEdit>()) {
        edit->selectAll();
        edit->insert(text);
    } else
        setText(text);
    form.edited(*this);
}

void FormItem::setFocus()
{
    control->setFocus();
}
