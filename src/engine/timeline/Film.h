#pragma once
#include "engine/Asset.h"
#include "engine/io/Bytes.h"
#include "engine/routine/Event.h"
#include "engine/timeline/ScenePlayer.h"
#include <memory>
#include <string>

namespace Engine {
class AudioSource;
class FilmHeader;
class FilmPictures;
class RenderTexture;
class SoundClip;

// A film as an asset of a bundle.
class FilmClip final : public Asset {
  public:
    FilmClip(std::string clipName, BytesView file); // throws when it is no MP4 film

    double Length() const { return length; }

    const std::shared_ptr<const Bytes>& File() const { return content; }

  private:
    std::shared_ptr<const Bytes> content;
    double length;
    DESCRIBE(FilmClip, (Asset), Length)
};

DEFINE_ENUM(FilmSource, int, Clip, Address)

// Plays a film. It plays in real time and ends after the length that its header tells, and its pictures are decoded as
// somebody looks. Pictures that aren't in H.264, or come from the network, are black with a bar that shows the time.
// Its sounds aren't decoded: the audio source plays silence of the same length. A film that can't be read fails, so
// that nobody waits for its end.
class Film : public ScenePlayer {
  public:
    FilmSource source = FilmSource::Address;
    std::string address; // a file, "file://…" or "https://…"
    Ref<FilmClip> clip;
    Ref<RenderTexture> texture; // gets the picture
    Ref<AudioSource> sound;     // gets the sound track

    void Prepare(); // never done when the call returns
    void Play();    // prepares first where that is due
    void Stop();    // back to the start; it has to be prepared anew
    using Component::Stop;

    bool IsPrepared() const { return stage >= Stage::Ready; }

    bool IsPlaying() const override { return stage == Stage::Playing; }

    double Length() const { return length; } // 0 until it is prepared

    double Time() const { return time; }

    Event<void(Ref<Film>)> whenPrepared, whenEnded;
    Event<void(Ref<Film>, std::string)> whenFailed;

    void Disabled() override { Stop(); }

  protected:
    bool IsBusy() const override { return stage == Stage::Opening || IsPlaying(); }

    void Advance(double, double realSeconds) override;

  private:
    enum class Stage : std::uint8_t { Idle, Opening, Ready, Playing };
    struct Opening;
    void Open(const FilmHeader& header, std::shared_ptr<const Bytes> content);
    void Fail(const std::string& reason);
    void Show() const;
    void Silence();

    Stage stage = Stage::Idle;
    bool playsThen = false; // as soon as it is prepared
    double length = 0, time = 0;
    std::shared_ptr<Opening> opening;
    std::shared_ptr<FilmPictures> pictures; // null for a film that can't be shown
    Ref<SoundClip> track;                   // while it plays

    DESCRIBE_CLASS(Film, (ScenePlayer)) {
        MEMBERS(Film, source, address, clip, texture, sound, Prepare, Play, IsPrepared, Length, Time)
        d.Member("Stop", Overload<void()>(&Film::Stop));
        d.Member("whenPrepared", &Film::whenPrepared, NotSaved);
        d.Member("whenEnded", &Film::whenEnded, NotSaved);
        d.Member("whenFailed", &Film::whenFailed, NotSaved);
    }
};
} // namespace Engine
