// How files get to the disk for good.
#pragma once

class QString;

namespace platform {

// Lets the disk begin with a file's content, without waiting for it.
void beginFlush(const QString &file);
// Each waits until the disk has it: 0, or the system's error code.
int flushFile(const QString &file);
// Which files a folder names.
int flushFolder(const QString &folder);

} // namespace platform
