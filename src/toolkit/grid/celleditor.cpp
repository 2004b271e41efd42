#include "toolkit/grid/celleditor.h"

#include "toolkit/forms/combobox.h"

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QLineEdit>

CellEditor::CellEditor(const Cell &cell, const ColumnRules &column, const ComboItems &choices, QWidget *parent)
    : QObject(parent)
    , before(cell.textToEdit())
{
    if (cell.hasChoices) {
        widget = list = new ComboBox(parent);
        list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon); // it is as large as the cell
        list->setItems(choices);
        if (!column.onlyChoices)
            list->setWritable(column.textLimit);
        list->setCurrentIndex(list->findText(before));
        list->setProperty("look", "cell");
        chosenBefore = list->currentIndex();
        list->view()->setMinimumWidth(list->view()->sizeHintForColumn(0) + 24);
        line = list->lineEdit();
        connect(list, &QComboBox::activated, this, [this] { close(true); });
    } else {
        widget = line = new QLineEdit(parent);
        if (cell.isDate())
            line->setInputMask("99.99.9999;_");
        if (cell.isNumber() || cell.isDate())
            line->setAlignment(Qt::AlignRight);
    }
    if (line) {
        line->setProperty("look", "cell");
        if (column.textLimit > 0 && !cell.isDate())
            line->setMaxLength(column.textLimit);
        line->setText(before);
        line->selectAll();
    }
    widget->installEventFilter(this);
}

CellEditor::~CellEditor()
{
    isClosed = true;
    widget->removeEventFilter(this);
    widget->hide();
    widget->deleteLater();
}

void CellEditor::open(const QRect &where)
{
    place(where);
    widget->show();
    widget->setFocus();
}

void CellEditor::place(const QRect &where)
{
    widget->setGeometry(where);
}

void CellEditor::openList()
{
    if (list)
        list->showPopup();
}

void CellEditor::type(const QString &text)
{
    if (line)
        line->insert(text);
    else if (const int found = list->findText(text, Qt::MatchStartsWith); found >= 0)
        list->setCurrentIndex(found);
}

QString CellEditor::text() const
{
    return line ? line->text() : list->currentText();
}

bool CellEditor::isChanged() const
{
    if (!line) // a text that the list lacks stays until another one is chosen
        return list->currentIndex() != chosenBefore;
    if (!line->inputMask().isEmpty())
        return QString(text()).remove('.') != QString(before).remove('.');
    return text() != before;
}

bool CellEditor::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != widget || isClosed)
        return false;
    switch (event->type()) {
    case QEvent::ShortcutOverride:
        event->accept(); // keys typed here are no shortcuts of the window
        return true;
    case QEvent::KeyPress: return keyPressed(static_cast<QKeyEvent *>(event));
    case QEvent::FocusOut:
        if (static_cast<QFocusEvent *>(event)->reason() != Qt::PopupFocusReason && !(list && list->view()->isVisible()))
            close(true, Leave::Away);
        return false;
    default: return false;
    }
}

bool CellEditor::keyPressed(const QKeyEvent *event)
{
    switch (event->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter: close(true); return true;
    case Qt::Key_Escape: close(false); return true;
    case Qt::Key_Tab: close(true, Leave::Next); return true;
    case Qt::Key_Backtab: close(true, Leave::Previous); return true;
    case Qt::Key_Left: return leaveAtEdge(event, false, Leave::Left);
    case Qt::Key_Home: return leaveAtEdge(event, false, Leave::First);
    case Qt::Key_Right: return leaveAtEdge(event, true, Leave::Right);
    case Qt::Key_End: return leaveAtEdge(event, true, Leave::Last);
    case Qt::Key_Up:
    case Qt::Key_Down:
        if (list) // which the keys go through
            return false;
        close(true, event->key() == Qt::Key_Up ? Leave::Up : Leave::Down);
        return true;
    default: return false;
    }
}

// The first press drops a selection, the next one leaves. With Shift the keys select.
bool CellEditor::leaveAtEdge(const QKeyEvent *event, bool towardsEnd, Leave leave)
{
    if (event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier))
        return false;
    const int edge = !line ? 0 : towardsEnd ? int(line->text().size()) : 0;
    if (line && line->hasSelectedText())
        line->setCursorPosition(edge);
    else if (!line || line->cursorPosition() == edge)
        close(true, leave);
    else
        return false;
    return true;
}

void CellEditor::close(bool store, Leave leave)
{
    if (std::exchange(isClosed, true))
        return;
    emit closed(store, leave);
}
