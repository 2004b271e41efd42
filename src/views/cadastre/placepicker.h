// Finds a municipality, and one of its cadastral territories or parts, by name or code: two search boxes, each above the
// list of what it has found.
//
//     auto *picker = new WSDP_ObecKU_Dlg_Part(WSDP_ObecKU_Dlg_Part::Territories);
//     form.add({}, picker).fill();
//     connect(picker, &WSDP_ObecKU_Dlg_Part::chosen, this, [=] { form[1107].setEnabled(picker->place() != 0); });
//
// What is chosen always belongs together: a municipality lists its places, and a place that was found by itself brings
// its municipality along. A search with a single hit chooses it.
#pragma once

#include <QWidget>

class Grid;
class QLineEdit;

class WSDP_ObecKU_Dlg_Part : public QWidget {
    Q_OBJECT

public:
    enum Mode { Territories, Parts };
    explicit WSDP_ObecKU_Dlg_Part(Mode mode, QWidget *parent = nullptr);

    // The codes of what is chosen, 0 for nothing. A place is a territory or a part, as the mode says.
    quint32 municipality() const;
    quint32 place() const;

    // Gives the keyboard to the list or box in which the choice goes on.
    void focusNextStep();
    // For a window that has little room.
    void setRoomForRows(int number);

    // One line of either list.
    struct Hit {
        QString name;
        quint32 code;
        QString within; // its district or municipality
    };

signals:
    // One of the two codes may have changed.
    void chosen();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    struct Search {
        QLineEdit *box = nullptr;
        Grid *list = nullptr;
        std::vector<Hit> hits;

        void show(std::vector<Hit> found);
        quint32 chosenCode() const;
    };
    struct SearchTexts;

    void addSearch(Search &search, const SearchTexts &texts);
    void findMunicipalities();
    void findPlaces();
    void OnObecSelChange();
    void placeChosen();

    const Mode mode;
    Search municipalities, places;
};
