// A list of codes with their texts to choose from, or to write over.
#pragma once

#include "toolkit/forms/comboitems.h"
#include "toolkit/forms/lineedit.h"
#include "toolkit/forms/listsearch.h"

#include <QComboBox>

#include <memory>
#include <optional>

class ComboBox : public QComboBox {
    Q_OBJECT
public:
    explicit ComboBox(QWidget *parent = nullptr);
    ~ComboBox() override;

    // Offers these items. None is chosen then.
    void setItems(const ComboItems &items);
    void setPrompt(const Prompt &prompt);
    // The user may also write a text of his own, of at most so many characters (0 for any number).
    void setWritable(int maxLength);
    // The arrow keys only go through the list then. An item is chosen when the user goes on, by Enter, or in the open
    // list.
    void setDecisive();

    // Shows the first item with that id; false when there is none. Where the id has a caption of its own, the list
    // offers it from then on, too.
    bool showId(qint64 id, const QString &caption = {});
    std::optional<qint64> id() const;
    // Shows the item with exactly that text, or the text itself where it may be written over.
    void showText(const QString &text);

    QSize minimumSizeHint() const override;
    void showPopup() override;

signals:
    // The user chose an item or wrote another text.
    void edited();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    bool focusNextPrevChild(bool next) override;
    void paintEvent(QPaintEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    class Choice;

    void itemActivated();
    void turn(QKeyEvent *event);

    Prompt prompt;
    ListSearch search;
    bool offersUnlisted = false;    // as its last item
    std::unique_ptr<Choice> choice; // of a decisive list
};
