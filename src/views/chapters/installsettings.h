// Methodology, conclusion, protocols, monitoring, and what the user and the expert say of themselves.
#pragma once

class Shell;

void installSettings(Shell &shell);
