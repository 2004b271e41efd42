// The grid of every list of risks. It brings the columns in which a risk is judged: its state and its condition at the
// left, their texts at the right. A list tells only what stands between them, and what the dialog says of an entry:
//
//     auto *grid = new RiskGrid(RiskList<Rizika_KN>{
//         .entries = &Rizika::rizika_KN,
//         .columns = {{"Závada KN", 230, &Rizika_KN::problem}},
//         .topic = [](const Rizika_KN &entry) { return RiskTopic{"Rizika z KN", entry.nemovitost_text}; }});
#pragma once

#include "toolkit/grid/grid.h"
#include "valuation/open/openvaluation.h"
#include "valuation/risks.h"
#include "views/chapters/risks/riskdialog.h"

enum class RiskKind {
    Found,    // on the sheets; shown while it applies
    Other,    // that only the appraiser can know
    InFavour, // a right that may be commented, but is no risk and has no condition
};

template <class R> struct RiskList {
    std::vector<R> Rizika::*entries;
    RiskKind kind = RiskKind::Found;
    std::vector<GridColumn<R>> columns;
    std::function<RiskTopic(const R &)> topic;
};

// The icons of a risk's state and of a condition, and what they mean.
QString riskIcon(Riziko::State state);
QString riskMeaning(Riziko::State state);
constexpr char conditionIcon[] = "risk-condition", conditionMeaning[] = "Podmínka platnosti ceny";
constexpr char riskClickHelp[] =
    "Kliknutím na ikonu ve sloupci Riziko a Podmínka se přepne stav.\nKliknutí na sloupce s "
    "tužkou otevře editaci textu.";

class RiskGrid : public Grid {
    Q_OBJECT
public:
    template <class R> explicit RiskGrid(const RiskList<R> &list);

protected:
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    static void showState(const Riziko &entry, Cell &cell);
    static void showCondition(const Riziko &entry, Cell &cell);
    static void showText(const QString &text, bool isWanted, Cell &cell);
    void completeRow(const Riziko &entry, GridRow &row) const;

    void switchState(Riziko &entry);
    static void switchCondition(Riziko &entry);
    void writeEvaluation(Riziko &entry, const RiskTopic &topic);
    void writeCondition(Riziko &entry, RiskTopic topic);

    bool shows(const Riziko &entry) const;
    bool hasConditions() const { return kind != RiskKind::InFavour; }

    const RiskKind kind;
};

template <class R>
RiskGrid::RiskGrid(const RiskList<R> &list)
    : kind(list.kind)
{
    using Column = GridColumn<R>;
    const auto state = Column(hasConditions() ? "Riziko" : "Vyhodn.", hasConditions() ? 40 : 50)
                           .adapt(showState)
                           .describe(riskClickHelp)
                           .tip([](const R &entry) { return riskMeaning(entry.is_riziko); })
                           .onClick([this](R &entry) { switchState(entry); });
    const auto condition = Column("Podm.", 40).describe(conditionMeaning).adapt(showCondition).onClick([](R &entry) {
        switchCondition(entry);
    });
    const auto evaluationText =
        Column(hasConditions() ? "Riziko - vyhodnocení" : "Věcné právo - vyhodnocení", 210)
            .stretch()
            .orBelow()
            .onClick([this, topic = list.topic](R &entry) { writeEvaluation(entry, topic(entry)); })
            .adapt([](const R &entry, Cell &cell) { showText(entry.r_text, entry.is_riziko, cell); });
    const auto conditionText =
        Column("Podmínka platnosti ceny - popis", 210)
            .stretch()
            .onClick([this, topic = list.topic](R &entry) { writeCondition(entry, topic(entry)); })
            .adapt([](const R &entry, Cell &cell) { showText(entry.p_text, entry.is_podminka, cell); });

    std::vector<Column> all = {state};
    all.insert(all.end(), list.columns.begin(), list.columns.end());
    all.push_back(evaluationText);
    if (hasConditions()) {
        all.insert(all.begin() + 1, condition);
        all.push_back(conditionText);
    }
    const auto shown = [this, entries = list.entries] {
        std::vector<R *> records;
        for (R &entry : (*g_Posudek.rizika).*entries)
            if (shows(entry))
                records.push_back(&entry);
        return records;
    };
    setRecords(shown, all, [this](const R &entry, GridRow &row) { completeRow(entry, row); });
}
