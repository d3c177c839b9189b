#pragma once
#include "engine/scene/SceneObject.h"
#include <cstdint>
#include <string>

namespace Game {
class NCafeItem;
}

namespace Game::NCafeIC {
// Lets a piece of furniture react to taps. The ClickType of its row in NCafe/NCafeItems.txt names the kind, which its
// prefab must have. The scripts call Click().
class NCafeItemClick : public Engine::Component {
  public:
    std::uint32_t Guid = 0; // of the piece
    float ClickTime = 0;    // real time of the last accepted tap

    // Returns the component of the kind that a ClickType names, or null.
    static Engine::Ref<NCafeItemClick> Find(const Engine::SceneObject& object, const std::string& clickType);

    void Click();

    virtual void OnClick() {}

    virtual void OnState() {} // shows the state of the piece

    int State() const;
    void SetState(int value);

    DESCRIBE_CLASS(NCafeItemClick, (Engine::Component)) {
        MEMBERS(NCafeItemClick, Guid, ClickTime, Click, OnClick, OnState)
        d.Property("State", &NCafeItemClick::State, &NCafeItemClick::SetState);
    }

  protected:
    std::shared_ptr<NCafeItem> Item() const; // or null

    void ListenToTaps(); // lets its collider tell the scripts
    void ReportToServer() const;

  private:
    bool IsCoolingDown() const;

    bool isIllage = false; // the guid has been taken from its actor
};

class NCafeItemClickAnimation : public NCafeItemClick {
  public:
    std::string animName;

    void Started() override { ListenToTaps(); }

    void OnClick() override;

    DESCRIBE(NCafeItemClickAnimation, (NCafeItemClick), animName)
};

class NCafeItemClickParticle : public NCafeItemClick {
  public:
    Engine::Ref<Engine::SceneObject> particle; // copied for each tap

    void Started() override { ListenToTaps(); }

    void OnClick() override;

    DESCRIBE(NCafeItemClickParticle, (NCafeItemClick), particle)
};

// A lamp: it is on in state 0 and off in state 1.
class NCafeItemClickPointLight : public NCafeItemClick {
  public:
    void OnClick() override;
    void OnState() override;

    DESCRIBE(NCafeItemClickPointLight, (NCafeItemClick))
};

// Plays the music of the scene outside, unless the player has chosen his own.
class OutDoorItemPlaySound : public Engine::Component {
  public:
    std::uint32_t itemid = 0; // of the row in NCafe/NCafePos.txt

    void PlayOutDoorSound();
    void Enabled() override;
    void Disabled() override;

    DESCRIBE(OutDoorItemPlaySound, (Engine::Component), itemid, PlayOutDoorSound)

  private:
    std::uint32_t soundid = 0;
};
} // namespace Game::NCafeIC

namespace Game {
// Lets the colour of an object fade in and out, while a camera sees it.
class NCafeItemTwinkle : public Engine::Component {
  public:
    float Speed = 1; // alpha a second

    void Created() override;
    void Frame() override;
    void BecameVisible() override;
    void BecameHidden() override;

    DESCRIBE(NCafeItemTwinkle, (Engine::Component), Speed)

  private:
    float alpha = 0;
    bool isRising = true;
};
} // namespace Game
