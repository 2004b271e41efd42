// Whether the processes that show web pages can be shut off from the rest of the computer.
#pragma once

namespace platform {

enum class Sandbox {
    Available,
    NotForAdministrator, // the browser's engine has none for the system's administrator
    Forbidden,           // by the system's settings; the engine would end the whole program
};
Sandbox browserSandbox();

} // namespace platform
