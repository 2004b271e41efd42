// The list of valuations, the open one with its head and sheets, and the list of its properties.
#pragma once

class Shell;

void installValuation(Shell &shell);
