// The territorial register, whose outlines of the country's areas come in the background.
#pragma once

class Shell;

void installCadastre(Shell &shell);
