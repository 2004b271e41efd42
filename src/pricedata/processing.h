// Turning the archives in the KN folder's "CENY" into cache files. An archive is new for as long as it has none, and it
// gets one only when all of it could be read and completed: what was paid for is never passed over.
#pragma once

#include "foundation/job.h"
#include "foundation/net/sftpconfig.h"
#include "pricedata/cache.h"

// What the archives in that folder are of, processed or not.
QList<PriceMonths> archivedMonths();

// The job itself. Its log tells what happened, and its result is Done or DoneWithErrors. Without a server it makes do
// with the register's data that are in the computer.
void processPriceArchives(Progress2 &progress, const SFTPConfigFile &dataServer);

// The command "Zpracovat stažené CÚ": asks, then runs that job. False when the user didn't want it.
bool askAndProcessPriceArchives();
