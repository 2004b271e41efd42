// The reports on roofs, their workbook and their list.
#pragma once

class Shell;

void installSolarOutputs(Shell &shell);
