#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Rect.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/TextLayout.h"
#include "game/config/records/Types.h"
#include <array>
#include <memory>
#include <vector>

namespace Engine {
class Font;
class Sprite;
class UiRect;
} // namespace Engine

namespace Game {
class HUD_Hp;
class Pool;

namespace Hud {
class Projection;
}

// The layer over a fight's scene: texts that float up from units, and, through HUD_Hp, their bars. A text is queued,
// starts within the next frames, and runs along the curves of its style. The static methods do nothing while there is
// no such layer.
class HUD : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using FloatType = HUDFloatType;

    // The layers on which texts are drawn: one to five, in financial numerals.
    DEFINE_NESTED_ENUM(Order, int, 壹, 贰, 叁, 肆, 伍, amount)

    // The look and motion of a floating text. Curves run over its life, from 0 to 1.
    struct CurveStyle {
        int weight = 100;      // chance in percent among the styles of a type
        float maxTime = 1.25f; // seconds
        HUD::Order Order = HUD::Order::伍;

        Engine::Color color = Engine::Color::White;
        Engine::Ref<Engine::Font> font;
        Engine::TextStyle fontStyle = Engine::TextStyle::Normal;
        Engine::Ref<Engine::Sprite> image;
        std::string effectPath;

        bool useMiddle = false;  // the whole message stands in the part "Middle"
        bool useRandom = true;   // it starts anywhere in floatRect
        bool followMove = false; // it stays over a unit that moves
        Engine::Curve x;         // in hundreds of canvas units
        Engine::Curve y;
        Engine::Curve alpha;
        Engine::Curve scale;

        bool useShadow = false;
        Engine::Color shadowEffectColor{0, 0, 0, 15 / 255.0f};
        Engine::Vec2 shadowEffectDistance{1, -1};
        bool useOutline = false;
        Engine::Color outlineEffectColor{0, 0, 0, 110 / 255.0f};
        Engine::Vec2 outlineEffectDistance{1, 1};
        bool bSetTextColor = false; // a gradient between these two
        Engine::Color topColor = Engine::Color::White;
        Engine::Color bottomColor = Engine::Color::Black;

        float firstScale = 0;    // above 0, the first character stands alone at this scale
        float firstInterval = 0; // and so far before the others
        float delayTime = 0;     // above 0, each character starts so many seconds after the one before
        float disappearTime = 0; // seconds after which they all run together
        float numInterval = 0;   // their spacing

        DESCRIBE(CurveStyle, (), weight, maxTime, Order, color, font, fontStyle, image, effectPath, useMiddle,
                 useRandom, followMove, x, y, alpha, scale, useShadow, shadowEffectColor, shadowEffectDistance,
                 useOutline, outlineEffectColor, outlineEffectDistance, bSetTextColor, topColor, bottomColor,
                 firstScale, firstInterval, delayTime, disappearTime, numInterval)
    };

    using StylePtr = std::shared_ptr<CurveStyle>;
    using Styles = std::vector<StylePtr>;

    // One text on the screen; see FloatingText.h.
    class SFloatInfo;

    static inline Engine::Ref<HUD> ins;
    static inline Engine::Ref<HUD_Hp> hp;
    static inline int frameMaxFloat = 5; // texts that start in one frame

    // As a message, this shows the effect of a miss in place of a text.
    static inline std::string missEffPath = "Particle/other/G4_UI/zhandou/e_ui_fight_miss";

    HUD();
    ~HUD() override;

    static bool IsValid() { return static_cast<bool>(ins); }

    static void Show();
    static void Hide();
    static void ShowContent();
    static void HideContent();

    // Floating texts

    // Queues a text over an object of the world, or of the UI. Only plain damage heeds `size`.
    static void Float(const ObjectPtr& trans, FloatType type, std::string_view msg, float size = 1);
    static void UIFloat(const ObjectPtr& trans, FloatType type, std::string_view msg, float size = 1);
    static void AddFloatQueue(const ObjectPtr& trans, const StylePtr& curve, std::string_view msg, float size,
                              bool isUI);

    // Returns the number of texts on the screen, and raises `max` to it.
    static int GetCurrFloatCount(int& max);

    // These pick by weight, and return null when the weights add up to less than the draw.
    static StylePtr GetFloatStyle(FloatType type);
    static StylePtr GetRandomStyle(const Styles& styles);

    // Bars; see HUD_Hp

    static void RegisterMonster(const ObjectPtr& trans, int id, int currLayer, int layerCount, const std::string& icon,
                                float offset, bool HasBreak);
    static void ChangeIcon(int id, const std::string& icon, const std::string& effPath);
    static void UpdateMonsterHp(int id, float rate, int currLayer, int maxLayer, float mpRate);
    static void UpdateMonsterSkills(int id, const std::vector<int>& skills);
    static void RemoveMonster(int id);
    static void SetBossHpActive(bool active, int layer, const std::string& iconPath, int layerCount,
                                const std::string& iconHead, const std::string& bossName);
    static void ChangeBossIcon(const std::string& icon, const std::string& effPath);
    static void UpdateBossHp(float f, int currLayer, int maxLayer, float mp, bool infiniteHp);

    // Returns the scene's main camera, which is looked up once a frame.
    const Engine::Ref<Engine::Camera>& MainCamera();

    // Lets pointers through everything on the layer.
    void CloseRaycastTarget();

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

    // Set on the prefab.
    Engine::Ref<Engine::UiRect> anchorPlayer;
    Engine::Ref<Engine::UiRect> anchorMonster;
    Engine::Ref<Engine::UiRect> anchorFloating;
    ObjectPtr playerInfoTemplate;
    ObjectPtr monsterInfoTemplate;
    ObjectPtr floatingInfoTemplate;
    ObjectPtr singleNumInfoTemplate;
    Engine::Rect floatRect;

    Styles HealStyle, DamageStyle, StrikeStyle, AbnormalStyle, BeRestrainedStyle, RestrainStyle, HurtStyle, ShieldStyle,
        RepairStyle, PlusStyle, DotBleedingStyle, DotBurningStyle, DotPoisoningStyle, SeckillStyle, SkillDamageStyle,
        SkillStrikeStyle, SkillRestrainStyle, SkillBeRestrainStyle, BreakStyle;

    DESCRIBE_CLASS(HUD, (Engine::Component)) {
        MEMBERS(HUD, ins, hp, frameMaxFloat, missEffPath, IsValid, Show, Hide, ShowContent, HideContent, AddFloatQueue,
                GetCurrFloatCount, GetRandomStyle, CloseRaycastTarget)
        d.Member("Float", &HUD::Float, Engine::Defaults(1.0f));
        d.Member("UIFloat", &HUD::UIFloat, Engine::Defaults(1.0f));
        d.Property("MainCamera", &HUD::MainCamera);
        MEMBERS(HUD, RegisterMonster, ChangeIcon, UpdateMonsterHp, UpdateMonsterSkills, RemoveMonster, SetBossHpActive,
                ChangeBossIcon, UpdateBossHp)
        MEMBERS(HUD, anchorPlayer, anchorMonster, anchorFloating, playerInfoTemplate, monsterInfoTemplate,
                floatingInfoTemplate, singleNumInfoTemplate, floatRect)

        DescribeStyles<&HUD::HealStyle>(d, "HealStyle", "healStyle");
        DescribeStyles<&HUD::DamageStyle>(d, "DamageStyle", "damageStyle");
        DescribeStyles<&HUD::StrikeStyle>(d, "StrikeStyle", "strikeStyle");
        DescribeStyles<&HUD::AbnormalStyle>(d, "AbnormalStyle", "abnormalStyle");
        DescribeStyles<&HUD::BeRestrainedStyle>(d, "BeRestrainedStyle", "beRestrainedStyle");
        DescribeStyles<&HUD::RestrainStyle>(d, "RestrainStyle", "restrainStyle");
        DescribeStyles<&HUD::HurtStyle>(d, "HurtStyle", "hurtStyle");
        DescribeStyles<&HUD::ShieldStyle>(d, "ShieldStyle", "shieldStyle");
        DescribeStyles<&HUD::RepairStyle>(d, "RepairStyle", "repairStyle");
        DescribeStyles<&HUD::PlusStyle>(d, "PlusStyle", "plusStyle");
        DescribeStyles<&HUD::DotBleedingStyle>(d, "DotBleedingStyle", "dotBleedingStyle");
        DescribeStyles<&HUD::DotBurningStyle>(d, "DotBurningStyle", "dotBurningStyle");
        DescribeStyles<&HUD::DotPoisoningStyle>(d, "DotPoisoningStyle", "dotPoisoningStyle");
        DescribeStyles<&HUD::SeckillStyle>(d, "SeckillStyle", "seckillStyle");
        DescribeStyles<&HUD::SkillDamageStyle>(d, "SkillDamageStyle", "skillDamageStyle");
        DescribeStyles<&HUD::SkillStrikeStyle>(d, "SkillStrikeStyle", "skillStrikeStyle");
        DescribeStyles<&HUD::SkillRestrainStyle>(d, "SkillRestrainStyle", "skillRestrainStyle");
        DescribeStyles<&HUD::SkillBeRestrainStyle>(d, "SkillBeRestrainStyle", "skillBeRestrainStyle");
        DescribeStyles<&HUD::BreakStyle>(d, "BreakStyle", "breakStyle");
    }

  private:
    static constexpr std::size_t MaxPendingTexts = 50;

    struct PendingText {
        ObjectPtr over;
        StylePtr style;
        std::string message;
        float sizeScale = 1;
        bool isUI = false;
    };

    // Describes a list of styles, and the property that picks one of them.
    template <Styles HUD::*list>
    static void DescribeStyles(auto& d, std::string_view listName, std::string_view pickName) {
        d.Member(listName, list);
        d.Property(pickName, &HUD::Pick<list>);
    }

    template <Styles HUD::*list>
    StylePtr Pick() const {
        return GetRandomStyle(this->*list);
    }

    static void Queue(const ObjectPtr& trans, FloatType type, std::string_view msg, float size, bool isUI);
    static void Place(SFloatInfo& text, const Hud::Projection& projection);
    const PendingText& TakePending();
    void UpdateFloats(const Hud::Projection& projection);
    void StartPendingFloats(const Hud::Projection& projection);
    void DisplayFloat(const PendingText& request, const Hud::Projection& projection);
    Engine::Vec2 RandomStart() const;
    std::unique_ptr<SFloatInfo> AllocFloat();
    void FreeFloat(std::size_t index);

    Engine::Ref<Engine::Camera> mainCamera;
    ObjectPtr objContent;
    std::array<ObjectPtr, static_cast<std::size_t>(Order::amount)> layers;
    Engine::Ref<Pool> poolFloat;
    Engine::Ref<Pool> poolSingleNum;

    std::array<PendingText, MaxPendingTexts> floatActions; // a ring
    std::size_t firstPending = 0;
    std::size_t pendingCount = 0;
    std::vector<std::unique_ptr<SFloatInfo>> floats;     // on the screen, oldest first
    std::vector<std::unique_ptr<SFloatInfo>> queueFloat; // free
};
} // namespace Game
