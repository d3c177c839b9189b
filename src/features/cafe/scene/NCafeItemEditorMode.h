#pragma once
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "features/cafe/frame/NCafeTypes.h"

// Small components on the models of furniture.
namespace Game {
// Switches a piece's collider, which is on only while two sides agree: those who show the piece, and the editor.
class NCafeItemObjectCollider : public Engine::Component {
  public:
    bool Show() const { return _show; }

    void SetShow(bool value); // false while its wall is hidden

    bool Eabled() const { return _enable; }

    void SetEabled(bool value); // false while the editor lets other pieces be hit alone

    void Created() override;

  private:
    void Apply() const;

    Engine::Ref<Engine::Collider> _collider;
    bool _show = true;
    bool _enable = true;

    DESCRIBE_CLASS(NCafeItemObjectCollider, (Engine::Component)) {
        d.Property("Show", &NCafeItemObjectCollider::Show, &NCafeItemObjectCollider::SetShow);
        d.Property("Eabled", &NCafeItemObjectCollider::Eabled, &NCafeItemObjectCollider::SetEabled);
    }
};

// Hides what would be in the way while the player decorates.
class NCafeItemEditorMode : public Engine::Component {
  public:
    void OnChangeState(NCafeState state);
    void ChangeSkinedMesh(bool isShow);

    void Created() override;
    void Destroyed() override;

  private:
    std::vector<Engine::Ref<Engine::Renderer>> renders;

    DESCRIBE(NCafeItemEditorMode, (Engine::Component), OnChangeState, ChangeSkinedMesh)
};
} // namespace Game
