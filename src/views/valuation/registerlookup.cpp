#include "views/valuation/registerlookup.h"

#include "foundation/job.h"
#include "toolkit/forms/menu.h"
#include "valuation/companyregister.h"

// Asks while the user can stop it. Nothing when he did, or when he has been told why there is no result.
static std::optional<AresQuery> askRegister(const std::function<void(AresQuery &)> &ask)
{
    Progress2 job;
    AresQuery query(&job.abortRequest());
    runJob({.title = "ARES", .abortButton = "Přerušit"}, job, [&](Progress2 &) { ask(query); });
    if (job.aborted() || query.ShowResultMessage())
        return {};
    return query;
}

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
    const auto search = askRegister([&](AresQuery &query) { query.SearchByName(name); });
    return search ? ChooseResult(*search, button) : 0;
}

bool lookUpInRegister(AresSubjekt &subject, QWidget *button)
{
    const quint64 ICO = subject.ICO ? subject.ICO : findByName(subject, button);
    if (!ICO)
        return false;
    const auto found = askRegister([&](AresQuery &query) {
        // A person is called by his own name, not by that of his business.
        if (query.LookupIco(ICO) && query.result.pravni_osoba && query.LookupRzp(ICO))
            query.result.spolecnost = QString();
    });
    if (found)
        subject = found->result;
    return found.has_value();
}
