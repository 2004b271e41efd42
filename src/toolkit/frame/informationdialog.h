// A dialog that only tells something. Its content scrolls where the screen has no room for it.
#pragma once

#include <QDialog>

class InformationDialog : public QDialog {
    Q_OBJECT

protected:
    InformationDialog(const QString &title, QWidget *parent);

    // Shows the content above the button that closes the dialog, in that size if the screen has it.
    void setContent(QLayout *content, const QSize &size);
};
