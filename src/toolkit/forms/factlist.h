// A few named values to be read, in lines whose names and values stand below each other:
//
//     facts->setLines({{{"KÚ:", "2"}, {"LV:", "5"}}, {{"Stavby:", "3  (1 samost., 2 součástí)"}}});
#pragma once

#include <QWidget>

class FactList : public QWidget {
    Q_OBJECT
public:
    using Fact = std::pair<QString, QString>; // name and value
    using Line = QList<Fact>;

    explicit FactList(QWidget *parent = nullptr);

    // The last value of a line may run on below the further columns of other lines.
    void setLines(const QList<Line> &lines);
    // Reads from top to bottom, in columns of so many lines.
    void setColumns(const QList<Fact> &facts, int height);
};
