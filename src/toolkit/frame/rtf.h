// A reader of simple RTF texts: paragraphs with the size and the weight of their characters.
#pragma once

#include <QByteArray>
#include <QString>

// The text as HTML; pictures, tables and colours are left out.
QString rtfToHtml(const QByteArray &rtf);
