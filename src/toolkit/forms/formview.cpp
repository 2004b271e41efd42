#include "toolkit/forms/formview.h"

MyFormView::MyFormView(QWidget *parent)
    : QScrollArea(parent)
{
    setFrameShape(NoFrame);
    setWidgetResizable(true);
    setWidget(&form);
    form.onChange([this](int id) { OnDataChanged(id); });
}
