#pragma once
#include "engine/ui/Image.h"
#include "game/ui/widgets/AuthoredEvent.h"

namespace Engine {
class TweenAnimation;
}

namespace Game {
// UI below it keeps presses from the world.
class BlockMouseInput : public Engine::Component {
    DESCRIBE(BlockMouseInput, (Engine::Component))
};

// UI below it doesn't count as UI for the world.
class IgnoreMouseInput : public Engine::Component {
    DESCRIBE(IgnoreMouseInput, (Engine::Component))
};

// An image that takes hits only within an outline; elsewhere they reach what lies behind.
class ColliderImage : public Engine::Image {
  public:
    std::vector<Engine::Vec2> points;          // the outline's corners, from the pivot
    Engine::Ref<Engine::Camera> currentCamera; // else the one that draws its canvas

    bool IsHit(Engine::Vec2 screenPoint, const Engine::Ref<Engine::Camera>& eventCamera) override;

    DESCRIBE_CLASS(ColliderImage, (Engine::Image)) {
        MEMBERS(ColliderImage, points, currentCamera)
        d.Member("IsRaycastLocationValid", &ColliderImage::IsHit);
    }
};

// Relays clicks on its object's collider, and that collider's contacts, as events.
class ColliderTrigger : public Engine::Component {
  public:
    using Event = AuthoredEvent<Engine::Ref<Engine::Collider>>; // carries the other collider

    AuthoredEvent<> onClick;
    Event onEnter;
    Event onStay;
    Event onExit;

    void OnMouseUpAsButton() { onClick(); }

    void ContactBegan(Engine::Collider& other) override;
    void ContactLasts(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

    DESCRIBE(ColliderTrigger, (Engine::Component), onClick, onEnter, onStay, onExit, OnMouseUpAsButton)
};

// Tells when its object is shown and hidden.
class VisibleTrigger : public Engine::Component {
  public:
    AuthoredEvent<> onEnable;
    AuthoredEvent<> onDisable;

    void Enabled() override { onEnable(); }

    void Disabled() override { onDisable(); }

    DESCRIBE(VisibleTrigger, (Engine::Component), onEnable, onDisable)
};

// Closes a panel with authored tweens.
class OnDisableEvent : public Engine::Component {
  public:
    std::vector<Engine::Ref<Engine::TweenAnimation>> _tweens;

    // Plays the tweens side by side, then hides the object and calls back.
    void Play(const Engine::Callback<void()>& pEnd = {});
    void OnEnd();

    DESCRIBE_CLASS(OnDisableEvent, (Engine::Component)) {
        MEMBERS(OnDisableEvent, _tweens, OnEnd)
        d.Member("Play", &OnDisableEvent::Play, Engine::Defaults(nullptr));
    }
};

// Shows and hides objects with a toggle, whose change calls name `Changed`.
class ToggleUtils : public Engine::Component {
  public:
    // What becomes of an object when the toggle is on.
    DEFINE_NESTED_ENUM(FunType, int, SetActive, SetHide)

    struct Cell {
        Engine::Ref<Engine::SceneObject> obj;
        FunType funType = FunType::SetActive;

        DESCRIBE(Cell, (), obj, funType)
    };

    std::vector<Cell> cells;

    void Changed(bool value);
    static void Control(const Cell& cell, bool value);

    DESCRIBE(ToggleUtils, (Engine::Component), cells, Changed, Control)
};
} // namespace Game

// For the click calls of a TextLinks: opens web links, once the player agrees, and hands all others to the chat script.
class ClickLinkEvent : public Engine::Component {
  public:
    void OnClickHyperText(const std::string& name, const std::string& className);

    DESCRIBE(ClickLinkEvent, (Engine::Component), OnClickHyperText)
};

// For the click calls of a TextLinks: opens web addresses.
class OpenURL : public Engine::Component {
  public:
    struct LinkInfo {
        std::string Key;
        std::string URL;

        DESCRIBE(LinkInfo, (), Key, URL)
    };

    std::vector<LinkInfo> links;

    // Opens the authored address of a link's name.
    void Open(const std::string& name);
    // Opens the link's name itself, once the player agrees.
    void OpenInfoURL(const std::string& name);

    DESCRIBE(OpenURL, (Engine::Component), links, Open, OpenInfoURL)
};
