// The base of all views that edit a part of the open valuation: a form that scrolls.
#pragma once

#include "toolkit/forms/form.h"

#include <QScrollArea>

class MyFormView : public QScrollArea {
    Q_OBJECT
public:
    explicit MyFormView(QWidget *parent = nullptr);

    void SetReadOnly(bool readOnly) { form.SetReadOnly(readOnly); }
    // The user came to this view, or goes on to another one.
    virtual void OnActivateView(bool /*active*/) {}

protected:
    // The user changed the control with that id; 0 after all of them were shown.
    virtual void OnDataChanged(int /*id*/) {}

    Form form;
};
