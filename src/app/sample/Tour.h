#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include <string>
#include <vector>

namespace Sample {
// Plays the tour of a screen, in which a script stands in for the person: content/Lua/Tour.lua feeds real touches and
// keys. This class does what it can't do by itself.
class Tour {
  public:
    static inline std::uint32_t seed = 1;    // chooses what a random player does
    static inline bool isInRealTime = false; // as online matches always are

    // Opens a screen and runs its tour to the end, at 30 frames a second of game time, or of real time in an online
    // match. Its picture goes to the PNG file `picture`, unless that is empty. Returns false, with the reason in the
    // log, if the tour fails.
    static bool Play(const std::string& screen, const std::string& picture);
    // The same with an automatic test: content/Lua/AutoTest.lua has them by number.
    static bool PlayTest(int type);

    // Returns the point of the screen at which a finger touches an object.
    static Engine::Vec2 TouchPoint(const Engine::Ref<Engine::SceneObject>& object);
    // Returns what keeps a finger from touching the object there, or an empty string.
    static std::string Obstacle(const Engine::Ref<Engine::SceneObject>& object);
    // Returns what a click on this button runs.
    static std::vector<Engine::Callback<void()>> ClickListeners(const Engine::Ref<Engine::SceneObject>& button);
    static int ScreenHeight(); // in pixels
    // Returns what is wrong with the finished frame: what is badly laid out, and whether all of it is black.
    static std::vector<std::string> PictureFaults();
    // Saves the finished frame. With a name, it goes to a file of its own beside the picture: "shot-NAME.png".
    static void SavePicture(const std::string& name);
    // The same, and logs as errors what is wrong with it.
    static void TakePicture(const std::string& name);
    static void Say(const std::string& line);

    DESCRIBE_CLASS(Tour, ()) {
        MEMBERS(Tour, seed, isInRealTime, TouchPoint, Obstacle, ClickListeners, ScreenHeight, PictureFaults,
                SavePicture, Say)
        d.Member("SetMinimised", &Engine::App::SetPaused);
        d.Member("TakePicture", &Tour::TakePicture, Engine::Defaults(""));
    }

  private:
    static bool RunToEnd();

    static inline std::string pictureFile;
};

// Lists the scripts in content/Lua/Screens, each of which adds a screen to the menu.
class ScreenFiles {
  public:
    static std::vector<std::string> Names(); // without ending, in alphabetical order

    DESCRIBE(ScreenFiles, (), Names)
};
} // namespace Sample
