#include "views/server/sendsupportdialog.h"

#include "foundation/files.h"
#include "foundation/net/services.h"

SendSupportDlg::SendSupportDlg(const QString &archive, QWidget *parent)
    : SendingDialog("Odeslat ocenění na podporu", parent)
    , archive(archive)
{
    form.info(
        1300, "Odeslat ocenění na podporu",
        "Ocenění posílejte, když se chyba nebo nejasnost objevuje jen v něm, nebo když je posíláte jako zkušební "
        "posudek ke kontrole. K obecným chybám programu ocenění není potřeba.\r\n\r\nBez srozumitelného popisu "
        "problému se požadavek neřeší.\r\n\r\nOdešle se celé ocenění bez archivu fotografií. Slouží jen k rozboru "
        "nebo kontrole problému.");
    form.longText(1082, "Doplňující informace / důvod proč se ocenění posílá:   ", &note).lines(10, 10).columns(70);
    form.label(1339, fileText(attachmentName(ExtractFileName(archive)), archive)).font(1.0, 600);
    finish(1319, "Odeslat", "Zrušit", [this] { sendOut(); });
}

void SendSupportDlg::sendOut()
{
    if (send({.send_mode = EmailInfo::ToSupport, .info = note}, services().supportMail, archive))
        accept();
}
