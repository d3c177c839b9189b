#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Color.h"
#include "engine/render/Camera.h"
#include "engine/routine/Callback.h"
#include <string>
#include <vector>

namespace Engine {
class TweenAnimation;
}

class UIMultipleAnimation;

namespace Game {
// The 3-D map on which the player picks a level. The scene has "MainCamera" and, below "MapRoot", the places "map1",
// "map2" and so on; a level model has "Camera_root" and the slots "LevelRoot/Level1", "Level2" and so on. A slot that
// the camera can fly into has a "Camera_root", too. Places, slots and levels count from 1; a number without one is
// logged.
//
//     local map = Game.ChooseLevelCamera.ins
//     map:LoadLevelPrefab('Map/Town.prefab', 1)
//     map:InitChildItem('Map/House.prefab', 3)    -- a touch on it: UI.Call('UI_LevelMapNew', 'ModelEnterFight', 3)
//     map:FocusOnChild(3)
class ChooseLevelCamera : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Objects = std::vector<ObjectPtr>;
    using Action = Engine::Callback<void()>;

    static Engine::Ref<ChooseLevelCamera> ins() { return instance; }

    ObjectPtr selectEffect; // the template
    Engine::Color grayColor{0.5f, 0.5f, 0.5f, 1};
    int maxCount = 6; // slots of the current level model

    std::vector<Engine::Ref<Engine::TweenAnimation>> tweens; // those beside this component move the camera
    std::vector<Engine::Ref<UIMultipleAnimation>> animations;
    ObjectPtr mainCamera;
    Engine::Ref<Engine::Camera> uiCamera;
    ObjectPtr curLevelObj;
    ObjectPtr camera_root; // the main camera's home
    Objects levels;        // the slots of the current level model
    Objects childItems;    // the level objects in them
    ObjectPtr selectEffectTran;
    Action updatePos; // in every frame of a flight
    Objects mapPoses;
    Engine::OrderedMap<std::string, ObjectPtr> levelMap;       // by path
    Engine::OrderedMap<std::string, ObjectPtr> levelItemCache; // templates, by path

    // Shows a level model at a place of the map, with the camera at its home.
    void LoadLevelPrefab(const std::string& path, int Index);
    void InitPrefab();

    // Put a level object or an effect into a slot. Each is made once.
    void InitChildItem(const std::string& path, int index);
    void InitChildParticle(int index); // hides the slot's effects
    void InitChildParticle(const std::string& path, int index, Engine::Color color);
    void UpdateSelectEffectColor(Engine::Color color, float scale);
    void DisableChildItem(int index);
    void UpdateChildItemState(int index, Engine::Color color);

    // Fly the camera into a slot and back. `func` is called in every frame until OnTweenComplete.
    void FocusOnChild(int childIndex, const Action& func, bool isTween);
    void UnFocusChild(const Action& func);
    void SetCameraParent(const ObjectPtr& parent, const Action& func, bool isTween, bool isRewind);
    void KillTweens(bool isRewind);

    void OnTweenComplete() { updatePos = {}; }

    void InitAnimations(const ObjectPtr& tran);
    void PlayAnimations(int index);

    // Tells the screen which level object the first finger touches.
    void ClickModel();

    // Return where a point of a slot is on the screen, in pixels and in the world of the interface.
    Engine::Vec3 GetScreenPosition(int index, Engine::Vec3 offset) const;
    Engine::Vec3 GetOffsetPosition(int index, Engine::Vec3 offset) const;
    float GetScale() const; // of the screen, height by width
    void UpdateLine(const ObjectPtr& line, Engine::Vec3 start, Engine::Vec3 end) const;
    void SetFOV(float fov);

    void SetFogParm(Engine::Color fogColor, float start, float end, bool isFog) {} // scripts call it

    void Created() override;
    void Frame() override;

    DESCRIBE_CLASS(ChooseLevelCamera, (Engine::Component));

  private:
    // Returns a slot, or null for a wrong number, which is logged.
    ObjectPtr Slot(int index) const;
    ObjectPtr& Item(int index); // of a slot that there is
    ObjectPtr Template(const std::string& path);
    static ObjectPtr EffectRoot(const ObjectPtr& slot);

    static inline Engine::Ref<ChooseLevelCamera> instance; // the latest one
};
} // namespace Game
