#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "features/cafe/items/NCafeItem.h"
#include "game/effects/props/NCafeAreaType.h"
#include <unordered_map>

namespace Game {
class NCafeItemObjectCollider;

// Hides the walls between the camera and the shown room, with all that hangs on them, and shows them again once the
// camera has turned. Walls are told by the guids of their items.
class WallFader {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Guid = std::uint32_t;
    using Guids = std::vector<Guid>;

    // To be called in every frame in which the camera moves. A refresh fades every wall anew.
    void Update(Engine::Vec3 camPos, Engine::Vec3 lookat, bool refresh);
    // For the view from outside, which hides rooms as a whole. The angle is that of the camera, see AngleOf.
    void UpdateOutside(float angle);

    void Fade(Guid wall, bool bShow);
    void FadeAll(bool bShow);
    bool IsShown(Guid wall) const; // false before the first update in a scene
    // Hides what has just been hung on a hidden wall, such as new wallpaper.
    void Join(const NCafeItem& item);

    // Decorations of the scene that belong to walls. One that lies on several stays hidden as long as any of them is.
    void Register(Guid wall, const ObjectPtr& decoration);
    void Unregister(Guid wall, const ObjectPtr& decoration);
    void RegisterWalls(const ObjectPtr& decoration, const Guids& walls);
    void UnregisterWalls(const ObjectPtr& decoration);

    void LeaveScene(); // forgets all but the decorations, which look after themselves

    // From 0 up to 360: 0 with the camera on the +x side of what it looks at, 90 on the -z side.
    static float AngleOf(Engine::Vec3 camPos, Engine::Vec3 lookat);

  private:
    struct Wall {
        Engine::Tween fade;
        bool isShown = true;
    };

    // A value of a material, from the start of the present fade to its end. `usual` is what it was when first seen.
    struct Range {
        float from = 0, to = 0, usual = 0;

        float At(float share) const { return from + (to - from) * share; }
    };

    struct Look {
        Engine::Ref<Engine::Material> material;
        int queue = 0; // of the material as it was made
        std::string renderType;
        Range alpha, metallic;
        bool isMetallic = false;

        void SetShare(float share) const;
        void SetTransparent(bool isTransparent) const;
    };

    using LookPtr = std::shared_ptr<Look>;

    // All that fades along with a wall.
    struct Group {
        std::vector<LookPtr> looks;
        std::vector<ObjectPtr> effects; // particles and what twinkles: they don't fade, and go at once
        std::vector<Engine::Ref<NCafeItemObjectCollider>> colliders;

        void SetEffectsActive(bool isActive) const;
        void SetCollidersShown(bool isShown) const;
    };

    void Start();
    void StopFades();
    bool IsHiddenByCamera(std::size_t index, float angle) const;
    void AddItem(Group& group, const NCafeItem& item, bool bShow);
    void AddDecorations(Group& group, Guid wall, bool bShow);
    void AddMaterial(Group& group, const Engine::Ref<Engine::Material>& material, bool bShow);
    static void ShowExtras(Guid wall, const ObjectPtr& object, bool bShow);

    bool isStarted = false;
    Engine::OrderedMap<Guid, Wall> walls;
    std::unordered_map<Engine::Ref<Engine::Material>, LookPtr> looks;
    std::unordered_map<Guid, std::vector<ObjectPtr>> decorations;
    std::unordered_map<ObjectPtr, Guids> wallsOf; // for those on several walls
};
} // namespace Game
