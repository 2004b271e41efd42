// The program's message box: an icon, perhaps a bold heading, the text and the answers.
#pragma once

#include "foundation/user.h"

// Shows it and returns the answer. A question that warns proposes No. May be called from any thread.
user::Answer showMessageBox(const user::Message &message);

// From here on all of the program's messages are shown in such boxes.
void installMessageBox();
