// The box in which the user changes a cell. It behaves like a cell of a spreadsheet: the keys that move the caret
// leave the cell once the caret is at the edge of the text.
#pragma once

#include "toolkit/grid/column.h"

#include <QObject>

class ComboBox;
class QKeyEvent;
class QLineEdit;
class QWidget;

class CellEditor : public QObject {
    Q_OBJECT

public:
    // Where the user goes on; Away is outside the grid.
    enum class Leave { Stay, Away, Left, Right, Up, Down, Next, Previous, First, Last };

    CellEditor(const Cell &cell, const ColumnRules &column, const ComboItems &choices, QWidget *parent);
    ~CellEditor() override;

    void open(const QRect &place);
    void place(const QRect &place);
    void openList();
    // Begins with a character that was typed before the box was there.
    void type(const QString &text);

    QString text() const;
    // True when the user typed or chose something else.
    bool isChanged() const;

signals:
    void closed(bool store, CellEditor::Leave leave);

private:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool keyPressed(const QKeyEvent *event);
    bool leaveAtEdge(const QKeyEvent *event, bool towardsEnd, Leave leave);
    void close(bool store, Leave leave = Leave::Stay);

    QWidget *widget;
    QLineEdit *line = nullptr;
    ComboBox *list = nullptr;
    QString before;
    int chosenBefore = -1;
    bool isClosed = false;
};
