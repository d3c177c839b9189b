#pragma once
#include "engine/io/File.h"
#include "engine/timeline/FilmHeader.h"
#include <memory>
#include <optional>

class ISVCDecoder;

namespace Engine {
class RenderTexture;

// Decodes the pictures of a film, each when somebody looks at it.
class FilmPictures {
  public:
    // `content` is the whole film, or null for one that ReadFrom names.
    FilmPictures(FilmTrack filmTrack, std::shared_ptr<const Bytes> content);
    ~FilmPictures();
    FilmPictures(const FilmPictures&) = delete;
    FilmPictures& operator=(const FilmPictures&) = delete;

    void ReadFrom(const std::string& path);

    // Fills the texture with the picture of a moment. Returns false, and logs it once, if the film is damaged.
    bool Show(double time, RenderTexture& into);

  private:
    struct Planes { // the decoder's, until it goes on
        const unsigned char* parts[3];
        int strides[2];
        int width, height;
    };

    void Begin(std::size_t picture);
    void DecodeTo(double time);
    void Decode(const Bytes& units, std::size_t picture);
    Bytes Read(const FilmTrack::Picture& picture);
    static void Convert(const Planes& planes, RenderTexture& into);

    FilmTrack track;
    std::shared_ptr<const Bytes> film;
    std::optional<File::Stream> file;
    ISVCDecoder* decoder = nullptr;
    std::size_t next = 0; // to be decoded
    std::optional<Planes> shown;
    double shownTime = -1;
    bool isBroken = false;
};
} // namespace Engine
