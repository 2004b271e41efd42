// The server of the program's maker. Every transfer opens a connection of its own, within a job:
//
//     SFtpClient client(followTransfer(job));
//     if (client.Connect(services().programServer) != SFtpClient::NoFailure)
//         return NoConnection;
#pragma once

#include "foundation/net/sftp.h"

class Progress2;

// Shows a transfer in the job's first bar and the line above it: "  (12%  340 kB/s)". Until the first byte moves the bar
// stays as it is, a busy one. A job that is aborted stops the transfer.
TransferWatch followTransfer(Progress2 &job);

// False while the services file names no such server; the user is told so.
bool checkProgramServer(const QString &caption);
