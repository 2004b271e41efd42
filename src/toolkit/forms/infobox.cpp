#include "toolkit/forms/infobox.h"

#include "toolkit/forms/shown.h"
#include "toolkit/look/look.h"

#include <QLabel>
#include <QVBoxLayout>

static constexpr const char *looks[] = {"information", "safe", "warning", "danger"};

InfoBox::InfoBox(const QString &headingText, const QString &shownText, Kind kind, QWidget *parent)
    : QFrame(parent)
    , heading(new QLabel)
    , text(new QLabel)
{
    setProperty("look", looks[kind]);
    auto *rows = new QVBoxLayout(this);
    rows->setContentsMargins(12, 10, 12, 10);
    rows->setSpacing(look::spacing / 2);
    heading->setProperty("look", "group");
    for (QLabel *label : {heading, text}) {
        label->setTextFormat(Qt::PlainText);
        label->setWordWrap(true);
        rows->addWidget(label);
    }
    text->setTextInteractionFlags(Qt::TextSelectableByMouse);
    setHeading(headingText);
    setText(shownText);
}

void InfoBox::setHeading(const QString &shown)
{
    heading->setText(shown.trimmed());
    heading->setVisible(!shown.isEmpty());
}

void InfoBox::setText(const QString &shown)
{
    text->setText(linesOf(shown));
    text->setVisible(!shown.isEmpty());
}

void InfoBox::setLink(const QString &shown, std::function<void()> action)
{
    delete link;
    link = new QLabel("<a href=\"#\">" + shown.trimmed().toHtmlEscaped().replace('\n', "<br>") + "</a>");
    link->setWordWrap(true);
    link->setTextInteractionFlags(Qt::LinksAccessibleByKeyboard | Qt::LinksAccessibleByMouse);
    connect(link, &QLabel::linkActivated, this, [action = std::move(action)] { action(); });
    layout()->addWidget(link);
}
