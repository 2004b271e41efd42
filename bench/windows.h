// The application that benchmarks of windows need. It works without a screen.
#pragma once

#include "toolkit/look/look.h"

#include <QApplication>

// The application lives until the end of main (main.cpp).
inline void prepareWindows()
{
    if (qApp)
        return;
    static int count = 1;
    static char name[] = "bench", *arguments[] = {name, nullptr};
    qputenv("QT_QPA_PLATFORM", "offscreen");
    look::apply(*new QApplication(count, arguments));
}

// What is put off when a window opens or changes is done in one round of events, and painted in the next.
inline void settleWindows()
{
    QApplication::processEvents();
    QApplication::processEvents();
}
