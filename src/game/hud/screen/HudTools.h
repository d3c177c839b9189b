#pragma once
#include "engine/math/Color32.h"
#include "engine/ui/UiEvents.h"
#include "game/config/records/Types.h"
#include "game/ui/widgets/Panels.h"

namespace Engine {
class Image;
class Material;
class UiRect;
class UiText;
} // namespace Engine

namespace Game {
class Pool;
}

// What the parts of the fight's HUD have in common.
namespace Game::Hud {
using Panels::ObjectPtr;
using Panels::Part;
using Panels::Show;

// The colours of hit points, from full to nearly gone.
inline constexpr Engine::Color32 HpBlue{54, 184, 203};
inline constexpr Engine::Color32 HpGreen{100, 201, 65};
inline constexpr Engine::Color32 HpYellow{225, 173, 71};
inline constexpr Engine::Color32 HpRed{205, 42, 42};
inline constexpr float LowHpRate = 0.3f; // below it they are red

inline constexpr Engine::Color32 CancelColor{255, 28, 28}; // of a cancel region under the finger
inline constexpr Engine::Vec2 OutOfSight{0, -10000};       // where pooled parts are parked

// The attributes that girls have, and that have icons and colours.
inline constexpr int GirlAttributeCount = static_cast<int>(emAttributeType::BlackPlayer) + 1;

constexpr bool IsGirlAttribute(emAttributeType attribute) {
    return attribute >= emAttributeType::Body && attribute <= emAttributeType::BlackPlayer;
}

// Returns the colour of a share of hit points, which counts as full from `fullRate` on.
Engine::Color HpColor(float rate, float fullRate);

// Returns part / whole, or 0 for a whole of 0.
constexpr float Share(float part, float whole) { return whole > 0 ? part / whole : 0; }

// Returns whole seconds, and tenths within the last one; nothing once the time is up.
std::string CountdownText(float seconds);

// Like Part, but returns null if the panel lacks it.
template <class T>
Engine::Ref<T> OptionalPart(const ObjectPtr& root, std::string_view path) {
    const ObjectPtr part = root->Child(path);
    return part ? part->Get<T>() : nullptr;
}

// Shows the picture of a path. A null image is ignored.
void SetPicture(const Engine::Ref<Engine::Image>& image, const std::string& path);

inline constexpr int MaxNameCharacters = 24;

// Shows what another player has written, such as her name: without markup, and cut to a length.
void ShowPlayerText(Engine::UiText& label, std::string_view text, int maxCharacters);

// Returns a material that a part can do without, or null.
Engine::Ref<Engine::Material> OptionalMaterial(const std::string& path);

// Returns the material that draws a picture in grey, or null.
Engine::Ref<Engine::Material> GreyMaterial();

// Makes a child stand at its parent's origin, at its own size.
void Attach(const ObjectPtr& child, const ObjectPtr& parent);

// Pools are known by name and live outside their screen, so each screen ends its own. A new one takes the name over
// from that of a screen which is still closing.
Engine::Ref<Pool> CreatePool(const std::string& name, const ObjectPtr& original);
void EndPool(const Engine::Ref<Pool>& pool);

// Shows a localised line of the fight, such as why a skill can't be cast.
void Tell(std::string_view key);

// Finds the points of a rectangle of the HUD that lie over points of the world.
class Projection {
  public:
    // Without a camera, it is the main one.
    explicit Projection(const Engine::Ref<Engine::UiRect>& anchor, const Engine::Ref<Engine::Camera>& camera = {});

    // These return zero without a rectangle or a camera.
    Engine::Vec2 OverWorld(Engine::Vec3 point) const;
    Engine::Vec2 OverUi(Engine::Vec3 point) const; // `point` is the world position of a UI object

  private:
    Engine::Vec2 AtScreen(Engine::Vec3 point) const;

    Engine::Ref<Engine::UiRect> rect;
    Engine::Ref<Engine::Camera> sceneCamera;
    Engine::Ref<Engine::Camera> uiCamera; // null on an overlay canvas
};

// Buttons that are dragged. Points are in the space of the button's parent.

// Returns where a pointer is in the space of a rectangle.
Engine::Vec2 PointerIn(const Engine::UiRect& rect, const Engine::PointerData& pointer);

// Returns true if the pointer has come far enough from the press to be dragging.
bool IsDrag(Engine::Vec2 fromPress);

// Returns an offset from the centre of a ring, shortened to its radius.
Engine::Vec2 WithinRing(const Engine::UiRect& ring, Engine::Vec2 offset);
bool IsInCancelRegion(const Engine::UiRect& region, Engine::Vec2 point);

// Shows the ring at a point and puts the knob there, both in front of their siblings.
void PlaceRingAndKnob(Engine::UiRect& ring, Engine::UiRect& knob, Engine::Vec2 point);
} // namespace Game::Hud
