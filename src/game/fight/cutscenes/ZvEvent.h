#pragma once
#include "engine/timeline/CutScene.h"

// The base of the game's own events in cut-scenes. Their names and fields are those of the authored scenes.
//
// What an event changes, it changes back once: at the latest when its cut-scene is stopped or goes back before it, and
// for some kinds already when the event or the whole cut-scene ends.
class ZvEvent : public Engine::CutSceneEvent {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    void OnEnd() override;

    void OnStop() override { OnUndo(); }

    void OnUndo() final;

  protected:
    enum class Reverts { WhenStopped, AtEnd, AtFinish, AtBoth };

    explicit ZvEvent(Reverts when = Reverts::WhenStopped) : reverts(when) {}

    // For OnFire: from now on there is something to change back.
    void SetPending();

    virtual void Revert() {}

    // Calls OnFinished when the cut-scene has come to its end.
    void ListenToFinish();

    virtual void OnFinished() { OnUndo(); }

    // The event's share of its length; 1 without one.
    float Share(float sinceFire) const;

    // The player's object, or null.
    static ObjectPtr PlayerObject();
    // Remarks for those who write cut-scenes
    static void Note(const std::string& text);

  private:
    const Reverts reverts;
    bool isPending = false;
    bool isListening = false;

    DESCRIBE(ZvEvent, (Engine::CutSceneEvent))
};
