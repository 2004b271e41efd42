#include "gallery.h"

#include "toolkit/forms/factlist.h"
#include "toolkit/forms/formview.h"
#include "toolkit/forms/inputdialog.h"
#include "toolkit/forms/menu.h"
#include "toolkit/forms/messagebox.h"
#include "toolkit/forms/picturebox.h"
#include "toolkit/forms/tabview.h"
#include "toolkit/look/look.h"

#include <QDir>
#include <QPainter>

namespace {

QString paintedPhoto()
{
    QImage photo(800, 500, QImage::Format_RGB32);
    photo.fill(QColor(190, 215, 240));
    QPainter painter(&photo);
    painter.fillRect(0, 350, 800, 150, QColor(120, 160, 90));
    painter.fillRect(250, 200, 300, 200, QColor(235, 225, 200));
    painter.setBrush(QColor(170, 80, 60));
    painter.drawPolygon(QPolygon({{230, 200}, {400, 90}, {570, 200}}));
    painter.end();
    const QString path = QDir::temp().filePath("gallery-photo.jpg");
    photo.save(path);
    return path;
}

constexpr IdText sortOrders[] = {{1, "datum založení - vzestupně"},
                                 {2, "datum založení - sestupně"},
                                 {separatorId, ""},
                                 {30, "název"},
                                 {40, "předmět, název"}};

enum Control { Choice = 1, SortButton = 1376, BankButton = 1654 };

class PartsView : public MyFormView {
public:
    PartsView()
    {
        form.group("Nabídky a dotazy");
        form.button(SortButton, "Seřadit", "view-refresh", [this] {
            if (const auto id = TrackPopupMenuFromTable(sortOrders, form[SortButton].widget()))
                form[Choice].setText(codeText(sortOrders, int(*id)));
        });
        form.button(
                BankButton, "Banka", "",
                [this] {
                    ChoiceMenu menu;
                    menu.heading("Povolené banky").add(1, "Česká spořitelna, a.s.", "folder").add(2, "Fio banka, a.s.");
                    menu.line().add(3, "Nepovolená banka", "", false);
                    menu.submenu("Řadit podle", "view-refresh").add(sortOrders);
                    if (const auto id = menu.choose(form[BankButton].widget()))
                        form[Choice].setText(QString("volba %1").arg(*id));
                })
            .beside();
        form.button(3, "Zeptat se na název", "document-edit",
                    [this] {
                        InputDlg dialog("Nová analýza", "Název analýzy", this);
                        if (dialog.exec() == QDialog::Accepted)
                            form[Choice].setText(dialog.value);
                    })
            .beside();
        form.button(4, "Zpráva", "dialog-information",
                    [] {
                        showMessageBox(
                            {.text = "Ocenění je uzamčeno\r\n\r\nuživatelem Novák\r\n\r\nPráce více uživatelů na "
                                     "stejném ocenění může vést k poškození nebo ztrátě dat.",
                             .caption = "Zamčené ocenění",
                             .heading = "Odemknout ocenění ?",
                             .icon = user::Icon::Warning,
                             .buttons = user::Buttons::YesNo});
                    })
            .beside();
        form.edit(Choice, "Volba").columns(40).readOnly();

        form.plain();
        form.label("Nadpis bez rámečku").heading().info("Vysvětlivka stojí v řádku se svým nadpisem.");
        form.edit("Nevyplněno").prompt("zadejte jméno ...");
        form.button("Hlavní volba", "dialog-ok", [] {}).primary().beside();
        form.button("Hlavní, nyní ne", "dialog-ok", [] {}).primary().beside().setEnabled(false);
        form.button("Vedlejší, nyní ne", "edit-copy", [] {}).beside().setEnabled(false);
        form.check("Zaškrtnuto").beside().setEnabled(false);

        form.group("Údaje ke čtení");
        auto *facts = new FactList;
        facts->setLines({{{"Parcely:", "12"}, {"Jednotky:", "40"}}, {{"Stavby:", "3  (1 samost., 2 součástí)"}}});
        form.add({}, facts);

        form.group("Obrázek");
        auto *picture = new PictureBox;
        picture->LoadImageFile(paintedPhoto());
        form.add(1238, {}, picture);
        form.button(8101, "Vložit ze souboru", "document-open", [=] { picture->ChooseFile(1500); }).beside();
        form.button(8102, "Vložit ze schránky", "edit-paste", [=] { picture->PasteFromClipboard(1500); }).beside();
        form.button(8103, "Vymazat", "edit-delete", [=] { picture->DeletePicture(); }).beside();
    }
};

const GalleryPage parts("Nabídky, dotazy, obrázek", [] { return new PartsView; });

const GalleryPage tabs("Záložky", [] {
    auto *tabs = new TabView;
    const auto page = [] { return new PartsView; };
    tabs->addPage(1, " Základní údaje ", "document-edit", page);
    tabs->addPage(2, " Výměry / Porovnávací ", "", page);
    tabs->addPage(3, " Výnosová ", "", page);
    tabs->addPage(4, " Technický stav ", "", page);
    tabs->setPageVisible(3, false);
    return tabs;
});

const GalleryPage question("Dotaz", [] { return new InputDlg("Nová analýza", "Název analýzy"); });

} // namespace
