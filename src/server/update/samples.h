// Data to learn the program with, which the maker's server offers as archives.
#pragma once

#include <QString>

#include <optional>

class Progress2;
struct Folders;

struct SampleArchive {
    const char *caption, *question, *jobTitle;
    const char *file;         // on the server
    QString Folders::*folder; // it is unpacked there
    bool hasPassword = false;
    bool hasPrices = false; // recorded sales; otherwise valuations
};
extern const SampleArchive sampleValuations, samplePrices, chosenPrices;

// The job itself: downloads and unpacks, and tells in its log what happened. Its result is 0, or 1 after a failure. What
// the user has already stays as it is, whether it is a sample that he has worked on or his own.
void fetchSamples(const SampleArchive &samples, const std::optional<QString> &password, Progress2 &job);
