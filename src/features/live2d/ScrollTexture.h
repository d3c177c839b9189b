#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <memory>

namespace Engine {
class Material;
class UiRect;
} // namespace Engine

namespace Game {
class Live2DInterface;

// The rolling background behind a girl on the card screens. Each request makes it faster; at full speed she plays an
// action instead, and it comes to a halt. Whether it rolls is stored for each girl and suit.
class ScrollTexture : public Engine::Component {
  public:
    // The side on which the picture continues; it slides the other way.
    DEFINE_NESTED_ENUM(ScrollType, int, Right, Left, Up, Down)

    // A strip that a clone follows without a seam, or else an object whose material scrolls.
    struct Scroll {
        float MoveSpeed = 0; // units in a frame; for a material, thousandths of its texture
        Engine::Ref<Engine::UiRect> Texture;
        Engine::Ref<Engine::SceneObject> Material;
        ScrollType Type = ScrollType::Right;
        Engine::Ref<Engine::UiRect> cloneRect;
        Engine::Ref<Engine::Material> material;

        void Start();
        void Roll(float multiple) const;

        DESCRIBE(Scroll, (), MoveSpeed, Texture, Material, Type)
    };

    std::shared_ptr<Live2DInterface> live2d;
    int MaxSpeedMul = 0;
    float AddSpeed = 1; // for each request
    std::string Action;
    std::vector<Scroll> scrolls;

    bool bStart() const { return _bStart; }

    // True asks for more speed, false for less; it stops rolling when none is left.
    void SetStart(bool value);
    void SpeedUp(bool up);

    void Started() override;
    void Frame() override;

    void Disabled() override { halt.Kill(/*complete=*/true); }

  private:
    void Halt();
    void ChangeL2dIdel() const;
    std::string SettingKey() const;

    bool _bStart = false;
    float Multiple = 0; // of the parts' speeds
    bool bStoping = false;
    Engine::Tween halt;

    DESCRIBE_CLASS(ScrollTexture, (Engine::Component)) {
        MEMBERS(ScrollTexture, MaxSpeedMul, AddSpeed, Action, scrolls, SpeedUp)
        d.Property("bStart", &ScrollTexture::bStart, &ScrollTexture::SetStart);
    }
};
} // namespace Game
