// One control of a form with its label and what stands beside it. Forms create items; the functions here shape them
// in the line that adds them, and change them later on.
#pragma once

#include "foundation/codetable.h"
#include "toolkit/forms/combobox.h"
#include "toolkit/forms/fieldref.h"
#include "toolkit/forms/rowslayout.h"
#include "toolkit/forms/usertextmenu.h"

#include <QPointer>

class Form;
class InfoSign;
class QLabel;
class QToolButton;

class FormItem {
public:
    // ---- the place
    FormItem &beside();            // in the row of the control before
    FormItem &fill();              // takes the width that is left in its row
    FormItem &columns(int number); // as wide as so many characters

    // ---- the look
    FormItem &heading(); // a text or check box above what it is about, or the one large field that names the whole form
    FormItem &font(double heightFactor, int weight = 400); // beside the form's usual one
    FormItem &alignRight();
    FormItem &result();                  // the computed value that the user looks for
    FormItem &unit(const QString &text); // behind a number
    FormItem &icon(const QString &name, int size = 16);
    FormItem &primary();                 // the button that most people will press
    FormItem &tip(const QString &text);  // shown while the mouse rests on the control or its label
    FormItem &info(const QString &text); // a sign beside it that shows this text, also by Shift+F1; none when empty
    FormItem &link(const QString &text, std::function<void()> action); // below the text of an information box
    FormItem &prompt(const QString &text, look::Colour colour = look::Colour::Faint); // shown while it is empty
    FormItem &needed(const QString &text = "Vyplňte") { return prompt(text, look::Colour::Danger); }

    // What a control without a label is called: by screen readers, and in tests.
    FormItem &named(const QString &name);

    // ---- what can be entered
    FormItem &max(qint64 maximum);              // numbers from 0 to this
    FormItem &blankZero();                      // shows nothing for 0
    FormItem &grouped(int decimals = 0);        // rounds what it shows, with the digits in groups
    FormItem &money();                          // the same with hellers only where there are any
    FormItem &lines(int fewest, int most = 15); // of a long text
    FormItem &editable();                       // a list that other texts may be written into
    FormItem &decisive();    // a list whose choice changes other data: no arrow key chooses before the user goes on
    FormItem &keepUnknown(); // a list that shows nothing for a value it lacks, and leaves the value alone
    FormItem &readOnly() { return setReadOnly(true), *this; }
    // A small button that does something with the value, and never parts from its control.
    FormItem &sideButton(int buttonId, const QString &icon, const QString &tip, std::function<void()> action);
    FormItem &sideButton(const QString &icon, const QString &tip, std::function<void()> action)
    {
        return sideButton(0, icon, tip, std::move(action));
    }
    // The same with an arrow, for a menu that a letter opens, too.
    FormItem &menuButton(int buttonId, const QString &tip, std::function<void()> openMenu);
    // A button for the texts that the program and the user keep ready for this field.
    FormItem &userTexts(int buttonId, const QString &key, UserTextPlace place, CodeTable builtIn = {});
    FormItem &userTexts(const QString &key, UserTextPlace place, CodeTable builtIn = {})
    {
        return userTexts(0, key, place, builtIn);
    }

    // ---- later on
    void setVisible(bool visible);
    // The tip tells why it is disabled, or what to do first.
    void setEnabled(bool enabled, const QString &whyNot = {});
    void setReadOnly(bool readOnly);
    void setText(const QString &text); // what the control shows; bound data don't change
    QString text() const;
    void setLabel(const QString &text);
    void setItems(const ComboItems &items); // and shows the bound value again
    // Puts a text in as if the user had written it.
    void enterText(const QString &text);
    void setFocus();

    int id() const { return number; }
    // How much text the field holds, 0 for any length.
    int maxLength() const { return field.isSet() ? field.kind().maxLength : 0; }
    bool isVisible() const { return visible && (!owner || owner->isVisible()); }
    // The control itself, for what only its own type can do.
    template <class Widget = QWidget> Widget *widget() const { return qobject_cast<Widget *>(control.data()); }

private:
    friend class Form;
    friend class FormRange;
    FormItem(Form &form, int id, QWidget *control, QLabel *label);
    void apply();
    void forgetSteps(); // that Ctrl+Z would take back
    void showTip();
    void addAfter(QWidget *widget);
    QToolButton *addSideButton(int buttonId, const QString &icon, const QString &tip);
    template <class Widget> Widget *mustBe() const;
    RowsLayout::Cell &changeCell() const; // the layout is found again afterwards
    bool isText() const;
    QWidget *placeOfLetter() const; // null for what Alt needn't reach

    Form &form;
    int number;
    QPointer<QWidget> control;
    QPointer<QLabel> label;
    QPointer<InfoSign> infoSign;
    QString iconName;
    QString ownTip, reason;    // the latter while it is disabled
    FormItem *owner = nullptr; // whose visibility it shares
    RowsLayout *rows = nullptr;
    RowsLayout::Cell *cell = nullptr;
    FieldRef field;
    std::function<void()> show, store; // between the field and the control
    bool visible = true, enabled = true, locked = false;
    bool keepsUnknown = false, isComputed = false;
};
