#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/effects/OwnedMaterial.h"
#include <array>

namespace Engine {
class CanvasGroup;
class Image;
class Slider;
class UiRect;
class UiText;
} // namespace Engine

// The bars that HUD_Hp shows, each bound to its objects on the layer.
namespace Game {
class TeamMember;
class UISlider;

namespace Hud {
class Projection;
}

// Over a girl's head while her hit points change.
class PlayerBar {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Makes a hidden copy of `original`, which ends with the bar.
    PlayerBar(const ObjectPtr& original, const ObjectPtr& unit);
    ~PlayerBar();

    bool IsShown() const { return root->IsSwitchedOn(); }

    bool IsFading() const { return fade.IsPlaying(); }

    void Show();
    void FadeOut();
    void Hide();
    void Update(float rate, const Hud::Projection& projection);

  private:
    void Tint(float rate);

    ObjectPtr root;
    Engine::Ref<Engine::UiRect> anchor;
    Engine::Ref<Engine::UiRect> Mask;
    Engine::Ref<Engine::Image> hpImg;
    Engine::Ref<Engine::CanvasGroup> group;
    OwnedMaterial ownMaterial; // null without the gradient material
    Engine::Ref<Engine::Material> renderMat;
    ObjectPtr target;
    Engine::Tween fade;
};

// Over a girl who has come to help, for the time that she stays.
class AssistTimer {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    AssistTimer(const ObjectPtr& root, const ObjectPtr& unit, const Engine::Ref<TeamMember>& member);

    void Update(const Hud::Projection& projection) const;

  private:
    Engine::Ref<Engine::UiRect> anchor;
    Engine::Ref<Engine::UiRect> Mask;
    ObjectPtr target;
    Engine::Ref<TeamMember> assistMember;
};

// Hit points in layers: the present one slides away over the colour of the next.
struct LayeredBar {
    // Reads the table of colours, unless that has been done.
    static void LoadColors();

    void ShowRate(float rate) const;

    // A layer without a row in the table changes nothing.
    void ShowLayer(int layer, bool isLast);

    Engine::Ref<UISlider> slider;
    Engine::Ref<Engine::Image> fill;
    Engine::Ref<Engine::Image> border;
    Engine::Ref<Engine::Image> next;
    int shownLayer = 0;
};

class MonsterBar {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Binds an object of the pool and shows it full, without skills.
    MonsterBar(const ObjectPtr& root, const ObjectPtr& monster, float heightOffset);

    const ObjectPtr& Root() const;

    void ShowKind(int layer, const std::string& icon, bool hasBreak);
    void ShowHp(float rate, int layer, int lastLayer, float breakRate);
    void ShowSkills(const std::vector<int>& skillIds) const;
    void ChangeIcon(const std::string& icon, const std::string& effectPath) const;

    // Moves over the monster, or out of sight if that is gone.
    void Follow(const Hud::Projection& projection) const;

  private:
    Engine::Ref<Engine::UiRect> anchor;
    ObjectPtr transFrom;
    float heightOffset = 0; // metres

    LayeredBar hp;
    Engine::Ref<UISlider> mp; // the break gauge
    Engine::Ref<Engine::Image> imgMpBorder;
    Engine::Ref<Engine::Image> typeIcon; // may be null
    ObjectPtr objSkill;
    std::array<Engine::Ref<Engine::Image>, 4> skills;
};

class BossBar {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Binds the panel and hides it.
    explicit BossBar(const ObjectPtr& panel);

    void SetActive(bool active) const { objBoss->SetActive(active); }

    void Introduce(int layer, int layerCount, const std::string& natureIcon, const std::string& headIcon,
                   const std::string& name);
    void ShowHp(float rate, int layer, int lastLayer, float breakRate, bool isEndless);
    void ChangeIcon(const std::string& icon, const std::string& effectPath) const;

  private:
    void ShowLayersLeft(int count) const;

    ObjectPtr objBoss;
    LayeredBar hp;
    Engine::Ref<Engine::Slider> mpSlider; // the break gauge
    Engine::Ref<Engine::Image> imgBossHead;
    Engine::Ref<Engine::Image> bossNatureIcon;
    Engine::Ref<Engine::UiText> bossName;
    Engine::Ref<Engine::UiText> txtBossLayer;
    int txtBossHpSize = 0; // the font size of the prefab
};
} // namespace Game
