#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/fight/drops/DropItem.h"

class SchoolAIController;

namespace Engine {
class LineRenderer;
class MeshRenderer;
} // namespace Engine

namespace Game {
class TeamMember;

// One piece of loot. It waits a moment, goes to whoever comes near, blinks before it expires, and returns to the pool.
class DropObject : public Engine::Component {
  public:
    // The pieces that lie in the level, neither picked nor expired.
    static Engine::OrderedMap<Engine::Ref<DropObject>, std::shared_ptr<DropItem>> InsDic;

    std::shared_ptr<DropItem> item;
    std::shared_ptr<DropEffect> effect;
    int count = 1;
    int OnlineEnid = 0;           // the room server's id of a health or energy pack
    bool immediatelyPick = false; // goes to the first living girl, wherever she is
    bool isPicked = false;

    // Prepares a new or reused object and enters it in InsDic.
    void BindDropItem(std::shared_ptr<DropItem> newItem, std::shared_ptr<DropEffect> newEffect, int num,
                      int OnlineEnId);
    // Moves the piece to the target, fast at first.
    void ThrowTo(Engine::Vec3 target, float seconds, const Engine::Callback<void()>& onLanded);
    // Returns all lying pieces to the pool.
    static void FreeAll();

    void Frame() override;
    void Destroyed() override;

    DESCRIBE(DropObject, (Engine::Component), count, OnlineEnid, immediatelyPick, isPicked, BindDropItem)

  private:
    void SeekGirl();
    void SeekMonster();
    bool IsInRange(Engine::Vec3 collector) const;
    void MarkPicked();
    void GiveTo(const Engine::Ref<TeamMember>& girl);
    void Idle();
    void Blink();
    void Fly();
    void Vanish();

    Engine::Ref<Engine::SceneObject> near; // the collector in range, and then the one it flies to
    float life = 0;                        // seconds since it was bound
    float delayshow = 1;                   // seconds before it can be picked
    float lastFlash = 0;
    bool isFlashing = false;
    std::vector<Engine::Ref<Engine::MeshRenderer>> flashRenderer;
    Engine::Tween flight;
};

// Draws a line from a monster through the pieces that it will collect, each time on to the nearest.
class DropLine : public Engine::Component {
  public:
    // The pieces with their distances to the monster; the searching action keeps it up to date.
    using Items = Engine::OrderedMap<Engine::Ref<DropObject>, float>;

    // `height` is a share of the monster's height.
    void Init(Engine::Ref<Engine::SceneObject> lineEffect, Engine::Ref<Engine::LineRenderer> renderer, float height,
              Engine::Ref<SchoolAIController> monster, std::shared_ptr<const Items> items);
    void SetStartItemAndItemDic(Engine::Ref<DropObject> start);
    // Draws nothing until the next start piece is set.
    void Stop();

    void LateFrame() override;

    DESCRIBE(DropLine, (Engine::Component))

  private:
    void SortChain();

    Engine::Ref<DropObject> st;
    Engine::Ref<SchoolAIController> controller;
    Engine::Ref<Engine::SceneObject> effect;
    Engine::Ref<Engine::LineRenderer> line;
    float EffHeight = 0;
    std::shared_ptr<const Items> itemDic;
    std::vector<Engine::Ref<DropObject>> sort; // the drawn chain
};
} // namespace Game
