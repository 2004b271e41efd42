#include "chapters/pledgetexts.h"

#include "cadastre/codelists.h"
#include "foundation/joined.h"

// Neighbours that are the same person count as one.
static QStringList persons(const JPV_Veritel &pledge, KN_OsobaBase::Identification ids, bool withAddress)
{
    QStringList texts;
    const KN_OsobaBase *before = nullptr;
    for (const KN_OsobaBase &person : pledge.creditors) {
        if (!before || person.id != before->id)
            texts += person.FormatText(ids, withAddress);
        before = &person;
    }
    return texts;
}

QStringList creditorsInFull(const JPV_Veritel &pledge)
{
    return persons(pledge, KN_OsobaBase::AllIds, true);
}

QStringList creditorNames(const JPV_Veritel &pledge)
{
    return persons(pledge, KN_OsobaBase::NoIds, false);
}

QString pledgeAndRank(const JPV_Veritel &pledge)
{
    QString text = TYPRAV_Table.name(pledge.TYP_PRAVNIHO_VZTAHU) + "\r\n" + pledge.proceeding;
    if (!pledge.priority.isEmpty())
        text += "  k " + *pledge.priority;
    if (pledge.PORADI_K.isValid())
        text += "  k " + pledge.PORADI_K.toString("dd.MM.yyyy HH:mm");
    return text.trimmed();
}

QString pledgedCounts(const JPV_Veritel &pledge)
{
    QString text = QString::number(pledge.first.count);
    if (pledge.propertyCount == 0)
        return text;
    const int valued = pledge.first.count + pledge.later.count;
    text += QString(" / %1").arg(valued);
    return pledge.propertyCount == valued ? text : text + QString(" (%1)").arg(pledge.propertyCount);
}

QString withoutProperties(int number)
{
    return number == 0 ? QString() : QString(number == 1 ? "bez %1 nemovitosti" : "bez %1 nemovitostí").arg(number);
}

static QString numberedCreditor(const ZastavyModel &model, const JPV_Veritel_Nemovitosti &property, quint64 HJPV_ID,
                                const QString &separator)
{
    const JPV_Veritel *creditor = model.find(property, HJPV_ID);
    if (!creditor)
        return {};
    return QString("(%1) ").arg(creditor - model.creditors.data() + 1) + creditorNames(*creditor).join(separator);
}

QString firstCreditorOf(const JPV_Veritel_Nemovitosti &property, const ZastavyModel &model)
{
    QStringList creditors;
    for (const auto &pledge : property.pledges)
        if (pledge.rank == 1)
            creditors += numberedCreditor(model, property, pledge.HJPV_ID, "\r\n");
    return joined(creditors, "\r\n");
}

QString laterCreditorsOf(const JPV_Veritel_Nemovitosti &property, const ZastavyModel &model)
{
    QStringList creditors;
    for (const auto &pledge : property.pledges)
        if (pledge.rank > 1)
            creditors += numberedCreditor(model, property, pledge.HJPV_ID, "+ ");
    return joined(creditors, ",  ");
}
