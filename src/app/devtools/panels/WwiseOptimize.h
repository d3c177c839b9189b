#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/ui/Gui.h"
#include <string>
#include <vector>

// A column of buttons that put load on the sound engine: they post the events of random banks, and go through the sound
// project's states, parameters and events.
class WwiseOptimize : public Engine::GuiDrawer {
  public:
    // Posts events of so many random banks. The text field says how many events in all.
    void LoadBank(int num);
    // Each takes one step of its cycle.
    void SetState();
    void SetRTPC();
    void PlayEvent();

    void Created() override;
    void DrawGui() override;

    DESCRIBE(WwiseOptimize, (Engine::GuiDrawer), LoadBank, SetState, SetRTPC, PlayEvent)

  private:
    using Names = std::vector<std::string>;

    Engine::OrderedMap<std::string, Names> dicBankToEvents;
    Names listEvent;
    std::string eventNum = "50"; // as typed
    std::size_t stateGroupIdx = 0;
    std::size_t stateStateIdx = 0;
    std::size_t rtpcIdx = 0;
    std::size_t eventIdx = 0;
};

namespace Game {
// The names of all sound events, for editing tools.
class WwiseEventsInEditor {
  public:
    // Returns, sorted, the names that contain the second word and not the first. An empty word excludes nothing.
    static const std::vector<std::string>& Get(const std::string& paramIgnore, const std::string& paramContain);
    // Forgets the names, so that the next call reads them anew.
    static void Clear();

    DESCRIBE(WwiseEventsInEditor, (), Get, Clear)
};
} // namespace Game
