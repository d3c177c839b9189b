#include "game/fight/cutscenes/ZvEvent.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/combat/skills/Tags.h"

using namespace Engine;

REGISTER(ZvEvent)

void ZvEvent::OnEnd() {
    if (reverts == Reverts::AtEnd || reverts == Reverts::AtBoth) OnUndo();
}

void ZvEvent::OnUndo() {
    if (std::exchange(isPending, false)) Revert();
}

void ZvEvent::SetPending() {
    isPending = true;
    if (reverts == Reverts::AtFinish || reverts == Reverts::AtBoth) ListenToFinish();
}

void ZvEvent::ListenToFinish() {
    if (std::exchange(isListening, true)) return;
    if (const auto scene = Sequence()) scene->whenFinished.Add({this, [this](Ref<CutScene>) { OnFinished(); }});
}

float ZvEvent::Share(float sinceFire) const { return length > 0 ? Clamp01(sinceFire / length) : 1; }

ZvEvent::ObjectPtr ZvEvent::PlayerObject() { return Scene::FindTagged(Game::Tags::TAG_PLAYER); }

void ZvEvent::Note(const std::string& text) { Game::Logger::Debug("{0}", text); }
