#include "toolkit/forms/combobox.h"

#include <QPainter>
#include <QStyleOptionComboBox>
#include <QStylePainter>
#include <QStyledItemDelegate>
#include <QWheelEvent>

// Gives the items of a list room to be hit.
class ItemDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        const QSize size = QStyledItemDelegate::sizeHint(option, index);
        return {size.width() + look::spacing, isLine(index) ? 9 : std::max(size.height(), 25)};
    }
    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        if (isLine(index))
            painter->fillRect(option.rect.adjusted(6, 4, -6, -4), look::colour(look::Colour::Line));
        else
            QStyledItemDelegate::paint(painter, option, index);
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
