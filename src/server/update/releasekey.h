// The public key of the program's maker, which tells his set-ups from others.
#pragma once

#include <QByteArray>

// A PEM file's content, built into the program. A build without one has an empty key, and never starts a set-up.
QByteArray &releaseKey();
