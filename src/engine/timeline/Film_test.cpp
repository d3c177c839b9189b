/*
 * Tests the reading of headers, the decoding of pictures and the playing of a film from start to
 * end or failure. The helpers build small MP4 files byte by byte as strings, so that each test can
 * choose sizes, versions and damage. These films hold no real pictures; decoding is tested with
 * two films from the content folder instead.
 */
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "engine/time/Time.h"
#include "engine/timeline/Film.h"
#include "engine/timeline/FilmHeader.h"
#include "engine/timeline/FilmPictures.h"
#include "testing/Step.h"
#include <gmock/gmock.h>
#include <random>

using namespace Engine;
using testing::HasSubstr;

namespace {
// Big-endian, as MP4 has it: Whole(600, 4) is 00 00 02 58. Widths above 8 fill up with zeros,
// since a shift by 64 bits or more is undefined.
std::string Whole(std::uint64_t value, int width) {
    std::string bytes;
    while (width-- > 0) bytes += width < 8 ? static_cast<char>(value >> (width * 8)) : 0;
    return bytes;
}

std::string Box(const std::string& kind, const std::string& content) {
    return Whole(content.size() + 8, 4) + kind + content;
}

// The size of 1 announces the 8-byte size after the kind, so the head has 16 bytes.
std::string LongBox(const std::string& kind, const std::string& content) {
    return Whole(1, 4) + kind + Whole(content.size() + 16, 8) + content;
}

// In version 0 the scale is at 12 and the length at 16 of the content.
std::string Length(std::uint32_t scale, std::uint32_t length) {
    return Box("mvhd", Whole(0, 12) + Whole(scale, 4) + Whole(length, 4) + Whole(0, 80));
}

const std::string begin = Box("ftyp", "isom0000"), pictures = LongBox("mdat", std::string(200'000, 'x')),
                  longer = Box("mvhd", Whole(1, 1) + Whole(0, 19) + Whole(600, 4) + Whole(900, 8) + Whole(0, 80));

TEST(FilmHeader, FindsTheLengthWhereverItStands) {
    // The header comes before the pictures, then after them, then with a length of 0 so that
    // "mehd" has to tell it: 70 / 10 = 7. The empty "free" is shorter than the 16 bytes that are
    // read at once, and the "trak" has nothing usable in it.
    const std::pair<std::string, double> films[] = {
        {begin + Box("moov", Length(1000, 2500)) + pictures, 2.5},
        {begin + Box("free", "") + pictures + Box("moov", Box("trak", "12345678") + longer), 1.5},
        {begin + Box("moov", Length(10, 0) + Box("mvex", Box("mehd", Whole(0, 4) + Whole(70, 4)))), 7},
    };
    // Pieces of one byte split every number, and the largest piece holds a whole film.
    for (const auto& [film, seconds] : films)
        for (std::size_t piece : {1, 7, 1'000'000}) { // as it comes from the network
            FilmHeader header;
            const Bytes bytes(film.begin(), film.end());
            for (std::size_t at = 0; at < bytes.size() && !header.Done(); at += piece)
                header.Take(static_cast<std::int64_t>(at),
                            BytesView(bytes).subspan(at, std::min(piece, bytes.size() - at)));
            EXPECT_EQ(header.Seconds(), seconds) << piece;
        }
    // In turn: no "ftyp", an empty header, a "mvhd" too short to be found, a size below the
    // head's, a size beyond all bounds, and a scale of 0. The zeros after some of them fill up the
    // 16 bytes without which a box isn't looked at.
    for (const std::string& broken :
         {std::string(100, '\0'), begin + Box("moov", "") + Whole(0, 50), begin + Box("moov", Box("mvhd", "123")),
          begin + Whole(3, 4) + "moov" + Whole(0, 50), begin + Whole(1, 4) + "moov" + Whole(~0ull, 8),
          begin + Box("moov", Length(0, 5))}) {
        const Bytes bytes(broken.begin(), broken.end());
        EXPECT_THROW(FilmHeader().Take(0, bytes), Error);
    }
}

TEST(FilmPictures, ShowEveryMomentInAnyOrder) {
    for (const char* name : {"content/Raw/intro.mp4", "content/Raw/story/lanterns.mp4"}) {
        const auto film = std::make_shared<const Bytes>(File::ReadBytes(name));
        FilmHeader header;
        header.Take(0, *film);
        const Ref<RenderTexture> screen = new RenderTexture(64, 36);
        FilmPictures pictures(header.Track(), film);
        // A fixed seed, so that a failure comes again in the next run.
        std::mt19937 chance(3);
        for (int i = 0; i < 300; ++i) {
            // Goes forward in steps of a hundredth first, then jumps both ways, up to 9 % past the
            // end.
            const double time = i < 100 ? header.Seconds() * i / 100 : header.Seconds() * (chance() % 110) / 100;
            ASSERT_TRUE(pictures.Show(time, *screen)) << name << " at " << time;
        }
    }
}

TEST(Film, EndsOnTimeOrFails) {
    const std::string path = Path::DataFolder() + "/pv.mp4";
    // There is no track in it, so the picture is black with the bar.
    File::Write(path, begin + pictures + Box("moov", Length(1000, 1000)));
    auto film = Scene::New("Film")->Add<Film>();
    std::string told;
    film->whenPrepared.Add([&](Ref<Film> ready) { told += "prepared ", ready->Play(); });
    film->whenEnded.Add([&](Ref<Film>) { told += "ended "; });
    film->whenFailed.Add([&](Ref<Film>, std::string reason) { told += reason; });
    film->address = path;
    film->texture = new RenderTexture(40, 40);
    film->sound = film->Object()->Add<AudioSource>();
    film->Prepare();
    EXPECT_EQ(told, "");
    Time::SetScale(0); // films follow real time
    // At most 0.625 of 1 second has passed, so the bar covers column 10 of 40 but not column 30.
    Testing::StepFrames(5, 0.125);
    EXPECT_TRUE(film->sound->IsPlaying());
    EXPECT_EQ(film->texture->Pixel(30, 0), Color::Black);
    EXPECT_NE(film->texture->Pixel(10, 0), Color::Black);
    // Makes 1.125 seconds in all, which is past the end.
    Testing::StepFrames(4, 0.125);
    EXPECT_EQ(told, "prepared ended ");
    EXPECT_FALSE(film->sound->IsPlaying());
    EXPECT_EQ(film->Length(), 1);

    film->Stop();
    told.clear();
    // No film was written under this name, so playing has to end in whenFailed.
    film->address = path + "4";
    film->Play();
    App::Step(0.1);
    EXPECT_THAT(told, HasSubstr("pv.mp44\" can't be played"));
    EXPECT_FALSE(film->IsPlaying());
}
} // namespace
