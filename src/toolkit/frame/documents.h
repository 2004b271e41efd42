// The views that are open as documents, in whatever window: found, opened, closed by their kind.
//
//     documents.add({.name = "Pristup", .icon = "access", .create = [](const QString &key) { return new ...; }});
//     documents.open("Pristup", key);
//
// A view is any widget. Its tab shows its windowTitle and windowIcon; closing it asks its closeEvent. One that is
// also a DocumentView takes part in the ribbon and is told to refresh; an ActivatedView, as all forms are, hears when
// the user comes and goes.
#pragma once

#include "foundation/notices.h"
#include "toolkit/frame/commands.h"

#include <QPointer>
#include <QWidget>

#include <map>
#include <memory>
#include <vector>

class FrameWindow;
class OpeningKey;
class Refresher;
class TabGroup;

struct ViewKind {
    QString name;
    QString title; // for views that set no windowTitle
    QString icon;
    // Makes the view of what the key names, or returns null when there is nothing to show.
    std::function<QWidget *(const QString &key)> create;
    int maximum = 0;                  // with so many of the kind open, one more closes the oldest; 0 for any number
    std::vector<AnyNotice> refreshOn; // each of these refreshes all views of the kind
};

class Documents : public QObject {
    Q_OBJECT

public:
    // Outlives the main window and closes the others.
    explicit Documents(Commands &commands);
    ~Documents() override;

    void add(ViewKind kind);
    // The names of all that were added.
    QStringList allKinds() const;

    // Brings the view of that kind and key to the front and refreshes it; when there is none, opens it beside the
    // last one of its kind, or in the main window. Null when there is nothing to show.
    QWidget *open(const QString &kind, const QString &key = {});
    // The open view of that kind and key, or null.
    QWidget *find(const QString &kind, const QString &key = {}) const;
    // The open views of that kind, or all, oldest first.
    QList<QWidget *> views(const QString &kind = {}) const;
    // All open views, the one that was active last first.
    QList<QWidget *> recentViews() const;

    // Lets a view show the data as they are now; a hidden one does so when it is shown. Null is no view.
    void refresh(QWidget *view);
    // Brings a view to the front, with its window.
    void activate(QWidget *view);
    // The view that works with the keyboard, or the one that did last. Null when none is open.
    QWidget *active() const;
    // False when the view refuses to close.
    bool close(QWidget *view);
    bool closeAll();

    // Gives a view a window of its own, with the ribbon for it.
    FrameWindow *tearOff(QWidget *view, const QPoint &where);
    // Brings all views of torn-off windows back into the main window.
    void moveAllBack();

    Commands &commands() const { return programCommands; }
    FrameWindow *mainWindow() const { return windows.isEmpty() ? nullptr : windows.first(); }
    const QList<FrameWindow *> &allWindows() const { return windows; }
    // Fills a menu with all open views, for going to one.
    void fillWindowMenu(QMenu &menu);

    // Puts a view into a group of whatever window.
    void move(QWidget *view, TabGroup &group);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    friend class FrameWindow;
    struct Document {
        QPointer<QWidget> view;
        QString kind, key;
        Refresher *refresher;
        quint64 lastUse = 0;
    };

    void addWindow(FrameWindow *window);
    void removeWindow(FrameWindow *window);
    // Tells when another view works with the keyboard than before.
    void checkActive(FrameWindow *activated = nullptr);
    QWidget *create(const ViewKind &kind, const QString &key);
    TabGroup &groupForNew(const QString &kind) const;
    const Document *document(const QWidget *view) const;
    void remove(QWidget *view);

    Commands &programCommands;
    std::map<QString, ViewKind> kinds;
    std::vector<Document> documents;
    QList<FrameWindow *> windows; // the main one first
    FrameWindow *activeWindow = nullptr;
    QPointer<QWidget> toldActive;
    std::unique_ptr<OpeningKey> openingKey;
    quint64 uses = 0;
};
