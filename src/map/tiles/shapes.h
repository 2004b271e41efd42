// What is drawn over the tiles, as plain values in the pixels of a mosaic: it can be painted later, on any thread and
// at any resolution.
#pragma once

#include <QImage>
#include <QPolygonF>

#include <span>
#include <variant>
#include <vector>

// Patterns and fills have the colour of the outline and let the map show through.
enum class Fill { BackwardHatch = 0, ForwardHatch = 1, Confetti = 2, Light = 10, Strong = 11, None = 99 };

struct ShapeStyle {
    QRgb colour = 0xFF000000;
    int width = 1; // of the outline, in pixels; 0: none
    Fill fill = Fill::None;
    bool operator==(const ShapeStyle &) const = default;
};

struct AreaShape {
    QPolygonF outer;
    std::vector<QPolygonF> holes;
    ShapeStyle style;
};

struct CircleShape {
    QPointF centre;
    int diameter;
    ShapeStyle style;
    int number = 0; // written into it, unless 0
};

struct PictureShape {
    QPointF topLeft;
    QImage picture;
};

using MapShape = std::variant<AreaShape, CircleShape, PictureShape>;

// Paints them in their order. The target's first pixel lies at the origin, and it has ratio pixels for each one of the
// mosaic.
void paintShapes(QImage &target, const QPointF &origin, double ratio, std::span<const MapShape> shapes);
