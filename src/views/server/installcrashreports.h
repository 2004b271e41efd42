// What is left of a crash, offered at the next start.
#pragma once

class Shell;

void installCrashReports(Shell &shell);
