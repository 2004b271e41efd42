#include "views/valuation/registerlookup.h"

#include "toolkit/forms/menu.h"
#include "toolkit/forms/waitcursor.h"
#include "valuation/companyregister.h"

// The company's number that the user chooses, 0 for none.
static quint64 ChooseResult(const AresQuery &query, QWidget *button)
{
    ChoiceMenu menu;
    if (query.hits.size() < query.total)
        menu.heading(QString("** nalezeno %1,  zobrazeno %2 **").arg(query.total).arg(query.hits.size()));
    for (const AresQuery::Hit &hit : query.hits)
        menu.add(qint64(hit.ICO), hit.text);
    return quint64(menu.choose(button, ChoiceMenu::Below).value_or(0));
}

static quint64 findByName(const AresSubjekt &subject, QWidget *button)
{
    const QString person = QString("%1 %2").arg(*subject.prijmeni, *subject.jmeno).trimmed();
    const QString name = subject.spolecnost.isEmpty() ? person : *subject.spolecnost;
    if (name.isEmpty())
        return 0;
    AresQuery query;
    {
        const WaitCursor wait;
        query.SearchByName(name);
    }
    return query.ShowResultMessage() ? 0 : ChooseResult(query, button);
}

bool lookUpInRegister(AresSubjekt &subject, QWidget *button)
{
    const quint64 ICO = subject.ICO ? subject.ICO : findByName(subject, button);
    if (!ICO)
        return false;
    AresQuery query;
    {
        const WaitCursor wait;
        // A person is called by his own name, not by that of his business.
        if (query.LookupIco(ICO) && query.result.pravni_osoba && query.LookupRzp(ICO))
            query.result.spolecnost = QString();
    }
    if (query.ShowResultMessage())
        return false;
    subject = query.result;
    return true;
}
