#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/SceneObject.h"
#include <memory>
#include <vector>

class SchoolPlayerController;

namespace Engine {
class Image;
class UiRect;
} // namespace Engine

namespace Game {
class AssistTimer;
class BossBar;
class MonsterBar;
class PlayerBar;
class Pool;

namespace Hud {
class Projection;
}

// Over a downed girl: counts her rescue up, or the time that her team has left down.
struct DeadSave {
    void InitAdd(bool add);
    void Advance(float seconds);

    Engine::Ref<Engine::SceneObject> save;
    Engine::Ref<Engine::Image> fill;
    Engine::Vec3 pos;
    bool IsAdd = false;
    bool DontChangeTime = false; // freezes the countdown
    float nowTime = 0;           // seconds
    float allTime = 0;

    DESCRIBE(DeadSave, (), InitAdd, save, pos, IsAdd, DontChangeTime, nowTime, allTime)
};

// The markers that follow units over the screen: bars of girls and monsters, the assist timer and rescue markers; and
// the boss bar. It sits beside HUD, which updates it. The hit points of a monster come in layers, which count up from 1
// as it is hurt; each has a colour of "Skill/BossHpColor.txt".
class HUD_Hp : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using DeadSave = Game::DeadSave;

    static inline Engine::Ref<HUD_Hp> ins;

    HUD_Hp();
    ~HUD_Hp() override;

    // Returns the point of `anchor` over a point of the world, as `camera` or else the main camera sees it.
    static Engine::Vec2 GetAnchor(const Engine::Ref<Engine::UiRect>& anchor, Engine::Ref<Engine::Camera> camera,
                                  Engine::Vec3 world, Engine::Vec3 up);

    // Returns the step of the assist timer: 0 at rate 0, down to -8 at rate 1.
    static int Partition(float rate);

    void _Update();

    // Girls, by their index in the squad; in a team fight, players by their place in the room.

    void InitPlayerHp(int girl);
    void InitTeamFightPlayerHp(int player); // `player` counts from 1
    void InitAssistHp(int girl);
    void ShowHp(int index);

    // Fades the bar out.
    void HideHp(int index);
    void ImmediatelyHideHp(int index);

    // Gives the girl a rescue marker and returns its object, or null if the layer has none.
    ObjectPtr InstantiateGirlSave(SchoolPlayerController& controller, Engine::Vec3 position);
    void DestroyDeadSave(SchoolPlayerController& controller);

    // Monsters, by any id of the caller's choice. Unknown ids are ignored. Rates run from 0 to 1 within the layer.

    void RegisterMonster(const ObjectPtr& trans, int id, int currLayer, int layerCount, const std::string& icon,
                         float offset, bool HasBreak);
    void UpdateMonsterHp(int id, float rate, int currLayer, int maxLayer, float mpRate);
    void UpdateMonsterSkills(int id, const std::vector<int>& skills);
    void ChangeIcon(int id, const std::string& icon, const std::string& effPath);
    void RemoveMonster(int id);

    void SetBossHpActive(bool active, int layer, const std::string& iconPath, int layerCount,
                         const std::string& iconHead, const std::string& bossName);
    void UpdateBossHp(float rate, int currLayer, int maxLayer, float mp, bool infiniteHp);
    void ChangeBossIcon(const std::string& icon, const std::string& effPath);

    void Created() override;
    void Started() override;
    void Destroyed() override;

    DESCRIBE(HUD_Hp, (Engine::Component), ins, GetAnchor, Partition, _Update, InitPlayerHp, InitTeamFightPlayerHp,
             InitAssistHp, ShowHp, HideHp, ImmediatelyHideHp, InstantiateGirlSave, DestroyDeadSave, RegisterMonster,
             UpdateMonsterHp, UpdateMonsterSkills, ChangeIcon, RemoveMonster, SetBossHpActive, UpdateBossHp,
             ChangeBossIcon)

  private:
    PlayerBar& AddPlayerBar(int index, const ObjectPtr& unit);
    PlayerBar* PlayerBarAt(int index) const;
    MonsterBar* MonsterBarOf(int id) const;
    void UpdateDeadSaves(const Hud::Projection& projection);
    void UpdatePlayerBars(const Hud::Projection& projection);
    void RefreshTeamFightHp();

    Engine::Ref<Engine::UiRect> anchorPlayer;
    Engine::Ref<Engine::UiRect> anchorMonster;
    ObjectPtr objPlayerHpTpl;
    Engine::Ref<Pool> poolMonsterHead;

    SimpleDictionary<int, std::shared_ptr<PlayerBar>> playerHps;
    SimpleDictionary<int, std::shared_ptr<MonsterBar>> monsters;
    std::vector<std::shared_ptr<DeadSave>> DeadSaveList;
    std::unique_ptr<AssistTimer> assistTime;
    std::unique_ptr<BossBar> boss;
};
} // namespace Game
