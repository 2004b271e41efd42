// Builds a form: an ordered list of controls, each with its label and the field it shows.
//
//     form.record([this] { return route(); });
//     form.edit("Název přístupu", &Pristup::nazev).heading();
//     form.group("Komunikace a její technický stav");
//     form.radio("nezpevněné komunikaci", &Pristup::zpevnena, 0);
//     form.radio("zpevněné komunikaci", &Pristup::zpevnena, 1).beside();
//     surface = &form.combo("povrch:", &Pristup::povrch, Povrchy).editable().beside();
//     form.button("Vyplnit automaticky", "tools-wizard", [this] { fillFromCadastre(); });
//     form.computed("Délka celkem", [this] { return totalLength(); }).grouped(1).unit("m");
//     form.add({}, routes).named("Trasy");
//     ...
//     form.DataToControls();
//
// A control that is needed later on is kept by its item, as the surface is: surface->setVisible(...). Tests find each
// by what people read: its label, its text or its tip, or by the name that named() gives to one that has none of them.
// Screen readers tell the same. An input without a label is called like the text, check box or radio button before it.
//
// Older forms number their controls, which comes first then: form.edit(1058, "Název přístupu", ...). form[1058] finds
// the item, and its object name is "c1058". Where no number is given, the form finds one that is free.
//
// Every keystroke is written into the record at once and reported; only a decisive() list waits. Only what the user
// edits is written, with one exception: a code that its list lacks and that has no text beside it in the record becomes
// the code of the first item, without a report.
// A number or a date that can't be read is refused, see toolkit/forms/openinput.h.
//
// Buttons and labels get their Alt letters by themselves, see toolkit/forms/altletters.h.
#pragma once

#include "toolkit/forms/formitem.h"

#include <QWidget>

#include <memory>

class QButtonGroup;
class FormGroup;

// Controls that follow each other in a form, and are shown or enabled together.
class FormRange {
public:
    void setVisible(bool visible) const;
    void setEnabled(bool enabled, const QString &whyNot = {}) const;

private:
    friend class Form;
    Form *form = nullptr;
    std::vector<FormItem *> items;
};

class Form : public QWidget {
    Q_OBJECT
public:
    explicit Form(QWidget *parent = nullptr);
    ~Form() override;

    // ---- the data
    // The controls added from here on find fields of its type in the record that the function returns; null means
    // that there is none now.
    template <class LookUp> void record(LookUp lookUp)
    {
        using Record = std::remove_pointer_t<std::invoke_result_t<LookUp>>;
        records.push_back({fieldRefDetail::recordKind<Record>(), [lookUp]() -> void * { return lookUp(); }});
    }
    // Shows all fields, or that of one control, then reports a change with the id 0. Within a report the control that
    // the user is working in is left alone, and nothing is reported again.
    void DataToControls(int id = 0);
    // The same for another record than before, whose texts Ctrl+Z must not bring back.
    void showOtherRecord();
    // What hears of each change: the id() of the control's item, 0 after all fields were shown.
    void onChange(std::function<void(int id)> receiver) { changed = std::move(receiver); }
    // Texts can still be selected and copied then, all else that is bound is disabled.
    void SetReadOnly(bool readOnly);

    // ---- the places
    static constexpr int widestText = 1300; // longer lines are hard to read
    // A box with a heading. What comes before the first one, or after plain(), stands on the bare form.
    FormItem &group(const QString &heading, int id = 0);
    // A check box beside the present group's heading, for a group that is needed only at times. Heading and check box
    // stay when all else in the group is hidden.
    FormItem &groupCheck(int id, const QString &text, const FieldRef &field);
    void plain();
    // Beside the present one where there is room, and at most so wide. What it can't take goes to the others.
    void column(int widest = widestText);
    void wide(int widest = widestText); // below all columns
    // Columns end where the texts above and below them do, however wide the window is.
    void alignEnds();
    // The present column stands beside others only where it gets at least this width.
    void needWidth(int width);

    // ---- the controls
    FormItem &label(int id, const QString &text);
    // One line for a text, a number or a date, whatever the field holds.
    FormItem &edit(int id, const QString &label, const FieldRef &field = {});
    // A value that the program works out: a field, or what a function returns. It is shown anew after each change.
    // Figures stand at the right, in whole units unless grouped() says otherwise.
    FormItem &computed(int id, const QString &label, const FieldRef &field);
    template <std::invocable Compute> FormItem &computed(int id, const QString &label, Compute compute)
    {
        return computed(id, label, FieldRef::resultOf(compute));
    }
    FormItem &longText(int id, const QString &label, const FieldRef &field = {});
    // A list to choose from. A text field holds the item's text, a number its id.
    FormItem &combo(int id, const QString &label, const FieldRef &field = {}, const ComboItems &items = {});
    FormItem &combo(int id, const QString &label, const FieldRef &code, const FieldRef &text, const ComboItems &items);
    FormItem &check(int id, const QString &text, const FieldRef &field = {});
    FormItem &checkBit(int id, const QString &text, const FieldRef &mask, int bit);
    // The field has this value while the button is chosen.
    FormItem &radio(int id, const QString &text, const FieldRef &field, int value);
    FormItem &button(int id, const QString &text, const QString &icon, std::function<void()> action);
    FormItem &info(int id, const QString &heading, const QString &text);
    FormItem &warning(int id, const QString &text, const QString &heading = {});
    // Any other widget, such as a grid.
    FormItem &add(int id, const QString &label, QWidget *widget);
    // A control that stands elsewhere.
    FormItem &adopt(int id, QWidget *widget);

    // ---- the same without a number
    FormItem &label(const QString &text) { return label(0, text); }
    FormItem &edit(const QString &label, const FieldRef &field = {}) { return edit(0, label, field); }
    FormItem &computed(const QString &label, const FieldRef &field) { return computed(0, label, field); }
    template <std::invocable Compute> FormItem &computed(const QString &label, Compute compute)
    {
        return computed(0, label, compute);
    }
    FormItem &longText(const QString &label, const FieldRef &field = {}) { return longText(0, label, field); }
    FormItem &combo(const QString &label, const FieldRef &field = {}, const ComboItems &items = {})
    {
        return combo(0, label, field, items);
    }
    FormItem &combo(const QString &label, const FieldRef &code, const FieldRef &text, const ComboItems &items)
    {
        return combo(0, label, code, text, items);
    }
    FormItem &check(const QString &text, const FieldRef &field = {}) { return check(0, text, field); }
    FormItem &groupCheck(const QString &text, const FieldRef &field) { return groupCheck(0, text, field); }
    FormItem &checkBit(const QString &text, const FieldRef &mask, int bit) { return checkBit(0, text, mask, bit); }
    FormItem &radio(const QString &text, const FieldRef &field, int value) { return radio(0, text, field, value); }
    FormItem &button(const QString &text, const QString &icon, std::function<void()> action)
    {
        return button(0, text, icon, std::move(action));
    }
    FormItem &info(const QString &heading, const QString &text) { return info(0, heading, text); }
    FormItem &warning(const QString &text, const QString &heading = {}) { return warning(0, text, heading); }
    FormItem &add(const QString &label, QWidget *widget) { return add(0, label, widget); }

    // ---- later on
    FormItem &operator[](int id);
    FormRange between(int first, int last);
    // All that the function adds, to be kept under a name: bank = form.range([this] { addBank(); });
    FormRange range(const std::function<void()> &addControls);
    // How large the form would like to be, also before it is first shown.
    QSize naturalSize();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    friend class FormItem;
    friend class FormRange;

    using Items = std::vector<std::unique_ptr<FormItem>>;
    struct RecordSource {
        RecordKind kind;
        std::function<void *()> lookUp;
    };

    Items::const_iterator find(int id) const;
    FormItem &addCell(FormItem &item, QLabel *label, QWidget *widget);
    FormItem &addItem(int id, const QString &label, QWidget *widget);
    FieldRef withRecord(FieldRef field) const;
    FormItem &bind(FormItem &item, const FieldRef &field);
    FormItem &textEdit(int id, const QString &label, const FieldRef &field);
    FormItem &bindCheck(FormItem &item, const FieldRef &field);
    void showValue(FormItem &item);
    void edited(FormItem &item);
    void chosen(FormItem &item);
    void report(int id);
    void updateGroups();
    void settle();
    void settleSoon();
    void shareLetters();

    Items items;
    std::vector<RecordSource> records;
    std::vector<FormGroup *> groups;
    std::vector<std::pair<FieldRef, QButtonGroup *>> radioGroups;
    QLayout *columns = nullptr; // those that stand side by side at present
    QLayout *place = nullptr;   // the present column
    std::function<void(int)> changed;
    int reporting = 0;
    bool isReporting = false, isReadOnly = false, isSettling = false;
};
