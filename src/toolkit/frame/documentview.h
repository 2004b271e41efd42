// What a widget can be besides, to take part in the frame that shows it as a document.
#pragma once

#include "toolkit/frame/commands.h"

#include <QPointer>
#include <QWidget>

class DocumentView {
public:
    virtual ~DocumentView() = default;

    // Commands that go to this view while it is active, before the program gets them.
    CommandHandlers commands;
    // The ribbon category that is shown while the view is active, if any.
    CommandId ribbonCategory = NoCommand;

    // What gets the keyboard when the view is opened, where that isn't the topmost control. A focus proxy in its place
    // would keep Tab from all that stands above it.
    QPointer<QWidget> firstInput;

    // Shows the data as they are now. Called when the view is asked for again.
    virtual void refresh() {}
};
