// The program's message box: an icon, perhaps a bold heading, the text and the answers.
#pragma once

#include "foundation/user.h"

class QWidget;

// Shows it and returns the answer. A question that warns proposes No. May be called from any thread.
user::Answer showMessageBox(const user::Message &message);

// A question whose answer also settles what is chosen below its text.
user::Answer askWithChoices(const user::Message &question, QWidget &choices);

// Tells something that the user may choose never to see again; the setting of that name remembers it.
void showHint(const user::Message &message, const QString &setting);

// From here on all of the program's messages are shown in such boxes.
void installMessageBox();
