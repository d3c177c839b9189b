/*
 * Defines the lightning class so that each method reports its name to NOT_BUILT and changes
 * nothing. The point queries then yield a value-initialised Vec3, the visibility queries yield
 * false, and the show, hide and update methods simply end. No width, time or position is carried
 * from one call to the next.
 */
#include "combat/bullets/SchoolLightning.h"
#include "combat/girls/SchoolPlayerController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/SceneObject.h"

REGISTER(Game::SchoolLightning)

auto Game::SchoolLightning::StartPoint() const -> Engine::Vec3 {
    // StartPoint, OriEndPoint and EndPoint all give the same value-initialised vector, so a
    // direction computed as end minus start has no length and must not be normalised unchecked.
    NOT_BUILT("StartPoint");
    return {};
}

auto Game::SchoolLightning::OriEndPoint() const -> Engine::Vec3 {
    NOT_BUILT("OriEndPoint");
    return {};
}

auto Game::SchoolLightning::EndPoint() const -> Engine::Vec3 {
    NOT_BUILT("EndPoint");
    return {};
}

auto Game::SchoolLightning::SetFlyTime(float) -> void { NOT_BUILT("SetFlyTime"); }

auto Game::SchoolLightning::IsLineShown() const -> bool {
    // False does not depend on earlier calls: the answer is the same after Show as after Hide.
    NOT_BUILT("IsLineShown");
    return {};
}

auto Game::SchoolLightning::OnStart() -> void { NOT_BUILT("OnStart"); }

auto Game::SchoolLightning::Show() -> void { NOT_BUILT("Show"); }

auto Game::SchoolLightning::Hide() -> void { NOT_BUILT("Hide"); }

auto Game::SchoolLightning::ForceHide() -> void { NOT_BUILT("ForceHide"); }

auto Game::SchoolLightning::LineHide() -> void { NOT_BUILT("LineHide"); }

auto Game::SchoolLightning::ForceChange(bool) -> void { NOT_BUILT("ForceChange"); }

auto Game::SchoolLightning::GradualChange(bool) -> void { NOT_BUILT("GradualChange"); }

// Both widths are unnamed and unused, so their order has no effect within this body.
auto Game::SchoolLightning::SetLightWidth(float, float) -> void { NOT_BUILT("SetLightWidth"); }

auto Game::SchoolLightning::UpdatePosition() -> void { NOT_BUILT("UpdatePosition"); }

auto Game::SchoolLightning::Check(const Engine::Ref<SchoolBaseController>&, int) -> void { NOT_BUILT("Check"); }

auto Game::SchoolLightning::GameEndHide() -> void { NOT_BUILT("GameEndHide"); }

auto Game::SchoolLightning::Created() -> void { NOT_BUILT("Created"); }

auto Game::SchoolLightning::Started() -> void { NOT_BUILT("Started"); }

auto Game::SchoolLightning::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::SchoolLightning::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::SchoolLightning::IsAnyPartVisible() const -> bool {
    // This constant false is independent of IsLineShown; neither query consults the other.
    NOT_BUILT("IsAnyPartVisible");
    return {};
}

auto Game::SchoolLightning::UpdateUV() -> void { NOT_BUILT("UpdateUV"); }

auto Game::SchoolLightning::Fly2End() -> void { NOT_BUILT("Fly2End"); }

auto Game::SchoolLightning::NarrowDown() -> void { NOT_BUILT("NarrowDown"); }
