#pragma once
#include "engine/render/Camera.h"

// What the effects share that render the scene a second time.
namespace Game::HelperCameras {
// Returns the camera of a new object. It renders only when told, clears to `background`, and has no HDR, multisampling
// or occlusion culling.
Engine::Ref<Engine::Camera> New(std::string_view name, Engine::Color background);

// Destroys a camera's object and the texture that it renders into. Null is ignored.
void Destroy(const Engine::Ref<Engine::Camera>& camera);

// Returns `wanted` if the device can render into it, or else the default format.
Engine::TextureFormat FormatOrDefault(Engine::TextureFormat wanted);

// Returns the camera whose picture the player sees: the topmost one that clears to the sky, or else the main one.
Engine::Ref<Engine::Camera> Top();

// Returns the object that the fight camera follows, or null outside a level.
Engine::Ref<Engine::SceneObject> SquadCentre();
} // namespace Game::HelperCameras
