#pragma once
#include "engine/scene/SceneObject.h"
#include <string>

// What the rooms of the draws share.
namespace Game::GachaParts {
using ObjectPtr = Engine::Ref<Engine::SceneObject>;

inline constexpr int MaxRarity = 4; // they begin with 1

// Copies a prefab below a parent, at its origin. Returns null, which is logged, if it can't be loaded.
ObjectPtr Put(const std::string& path, const ObjectPtr& parent);

// Returns the length of the first clip of the animator on an object; 0 if there is none.
float FirstClipSeconds(const ObjectPtr& object);

// Null is ignored.
void SetActive(const ObjectPtr& object, bool isActive);

struct Shake {
    float strength = 1;
    float seconds = 1;
    int vibrato = 10;
    float randomness = 90;
};

// Starts a shake if the object has a shake component that is enabled, and returns whether it has.
bool Start(const Shake& shake, const ObjectPtr& camera);
} // namespace Game::GachaParts

namespace Game {
// How a room's camera shakes when something rare comes: purple is the rarity 3, golden 4. Authored with the room.
struct GachaShakes {
    float purpleDelay = 0;
    float purpleStrength = 1;
    float purpleCameraTime = 1;
    int purpleVibrato = 10;
    float purpleRandomness = 90;
    float goldenDelay = 0;
    float goldenStrength = 1;
    float goldenCameraTime = 1;
    int goldenVibrato = 10;
    float goldenRandomness = 90;

    GachaParts::Shake Purple() const { return {purpleStrength, purpleCameraTime, purpleVibrato, purpleRandomness}; }

    GachaParts::Shake Golden() const { return {goldenStrength, goldenCameraTime, goldenVibrato, goldenRandomness}; }

    DESCRIBE(GachaShakes, (), purpleDelay, purpleStrength, purpleCameraTime, purpleVibrato, purpleRandomness,
             goldenDelay, goldenStrength, goldenCameraTime, goldenVibrato, goldenRandomness)
};
} // namespace Game
