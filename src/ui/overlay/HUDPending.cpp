/*
 * Defines the methods of the fight overlay: floating texts, monster bars and the boss bar. The
 * float methods form no chain here, as Float does not call Queue and UpdateFloats does not call
 * StartPendingFloats, so no text moves from request to display. Methods with a result return null
 * or zero, except MainCamera, which throws. The monster and boss methods have the same parameters
 * as those of HUD_Hp but do not forward to it.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/overlay/HUD.h"

// A unique_ptr can only delete a complete type, so this definition has to stand above the
// destructor and the other code that may destroy one.
class Game::HUD::SFloatInfo {};

Game::HUD::HUD() {}

// Defined here and not in the header, because at this point SFloatInfo is complete.
Game::HUD::~HUD() {}

auto Game::HUD::Show() -> void { NOT_BUILT("Show"); }

auto Game::HUD::Hide() -> void { NOT_BUILT("Hide"); }

auto Game::HUD::ShowContent() -> void { NOT_BUILT("ShowContent"); }

auto Game::HUD::HideContent() -> void { NOT_BUILT("HideContent"); }

// The text is a view that owns no characters. Code that keeps it beyond the call has to copy it
// into a string first.
auto Game::HUD::Float(const Engine::Ref<Engine::SceneObject>&, Game::HUDFloatType, std::basic_string_view<char>, float)
    -> void {
    NOT_BUILT("Float");
}

auto Game::HUD::UIFloat(const Engine::Ref<Engine::SceneObject>&, Game::HUDFloatType, std::basic_string_view<char>,
                        float) -> void {
    NOT_BUILT("UIFloat");
}

auto Game::HUD::AddFloatQueue(const Engine::Ref<Engine::SceneObject>&, const std::shared_ptr<Game::HUD::CurveStyle>&,
                              std::basic_string_view<char>, float, bool) -> void {
    NOT_BUILT("AddFloatQueue");
}

// The int reference is left untouched, so a caller that passes 7 still has 7 afterwards and gets 0
// as the result.
auto Game::HUD::GetCurrFloatCount(int&) -> int {
    NOT_BUILT("GetCurrFloatCount");
    return {};
}

// Null for every type, so the style has to be tested before use.
auto Game::HUD::GetFloatStyle(Game::HUDFloatType) -> std::shared_ptr<Game::HUD::CurveStyle> {
    NOT_BUILT("GetFloatStyle");
    return {};
}

// An empty list is accepted, because no index is drawn from it.
auto Game::HUD::GetRandomStyle(const std::vector<std::shared_ptr<Game::HUD::CurveStyle>>&)
    -> std::shared_ptr<Game::HUD::CurveStyle> {
    NOT_BUILT("GetRandomStyle");
    return {};
}

auto Game::HUD::RegisterMonster(const Engine::Ref<Engine::SceneObject>&, int, int, int, const std::string&, float, bool)
    -> void {
    NOT_BUILT("RegisterMonster");
}

auto Game::HUD::ChangeIcon(int, const std::string&, const std::string&) -> void { NOT_BUILT("ChangeIcon"); }

auto Game::HUD::UpdateMonsterHp(int, float, int, int, float) -> void { NOT_BUILT("UpdateMonsterHp"); }

auto Game::HUD::UpdateMonsterSkills(int, const std::vector<int>&) -> void { NOT_BUILT("UpdateMonsterSkills"); }

auto Game::HUD::RemoveMonster(int) -> void { NOT_BUILT("RemoveMonster"); }

auto Game::HUD::SetBossHpActive(bool, int, const std::string&, int, const std::string&, const std::string&) -> void {
    NOT_BUILT("SetBossHpActive");
}

auto Game::HUD::ChangeBossIcon(const std::string&, const std::string&) -> void { NOT_BUILT("ChangeBossIcon"); }

auto Game::HUD::UpdateBossHp(float, int, int, float, bool) -> void { NOT_BUILT("UpdateBossHp"); }

auto Game::HUD::MainCamera() -> const Engine::Ref<Engine::Camera>& {
    NOT_BUILT("MainCamera");
    // Returning a reference to a local Ref would dangle, so the method throws.
    throw std::logic_error("Game::HUD::MainCamera is not built");
}

auto Game::HUD::CloseRaycastTarget() -> void { NOT_BUILT("CloseRaycastTarget"); }

auto Game::HUD::Created() -> void { NOT_BUILT("Created"); }

auto Game::HUD::Started() -> void { NOT_BUILT("Started"); }

auto Game::HUD::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::HUD::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::HUD::Queue(const Engine::Ref<Engine::SceneObject>&, Game::HUDFloatType, std::basic_string_view<char>, float,
                      bool) -> void {
    NOT_BUILT("Queue");
}

auto Game::HUD::UpdateFloats() -> void { NOT_BUILT("UpdateFloats"); }

auto Game::HUD::StartPendingFloats() -> void { NOT_BUILT("StartPendingFloats"); }

auto Game::HUD::DisplayFloat(const Game::HUD::PendingText&) -> void { NOT_BUILT("DisplayFloat"); }

// The unique_ptr would hand ownership to the caller; it is null, so it must not be passed on to
// Place by dereferencing it.
auto Game::HUD::AllocFloat() -> std::unique_ptr<Game::HUD::SFloatInfo> {
    NOT_BUILT("AllocFloat");
    return {};
}

// The index is not checked against any list, so a value out of range has no effect of its own.
auto Game::HUD::FreeFloat(unsigned long) -> void { NOT_BUILT("FreeFloat"); }

auto Game::HUD::Place(Game::HUD::SFloatInfo&) -> void { NOT_BUILT("Place"); }
