// Choosing which of the loaded properties are valued.
#pragma once

class LVView;
class Shell;

void addSubjectCommands(Shell &shell, LVView &properties);

// Lets everybody work with what is valued now.
void settleSubject();
