#pragma once
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeTypes.h"

class UIMultipleAnimation;

namespace Engine {
class Button;
class Image;
class Slider;
class UiRect;
class UiText;
} // namespace Engine

namespace Game {
// A small widget that floats over an actor or a piece of furniture. Its prefab may have a UIMultipleAnimation, whose
// group 1 hides it and ends with the step 0.
class NCafeHUDBase : public Engine::Component {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;

    Engine::Ref<Engine::UiRect> MoveRect; // in which it moves

    // Follows the owner of a guid, at an offset in the world; 0 for nobody.
    virtual void SetFollower(std::uint32_t guid, Engine::Vec3 offset);

    virtual void SetContent(const std::string& data) {}

    void SetType(const std::string& type) { hudType = type; }

    void HideHud(const Engine::Callback<void()>& callback); // and calls back when it is gone

    void Created() override;
    void LateFrame() override;
    void Destroyed() override;

    DESCRIBE(NCafeHUDBase, (Engine::Component), MoveRect, SetFollower, SetContent, SetType, HideHud)

  protected:
    std::uint32_t follower = 0;
    std::string hudType;

  private:
    void OnAreaChange(NCafeAreaType);
    Node FindFollowed() const;

    Engine::Ref<UIMultipleAnimation> animtion;
    Engine::Ref<Engine::UiRect> thisRect;
    Node followerTrans;
    Engine::Vec3 offset;
};

// Puts a widget over a point of the world, in the rectangle around it; out of sight if that is behind the camera.
void PlaceOverCafe(const Engine::Ref<Engine::UiRect>& widget, const Engine::Ref<Engine::UiRect>& outer,
                   Engine::Vec3 point);

class NCafeHUDText : public NCafeHUDBase {
  public:
    Engine::Ref<Engine::UiText> Message;

    void SetContent(const std::string& data) override;

    DESCRIBE(NCafeHUDText, (NCafeHUDBase), Message)
};

// Shows a sprite in its own size.
class NCafeHUDIcon : public NCafeHUDBase {
  public:
    Engine::Ref<Engine::Image> Icon;

    void SetContent(const std::string& data) override;

    DESCRIBE(NCafeHUDIcon, (NCafeHUDBase), Icon)
};

class NCafeHUDVigor : public NCafeHUDIcon {
    DESCRIBE(NCafeHUDVigor, (NCafeHUDIcon))
};

// An icon that can be tapped: the scripts' Trigger.OnClick gets its event, its object and perhaps its type.
class NCafeHUDEventIcon : public NCafeHUDBase {
  public:
    Engine::Ref<Engine::Image> Icon;
    Engine::Ref<Engine::Button> button;

    void SetContent(const std::string& data) override;
    void Started() override;

    DESCRIBE(NCafeHUDEventIcon, (NCafeHUDBase), Icon, button)

  protected:
    virtual void OnClick();
};

class NCafeHUDGirlEvent : public NCafeHUDEventIcon {
    void OnClick() override;

    DESCRIBE(NCafeHUDGirlEvent, (NCafeHUDEventIcon))
};

// How far a girl's training has got.
class NCafeHUDProgress : public NCafeHUDBase {
  public:
    Engine::Ref<Engine::Slider> Slider;
    Engine::Ref<Engine::UiText> TimeText;
    Node StartEffect;
    Node CompleteEffect;
    bool ShowFinish = false; // the scripts know that it is over

    void SetFollower(std::uint32_t guid, Engine::Vec3 offset) override;
    void ShowEffect(); // of the start, for a second
    void LateFrame() override;

    static void SetShow(const Node& obj, bool show);
    static std::string GetTimeStr(int second); // "01:02:05"; nothing below a second

    DESCRIBE(NCafeHUDProgress, (NCafeHUDBase), Slider, TimeText, StartEffect, CompleteEffect, ShowFinish, ShowEffect,
             SetShow, GetTimeStr)

  private:
    std::uint64_t endtime = 0; // server time
    std::uint64_t totoltime = 0;
};
} // namespace Game
