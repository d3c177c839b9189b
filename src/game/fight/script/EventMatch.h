#pragma once
#include "engine/machine/Action.h"
#include <vector>

// A character that an EventMatch requires.
struct GirlMatch {
    std::uint32_t girlid = 0;
    bool isMatch = false;
    int girlIndex = 0; // where the caller has found her
};

// An event with its weight, which may be chosen when certain characters are all present.
class EventMatch {
  public:
    Engine::MachineEvent eventid;
    std::uint32_t rate = 0;
    std::vector<GirlMatch> matches;

    EventMatch(Engine::MachineEvent event, std::string_view text) { SetValue(std::move(event), text); }

    // Reads the weight and the characters from "30,1001,1002". A character that is no number is logged and left out.
    void SetValue(Engine::MachineEvent event, std::string_view text);
    // Notes that this character is present, at `index` of the caller's list.
    void SetGirlID(std::uint32_t id, int index);
    bool isMatch() const;
    void ClearMatch();
};
