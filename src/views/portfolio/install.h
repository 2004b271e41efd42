// The corporate client's portfolio and the solar assessment in the main window.
#pragma once

class Shell;

void installPortfolio(Shell &shell);
