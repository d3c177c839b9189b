#pragma once
#include "engine/scene/Component.h"
#include <memory>

struct SceneTriggerInfo;

// Names the material of a piece of scenery, which decides how bullets sound and look when they hit it.
class SceneTrigger : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(emTrigger, int, None, wood, metal, stone, body, soul, glass)

    emTrigger eTrigger = emTrigger::None;

    emTrigger Trigger() const { return eTrigger; }

    // Returns the material of the scene object with that instance id; None if it has no enabled marker.
    static emTrigger GetTriggerType(int objectID);
    // Returns the row of a material, and for None the current map's default row. Null if the table lacks it.
    static std::shared_ptr<SceneTriggerInfo> GetTriggerInfo(emTrigger e);
    static std::shared_ptr<SceneTriggerInfo> GetTriggerInfo(int objectID);
    // Plays the sound of the collider's material at the bullet, or at the collider without one.
    static void PlayBulletAudioAndEffect(const Engine::Ref<Engine::Collider>& col,
                                         const Engine::Ref<Engine::SceneObject>& objBullet);

    void Enabled() override;
    void Disabled() override;

  private:
    bool isRegistered = false; // false for a second marker on one object

    DESCRIBE_CLASS(SceneTrigger, (Engine::Component)) {
        MEMBERS(SceneTrigger, eTrigger, GetTriggerType, PlayBulletAudioAndEffect)
        d.Member("GetTriggerInfo",
                 Engine::Overload<std::shared_ptr<SceneTriggerInfo>(int)>(&SceneTrigger::GetTriggerInfo));
        d.Property("Trigger", &SceneTrigger::Trigger);
    }
};
