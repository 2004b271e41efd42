// The life of a valuation in the main window: it is created or opened, saved, and closed.
#pragma once

#include "views/shell/shell.h"

#include <QTimer>

class LVView;
struct PosudekBase;

class ValuationCommands : public QObject {
    Q_OBJECT

public:
    ValuationCommands(Shell &shell, LVView &properties);

    // Opens a valuation from the list with the views that everybody begins with.
    void OnOpenPosudek(const PosudekBase &identity, const QString &group);
    // Writes what has changed. False when that failed, and the user knows.
    bool saveWork();
    // The same, as happens by itself now and then, so that a power cut costs little.
    void keepWork();

private:
    void addList();
    void OnPosudekNew();
    void OnPosudekClose();
    void closeList();
    // Closes all views, then writes and closes the open valuation. False when the user stays because something could
    // not be saved; the valuation is then still open.
    bool closeValuation();
    // Leaves the open valuation to whoever has gone on with it elsewhere. False when what was changed here could not be kept,
    // and the user knows; the valuation is then still open.
    bool giveWay();
    // Lets the main window show the open valuation, or that there is none.
    void showMode(bool isNew = false);
    void addSavedSign();
    void showSaved();

    Shell &shell;
    LVView &properties;
    enum class Saved { All, NotYet, Failed };
    Saved saved = Saved::All; // as is shown beside the ribbon's tabs
    QTimer keepTimer, savedTimer;
    bool isKept = true;       // the last time that the valuation was saved
    bool couldGiveWay = true; // the last time that it had to; otherwise it waits for the user
};
