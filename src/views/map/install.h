// The map, whose cache of tiles is cleaned in the background.
#pragma once

class Shell;

void installMap(Shell &shell);
