// What an appraiser writes beside the figures: the chapters of a valuation, and the settings of an expert.
#pragma once

class Shell;

void installChapters(Shell &shell);
