#include "toolkit/forms/form.h"

#include "toolkit/forms/altletters.h"
#include "toolkit/forms/checkbox.h"
#include "toolkit/forms/columnslayout.h"
#include "toolkit/forms/dateedit.h"
#include "toolkit/forms/formgroup.h"
#include "toolkit/forms/infobox.h"
#include "toolkit/forms/longtextedit.h"
#include "toolkit/forms/numberedit.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/forms/shown.h"
#include "toolkit/look/look.h"

#include <QButtonGroup>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

void FormRange::setVisible(bool visible) const
{
    if (std::ranges::all_of(items, [visible](const FormItem *item) { return item->visible == visible; }))
        return;
    form->setUpdatesEnabled(false);
    for (FormItem *item : items) {
        item->visible = visible;
        item->apply();
    }
    form->updateGroups();
    form->setUpdatesEnabled(true);
}

void FormRange::setEnabled(bool enabled, const QString &whyNot) const
{
    for (FormItem *item : items)
        item->setEnabled(enabled, whyNot);
}

Form::Form(QWidget *parent)
    : QWidget(parent)
{
    setProperty("look", "form");
    setAttribute(Qt::WA_StyledBackground);
    auto *bands = new ColumnsLayout(ColumnsLayout::Bands, this);
    bands->setContentsMargins(look::wideSpacing, look::groupSpacing, look::wideSpacing, look::groupSpacing);
    wide();
}

// A box that loses the keyboard from here on would tell an item that is gone.
Form::~Form()
{
    for (const auto &item : items)
        if (item->control)
            item->control->disconnect(this);
}

// ---- the data

void Form::showValue(FormItem &item)
{
    if (item.show && item.control)
        item.show();
}

void Form::DataToControls(int id)
{
    for (const auto &item : items)
        if (id ? item->number == id : !isReporting || item->number != reporting)
            showValue(*item);
    report(0);
}

// A box that shows the same text by chance would go on with the steps that have led to it.
void Form::showOtherRecord()
{
    DataToControls();
    for (const auto &item : items)
        item->forgetSteps();
}

void Form::edited(FormItem &item)
{
    if (item.store)
        item.store();
    report(item.number);
}

// As edited, but choosing the same again is no change.
void Form::chosen(FormItem &item)
{
    if (!item.field.isSet())
        return report(item.number);
    const QVariant before = item.field.value();
    item.store();
    if (item.field.value() != before)
        report(item.number);
}

void Form::report(int id)
{
    if (isReporting)
        return;
    isReporting = true;
    reporting = id;
    if (changed)
        changed(id);
    isReporting = false;
    for (const auto &item : items)
        if (item->isComputed)
            showValue(*item);
}

void Form::SetReadOnly(bool readOnly)
{
    isReadOnly = readOnly;
    for (const auto &item : items)
        item->apply();
}

// ---- the places

void Form::wide(int widest)
{
    if (place && items.empty()) // an empty band would leave a gap above the form
        return place->parentWidget()->setMaximumWidth(widest);
    auto *band = new QWidget(this);
    columns = new ColumnsLayout(ColumnsLayout::Columns, band);
    columns->setContentsMargins(0, 0, 0, 0);
    layout()->addWidget(band);
    column(widest);
}

void Form::column(int widest)
{
    auto *widget = new QWidget(columns->parentWidget());
    widget->setMaximumWidth(widest);
    place = new QVBoxLayout(widget);
    place->setContentsMargins(0, 0, 0, 0);
    place->setSpacing(look::groupSpacing);
    columns->addWidget(widget);
    plain();
}

void Form::alignEnds()
{
    setMaximumWidth(widestText + 2 * look::wideSpacing);
}

void Form::needWidth(int width)
{
    static_cast<ColumnsLayout *>(columns)->setWidthBesideOthers(place->parentWidget(), width);
}

void Form::plain()
{
    groups.push_back(new FormGroup(false, place->parentWidget()));
    place->addWidget(groups.back());
    groups.back()->update();
}

FormItem &Form::group(const QString &heading, int id)
{
    groups.push_back(new FormGroup(true, place->parentWidget()));
    place->addWidget(groups.back());
    groups.back()->title()->setText(oneLine(heading));
    return adopt(id, groups.back()->title());
}

// ---- the controls

FormItem &Form::adopt(int id, QWidget *widget)
{
    Q_ASSERT_X(id == 0 || find(id) == items.end(), "Form", qPrintable(QString("the id %1 is given twice").arg(id)));
    const int number = id ? id : -int(items.size()) - 1; // nobody gives negative ones
    items.push_back(std::unique_ptr<FormItem>(new FormItem(*this, number, widget, nullptr)));
    if (id || widget->objectName().isEmpty())
        widget->setObjectName(QString("c%1").arg(number));
    widget->installEventFilter(this);
    return *items.back();
}

namespace {

// Tab stops at the chosen one of a group: at another one, a blank would change the answer.
class RadioButton : public WrappingButton<QRadioButton> {
public:
    using WrappingButton::WrappingButton;

protected:
    void focusInEvent(QFocusEvent *event) override
    {
        const bool isByTab = event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
        QAbstractButton *chosen = group()->checkedButton();
        if (isByTab && chosen && chosen != this && chosen->isVisible() && chosen->isEnabled())
            chosen->setFocus(event->reason());
        else
            WrappingButton::focusInEvent(event);
    }
};

} // namespace

static QLabel *createLabel(const QString &text)
{
    auto *label = new QLabel(oneLine(text));
    label->setProperty("look", "label");
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    return label;
}

static bool isInput(const QWidget *widget)
{
    return qobject_cast<const QLineEdit *>(widget) || qobject_cast<const LongTextEdit *>(widget)
           || qobject_cast<const ComboBox *>(widget);
}

// An input without a label of its own is named by the text, check box or radio button before it: the day by "Stav ke dni".
static QString writtenOn(const QWidget *control)
{
    if (const auto *text = qobject_cast<const QLabel *>(control))
        return withoutAltLetter(text->text());
    const auto *button = qobject_cast<const QAbstractButton *>(control);
    return button && button->isCheckable() ? withoutAltLetter(button->text()) : QString();
}

// Gives the item a cell in the present group.
FormItem &Form::addCell(FormItem &item, QLabel *label, QWidget *widget)
{
    FormGroup &group = *groups.back();
    item.rows = group.rows();
    item.cell = &item.rows->add(label, widget);
    group.update();
    return item;
}

FormItem &Form::addItem(int id, const QString &text, QWidget *widget)
{
    FormItem &item = adopt(id, widget);
    if (!text.isEmpty()) {
        item.label = createLabel(text);
        widget->setAccessibleName(item.label->text());
    } else if (isInput(widget)) {
        const auto isBeside = [this](const auto &other) { return other->rows == groups.back()->rows(); };
        if (const auto before = std::ranges::find_if(items.rbegin(), items.rend(), isBeside); before != items.rend())
            widget->setAccessibleName(writtenOn((*before)->control));
    }
    // A heading speaks for the box below it that has no label.
    const bool isFirst = groups.back()->rows()->count() == 0 && !qobject_cast<QAbstractButton *>(widget);
    if (QLabel *speaker = item.label || !isFirst ? item.label.data() : groups.back()->title()) {
        speaker->setText(readyForLetter(speaker->text()));
        speaker->setBuddy(widget);
        speaker->installEventFilter(this);
    }
    return addCell(item, item.label, widget);
}

// The field within the last record that was set and has it.
FieldRef Form::withRecord(FieldRef field) const
{
    if (!field.isSet() || !field.isMissingRecord())
        return field;
    for (auto source = records.rbegin(); source != records.rend(); ++source)
        if (const auto offset = source->kind.offsetOf(field.missingRecord())) {
            const auto find = [lookUp = source->lookUp, offset = *offset]() -> void * {
                void *record = lookUp();
                return record ? static_cast<char *>(record) + offset : nullptr;
            };
            field.setRecord(find, int(records.rend() - source));
            return field;
        }
    qFatal("A form lacks record(...) for fields of %s", field.missingRecord().type.name());
}

FormItem &Form::bind(FormItem &item, const FieldRef &field)
{
    item.field = withRecord(field);
    return item;
}

FormItem &Form::label(int id, const QString &text)
{
    QLabel *label = createLabel(text);
    return addCell(adopt(id, label), label, nullptr);
}

// Null for a text.
static ValueEdit *createValueEdit(const FieldKind &field)
{
    switch (field.kind) {
    case FieldKind::Integer: return new IntegerEdit({field.lowest, field.highest});
    case FieldKind::Real: return new RealEdit;
    case FieldKind::Date: return new DateEdit;
    case FieldKind::Text: break;
    }
    return nullptr;
}

FormItem &Form::edit(int id, const QString &label, const FieldRef &field)
{
    ValueEdit *box = field.isSet() ? createValueEdit(field.kind()) : nullptr;
    if (!box)
        return textEdit(id, label, field);
    FormItem &item = bind(addItem(id, label, box), field);
    item.show = [box, &item] { box->setValue(item.field.value()); };
    item.store = [box, &item] { item.field.setValue(box->value()); };
    connect(box, &ValueEdit::valueEdited, this, [this, &item] { edited(item); });
    // Whoever heard of the value may have corrected it.
    connect(box, &ValueEdit::inputEnded, this, item.show);
    return item;
}

FormItem &Form::textEdit(int id, const QString &label, const FieldRef &field)
{
    auto *box = new LineEdit;
    FormItem &item = bind(addItem(id, label, box), field);
    if (!field.isSet())
        return item;
    if (const int length = field.kind().maxLength) {
        box->setMaxLength(length);
        box->setColumns(std::clamp(length, 6, 40));
    }
    item.show = [box, &item] { box->showText(item.field.value().toString()); };
    item.store = [box, &item] { item.field.setValue(box->text()); };
    connect(box, &QLineEdit::textEdited, this, [this, &item] { edited(item); });
    return item;
}

FormItem &Form::computed(int id, const QString &label, const FieldRef &field)
{
    static constexpr int columnsOfAFigure = 14;
    FormItem &item = edit(id, label, field).readOnly();
    item.isComputed = true;
    auto *box = item.widget<LineEdit>();
    look::restyle(box, "look", "computed");
    box->setFitsText();
    return item.widget<NumberEdit>() ? item.grouped().columns(columnsOfAFigure) : item;
}

FormItem &Form::longText(int id, const QString &label, const FieldRef &field)
{
    auto *box = new LongTextEdit;
    FormItem &item = bind(addItem(id, label, box), field).fill();
    connect(box, &LongTextEdit::heightChanged, this, &Form::settleSoon);
    if (!field.isSet())
        return item;
    box->setMaxLength(field.kind().maxLength);
    item.show = [box, &item] { box->showText(item.field.value().toString()); };
    item.store = [box, &item] { item.field.setValue(box->text()); };
    connect(box, &LongTextEdit::textEdited, this, [this, &item] { edited(item); });
    return item;
}

FormItem &Form::combo(int id, const QString &label, const FieldRef &field, const ComboItems &offered)
{
    auto *box = new ComboBox;
    FormItem &item = bind(addItem(id, label, box), field);
    box->setItems(offered);
    connect(box, &ComboBox::edited, this, [this, &item] { chosen(item); });
    if (!field.isSet())
        return item;
    if (field.kind().kind == FieldKind::Text) {
        item.show = [box, &item] { box->showText(item.field.value().toString()); };
        item.store = [box, &item] { item.field.setValue(box->currentText()); };
        return item;
    }
    item.show = [box, &item] {
        if (box->showId(item.field.value().toLongLong()) || item.keepsUnknown || box->count() == 0)
            return;
        box->setCurrentIndex(0);
        item.field.setValue(*box->id());
    };
    item.store = [box, &item] {
        if (const auto id = box->id())
            item.field.setValue(*id);
    };
    return item;
}

FormItem &Form::combo(int id, const QString &label, const FieldRef &code, const FieldRef &text,
                      const ComboItems &offered)
{
    FormItem &item = combo(id, label, code, offered);
    const FieldRef textField = withRecord(text);
    auto *box = item.widget<ComboBox>();
    item.show = [showCode = item.show, box, textField, &item] {
        const QVariant code = item.field.value();
        if (box->showId(code.toLongLong(), textField.value().toString()))
            return;
        showCode();
        if (item.field.value() != code)
            textField.setValue(box->currentText());
    };
    item.store = [storeCode = item.store, box, textField] {
        storeCode();
        textField.setValue(box->currentText());
    };
    return item;
}

FormItem &Form::check(int id, const QString &text, const FieldRef &field)
{
    return bindCheck(addItem(id, {}, new CheckBox(readyForLetter(oneLine(text)))), field);
}

FormItem &Form::groupCheck(int id, const QString &text, const FieldRef &field)
{
    auto *box = new CheckBox(readyForLetter(oneLine(text)));
    groups.back()->setSwitch(box);
    return bindCheck(adopt(id, box), field);
}

FormItem &Form::bindCheck(FormItem &item, const FieldRef &field)
{
    auto *box = bind(item, field).widget<QAbstractButton>();
    connect(box, &QAbstractButton::clicked, this, [this, &item] { edited(item); });
    if (field.isSet()) {
        item.show = [box, &item] { box->setChecked(item.field.value().toLongLong() != 0); };
        item.store = [box, &item] { item.field.setValue(qint64(box->isChecked())); };
    }
    return item;
}

FormItem &Form::checkBit(int id, const QString &text, const FieldRef &mask, int bit)
{
    FormItem &item = check(id, text, mask);
    auto *box = item.widget<QAbstractButton>();
    const qint64 flag = qint64(1) << bit;
    item.show = [box, &item, flag] { box->setChecked(item.field.value().toLongLong() & flag); };
    item.store = [box, &item, flag] {
        const qint64 others = item.field.value().toLongLong() & ~flag;
        item.field.setValue(box->isChecked() ? others | flag : others);
    };
    return item;
}

FormItem &Form::radio(int id, const QString &text, const FieldRef &field, int value)
{
    auto *button = new RadioButton(readyForLetter(oneLine(text)));
    FormItem &item = bind(addItem(id, {}, button), field);
    auto group = std::find_if(radioGroups.begin(), radioGroups.end(),
                              [&](const auto &known) { return known.first == item.field; });
    if (group == radioGroups.end())
        group = radioGroups.insert(group, {item.field, new QButtonGroup(this)});
    QButtonGroup *buttons = group->second;
    buttons->addButton(button);
    item.show = [button, buttons, &item, value] {
        // An exclusive group wouldn't let go of its last choice.
        buttons->setExclusive(false);
        button->setChecked(item.field.value().toLongLong() == value);
        buttons->setExclusive(true);
    };
    item.store = [&item, value] { item.field.setValue(value); };
    connect(button, &QAbstractButton::clicked, this, [this, &item] { edited(item); });
    return item;
}

FormItem &Form::button(int id, const QString &text, const QString &icon, std::function<void()> action)
{
    auto *button = new QPushButton(readyForLetter(oneLine(text)));
    button->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    button->setAutoDefault(true); // Enter presses it in a view too, and not only in a dialog
    if (text.isEmpty())
        button->setProperty("look", "icon");
    FormItem &item = addItem(id, {}, button);
    connect(button, &QPushButton::clicked, this, [this, action = std::move(action)] {
        if (takeOverInput(window()))
            action();
    });
    return icon.isEmpty() ? item : item.icon(icon);
}

FormItem &Form::info(int id, const QString &heading, const QString &text)
{
    return addItem(id, {}, new InfoBox(heading, text)).fill();
}

FormItem &Form::warning(int id, const QString &text, const QString &heading)
{
    return addItem(id, {}, new InfoBox(heading, text, InfoBox::Warning)).fill();
}

FormItem &Form::add(int id, const QString &label, QWidget *widget)
{
    return addItem(id, label, widget);
}

// ---- later on

Form::Items::const_iterator Form::find(int id) const
{
    return std::find_if(items.begin(), items.end(), [id](const auto &item) { return item->number == id; });
}

FormItem &Form::operator[](int id)
{
    const auto item = find(id);
    if (item == items.end())
        qFatal("A form has no control %d", id);
    return **item;
}

FormRange Form::between(int first, int last)
{
    FormRange range;
    range.form = this;
    const auto begin = find(first), end = find(last);
    const bool follow = begin <= end && end != items.end();
    Q_ASSERT_X(follow, "Form::between", qPrintable(QString("no controls from %1 to %2").arg(first).arg(last)));
    if (follow)
        for (auto item = begin; item <= end; ++item)
            range.items.push_back(item->get());
    return range;
}

FormRange Form::range(const std::function<void()> &addControls)
{
    const std::size_t first = items.size();
    addControls();
    FormRange range;
    range.form = this;
    for (std::size_t item = first; item < items.size(); ++item)
        range.items.push_back(items[item].get());
    return range;
}

// All that is seen in a window at once shares the letters. The buttons at the lower right of dialogs come first, so that
// they have the same ones everywhere.
void Form::shareLetters()
{
    if (!isVisible())
        return;
    QList<QWidget *> lowerRow, buttons, others;
    for (const Form *form : window()->findChildren<Form *>() + (isWindow() ? QList{this} : QList<Form *>()))
        for (const auto &item : form->items) {
            QWidget *text = item->placeOfLetter();
            if (!text && item->label) // its box may have been locked meanwhile
                item->label->setText(readyForLetter(withoutAltLetter(item->label->text())));
            if (!text || !text->isVisibleTo(window()))
                continue;
            if (!form->isAncestorOf(text))
                lowerRow.prepend(text);
            else
                (qobject_cast<QPushButton *>(text) ? buttons : others) += text;
        }
    giveAltLetters(lowerRow + buttons + others);
}

// The keyboard may be where the user has scrolled away from, or in a box further down.
static void showWhatIsTyped(QWidget &control, const QKeyEvent &key)
{
    const auto command = key.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    const bool isTyped = !key.text().isEmpty() && key.text().front().isPrint()
                         && (!command || command == (Qt::ControlModifier | Qt::AltModifier)); // AltGr
    const QRect cursor = control.inputMethodQuery(Qt::ImCursorRectangle).toRect();
    if (isTyped && !control.visibleRegion().contains(cursor.center()))
        bringIntoSight(&control);
}

// The letter of what has been scrolled away only leads there: nobody presses a button unseen.
bool Form::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress && watched->isWidgetType())
        showWhatIsTyped(static_cast<QWidget &>(*watched), static_cast<QKeyEvent &>(*event));
    if (event->type() != QEvent::Shortcut)
        return false;
    const auto *label = qobject_cast<QLabel *>(watched);
    QWidget *control = label ? label->buddy() : qobject_cast<QWidget *>(watched);
    if (!control || !control->visibleRegion().isEmpty())
        return false;
    control->setFocus(Qt::ShortcutFocusReason);
    bringIntoSight(control);
    return true;
}

void Form::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    shareLetters();
}

// Lets what has changed within the groups reach the whole form at once. Left to themselves, the widgets would tell it
// one level after the other, with the form being painted in between.
void Form::settle()
{
    isSettling = false;
    shareLetters();
    for (FormGroup *group : groups)
        for (QWidget *widget = group->rows()->parentWidget(); widget != this; widget = widget->parentWidget())
            widget->updateGeometry();
    layout()->activate();
}

QSize Form::naturalSize()
{
    settle();
    return sizeHint();
}

void Form::updateGroups()
{
    for (FormGroup *group : groups)
        group->update();
    settleSoon();
}

void Form::settleSoon()
{
    if (!std::exchange(isSettling, true))
        QMetaObject::invokeMethod(this, &Form::settle, Qt::QueuedConnection);
}
