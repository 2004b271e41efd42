#include "toolkit/forms/combobox.h"

#include <QAbstractItemView>
#include <QPainter>
#include <QScreen>
#include <QScrollBar>
#include <QStyleOptionComboBox>
#include <QStylePainter>
#include <QStyledItemDelegate>
#include <QWheelEvent>

// Draws the items of a list as those of a menu: with room around them, and the chosen one on the one blue.
class ItemDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        const int text = option.fontMetrics.horizontalAdvance(index.data().toString()) + 1;
        return {text + 2 * look::spacing, isLine(index) ? 9 : option.fontMetrics.height() + 10};
    }
    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        const QRect inside = option.rect.adjusted(look::spacing, 0, -look::spacing, 0);
        if (isLine(index))
            return painter->fillRect(inside.adjusted(0, 4, 0, -4), look::colour(look::Colour::Line));
        if (option.state & QStyle::State_Selected)
            painter->fillRect(option.rect, look::colour(look::Colour::Selection));
        painter->setFont(option.font);
        painter->setPen(look::colour(index.flags() & Qt::ItemIsEnabled ? look::Colour::Text : look::Colour::Faint));
        painter->drawText(inside, Qt::AlignVCenter | Qt::TextSingleLine,
                          option.fontMetrics.elidedText(index.data().toString(), Qt::ElideRight, inside.width()));
    }

private:
    // This is how the toolkit marks what insertSeparator adds.
    static bool isLine(const QModelIndex &index)
    {
        return index.data(Qt::AccessibleDescriptionRole).toString() == "separator";
    }
};

ComboBox::ComboBox(QWidget *parent)
    : QComboBox(parent)
{
    setFocusPolicy(Qt::StrongFocus); // who scrolls past it doesn't want to type into it
    setItemDelegate(new ItemDelegate(this));
    setMaxVisibleItems(20);
    setInsertPolicy(NoInsert);
    setSizeAdjustPolicy(AdjustToContents);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    connect(this, &QComboBox::activated, this, &ComboBox::edited);
}

void ComboBox::setItems(const ComboItems &items)
{
    clear();
    for (const ComboItem &item : items) {
        if (item.id == separatorId)
            insertSeparator(count());
        else
            addItem(item.text, item.id);
    }
    setCurrentIndex(-1);
}

void ComboBox::setWritable(int maxLength)
{
    auto *edit = new LineEdit(this);
    setLineEdit(edit);
    edit->setPrompt(prompt);
    if (maxLength)
        edit->setMaxLength(maxLength);
    // Completing the text would change what is being typed.
    setCompleter(nullptr);
    setDuplicatesEnabled(true);
    connect(edit, &QLineEdit::textEdited, this, &ComboBox::edited);
}

void ComboBox::setPrompt(const Prompt &shown)
{
    prompt = shown;
    if (auto *edit = qobject_cast<LineEdit *>(lineEdit()))
        edit->setPrompt(prompt);
    setAccessibleDescription(prompt.text);
    update();
}

bool ComboBox::showId(qint64 id)
{
    const int index = findData(id);
    setCurrentIndex(index);
    return index >= 0;
}

std::optional<qint64> ComboBox::id() const
{
    const QVariant id = currentData();
    return id.isValid() ? std::optional(id.toLongLong()) : std::nullopt;
}

void ComboBox::showText(const QString &text)
{
    if (currentIndex() >= 0 && currentText() == text)
        return;
    const int index = findText(text, Qt::MatchExactly | Qt::MatchCaseSensitive);
    setCurrentIndex(index);
    if (!isEditable())
        return;
    if (currentText() != text)
        setEditText(text);
    lineEdit()->setCursorPosition(0); // a long text is read from its beginning
}

QSize ComboBox::minimumSizeHint() const
{
    const QSize size = sizeHint();
    return {std::min(size.width(), 120), size.height()};
}

// The list is as wide as its longest item, however narrow the box may be.
void ComboBox::showPopup()
{
    QAbstractItemView *list = view();
    list->ensurePolished();
    const int scrollBar = count() > maxVisibleItems() ? list->verticalScrollBar()->sizeHint().width() : 0;
    const int needed = list->sizeHintForColumn(0) + scrollBar + 2 * list->frameWidth();
    list->setMinimumWidth(std::clamp(needed, 0, screen()->availableSize().width()));
    QComboBox::showPopup();
}

void ComboBox::paintEvent(QPaintEvent *event)
{
    if (isEditable())
        return QComboBox::paintEvent(event);
    QStyleOptionComboBox box;
    initStyleOption(&box);
    const QRect place = style()->subControlRect(QStyle::CC_ComboBox, &box, QStyle::SC_ComboBoxEditField, this);
    box.currentText = fontMetrics().elidedText(box.currentText, Qt::ElideRight, place.width());
    {
        QStylePainter painter(this);
        painter.drawComplexControl(QStyle::CC_ComboBox, box);
        painter.drawControl(QStyle::CE_ComboBoxLabel, box);
    }
    if (currentText().isEmpty() && !prompt.text.isEmpty())
        prompt.paint(this, place.adjusted(4, 0, 0, 0));
}

void ComboBox::wheelEvent(QWheelEvent *event)
{
    // A form that is scrolled must not change its values on the way.
    event->ignore();
}
