#include "server/bank/condition.h"

#include "server/bank/values.h"

namespace bank {

quint32 yearOfCompletion(const DKarta_TechStav &state)
{
    return state.odhadem ? state.Dokonceni_odhad : state.Dokonceni.year;
}

void writeYearOfCompletion(XmlNode node, const DKarta_TechStav &state)
{
    addUnlessZero(node, "RokKolaudace", yearOfCompletion(state));
}

// The tags tell what was reconstructed: "Domu" or "Bytu".
static void writeReconstruction(XmlNode node, const QByteArray &what, DKarta_TechStav::Reconstruction kind,
                                quint32 works, quint32 year)
{
    if (kind == DKarta_TechStav::NoReconstruction)
        return;
    const bool isComplete = kind == DKarta_TechStav::Complete;
    addUnlessZero(node, ("Rekonstrukce" + what).constData(), isComplete ? 1 : works);
    const QByteArray yearTag = (isComplete ? "RokCelkoveRekonstrukce" : "RokDilciRekonstrukce") + what;
    addUnlessZero(node, yearTag.constData(), year);
}

void writeCondition(XmlNode node, const DKarta_TechStav &state)
{
    node.add("StavebneTechnickyStavDomu", QString::number(state.StavKod));
    writeReconstruction(node, "Domu", state.Rekonstrukce, state.Rek_flag, state.Rek_rok);
}

void writeUnitReconstruction(XmlNode node, const DKarta_TechStav &state)
{
    writeReconstruction(node, "Bytu", state.Rekonstrukce2, state.Rek2_flag, state.Rek2_rok);
}

} // namespace bank
