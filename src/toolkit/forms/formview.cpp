#include "toolkit/forms/formview.h"

MyFormView::MyFormView(QWidget *parent)
    : QScrollArea(parent)
{
    setFrameShape(NoFrame);
    setWidgetResizable(true);
    setFocusPolicy(Qt::ClickFocus); // Tab goes through its controls only
    setWidget(&form);
    form.onChange([this](int id) { OnDataChanged(id); });
}
