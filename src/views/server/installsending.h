// Sending a valuation by the program's server, and packing it.
#pragma once

class Shell;

void installSending(Shell &shell);
