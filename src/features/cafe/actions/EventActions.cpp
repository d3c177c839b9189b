// What actors do together, and what they do next.
#include "core/Logger.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "features/cafe/actions/NCafeFSMS_Base.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/fight/script/EventMatch.h"
#include <algorithm>

using namespace Engine;
using namespace Game;

// Lets the player's first listed girl do something towards each of the others.
class NCafeFSMS_LanchEvent final : public NCafeFSMS_Instant {
  public:
    std::vector<Bindable<int>> girlid;
    Bindable<std::string> state; // the action

    DESCRIBE(NCafeFSMS_LanchEvent, (NCafeFSMS_Instant), girlid, state)

  private:
    void Run() override {
        std::vector<std::uint32_t> guids;
        for (const auto& id : girlid) {
            const auto girl = NCafeManager::Character->GetGirl(NCafeDataController::RoleId(), id.Get());
            if (!girl) {
                Logger::Error("Girl ID对应的girl不存在");
                return;
            }
            guids.push_back(girl->Guid);
        }
        for (std::size_t i = 1; i < guids.size(); ++i)
            NCafeManager::Ai->LaunchEvent(guids.front(), guids[i], state.Get(), NCafeEvent::ByLauncher);
    }
};

// Chooses something to do for several girls. `rateRangeGirls` has a text for each event: its weight, and the ids of the
// girls that it needs, as in "30,1,4". They must be free, near each other, and this girl one of them.
class NCafeFSMS_MatchRoles final : public NCafeFSMS_Instant {
  public:
    MachineEvent noMatchEvent;
    MachineEvent RecoveryState;  // becomes her last state, to which she returns afterwards
    Bindable<int> distance = 15; // cells
    std::vector<MachineEvent> events;
    std::vector<Bindable<std::string>> rateRangeGirls;

    DESCRIBE(NCafeFSMS_MatchRoles, (NCafeFSMS_Instant), noMatchEvent, RecoveryState, distance, events, rateRangeGirls)

  private:
    using Girls = NCafeAIController::Actors;

    void Run() override {
        const Girls free = NCafeManager::Ai->GetUnBusyCharacters(Character->RealArea(), NCafeAIType::CafeGirl);
        std::vector<EventMatch> choices;
        std::vector<int> rates;
        for (std::size_t i = 0; i < std::min(events.size(), rateRangeGirls.size()); ++i) {
            EventMatch match(events[i], rateRangeGirls[i].Get());
            for (std::size_t slot = 0; slot < free.size(); ++slot)
                match.SetGirlID(static_cast<std::uint32_t>(free[slot]->Id), static_cast<int>(slot));
            if (!match.isMatch() || !IsTogether(match, free)) continue;
            rates.push_back(static_cast<int>(match.rate));
            choices.push_back(std::move(match));
        }
        if (choices.empty()) {
            Send(noMatchEvent);
            return;
        }

        const int drawn = NCafeUtilsController::DrawByWeight(rates);
        if (drawn < 0 && choices.size() > 1) Logger::Error("No range is Chosed, please check it carefully");
        Character->LastState = RecoveryState.name;
        Send(choices[static_cast<std::size_t>(std::max(drawn, 0))].eventid);
    }

    bool IsTogether(const EventMatch& match, const Girls& free) const {
        const float most = NCafeManager::Settings->CellWidth() * static_cast<float>(distance.Get());
        const auto girlOf = [&](const GirlMatch& girl) { return free[static_cast<std::size_t>(girl.girlIndex)]; };
        bool isOneOfThem = false;
        for (const GirlMatch& one : match.matches) {
            if (girlOf(one)->Guid == Character->Guid) isOneOfThem = true;
            for (const GirlMatch& other : match.matches)
                if (Distance(girlOf(one)->Object()->Position(), girlOf(other)->Object()->Position()) > most)
                    return false;
        }
        return isOneOfThem;
    }
};

// Draws whether a girl wanders or cleans next, and hands her back to the think loop.
class NCafeFSMS_BeforeDoSomething final : public NCafeFSMS_Instant {
  public:
    std::vector<MachineEvent> events; // "RandomMove" and "CleanWall"; only their names count
    std::vector<Bindable<int>> eventRates;

    DESCRIBE(NCafeFSMS_BeforeDoSomething, (NCafeFSMS_Instant), events, eventRates)

  private:
    void Run() override {
        const int drawn = DrawCafeWeight(eventRates);
        const bool isChosen = drawn >= 0 && drawn < static_cast<int>(events.size());
        const MachineEvent chosen = isChosen ? events[static_cast<std::size_t>(drawn)] : MachineEvent();
        if (!chosen) Logger::Error("NCafeFSMS_BeforeDoSomething参数错误");
        Character->SetState(chosen.name == "CleanWall" ? "S_CleanWall" : "S_RandomMove");
        Character->AiThink();
    }
};

REGISTER(NCafeFSMS_LanchEvent, NCafeFSMS_MatchRoles, NCafeFSMS_BeforeDoSomething)
