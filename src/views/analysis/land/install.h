// The views of the valued land.
#pragma once

class Shell;

void installLand(Shell &shell);
