/*
 * Registers SoundListener and SoundDoppler and defines their members. Each body names itself to
 * NOT_BUILT, and those with a result return a value-initialised one.
 */
#include "audio/SoundListener.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SoundListener)
REGISTER(SoundDoppler)

auto SoundListener::Get() -> Engine::Ref<SoundListener> {
    // The reference returned is empty and converts to false, the same test that IsInitialized
    // makes on the stored instance.
    NOT_BUILT("Get");
    return {};
}

auto SoundListener::Create() -> Engine::Ref<SoundListener> {
    NOT_BUILT("Create");
    return {};
}

auto SoundListener::ClearCameraMainListener() -> void { NOT_BUILT("ClearCameraMainListener"); }

// Const, and returns a Vec3 made from empty braces, not one measured from the camera or the
// player.
auto SoundListener::OffsetPosition() const -> Engine::Vec3 {
    NOT_BUILT("OffsetPosition");
    return {};
}

// An empty reference, so test it before asking for a position.
auto SoundListener::GetPlayerTransform() -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetPlayerTransform");
    return {};
}

auto SoundListener::Created() -> void { NOT_BUILT("Created"); }

auto SoundListener::Started() -> void { NOT_BUILT("Started"); }

auto SoundListener::Frame() -> void { NOT_BUILT("Frame"); }

auto SoundListener::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto SoundListener::FocusChanged(bool) -> void { NOT_BUILT("FocusChanged"); }

auto SoundListener::SearchCamera() -> void { NOT_BUILT("SearchCamera"); }

auto SoundDoppler::SetData(float, float, float, float, unsigned int) -> void { NOT_BUILT("SetData"); }

auto SoundDoppler::SetSoundPlayingId(unsigned int) -> void { NOT_BUILT("SetSoundPlayingId"); }

auto SoundDoppler::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }
