// The commands of the ribbon category "Ocenění": creating, opening, saving and closing a valuation, its ownership
// sheets, and what of them is valued.
#pragma once

#include "valuation/open/openvaluation.h"

class CMainFrame;
class LVView;

class ValuationCommands {
public:
    ValuationCommands(CMainFrame &frame, LVView &properties);

    // Opens a valuation from the list with the views that everybody begins with.
    void OnOpenPosudek(const PosudekBase &identity, const QString &group);
    // Takes files of ownership sheets in, after the user agreed.
    void AddLVFilesToPosudek(const QStringList &paths);
    // Loads what is new among the sheets and shows it.
    void OnRefreshRUIAN();

private:
    void addViews();
    void addCommands();

    void OnPosudekNew();
    void OnPosudekClose();
    void closeList();
    void showOpened();

    void OnPosudekLvXml();
    void OnPosudekPvXml();
    void OnPosudekDelLv();
    void removeSheet(const LV_Item &sheet);
    void removeOverview(const LV_Item &sheet);
    void exchangeSheets(const std::function<void()> &exchange);
    void forgetSelection();
    void settleSubject();

    void OnPosudekSelect();
    void OnPosudekSelectRange(int command);

    CMainFrame &frame;
    LVView &properties;
};
