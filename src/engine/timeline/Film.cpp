/*
 * Finds out a film's length and pictures and then plays it in real time onto a texture. Prepare
 * starts the opening, Advance completes it in a later frame, and Play either starts a ready film
 * or leaves a wish that Advance fulfils. A film comes from a clip in memory, a file or the
 * network. For the last of these just the length is read, so a progress bar stands in for its
 * pictures. Errors while opening lead through Fail, which resets the film before it gives the
 * notice.
 */
#include "engine/timeline/Film.h"
#include "engine/Error.h"
#include "engine/bundle/AssetKind.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/net/Http.h"
#include "engine/paint/Painter.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/timeline/FilmHeader.h"
#include "engine/timeline/FilmPictures.h"
#include <algorithm>

namespace Engine {
REGISTER(FilmClip, Film)

namespace {
FilmHeader HeaderOf(BytesView file) {
    FilmHeader header;
    header.Take(0, file);
    if (!header.Done()) throw Error("the film is cut off");
    return header;
}

FilmHeader HeaderOfFile(const std::string& path) {
    File::Stream file(path, File::Mode::Read);
    FilmHeader header;
    Bytes piece(64 << 10);
    // The header says which position it needs next, so a long film costs a few reads of 64 KiB at
    // most each, wherever its parts lie. A read of nothing means that the file ended first.
    while (!header.Done()) {
        const std::int64_t at = header.Wanted(); // leaps over pictures and sounds
        file.Seek(at);
        const std::size_t count = file.Read(piece);
        if (count == 0) throw Error("the film is cut off");
        header.Take(at, BytesView(piece).first(count));
    }
    return header;
}
} // namespace

// The header is read here, so bytes without a complete one throw and no clip comes about.
FilmClip::FilmClip(std::string clipName, BytesView file)
    : Asset(std::move(clipName)), content(std::make_shared<Bytes>(file.begin(), file.end())),
      length(HeaderOf(file).Seconds()) {}

static const AssetKind films({".mp4"}, &TypeOf<FilmClip>,
                             [](AssetFile& file) -> Ref<Object> { return new FilmClip(file.name, file.bytes); });

// Reads a film's header from the network, and no more than that.
struct Film::Opening {
    struct Sink : DownloadSink {
        FilmHeader header;
        std::int64_t position = 0;
        std::string failure;

        bool ReceiveData(BytesView data) override {
            try {
                // An error is kept as text and not thrown into the download; Length throws it
                // later, where Advance can catch it.
                header.Take(position, data);
            } catch (const std::exception& error) {
                failure = error.what();
                return false;
            }
            position += static_cast<std::int64_t>(data.size());
            // False once the header is complete, which ends the download before pictures and
            // sounds are fetched.
            return !header.Done();
        }
    };

    std::shared_ptr<Sink> sink = std::make_shared<Sink>();
    HttpRequest request;

    explicit Opening(const std::string& address) : request(address) {
        request.SetSink(sink);
        request.Send();
    }

    // True after a failure as well; Length then tells the two apart.
    bool Done() const { return sink->header.Done() || request.Done(); }

    double Length() const {
        // Asked first, because a complete header counts whatever became of the request, which was
        // broken off on purpose.
        if (sink->header.Done()) return sink->header.Seconds();
        if (!sink->failure.empty()) throw Error(sink->failure);
        throw Error(request.ErrorText().empty() ? "the film is cut off" : request.ErrorText());
    }
};

void Film::Prepare() {
    if (stage != Stage::Idle) return;
    stage = Stage::Opening;
    time = length = 0;
    // A network film is requested at once. Clips and files wait for Advance, so their errors, too,
    // arrive by the notice and not from this call.
    if (source == FilmSource::Address && (address.starts_with("http://") || address.starts_with("https://")))
        opening = std::make_shared<Opening>(address);
    Enlist();
}

void Film::Play() {
    // Remembered for a film that isn't ready: Advance calls Play again once it is. During the
    // opening, Prepare does nothing, so repeated calls do no harm.
    playsThen = true;
    if (stage == Stage::Ready) {
        stage = Stage::Playing;
        time = 0;
        Show();
        if (sound) {
            sound->SetClip(track = new SoundClip("film", static_cast<float>(length)));
            sound->Play();
        }
        Enlist();
    } else
        Prepare();
}

static void ShowBar(RenderTexture& picture, float share) {
    Painter painter(picture);
    painter.Clear(Color::Black);
    const auto width = static_cast<float>(picture.Width()), height = static_cast<float>(picture.Height());
    // A fortieth of the height: half way through, a picture of 1280 by 720 gets a bar of 640 by
    // 18.
    painter.Rectangle({0, 0, width * share, height / 40}, Color{0.6f, 0.6f, 0.6f, 1});
}

void Film::Show() const {
    static std::uint32_t shown = 0;
    if (!texture) return;
    // The painting happens later, so it takes copies of the time and of the pointer to the
    // pictures. A Stop in between then can't pull them away.
    texture->PaintLater(
        ++shown, [share = static_cast<float>(time / length), now = time, film = pictures](RenderTexture& picture) {
            if (!film || !film->Show(now, picture)) ShowBar(picture, share);
        });
}

void Film::Silence() {
    if (!track) return;
    // The source may have been given another sound meanwhile, which must stay. The film's own is
    // taken off before it is destroyed.
    if (sound && sound->Clip() == track) sound->SetClip(nullptr);
    Scene::DestroyNow(track);
}

void Film::Stop() {
    Silence();
    stage = Stage::Idle;
    playsThen = false;
    time = 0;
    opening.reset();
    pictures.reset();
}

void Film::Fail(const std::string& reason) {
    // Stops first, so that a handler finds the film idle and can prepare or play it again.
    Stop();
    whenFailed(this, reason);
}

void Film::Open(const FilmHeader& header, std::shared_ptr<const Bytes> content) {
    length = header.Seconds();
    pictures.reset();
    // Without a picture track the pointer stays null, and Show falls back to the bar.
    if (!header.Track().pictures.empty()) pictures = std::make_shared<FilmPictures>(header.Track(), std::move(content));
}

void Film::Advance(double, double realSeconds) {
    if (stage == Stage::Playing) {
        // Counts real seconds, so neither the scale of game time nor a pause holds the film up.
        time = std::min(time + realSeconds, length);
        Show();
        if (time < length) return;
        Silence();
        // Set before the notice, so that a handler can call Play and start the film again from 0.
        stage = Stage::Ready; // and can be played again
        playsThen = false;
        whenEnded(this);
        return;
    }
    const std::string name = source == FilmSource::Clip ? "the film clip" : "the film \"" + address + "\"";
    try {
        if (source == FilmSource::Clip) {
            if (!clip) throw Error("there is none");
            Open(HeaderOf(*clip->File()), clip->File());
        } else if (opening) {
            if (!opening->Done()) return;
            // Throws if the header never became complete, which leads to Fail below.
            length = opening->Length();
            opening.reset();
        } else {
            const std::string file = address.starts_with("file://") ? address.substr(7) : address;
            Open(HeaderOfFile(file), nullptr);
            if (pictures) pictures->ReadFrom(file);
        }
    } catch (const std::exception& error) {
        return Fail(name + " can't be played: " + error.what());
    }
    stage = Stage::Ready;
    whenPrepared(this);
    // A handler of the notice may have stopped the film or started it already, so the stage is
    // asked again.
    if (playsThen && stage == Stage::Ready) Play();
}
} // namespace Engine
