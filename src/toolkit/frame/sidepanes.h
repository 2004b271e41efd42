// How wide the panes at a window's sides are: they leave more of a narrow window to the documents. One that the user has
// dragged to another width keeps it.
#pragma once

#include <QHash>
#include <QObject>

class QDockWidget;
class QMainWindow;
class QSettings;

class SidePanes : public QObject {
    Q_OBJECT

public:
    explicit SidePanes(QMainWindow *window);
    void add(QDockWidget *pane);

    // Beside the window's state, which has the widths themselves.
    void save(QSettings &settings) const;
    void restore(const QSettings &settings);

private:
    bool eventFilter(QObject *window, QEvent *event) override;
    void fit();
    void noteWidths(const QPoint &pressed);
    void noteDragged();

    QMainWindow *window;
    QList<QDockWidget *> panes;
    QHash<QDockWidget *, int> before; // their widths when the user took an edge between the window's parts
    QStringList dragged;              // the names of those whose width he has chosen
};
