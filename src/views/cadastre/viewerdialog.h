// The cadastre's public viewer in a dialog that is accepted as soon as a page lists owners. The viewer forbids automated
// retrieval, so it is asked for one page at a time and in the user's sight, who passes its checks himself.
#pragma once

#include "foundation/geo/geometry.h"
#include "toolkit/browser/browserdialog.h"

// The address at which the viewer tells what lies at that point of the map.
QString viewerPageAt(const geo::Point &point);

class Web2Dlg : public BrowserDialog {
    Q_OBJECT

public:
    explicit Web2Dlg(const QString &address, QWidget *parent = nullptr);

    // Once it was accepted: a line for each owner.
    const QString &owners() const { return ownersText; }

private:
    void OnNavigationCompleted();
    void OnPageText(const QString &page);

    QString ownersText;
};
