#include "uncalled/helpers.h"

#include "foundation/files.h"
#include "foundation/formula/formula.h"

double EvaluateFormula(const QString &text)
{
    return formulaResultOf(text).value;
}

int HttpDownloadFile(const HttpRequest &request, const QString &path)
{
    const HttpReply reply = httpFetch(request);
    if (reply.ok())
        return writeFileSafely(path, reply.body) ? 0 : -1;
    return reply.status ? reply.status : -1;
}
