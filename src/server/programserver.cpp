#include "server/programserver.h"

#include "foundation/job.h"
#include "foundation/net/services.h"
#include "foundation/user.h"

TransferWatch followTransfer(Progress2 &job)
{
    return {&job.abortRequest(), [&job](int percent, qint64 bytesPerSecond) {
                job.SetLine1(QString("  (%1%  %2 kB/s)").arg(percent).arg(bytesPerSecond / 1024));
                job.setRange(0, 100);
                job.setPosition(0, percent);
                job.setBusy(0, false);
            }};
}

bool checkProgramServer(const QString &caption)
{
    if (!services().programServer.SFTP_SERVER.isEmpty())
        return true;
    user::warn("Server programu není nastaven.\r\n\r\nJeho adresa patří do souboru Config_Services.xml (položka "
               "ProgramServer) ve společném adresáři CFG.",
               caption);
    return false;
}
