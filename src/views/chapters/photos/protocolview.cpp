#include "views/chapters/photos/protocolview.h"

#include "toolkit/forms/formview.h"
#include "valuation/open/openvaluation.h"
#include "valuation/protocols.h"
#include "views/chapters/photos/photoview.h"

namespace {

class View_Protokol_Info : public MyFormView {
public:
    explicit View_Protokol_Info(quint32 number)
        : number(number)
    {
        form.record([this] { return protocol(); });
        form.wide(800);
        form.group("Zpráva");
        form.computed(1392, "Pořadové číslo zprávy/protokolu", &Protokol::Poradi).columns(5).font(1.2, 600);
        form.combo(1305, "Typ protokolu", &Protokol::TypKod, &Protokol::TypText, Protokol::TypTable)
            .font(1.0, 600)
            .fill();
        form.edit(1393, "Datum vyhotovení", &Protokol::Vyhotoveni).needed("Datum");
        form.edit(1180, "Datum prohlídky", &Protokol::Prohlidka).needed("Datum");
        form.edit(1202, "Za přítomnosti", &Protokol::ProhlidkaPritomnost).fill();
        form.edit(1203, "Poznámka (jen pro odhadce)", &Protokol::Poznamka).fill();
        form.DataToControls();
    }

    void OnActivateView(bool active) override
    {
        if (!active && protocol())
            saveProtocol(*protocol(), g_Posudek.folders.protokoly);
    }

private:
    void OnDataChanged(int id) override
    {
        if (id && protocol())
            protocol()->changed = true;
    }

    Protokol *protocol() const { return g_Posudek.protokoly->find(number); }

    const quint32 number;
};

} // namespace

QWidget *View_Protokol_Tabs::create(const QString &key)
{
    g_Posudek.protokoly->load(g_Posudek.folders.protokoly);
    const quint32 number = key.toUInt();
    return g_Posudek.protokoly->find(number) ? new View_Protokol_Tabs(number) : nullptr;
}

View_Protokol_Tabs::View_Protokol_Tabs(quint32 number)
{
    setWindowTitle(QString("Protokol %1").arg(number));
    addPage(Report, "Zpráva", "document-edit", [number] { return new View_Protokol_Info(number); });
    addPage(IntroductoryPhotos, "Foto úvod", "photo",
            [number] { return new FotoDoc_View(FotoDoc_View::ProtocolIntroduction, number); });
    addPage(Photos, "Fotodokumentace", "camera-photo",
            [number] { return new FotoDoc_View(FotoDoc_View::ProtocolPhotos, number); });
}
