#pragma once
#include "engine/io/Post.h"
#include <string>
#include <vector>

// The frame loop. The whole game advances by App::Step(seconds), or by App::Run(), which follows the machine's clock.
namespace Engine::App {
// What a frame does, in this order. Folders of the engine take part by a static object in a source file:
//     static App::Stage tweens(App::Phase::Tweens, &UpdateTweens);
enum class Phase {
    Begin,
    Input,     // takes over touches and keys
    UiEvents,  // raised from these
    AfterStep, // in each physics step, after the PhysicsStep hooks: bodies move, contacts are found
    Agents,    // ahead of all Frame hooks
    Machines,  // after the Frame hooks
    DelayedCalls,
    Routines, // whose wait has finished
    Tweens,
    Animation,
    Timelines,
    AfterLate,  // after the LateFrame hooks, before drawing
    Draw,       // the cameras, on clients only
    DrawGui,    // the immediate GUI, over all that the cameras drew
    EndOfFrame, // routines that waited for it
    Cleanup     // after the destruction of what was marked for destruction
};

class Stage {
  public:
    Stage(Phase phase, void (*run)());
};

void Step(double seconds);              // one frame from outside: the clocks move by these seconds only
void Run();                             // frames until Quit
void SetFrameRate(int framesPerSecond); // Run then waits between frames; 0 doesn't
void Quit();                            // callable anywhere: the frame is finished, then Run ends the game and returns
void QuitOnSignals();                   // SIGTERM and SIGINT then call Quit
bool IsQuitting();
void End(); // the quit hooks run, every object is destroyed, and the settings are saved; for programs without Run

// For the developer tools: this is always the game itself, never an editor of it.
constexpr bool IsPlaying() { return true; }

constexpr bool IsEditor() { return false; }

void SetArguments(int count, char** values);
const std::vector<std::string>& Arguments();

void SetServer(bool isServer); // the headless room server never draws
bool IsServer();

// From the phone's side or a test: reach components as hooks.
void SetFocus(bool hasFocus);
void SetPaused(bool isPaused);
} // namespace Engine::App
