// Keeps the lists of a valuation's sources in line with its sheets and deeds. All of it marks the part as changed when
// it changes something, and belongs to the thread that owns the valuation.
#pragma once

#include "valuation/open/openvaluation.h"
#include "valuation/sources.h"

// Lists every loaded extract with its PDF, and renews the entries of those that have another validity, or whose PDF has
// come after them. An extract is a source (`podklady`) for as long as it is in the valuation; the entry of a removed one
// stays for the day it comes back, and is neither shown, printed nor appended meanwhile; the same holds for its
// deeds. Appended documents of any kind whose files have another size since are described anew, and count as chosen anew.
void UpdatePodkladyLV(PosudekData &valuation);
// Lists the deeds of the extracts whose files the valuation has.
void UpdatePodkladyListiny(PosudekData &valuation);
// Fills the other documents and the two texts from the program's templates while they are empty.
void InitPodkladyDefaults(Podklady &sources);

// Whether the valuation has the sheet's extract, loaded or not.
bool isInValuation(const PodkladyLV1 &extract, const PosudekData &valuation);
// "Výpis z katastru nemovitostí LV 12, KÚ Lhota"
QString extractTitle(const PodkladyLV1 &extract);

// Copies a PDF into the valuation as the file of another document, and appends it. False after the user was told why not.
bool AttachDalsiPodkladFile(PosudekData &valuation, PodkladyDalsi1 &document, const QString &path);
// Asks, then deletes that file.
bool removeAttachedFile(PosudekData &valuation, PodkladyDalsi1 &document);

// "1 023 kB", "1.0 MB"; empty for 0.
QString fileSizeText(quint64 bytes);

// What a list of documents adds up to.
struct SourcesSummary {
    int sources = 0, attachments = 0;
    quint64 pages = 0, bytes = 0; // of the attachments

    void add(const ListedDocument &document);
    QString text() const;
};
