#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/hud/screen/BuffIcons.h"
#include <optional>

class SchoolPlayerController;

namespace Engine {
class Sprite;
class UiRect;
} // namespace Engine

namespace Game {
class FightHp;

// One girl of the local squad on the fight screen: her portrait, hit points and buffs. When she dies it turns grey and
// shows her on the screen's banner, one death at a time.
class FightGirlHead : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Follows the girl. The screen calls it in every physics step.
    void _FixedUpdate();

    void ChangeGirl(int girlId, int attributeType);
    void HaveBuffState(const std::string& iconPath, int skillId, int super, DamageCompent* dmg);
    void RemoveBuff(int skillId);

    // Shakes the bar by a hit that took this share of her hit points.
    void HpShake(float rate);
    void PlayerReborn();
    void RefreshHP();

    void Created() override;
    void Started() override;
    void Destroyed() override;

    int index = 0; // the girl's place in the squad; set it before the first frame
    ObjectPtr Die;
    float noHurtTime = 0;      // seconds since the last hit
    float noChangeTime = 0;    // seconds since her hit points changed
    bool OnlineHideHp = false; // meanwhile a change doesn't show the bar over her

    DESCRIBE(FightGirlHead, (Engine::Component), _FixedUpdate, ChangeGirl, HaveBuffState, RemoveBuff, HpShake,
             PlayerReborn, RefreshHP, index, Die, noHurtTime, noChangeTime, OnlineHideHp)

  private:
    using SpritePtr = Engine::Ref<Engine::Sprite>;

    Engine::Ref<SchoolPlayerController> Girl() const;
    BuffIcons& Buffs();
    void ShowGirl(std::string_view folder, int girlId, int attributeType);
    void ShowPortrait(const SpritePtr& portrait);
    void SetGrey(bool grey);
    void UpdateHitPoints(int current, int maximum);
    void ShowHitPoints(int current, int maximum);
    void OnPlayerHurt();
    void ShowDead();
    void OnPlayerDie();

    Engine::Ref<Engine::Image> Icon;
    Engine::Ref<Engine::Image> IconRed; // over the portrait at low hit points
    Engine::Ref<Engine::Image> Nature;  // may be missing
    ObjectPtr Red;
    SpritePtr iconNormal;
    SpritePtr iconHurt;
    std::uint32_t hurtTimer = 0;

    Engine::Ref<FightHp> Hp;
    Engine::Ref<Engine::UiText> HpTxt;
    Engine::Ref<Engine::UiRect> HpRect;
    Engine::Vec2 orgPos;
    Engine::Tween shake;
    int lastCurHp = 0;
    int lastMaxHp = 0;  // 0 before the first update
    bool isDie = false; // the banner has shown her death

    std::optional<BuffIcons> buffs;
};
} // namespace Game
