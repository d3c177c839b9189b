#pragma once
#include "features/cafe/ai/NCafeAttachments.h"
#include "features/cafe/rhythm/GMusicLoader.h"
#include "game/effects/events/AnimatedFigure.h"
#include <optional>

namespace Engine {
class Animator;
}

namespace Game {
struct CharacterCardItemBaseInfo;

// A dancer of the rhythm game. Its actions are rows of "animation.txt".
class GMusicPlayer : public AnimatedFigure {
  public:
    using Node = Engine::Ref<Engine::SceneObject>;
    using Loader = std::shared_ptr<GMusicLoader>;

    static constexpr std::string_view ItemRoot = "Assets/_Game/AssetBundle/Prefabs/DIY/Outdoor05/";
    static constexpr const char* ControllerPath =
        "Assets/_Game/AssetBundle/Prefabs/Character/Player/AnimatorController/Player_Body/MusicGame.controller";

    Engine::Ref<Engine::Animator> animator;
    int actionReady = 0; // before the song
    int actionGame = 0;  // during it
    int actionEnd = 0;   // after it
    int girlId = 0;
    int modelId = 0;
    std::optional<float> waitForPlayActionGame; // song time at which it goes back to that

    // Without a character card of that girl and model, it stays empty.
    void Init(int newGirlId, int newModelId, int actionId, const Loader& newLoader);
    void Begin(const Node& parent, const Loader& newLoader); // on a stand
    void OnUpdate(float time);
    void PlayAction(int actionId, const Loader& newLoader);
    void PlayAnimation(const std::string& ctrlName, const std::string& name);

    void LoadModel(const std::shared_ptr<CharacterCardItemBaseInfo>& card, const GMusicLoader::Action& action);
    Node LoadItem(const GMusicLoader::Action& action); // what it holds; null for none

    void AttachItem(const std::string& socket, const std::string& name) { attachs.Attach(Object(), socket, name); }

    void RemoveAttach(const std::string& name) { attachs.Remove(name); }

    void HideAttach(const std::string& name) { attachs.Hide(name); }

    void AttachItems(const std::string& data) override { attachs.AttachAll(Object(), data); }

    void RemoveAttachs(const std::string& data) override { attachs.RemoveAll(data); }

    void HideAttachs(const std::string& data) override { attachs.HideAll(data); }

    void RemoveAllAttach() override { attachs.Clear(); }

    DESCRIBE_CLASS(GMusicPlayer, (Engine::Component)); // in the source

  private:
    Loader loader;
    NCafeAttachments attachs;
};
} // namespace Game
