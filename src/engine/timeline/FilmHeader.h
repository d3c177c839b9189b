#pragma once
#include "engine/io/Bytes.h"
#include <cstdint>
#include <vector>

namespace Engine {
// The pictures of a film in H.264, in the order in which they are decoded. Empty for any other kind of film.
struct FilmTrack {
    struct Picture {
        std::int64_t at = 0; // in the file
        std::uint32_t size = 0;
        double time = 0;    // at which it is shown, in seconds
        bool isKey = false; // needs no other picture
    };

    std::vector<Picture> pictures;
    std::vector<Bytes> settings; // the decoder's, to come before the first picture
    int lengthBytes = 4;         // of the number before each unit of a picture
};

// Reads the header of an MP4 film, which may stand at either end of the file: its length, and where its pictures are.
//
//     FilmHeader header;
//     while (!header.Done()) header.Take(bytes from header.Wanted() on);
class FilmHeader {
  public:
    std::int64_t Wanted() const { return box + static_cast<std::int64_t>(held.size()); }

    // The bytes at a place of the file; what isn't wanted is skipped. Throws when this is no film.
    void Take(std::int64_t at, BytesView bytes);

    bool Done() const { return seconds >= 0; }

    double Seconds() const { return seconds; }

    const FilmTrack& Track() const { return track; }

  private:
    void ReadBox();
    void ReadMovie(BytesView movie);
    std::int64_t box = 0;    // where the present box begins
    Bytes held;              // its bytes so far
    std::size_t needed = 16; // of them: enough for its kind and size, or all
    double seconds = -1;
    FilmTrack track;
};
} // namespace Engine
