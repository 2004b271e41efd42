// The window that a message or a job's window belongs to: it stays above it and shows in its middle.
#pragma once

class QWidget;

// The open dialog, else the window in use. None is in use while people work in another program, and for a moment after a
// dialog has closed: then it is one of the program's main windows.
QWidget *dialogOwner();
