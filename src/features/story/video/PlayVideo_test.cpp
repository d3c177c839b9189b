/*
 * Plays films through comic scripts and checks what the player sees and what is left afterwards.
 * One test follows a good film from layout to skip, the other feeds in names that cannot be played
 * and expects the script to go on.
 */
#include "engine/io/File.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "features/story/video/PlayVideo.h"
#include "testing/ComicTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
struct FilmInComic : ComicTest {
    // Null once the object is gone, which both tests take as the sign that the film has been
    // cleared away.
    static Ref<PlayVideo> Player() {
        const auto object = Scene::Find("LaunchMovie/LaunchMovie");
        return object ? object->Get<PlayVideo>() : nullptr;
    }
};

TEST_F(FilmInComic, FillsTheScreenAndCanBeSkipped) {
    const float usualPlace = -90;
    Screen::SetResolution(2340, 1080);
    Play("play movie story/lanterns 1 as film\n wait play film\n set title ui.story.skip\n wait input");
    ASSERT_TRUE(StepUntil([] { return Player() && Player()->video->IsPlaying(); }, 5));
    EXPECT_FALSE(Camera::Main()) << "nobody sees the world";
    // The button is hidden until a tap, so inactive objects have to be included.
    const auto right = Scene::Find("LaunchMovie/LaunchMovie/Launchmp4/Right", Include::Inactive)->Get<UiRect>();
    EXPECT_EQ(Player()->videoTex->Rect().Size(), Vec2(1280, 720));
    // 1080 pixels are 720 units, so the screen is 1560 wide, 280 more than the picture; half of
    // that is 140.
    EXPECT_EQ(right->AnchoredPosition().x, usualPlace - 140);
    StepSeconds(1);
    const auto picture = Player()->video->texture;
    // Rows count from the bottom: 700 is near the top.
    EXPECT_GT(picture->Pixel(640, 20).b, picture->Pixel(640, 700).b) << "a night sky, darker at the top";

    Touch();
    EXPECT_TRUE(right->Object()->IsActive());
    RunLua("Engine.Scene.Find('LaunchMovie/LaunchMovie/Launchmp4/Right'):Get('Engine.Button'):Click()");
    EXPECT_TRUE(Comes("text(ui('UiRoot/PnlTitle/ImgBG/Text')) == 'Skip'"));
    EXPECT_FALSE(Player());
    EXPECT_TRUE(Camera::Main());
}

TEST_F(FilmInComic, GoesOnWithoutAFilmThatCannotBeShown) {
    const Bytes whole = File::ReadBytes("content/Raw/story/lanterns.mp4");
    AddFile("Raw/half.mp4", std::string(whole.begin(), whole.begin() + std::ssize(whole) / 2));
    // The first is missing and the second cut short; the last two are refused by their dots and
    // their colon.
    for (const char* name : {"none", "half", "../../secret", "https://example.org/film"}) {
        SCOPED_TRACE(name);
        Play(std::string("play movie ") + name + " 1 as film\n wait play film");
        EXPECT_TRUE(StepUntil([&] { return ends > 0; }, 5));
        EXPECT_THAT(TakeErrors(), testing::SizeIs(testing::Ge(1)));
        EXPECT_FALSE(Player());
        // Otherwise the wait for the next name would be over at once.
        ends = 0;
    }
}
} // namespace
