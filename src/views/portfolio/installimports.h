// Buildings and roofs from the client's lists and files, and the settings of the assessment.
#pragma once

class Shell;

void installImports(Shell &shell);
