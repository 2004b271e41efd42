#include "views/chapters/risks/riskdialog.h"

#include "toolkit/forms/longtextedit.h"

#include <QLabel>

RizikoDlg::RizikoDlg(Mode mode, const QString &title, const QString &icon, const RiskTopic &topic, Text<4000> &text,
                     QWidget *parent)
    : MyDialog(parent)
{
    setWindowTitle(title);
    addTopic(topic);

    form.plain();
    form.add(1011, {}, new QLabel).icon(icon, 24);
    form.label(1303, title).heading().beside();
    FormItem &box = form.longText(1297, {}, &text).lines(10, 10).columns(100);
    box.userTexts(4001, mode == Condition ? "podminka_komentar" : "riziko_komentar", UserTextPlace::AppendLine);
    okButton(1, "OK", "dialog-ok").tip("Také klávesami Ctrl+Enter nebo Esc, text zůstane zachován.");

    form.DataToControls();
    box.widget<LongTextEdit>()->moveCursor(QTextCursor::End);
    box.setFocus();
}

void RizikoDlg::addTopic(const RiskTopic &topic)
{
    if (!topic.header.isEmpty())
        form.label(1300, topic.header).heading();
    const int lines = topic.details.isEmpty() ? 1 : 4;
    const auto addText = [&](int id, const QString &name, const QString &text) -> FormItem & {
        FormItem &item = form.longText(id, {}).named(name).lines(lines, 4).readOnly();
        item.setText(text);
        return item;
    };
    addText(1301, "Popis rizika", topic.description);
    if (!topic.details.isEmpty())
        addText(1302, "Podrobnosti", topic.details).beside();
}
