// Alt and a letter press a button or lead into the box of a label. As the toolkit wants it, an & in the text stands before
// that letter, which is shown underlined, and is written twice where it belongs to the text.
#pragma once

#include <QList>
#include <QString>

class QWidget;

// Gives these buttons and labels a letter each, as far as there are any: the first one of the text, or else that of a
// word, or else any, but none that some keyboards lack. Who has one that no other has keeps it.
void giveAltLetters(const QList<QWidget *> &controls);

// Keeps a text box from taking the letter that no control has got for something typed.
void ignoreAltLetters(QWidget &box);

// A text as such a control takes it.
QString readyForLetter(const QString &text);

// What people read.
QString withoutAltLetter(const QString &text);
