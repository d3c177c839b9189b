#pragma once
#include "engine/scene/Component.h"
#include "features/cafe/rhythm/GMusicLogic.h"

namespace Engine {
class ScrollBar;
class UiText;
} // namespace Engine

namespace Game {
class GMusicSceneRoot;
class Pool;
} // namespace Game

// The playing field of the rhythm game: the song's clock, two lanes of notes, and the events on the stage. The scripts
// make a score of what `pUpdateState` hears (see GMusicLogic).
class UI_GMiniMusic : public Engine::Component {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;
    using Lane = std::shared_ptr<Game::GMusicLogic>;

    Node tap;                                                // the button; its child "Down" shows a press
    Node templatePoint;                                      // of the markers
    float initPosition = 600;                                // where they appear, in canvas units from the tap line
    float moveSpeed = 300;                                   // canvas units a second
    Lane yelloLogic = std::make_shared<Game::GMusicLogic>(); // of notes 1, from the left
    Lane blueLogic = std::make_shared<Game::GMusicLogic>();  // of notes 2, from the right
    Engine::Ref<Game::Pool> pool;
    int totalTime = 0; // seconds of the song; scripts set it
    Engine::Callback<void(float)> pUpdateState;
    float gameTime = 0;             // seconds
    float MaxValidCheckTime = 0.2f; // by which a press may be off

    void InitArgs(); // before the first Begin
    void Begin(const Engine::Callback<void()>& onComplete);
    void End();
    void Complete();
    void StopMusic();

    void OnTap(int type);
    void OnBtnClickTap(int type);
    void SetState(int type, bool isDown); // of a lane's button
    void UpdateEvent(float time);

    bool IsPause() const { return _isPause; }

    void SetIsPause(bool value);

    // For the lanes.
    void TakeMarker(Game::GMusicPoint& point, Engine::Vec2 position, bool isTailTurned) const;
    void GiveBack(const Game::GMusicPoint& point) const;

    void Created() override;
    void Frame() override;
    void Destroyed() override;

    DESCRIBE_CLASS(UI_GMiniMusic, (Engine::Component)); // in the source

  private:
    void InitLane(Game::GMusicLogic& lane, int type, float side);
    Game::GMusicLogic* LaneOf(int type) const; // null for notes that no lane plays

    Game::GMusicLogic::Settings Judgement() const { return {moveSpeed, MaxValidCheckTime, pUpdateState}; }

    void UseKeys();
    void Fire(const Game::GMusicLoaderEvent& event) const;

    Node tapDown;
    bool isBegin = false;
    bool _isPause = false;
    Game::GMusicLoader::Song curConfig;
    Engine::Callback<void()> pComplete;
    std::uint32_t audioId = 0; // of the music
    Engine::Ref<Engine::UiText> txtTime;
    Engine::Ref<Engine::ScrollBar> progressBar;
    std::vector<std::shared_ptr<Game::GMusicLoaderEvent>> lstEvents;
    std::size_t curEventIndex = 0;
    Engine::Ref<Game::GMusicSceneRoot> sceneRoot;
};
