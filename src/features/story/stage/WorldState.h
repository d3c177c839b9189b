#pragma once
#include "engine/render/Camera.h"
#include <array>

namespace Game {
// The world's camera, which draws nothing while something else covers the screen.
class BlankedCamera {
  public:
    void Blank();
    void Restore(); // at the end; another Blank has to come first

    // For scripts that show the world for a while.
    void Show(bool show) const;

    int Layers() const { return layers; }

    void SetLayers(int value) { layers = value; }

  private:
    Engine::Ref<Engine::Camera> camera;
    int layers = 0; // that it draws else; 0 when somebody else has blanked it
};

// What a comic changes in the game around it, and gives back whichever way it ends.
class WorldState {
  public:
    BlankedCamera camera;

    // Notes the volumes, and pauses the sounds that play.
    void Begin();

    // Takes the rest of the world away, once the comic has been read.
    void Cover() { camera.Blank(); }

    // Does nothing unless it has begun.
    void End();

  private:
    bool hasBegun = false;
    std::array<float, 3> volumes{}; // by Audio::TAudio
};
} // namespace Game
