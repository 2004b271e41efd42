// Small functions.
#pragma once

#include "foundation/net/http.h"

// The formula's value, with comma or full stop as decimal separator; 0 when it can't be worked out.
double EvaluateFormula(const QString &text);

// 0 when the file came, -1 when no answer did or it can't be written, otherwise the status of the answer. Only a
// complete answer of status 200 replaces the file.
int HttpDownloadFile(const HttpRequest &request, const QString &path);
