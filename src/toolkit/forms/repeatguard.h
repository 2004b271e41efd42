// A key that is held down, and the second half of a double click, go to whatever window has come up meanwhile. Where
// that would answer a question unread or do something twice, the window ignores them.
#pragma once

class QWidget;

// For the controls that the window has by now. Keys go on repeating in its texts and lists, but for Enter and Escape.
void ignoreRepeats(QWidget &window);
