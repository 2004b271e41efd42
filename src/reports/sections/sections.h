// The chapters that describe what is valued, where it lies and what it was valued from. Each writes its own heading at
// that level, and nothing at all when it is switched off.
#pragma once

#include "reports/report.h"

class CardLists;
class PosudekData;
struct Pristup;

// "Podklady": the sources and the inspection, which are parts of different chapters of an opinion.
void writeSourcesAndInspection(Report &report, const PosudekData &valuation, int level);
void writeListedSources(Report &report, const PosudekData &valuation);
void writeInspection(Report &report, const PosudekData &valuation);
// "Předmět ocenění": each sheet with valued properties, by the options of the whole valuation.
void writeSubject(Report &report, const PosudekData &valuation, int level);
void writeLocality(Report &report, const PosudekData &valuation, int level);

// "Přístup a příjezd k nemovitostem" with all routes.
void writeAccessRoutes(Report &report, const PosudekData &valuation, int level);
// One route of the valuation as a chapter of its own.
void WritePristup(Report &report, const PosudekData &valuation, const Pristup &route, int level);

void writeZoningPlan(Report &report, const PosudekData &valuation, int level);
void writeNoise(Report &report, const PosudekData &valuation, int level);

// "Rizika a podmínky platnosti ceny", of lists that were rebuilt before (UpdateRizika).
void WriteRizika(Report &report, const PosudekData &valuation, int level);
// The conditions under which the price holds, in the order and so with the numbers of that chapter.
QStringList priceConditions(Report &report, const PosudekData &valuation);

// "Zástavní práva", with the values of the cards.
void WriteZastavy(Report &report, const PosudekData &valuation, const CardLists &cards, int level);

// "Ceny zemědělských pozemků", of which the first table has those that the cards use.
void writeFarmland(Report &report, const PosudekData &valuation, const CardLists &cards, int level);

// "Seznam příloh", in the order in which they are appended to the PDF.
void writeListOfAttachments(Report &report, const PosudekData &valuation, int level);
