// Whether the system ends the program, as at the end of the session: nobody is there to answer questions or to see an
// installation through, and what can't be saved within seconds is lost anyway.
#pragma once

inline bool endsUnattended = false;
