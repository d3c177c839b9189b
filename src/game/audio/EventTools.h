#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/Component.h"
#include <span>
#include <string>
#include <vector>

// Tools for the people who wire sounds into the game.
namespace Game {
// Auditions one event at a time, outside the pool: it holds the event's bank itself while the sound plays.
class AkPlayInNonRuntime : public Engine::Component {
  public:
    std::string eventName; // the author's note

    // Returns the scene's first one, and creates one if there is none.
    static Engine::Ref<AkPlayInNonRuntime> Get();

    // Returns whether the event started. With `failToRetry`, a failure is tried once more on the own object.
    bool EditorPlayEvent(const Engine::Ref<Engine::SceneObject>& obj, const std::string& name, bool failToRetry);
    void StopPlay(float fadeOutTime);
    bool IsPlaying() const;
    void DestroySelfObject();

    void Created() override;
    void Disabled() override;

  private:
    Engine::Ref<Engine::SceneObject> postObj;
    std::uint32_t PlayingID = 0;

    DESCRIBE(AkPlayInNonRuntime, (Engine::Component), eventName, Get, EditorPlayEvent, StopPlay, IsPlaying,
             DestroySelfObject)
};

class AkWwiseVerification {
  public:
    using EventNames = std::vector<std::string>;

    // Returns a name in the form of the sound project: "__play_UI__CLICK" becomes "Play_UI_Click".
    static std::string GenerateValidEventName(std::string_view eventName);

    // Returns the events that the game's tables name, by the table's path, and logs them.
    static Engine::OrderedMap<std::string, EventNames> ParseGameWwiseConfig();
    // Returns the cells of some columns of a table, row by row, without the empty ones.
    static EventNames GetEventNamesFromConfig(const std::string& fileName, std::span<const std::string_view> columns);
};
} // namespace Game
