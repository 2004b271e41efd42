// The noise map: the loudest of four sources, in bands of five decibels.
#pragma once

#include <QImage>

#include <span>

struct NoiseBand {
    int decibels; // from so many on
    QRgb colour;
};

// From the quietest to the loudest.
constexpr NoiseBand noiseBands[] = {
    {50, 0xFFFFFF72}, {55, 0xFFFFC200}, {60, 0xFFE50000}, {65, 0xFFB50000}, {70, 0xFF6214E5}, {75, 0xFF001F9C},
};

// As the server names them.
constexpr const char *noiseSources[] = {"Aglomerace_Celek_Ldvn", "Letiste_Ldvn", "Silnice_Ldvn", "Zeleznice_Ldvn"};

// Of pictures of one size. Every pixel gets the colour of the loudest band that any of them has there, or is clear.
QImage MergeNoiseParts(std::span<const QImage> parts);
