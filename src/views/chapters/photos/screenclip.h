// Lets the user cut a piece out of the screen.
#pragma once

#include <QImage>

#include <functional>

class QWidget;

// The widget's window gives way until the desktop's tool has ended. The piece is handed over unless the user gave up or
// the widget is gone; without a tool he is told which ones would do.
void startScreenClip(QWidget *owner, const std::function<void(const QImage &)> &take);
