// Makes g_Analyzy the analyses of the open valuation: they are loaded, saved and closed with it. On the notice
// AnalysesRecalculate, and when the methods change, both are evaluated, and the cards whose prices are locked follow.
#pragma once

class QObject;

// The notices are received for as long as the owner lives. The cards must be connected too (datacard/store/cardwiring.h).
void connectAnalyses(QObject *owner);

// For whoever has added, deleted, switched or repriced comparables: evaluations and cards follow, and then the windows of
// the analyses, but for the sender's own.
void postAnalysesChanged(const QObject *sender = nullptr);
