/*
 * The methods of both classes log one warning each and do nothing more, except GetAnimators, which
 * throws after it. Nothing is stored, so the Init methods needn't run before the others.
 */
#include "effects/events/AnimatorsSender.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::AnimatorsSender::InitAnimatorRoot(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("InitAnimatorRoot");
}

auto Game::AnimatorsSender::InitAnimators() -> void { NOT_BUILT("InitAnimators"); }

// Throws on every call, since it returns a reference and has no vector to refer to.
auto Game::AnimatorsSender::GetAnimators() -> const std::vector<Engine::Ref<Engine::Animator>>& {
    NOT_BUILT("GetAnimators");
    throw std::logic_error("Game::AnimatorsSender::GetAnimators is not built");
}

auto Game::AnimatorsSender::Play(std::basic_string_view<char>) -> void { NOT_BUILT("Play"); }

// Warns separately from the overload that takes a name, as each body has its own flag.
auto Game::AnimatorsSender::Play(int) -> void { NOT_BUILT("Play"); }

auto Game::AnimatorsSender::Update(float) -> void { NOT_BUILT("Update"); }

auto Game::AnimatorsSender::AnimatorSenderBool(std::basic_string_view<char>, bool) -> void {
    NOT_BUILT("AnimatorSenderBool");
}

auto Game::AnimatorsSender::AnimatorSenderBool(int, bool) -> void { NOT_BUILT("AnimatorSenderBool"); }

auto AnimatorUpdateControl::Created() -> void { NOT_BUILT("Created"); }

auto AnimatorUpdateControl::Frame() -> void { NOT_BUILT("Frame"); }
