#include "views/chapters/photos/zoningplanview.h"

#include "chapters/zoningpictures.h"
#include "foundation/files.h"
#include "toolkit/forms/picturebox.h"
#include "valuation/open/openvaluation.h"
#include "valuation/zoningplan.h"

static constexpr int mapSide = 1500;  // as it is stored
static constexpr int lowestMap = 220; // as it is shown

static constexpr int Evaluate = 2308, firstDeleteButton = 8401;

static constexpr IdText kindsOfArea[] = {
    {1, "plochy bydlení"},
    {2, "plochy rekreace"},
    {3, "plochy občanského vybavení"},
    {4, "plochy veřejných prostranství"},
    {5, "plochy zeleně"},
    {6, "plochy smíšené obytné"},
    {7, "plochy dopravní infrastruktury"},
    {8, "plochy technické infrastruktury"},
    {9, "plochy výroby a skladování"},
    {10, "plochy smíšené výrobní"},
    {11, "plochy vodní a vodohospodářské"},
    {12, "plochy zemědělské"},
    {13, "plochy lesní"},
    {14, "plochy přírodní"},
    {15, "plochy smíšené nezastavěného území"},
    {16, "plochy těžby nerostů"},
    {17, "plochy specifické"},
};

static UzemniPlan &plan()
{
    return *g_Posudek.uzemniPlan;
}

View_UzemniPlan::View_UzemniPlan(QWidget *parent)
    : MyFormView(parent)
{
    form.record([] { return &plan(); });
    form.alignEnds();
    form.check(Evaluate, "Vyhodnotit územní plán", &UzemniPlan::enable)
        .heading()
        .tip("Vyhodnocení územního plánu\nZapne/vypne vyhodnocení územního plánu.\n\nPokud není blok zapnutý, tak se "
             "nebude vůbec tisknout.");
    form.plain();
    texts = form.range([this] { addTexts(); });
    maps = form.range([this] {
        form.wide();
        addMap(0);
        form.column();
        addMap(1);
    });
    form.DataToControls();
}

void View_UzemniPlan::addTexts()
{
    form.edit(2338, "Územní plán schválen (dne)", &UzemniPlan::schvalen);
    form.edit(1053, "Odkaz na zdroj územního plánu (link):", &UzemniPlan::zdroj).fill();
    form.edit(1075, "Druh území", &UzemniPlan::druh_uzemi)
        .fill()
        .userTexts(4001, "uzplan_plochy", UserTextPlace::AppendAfterComma, kindsOfArea);
    form.longText(2339, "Regulativ", &UzemniPlan::regulativ)
        .userTexts(4002, "uzplan_regulativ", UserTextPlace::AppendLine);
    form.longText(2340, "Další informace", &UzemniPlan::dalsi_info)
        .userTexts(4003, "uzplan_dalsi_info", UserTextPlace::AppendLine);
}

void View_UzemniPlan::addMap(int index)
{
    auto *picture = pictures.emplace_back(new PictureBox);
    picture->setMinimumHeight(lowestMap);
    picture->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    form.group(QString("Mapa %1").arg(index + 1));
    form.button(8501 + index, "Ze souboru", "document-open", [picture] { picture->ChooseFile(mapSide); });
    form.button(8531 + index, "Ze schránky", "edit-paste", [picture] { picture->PasteFromClipboard(mapSide); })
        .beside();
    form.button(firstDeleteButton + index, {}, "edit-delete", [picture] { picture->DeletePicture(); })
        .beside()
        .tip("Vymazat mapu");
    form.add(25124 + index, {}, picture).fill();
    connect(picture, &PictureBox::changed, this, [this, index] { showWhetherDeletable(index); });
}

void View_UzemniPlan::showWhetherDeletable(int index)
{
    form[firstDeleteButton + index].setEnabled(FileExists(zoningPicturePath(g_Posudek, index)), "Mapa není vložená.");
}

void View_UzemniPlan::OnDataChanged(int id)
{
    if (id)
        plan().changed = true;
    if (id != 0 && id != Evaluate)
        return;
    for (int index = 0; index < int(pictures.size()); ++index) {
        if (plan().enable)
            pictures[std::size_t(index)]->LoadImageFile(zoningPicturePath(g_Posudek, index));
        else
            pictures[std::size_t(index)]->Clear();
        showWhetherDeletable(index);
    }
    texts.setVisible(plan().enable);
    maps.setVisible(plan().enable);
}

void View_UzemniPlan::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(plan());
}

void View_UzemniPlan::closeEvent(QCloseEvent *)
{
    g_Posudek.Save(plan());
}
