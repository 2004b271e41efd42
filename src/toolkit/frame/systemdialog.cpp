#include "toolkit/frame/systemdialog.h"

#include "toolkit/forms/infobox.h"
#include "toolkit/look/look.h"

#include <QGridLayout>
#include <QPlainTextEdit>

static constexpr const char *requirements =
    "Operační systém:\r\n"
    "%1\r\n"
    "(používejte jen aktuálně podporované verze systému)\r\n\r\n"
    "CPU:\r\n"
    "Doporučen 4 jádrový procesor 3 GHz+ nebo lepší (4C/4T)\r\n"
    "(Výpočetně náročné operace programu využívají všechna dostupná jádra CPU a zlepšuje se tak rychlost odezvy "
    "programu)\r\n\r\n"
    "RAM:\r\n"
    "Doporučeno 8 GB nebo více\r\n"
    "(Při práci s rozsáhlým oceněním nebo velkým počtem cenových údajů může program zabrat i několik GB RAM)\r\n\r\n"
    "Monitor:\r\n"
    "Doporučen 1920x1080 (96 DPI = 100%) nebo větší\r\n"
    "Pro komfortní práci s mapami můžou být vhodné 2 monitory.\r\n\r\n"
    "Kancelářský balík:\r\n"
    "LibreOffice 7.4 nebo novější\r\n"
    "(Program jím čísluje stránky v obsahu a převádí výpisy do PDF)";

static InfoBox *createFindings(const SystemInfo &info)
{
    const SystemFindings findings = evaluateSystem(info);
    if (findings.errors > 0)
        return new InfoBox({}, findings.text, InfoBox::Danger);
    if (findings.warnings > 0)
        return new InfoBox({}, findings.text, InfoBox::Warning);
    return new InfoBox({}, "OK - Konfigurace vyhovuje             ", InfoBox::Safe);
}

SystemDialog::SystemDialog(const SystemInfo &info, QWidget *parent)
    : InformationDialog("Informace o počítači", parent)
{
    auto *description = new QPlainTextEdit(FormatComputerInfo(info, false).trimmed());
    description->setObjectName("c1300");
    description->setReadOnly(true);

    auto *layout = new QGridLayout;
    layout->setSpacing(look::wideSpacing);
    const QString required = QString(requirements).arg(platform::requiredSystem());
    layout->addWidget(new InfoBox("Systémové požadavky programu MerixCORE", required), 0, 0, 2, 1, Qt::AlignTop);
    layout->addWidget(description, 0, 1);
    layout->addWidget(createFindings(info), 1, 1);
    layout->setRowStretch(0, 1);
    layout->setColumnStretch(0, 1);
    layout->setColumnStretch(1, 1);
    setContent(layout, {900, 600});
}
