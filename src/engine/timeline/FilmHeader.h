#pragma once
#include "engine/io/Bytes.h"
#include <cstdint>

namespace Engine {
// Finds the length of an MP4 film in its header, which may stand at either end of the file.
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

  private:
    void ReadBox();
    void ReadMovie(BytesView movie);
    std::int64_t box = 0;    // where the present box begins
    Bytes held;              // its bytes so far
    std::size_t needed = 16; // of them: enough for its kind and size, or all
    double seconds = -1;
};
} // namespace Engine
