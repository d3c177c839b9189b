#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Image;
class UiText;
} // namespace Engine

namespace Game {
class DamageCompent;
class Pool;

// The icons of a unit's buffs, by skill. Each is a copy of an image with the children "Txt", for the stack count, and
// "CDmask", which fills as the buff runs out.
class BuffIcons {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // The icons stand below `row`. Buffs of `maxUnsweptSeconds` or less don't show their time.
    BuffIcons(const std::string& poolName, const ObjectPtr& original, ObjectPtr row, float maxUnsweptSeconds);
    BuffIcons(const BuffIcons&) = delete;
    ~BuffIcons();

    // Adds an icon, or only updates its stack count if the skill has one.
    void Show(const std::string& iconPath, int skillId, int stacks, const DamageCompent* unit);
    void Remove(int skillId);
    void Clear();
    void UpdateSweeps(const DamageCompent& unit);

  private:
    struct BuffIcon {
        ObjectPtr Root;
        Engine::Ref<Engine::UiText> text;
        Engine::Ref<Engine::Image> cdMask;
        float totalTime = 0; // seconds
    };

    Engine::Ref<Pool> pool;
    ObjectPtr row;
    float maxUnsweptSeconds;
    SimpleDictionary<int, BuffIcon> icons;
};
} // namespace Game
