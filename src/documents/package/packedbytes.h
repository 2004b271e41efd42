// The content of a part, packed as it is written, so that a long one never stands in memory whole.
#pragma once

#include <QByteArrayList>

#include <memory>

struct z_stream_s;
struct zip;
struct zip_source;

class PackedBytes {
public:
    PackedBytes();
    // Adds to the end; small pieces are gathered first.
    void append(QByteArrayView bytes);
    // Ends the content and gives it in a form that the archive takes without packing it again. It is good for as long
    // as this object is.
    zip_source *sourceFor(zip *archive);

private:
    void packWaiting(int flush);
    qint64 serve(void *data, quint64 length, int command);

    struct EndPacking {
        void operator()(z_stream_s *stream) const;
    };
    std::unique_ptr<z_stream_s, EndPacking> stream; // none once the content has ended
    QByteArray waiting;
    QByteArrayList pieces; // one array would be copied each time it grows
    quint64 size = 0, packedSize = 0;
    quint32 checksum = 0;
    qsizetype nextPiece = 0; // for the archive to read
    QByteArrayView unread;   // of the piece before it
};
