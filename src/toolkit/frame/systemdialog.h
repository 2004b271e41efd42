// "Informace o počítači": what the program requires, what the computer has, and how the two go together.
#pragma once

#include "toolkit/frame/informationdialog.h"
#include "toolkit/frame/systeminfo.h"

class SystemDialog : public InformationDialog {
    Q_OBJECT

public:
    explicit SystemDialog(const SystemInfo &info, QWidget *parent = nullptr);
};
