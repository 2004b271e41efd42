// How the system ends programs.
#pragma once

#include <functional>

namespace platform {

// Calls the action in this thread's event loop when the program is asked to end, as at the end of the session, instead of
// ending it at once. Installed once.
void onTermination(std::function<void()> action);

} // namespace platform
