// What keeps people from changing an office document: a protection, the mark of a final version, or the advice to open it
// only for reading.
#pragma once

class Package;

void removeProtection(Package &package);
