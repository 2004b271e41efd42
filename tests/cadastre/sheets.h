// Ownership sheets for tests: the invented ones of tests/samples, and small ones made of a few elements.
#pragma once

#include "cadastre/officefiles.h"

#include <stdexcept>

inline XmlDocument sampleDocument(const QString &name)
{
    XmlDocument document;
    if (document.load(SAMPLES_DIR "/" + name) != XmlDocument::Loaded)
        throw std::runtime_error(name.toStdString());
    return document;
}

inline KN_LV_Ex sampleSheet(const QString &name)
{
    const XmlDocument document = sampleDocument(name);
    KN_LV_Ex sheet;
    readExtract(document.root(), sheet);
    return sheet;
}

// An extract of Ostrava-Poruba that holds only these sections.
inline KN_LV_Ex sheetOf(const char *sections)
{
    XmlDocument document;
    if (!document.parse("<VypisZKatastruNemovitosti><LIST_TEXT><TEXTY><ZAHLAVI_LV><KATASTR_UZEMI><kod>715174</kod>"
                        "</KATASTR_UZEMI></ZAHLAVI_LV>"
                        + QByteArray(sections) + "</TEXTY></LIST_TEXT></VypisZKatastruNemovitosti>"))
        throw std::runtime_error(sections);
    KN_LV_Ex sheet;
    readExtract(document.root(), sheet);
    return sheet;
}
