// One map of a comparable in its form, with the button that says how far it reaches. It is drawn while the user goes on,
// and kept in the valuation's work folder.
#pragma once

#include "toolkit/forms/form.h"

class PictureBox;
struct AnalyzaItem;

class ComparableMapBox : public QObject {
    Q_OBJECT
public:
    enum Base { StreetMap, Orthophoto };
    // Adds its controls to the form, and belongs to it. The function finds the comparable that the form shows, if any.
    ComparableMapBox(Form &form, Base base, quint32 colour, std::function<AnalyzaItem *()> item);

    // Shows the map of the present comparable, and nothing for one without a place.
    void update();

private:
    struct Rules;
    static const Rules &rulesOf(Base base);

    void chooseDistance();
    QString pathOf(const AnalyzaItem &shown) const;
    void draw(const AnalyzaItem &shown);
    void showResult(const QString &path, const QString &problem = {});

    Form &form;
    const Rules &rules;
    const quint32 colour;
    const std::function<AnalyzaItem *()> item;
    PictureBox *const picture;
    FormRange controls;
    QString asked; // what is shown or on its way; so a map that can't be had isn't asked for again and again
};
