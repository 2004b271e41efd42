// Small functions.
#pragma once

#include "foundation/net/http.h"
#include "valuation/open/loadedsheets.h"

// The formula's value, with comma or full stop as decimal separator; 0 when it can't be worked out.
double EvaluateFormula(const QString &text);

// 0 when the file came, -1 when no answer did or it can't be written, otherwise the status of the answer. Only a
// complete answer of status 200 replaces the file.
int HttpDownloadFile(const HttpRequest &request, const QString &path);

// ---- numbers

// As many decimals as the code says (1 to 4), none for any other code.
QString FormatGroupedByCode(double value, int code);
QString FormatGroupedInt(qint32 value);

// ---- ownership sheets

// "č.p. 12  součástí parcely St. 45"; without a building part the text stays as it is
void FormatPartOfParcel(const KN_Parcela_Ex &parcel, QString &text);
// The full text of each of the right's parcels on a line of its own.
QString FormatParcelLines(const KN_PS &right);
// Describes the two fields that identify a sheet, for a schema of the program's files.
void WriteSchema(XmlNode node);
// The worst zone of the land under what is valued on the sheet; -1 when none is known.
qint32 GetMaxDibavodZone(const LV_Item &sheet);
