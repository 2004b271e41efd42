// A pie with a title. Each slice has its label beside the pie, and a line leads there.
#pragma once

#include <QWidget>

#include <vector>

class PieChart : public QWidget {
    Q_OBJECT
public:
    struct Slice {
        QString label;
        double value; // above 0
    };

    explicit PieChart(const QString &title, QWidget *parent = nullptr);

    // They follow each other clockwise from the top.
    void setSlices(std::vector<Slice> shown);
    // What people read in place of slices while there are none: why, and what to do first.
    void setEmptyText(const QString &text);
    const std::vector<Slice> &slices() const { return parts; }

    // Where the labels stand, in the order of the slices. None covers another, however thin the slices are.
    std::vector<QRectF> labelPlaces() const;

    QSize sizeHint() const override { return {560, 300}; }
    QSize minimumSizeHint() const override { return {440, 300}; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QRectF plotArea() const;
    QRectF pie() const;
    double labelWidth() const;
    QPointF middleOfRim(std::size_t slice, double beyond = 0) const;
    void paintSlices(QPainter &painter) const;
    void paintLabels(QPainter &painter) const;

    const QString title;
    QString emptyText;
    std::vector<Slice> parts;
    std::vector<double> borders{0}; // between the slices, in turns
};
