// The window of one protocol of the open valuation: its report and its photographs.
#pragma once

#include "toolkit/forms/tabview.h"

class View_Protokol_Tabs : public TabView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Protokol";
    enum Page { Report = 1, IntroductoryPhotos, Photos };

    // The key is the protocol's number. Null when the valuation has no such protocol.
    static QWidget *create(const QString &key);

private:
    explicit View_Protokol_Tabs(quint32 number);
};
