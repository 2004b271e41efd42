// What the windows of the logged-in account share. They name the account, do one thing at a time, take a held key and
// a double click for one press, and close when the office ends the login.
#pragma once

#include "toolkit/forms/dialog.h"
#include "views/cadastre/placepicker.h"
#include "wsdp/ordering.h"

class Grid;

class WsdpDialog : public MyDialog {
    Q_OBJECT
public:
    // The controls that several of them have.
    enum Control {
        Picker = 100,
        Find,
        Hits,
        Add,
        Items,
        Remove,
        Order,
        Note,
        AtDate,
        Date,
        DateNote,
        CaseNumber,
        Purpose,
        FirstOwn, // of a single window
    };

    // For a window that goes on from another one: what was searched for a day is ordered for that day.
    void takeTermsOf(const WsdpDialog &before);
    void done(int result) override;

protected:
    WsdpDialog(const QString &title, QWidget *parent);
    // Ends the row of buttons, and shows the data.
    void finish();

    // For whatever calls the office: nothing else starts meanwhile, and the window stays.
    std::function<void()> alone(std::function<void()> work);

    void addPicker(WSDP_ObecKU_Dlg_Part::Mode mode);
    Grid *addGrid(int id, const QString &name, int rows);
    // The one that Enter presses; it must never be one that orders.
    FormItem &addEnterButton(int id, const QString &text, const QString &icon, std::function<void()> work);
    // The check box and the day of the terms; the remark is shown while a past day will be sent.
    void addValidity(const QString &remark);

    // Answers the last button beside it.
    void note(const QString &text);
    // Whether that was entered; otherwise the user is asked for it and led there.
    bool has(bool entered, int control, const QString &request);
    bool hasPlace();

    void OnDataChanged(int id) override;

    WsdpDate terms; // at first those of the open valuation
    WSDP_ObecKU_Dlg_Part *picker = nullptr;

private:
    QString placeRequest;
    std::optional<QString> pastDayRemark; // where there is a day to enter
    bool isWorking = false;
};
