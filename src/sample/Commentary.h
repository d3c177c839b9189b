#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/SceneObject.h"
#include <unordered_map>

// Tells on the console what happens at the top of the open scenes: which objects come and go, are switched, set off and
// stop, how their state machines change, and what their panels show.
// What it prints is read off the objects themselves.
class Commentary {
  public:
    void Listen(); // once a frame

  private:
    struct Seen {
        std::string name;
        Engine::Vec3 position;
        std::string state; // the state machine's
        float sinceMove = 0;
        bool active = true, moves = false, there = true;
    };

    void Watch(const Engine::Ref<Engine::SceneObject>& object);
    void Read(const Engine::Ref<Engine::SceneObject>& object);
    static void Say(const std::string& what);

    std::unordered_map<int, Seen> known;
    std::unordered_map<int, std::string> texts; // by widget
    bool begun = false;
};
