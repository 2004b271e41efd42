// "Informace o počítači": what the program requires, what the computer has, and how the two go together.
#pragma once

#include "toolkit/frame/systeminfo.h"

#include <QDialog>

class SystemDialog : public QDialog {
    Q_OBJECT

public:
    explicit SystemDialog(const SystemInfo &info, QWidget *parent = nullptr);
};
