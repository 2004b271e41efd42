// Buildings come into the open valuation by lists of the corporate client, their roofs and panels by GML files.
#pragma once

class Shell;

void addImportCommands(Shell &shell);
