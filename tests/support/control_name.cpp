#include "support/control_name.h"

#include <QAbstractButton>
#include <QCheckBox>
#include <QLabel>
#include <QRegularExpression>
#include <QTextDocumentFragment>

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

static QString plain(const QString &text)
{
    static const QRegularExpression count(" \\(\\d+\\)$");
    QString plain = text.simplified().remove('&').remove(count); // & marks an Alt letter
    while (!plain.isEmpty() && QString(" :.").contains(plain.back()))
        plain.chop(1);
    return plain;
}

static QString textOf(const QWidget &widget)
{
    if (const auto *button = qobject_cast<const QAbstractButton *>(&widget))
        return button->text();
    const auto *label = qobject_cast<const QLabel *>(&widget);
    return label ? label->text() : QString();
}

// Above the box that the widget stands in.
static QString headingOf(const QWidget &widget)
{
    for (const QWidget *box = widget.parentWidget(); box; box = box->parentWidget())
        for (const QLabel *label : box->findChildren<QLabel *>(Qt::FindDirectChildrenOnly))
            if (label != &widget && label->property("look") == "group") {
                const auto *checkBox = box->findChild<QCheckBox *>({}, Qt::FindDirectChildrenOnly); // is one at times
                return plain(label->text().isEmpty() && checkBox ? checkBox->text() : label->text());
            }
    return {};
}

// The shortest first.
static QStringList namesOf(const QWidget &widget)
{
    const QString tip = QTextDocumentFragment::fromHtml(widget.toolTip()).toPlainText();
    QStringList names{plain(widget.accessibleName()), plain(textOf(widget)), plain(tip.section('\n', 0, 0))};
    names.removeAll({});
    names.removeDuplicates();
    const QString heading = headingOf(widget);
    if (names.isEmpty() && widget.objectName().startsWith('c') && !widget.inherits("InfoBox") && !heading.isEmpty())
        return {heading};
    for (const QString &name : QStringList(names))
        if (!heading.isEmpty())
            names << heading + ": " + name;
    return names;
}

// Where some are better, the others go.
template <class Better> static void prefer(QList<QWidget *> &widgets, Better isBetter)
{
    if (std::ranges::any_of(widgets, isBetter))
        widgets.removeIf(std::not_fn(isBetter));
}

static std::string listOf(const QList<QWidget *> &widgets, const QWidget &window)
{
    std::string list;
    for (const QWidget *widget : widgets)
        list += "\n  " + namesOf(*widget).join(" | ").toStdString() + "  (" + widget->metaObject()->className()
                + (widget->isVisibleTo(&window) ? ")" : ", hidden)");
    return list.empty() ? " nothing" : list;
}

QWidget *ControlName::findIn(const QWidget &window, const QMetaObject &type) const
{
    QList<QWidget *> widgets = window.findChildren<QWidget *>();
    widgets.removeIf([&type](const QWidget *widget) { return !widget->metaObject()->inherits(&type); });
    widgets.removeIf([](const QWidget *widget) { return namesOf(*widget).isEmpty(); });
    const auto isMeant = [this](const QWidget *widget) { return namesOf(*widget).contains(plain(text)); };
    QList<QWidget *> found;
    std::ranges::copy_if(widgets, std::back_inserter(found), isMeant);
    // Labels and the signs of explanations speak for another one.
    prefer(found, [](const QWidget *widget) { return !widget->inherits("QLabel") && !widget->inherits("InfoSign"); });
    prefer(found, [&window](const QWidget *widget) { return widget->isVisibleTo(&window); });
    if (found.size() == 1)
        return found.front();
    ADD_FAILURE() << found.size() << " controls are called " << toString() << "; there is"
                  << listOf(found.isEmpty() ? widgets : found, window);
    return nullptr;
}

std::string ControlName::toString() const
{
    return '"' + text.toStdString() + '"';
}
