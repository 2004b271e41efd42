#include "server/update/releasekey.h"

QByteArray &releaseKey()
{
    static QByteArray key = RELEASE_KEY;
    return key;
}
