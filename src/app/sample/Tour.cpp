/*
 * Runs the game under the control of Lua scripts: a script is loaded and started, and then its
 * step and one frame of the game take turns until it has finished or the program quits. Further
 * methods find where an object can be touched and what is in the way, and check and save the
 * picture. They share `pictureFile`; while it is empty, no pictures are saved.
 */
#include "app/sample/Tour.h"
#include "app/sample/LayoutCheck.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/bundle/Bundle.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/net/Socket.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "engine/text/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/maps/Map.h"
#include <algorithm>
#include <chrono>
#include <thread>

REGISTER(Sample::Tour, Sample::ScreenFiles)

namespace Sample {
using namespace Engine;
using Game::Lua, Game::Logger;
using ObjectRef = Ref<SceneObject>;

namespace {
constexpr double TourFrameSeconds = 1.0 / 30;
constexpr std::chrono::milliseconds PauseForServers{1}; // between frames, since their answers take real time
constexpr std::chrono::milliseconds OnlineFrame{33};

// Plays as fast as the machine can, but online matches in real time, as their room does.
void StepGame() {
    using Clock = std::chrono::steady_clock;
    // Updated in both modes, so that a change to real time measures from the last frame and not
    // from the last online match.
    static Clock::time_point last;
    const bool isInRealTime = Tour::isInRealTime || Game::Map::isOnline();
    if (isInRealTime) {
        // Returns at once if the last frame took longer than 33 ms, so a slow frame isn't followed
        // by a further pause.
        std::this_thread::sleep_until(last + OnlineFrame);
    } else {
        std::this_thread::sleep_for(PauseForServers);
        Socket::Settle(); // so that the game server's answers come in the same frames in each run
    }

    const auto passed = Clock::now() - std::exchange(last, Clock::now());
    // Real time passes on the measured seconds. Otherwise each frame counts as 1/30 second,
    // however fast the machine is, which keeps runs alike.
    Engine::App::Step(isInRealTime ? std::chrono::duration<double>(passed).count() : TourFrameSeconds);
}

// A pixel is visible if its brightest channel is above 24, and the picture is black if fewer than
// one in 500 are. A picture of 1280 x 720 has 921,600 pixels, so 1,842 visible ones still count as
// black and 1,843 don't. Some are allowed because a few bright specks don't make a picture.
bool IsBlack(const Texture& picture) {
    constexpr int DarkestVisible = 24; // of 255
    constexpr std::size_t MinVisibleShare = 500;
    const auto isVisible = [](const Color32& pixel) { return std::max({pixel.r, pixel.g, pixel.b}) > DarkestVisible; };
    const auto pixels = picture.Pixels();
    return static_cast<std::size_t>(std::ranges::count_if(pixels, isVisible)) < pixels.size() / MinVisibleShare;
}
} // namespace

bool Tour::Play(const std::string& screen, const std::string& picture) {
    // Set before the script starts, since its steps may already take pictures.
    pictureFile = picture;
    Lua::lua->Run("require 'Tour.lua'", "tour");
    Lua::Call("Tour.Start", screen);
    return RunToEnd();
}

// Uses the same loop as Play, so the tests too are driven by `Tour.Step` and judged by
// `Tour.isDone`.
bool Tour::PlayTest(int type) {
    Lua::lua->Run("require 'AutoTest.lua'", "tests");
    Lua::Call("AutoTest.Start", type);
    return RunToEnd();
}

bool Tour::RunToEnd() {
    while (!Engine::App::IsQuitting() && Lua::Call<bool>("Tour.Step")) StepGame();
    // The loop also ends when the program quits, so its end alone doesn't mean success; the
    // script's own flag decides.
    return Lua::GetInPath<bool>("Tour.isDone");
}

// Returns the middle of a widget, or the origin of an object without a UiRect, in screen
// coordinates. A widget is seen through its canvas's camera and anything else through the main
// one. Without a camera, the world position is taken as the screen position.
Vec2 Tour::TouchPoint(const ObjectRef& object) {
    const auto rect = object->Get<UiRect>();
    const auto canvas = rect ? Canvas::Of(object) : nullptr;
    const auto camera = canvas ? canvas->EventCamera() : Camera::Main();
    const Vec2 center = rect ? rect->Area().Center() : Vec2();
    const Vec3 middle = object->ToWorld({center.x, center.y, 0});
    return (camera ? camera->WorldToScreen(middle) : middle).XY();
}

// Returns an empty text if a touch on the object's middle would reach it, or else its name and
// what is wrong. Objects that are no widgets may be hit by nothing at all, as no part of the
// screen's controls is then in front of them.
std::string Tour::Obstacle(const ObjectRef& object) {
    std::vector<UiHit> hits;
    EventSystem::Cast(TouchPoint(object), hits);
    const bool isWidget = static_cast<bool>(object->Get<UiRect>());
    if (hits.empty()) return isWidget ? object->Name() + ", which takes no touches" : "";
    if (!isWidget && hits.front().graphic.As<HitArea>()) return ""; // screens hand such touches on to the world

    const ObjectRef& front = hits.front().object;
    // Either may be above the other in the hierarchy: a label inside a button is often hit in its
    // place, and a touch on a parent counts as well.
    const bool isReached = front->IsOrIsAbove(object) || object->IsOrIsAbove(front);
    return isReached ? "" : object->Name() + ", which " + front->Name() + " covers";
}

std::vector<Callback<void()>> Tour::ClickListeners(const ObjectRef& button) {
    const auto control = button->Get<Button>();
    return control ? control->OnClick().Listeners() : std::vector<Callback<void()>>();
}

int Tour::ScreenHeight() { return Screen::Height(); }

std::vector<std::string> Tour::PictureFaults() {
    std::vector<std::string> faults = FindLayoutFaults();
    if (IsBlack(RenderTexture::Screen())) faults.emplace_back("The picture is black");
    return faults;
}

void Tour::SavePicture(const std::string& name) {
    if (pictureFile.empty()) return;

    // An empty name passes and stands for the picture file itself. Letters and digits only means
    // that no name can lead into another folder. The letters are taken as unsigned, because
    // std::isalnum is undefined for negative values.
    const bool isPlain = std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter); });
    if (!isPlain) throw Error("A picture's name has letters and digits only, unlike \"" + name + "\".");
    std::string file = pictureFile;
    // Goes in before the ending: tour.png with the name Lobby becomes tour-Lobby.png.
    if (!name.empty()) file.insert(file.size() - Path::EndingOf(file).size(), "-" + name);
    File::Write(file, RenderTexture::Screen().ToPng());
    Say("A picture is in " + file + ".");
}

void Tour::TakePicture(const std::string& name) {
    // SavePicture makes the same check, but here it also skips the search for faults.
    if (pictureFile.empty()) return;
    SavePicture(name);
    // Comes after saving, so that the picture is there to look at when a fault is logged.
    for (const std::string& fault : PictureFaults()) Logger::Error("Picture: {0}", fault);
}

void Tour::Say(const std::string& line) { Engine::App::WriteLine(line); }

// Collects the screens from loose scripts in the app's folder and from all open bundles. Names
// from bundles come in lower case, the others as their files are spelled.
std::vector<std::string> ScreenFiles::Names() {
    constexpr std::string_view PackedFolder = "assets/_game/luagen/screens/"; // bundles list paths in lower case
    constexpr std::string_view PackedEnding = ".lua.txt"; // notes and copies may lie beside the scripts
    std::vector<std::string> files = Folder::Files(Path::AppFolder() + "/Lua/Screens", ".lua");
    for (const auto& bundle : Bundle::AllOpen())
        for (std::string& path : bundle->Paths())
            if (path.starts_with(PackedFolder) && path.ends_with(PackedEnding)) files.push_back(std::move(path));

    std::vector<std::string> names;
    for (const std::string& file : files) {
        const std::string name = Path::NameOf(file);
        // Cuts at the first dot, which removes `.lua` as well as `.lua.txt`. Without a dot, find
        // returns npos and the whole name stays.
        names.push_back(name.substr(0, name.find('.')));
    }
    // Makes the order independent of how the folder and the bundles list their files.
    std::ranges::sort(names);
    return names;
}
} // namespace Sample
