#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "features/live2d/touch/L2DTouchInfo.h"
#include <array>
#include <optional>

namespace Game {
class Live2DInterface;
class Live2DModel;

// Turns touches into a girl's actions (action.txt). It follows two fingers: where each one lands chooses the action, a
// drag moves parameters of the model, and rubbing the head or the hand is counted for the screens.
class Live2DEvent : public Engine::Component {
  public:
    using ParameterPtr = L2DTouchInfo::ParameterPtr;

    static inline bool VerticalScreenMode = false; // the screen is held upright
    static inline float VerticalScreenScale = 1;

    void Reload(); // the model's actions have changed

    bool IsTouching() const; // she reacts to a finger that is on her
    bool IsTouchGiftRegion() const;
    bool IsTouchHeadLove(const Live2D::Action& action) const;

    std::optional<Engine::Vec2> GetHeadScreenPoint() const { return GetActionRegion("touch_head"); }

    // Returns the centre of an action's region, in pixels.
    std::optional<Engine::Vec2> GetActionRegion(const std::string& actName) const;

    // The fingers that the scripts allow to pat, asked for every few seconds.
    int TouchCount();
    bool CanTouchHead();

    static Engine::Vec3 VerticalScreenPoint(Engine::Vec3 point);
    // Copies what lies over the animation to the other parameters of a list.
    static void CopyParamterValue(const ParameterPtr& parameter, const std::vector<ParameterPtr>& list);

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    using ActionPtr = std::shared_ptr<Live2D::Action>;

    // A parameter that stays where a finger has left it.
    struct L2DHoldParamter {
        ParameterPtr param;
        float value = 0;
        float starHoldTime = 0; // game time
    };

    void ReadTouches();
    L2DTouchInfo* SlotOf(int finger);
    void Locate(L2DTouchInfo& slot, Engine::Vec2 screenPos) const;
    void OnPointerDown(L2DTouchInfo& slot, Engine::Vec2 screenPos);
    void OnPointer(L2DTouchInfo& slot, Engine::Vec2 screenPos);
    void OnPointerUp(L2DTouchInfo& slot);

    ActionPtr HitAction(L2DTouchInfo& slot, Engine::Vec2 screenPos);
    bool IsAllowed(const L2DTouchInfo& slot, const Live2D::Action& action) const;
    bool IsWanted(const std::string& name) const;
    bool IsHit(const L2DActionInfo& info, const L2DTouchInfo& slot, Engine::Vec3 local) const;

    bool IsTouchHead(L2DTouchInfo& slot);
    bool IsTouchHand(L2DTouchInfo& slot);
    bool SwitchHeadAction(L2DTouchInfo& slot, Engine::Vec2 screenPos);
    bool StartLove(L2DTouchInfo& slot, Engine::Vec2 screenPos);
    void Rub(L2DTouchInfo& slot, Engine::Vec2 screenPos);
    void SendPointerDown(L2DTouchInfo& slot);
    void RaiseHead(int count);
    void RaiseHand(int count);

    void BeginDrags(L2DTouchInfo& slot);
    void Drag(L2DTouchInfo& slot);
    void EndDrags(L2DTouchInfo& slot);
    void Release(const ParameterPtr& parameter, float backTime);
    void Hold(const ParameterPtr& parameter, float value, float delay);
    bool IsUnlocked(const Live2D::Action& action) const;

    const L2DActionInfo* Named(std::string_view name) const;
    std::shared_ptr<Live2DInterface> Facade() const;
    bool IsRolling() const;

    std::vector<L2DActionInfo> actionInfos; // in the model's order
    std::array<L2DTouchInfo, 2> lstTouch{L2DTouchInfo(0), L2DTouchInfo(1)};
    std::vector<L2DHoldParamter> holdParamters; // one for each parameter
    std::optional<float> lastUpdateTouchCountTime;
    int touchCount = 0;
    Engine::Ref<Live2DModel> model;

    DESCRIBE_CLASS(Live2DEvent, (Engine::Component)) {
        MEMBERS(Live2DEvent, VerticalScreenMode, VerticalScreenScale, Reload, IsTouching, IsTouchGiftRegion,
                IsTouchHeadLove, GetHeadScreenPoint, GetActionRegion, CopyParamterValue)
        d.Property("TouchCount", &Live2DEvent::TouchCount);
        d.Property("CanTouchHead", &Live2DEvent::CanTouchHead);
        d.Member("GetVerticalScreenPoint", &Live2DEvent::VerticalScreenPoint);
    }
};
} // namespace Game
