// Follows the mouse while the user drags a document: to another group, to a side of one, or off the window.
#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>

class DocumentArea;
class Documents;

class DocumentDrag : public QObject {
    Q_OBJECT

public:
    // Lives until the mouse button is released or Escape is pressed.
    DocumentDrag(Documents &documents, QWidget *view);
    ~DocumentDrag() override;

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void follow(const QPoint &mouse);
    void drop(const QPoint &mouse);
    void end();

    Documents &documents;
    QPointer<QWidget> view;
    QPointer<DocumentArea> marked;
};
