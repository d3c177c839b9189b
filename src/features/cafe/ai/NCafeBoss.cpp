/*
 * Makes the boss speak at random intervals for as long as he lives. A timer runs one remark and
 * then sets itself again with a newly drawn pause, until the think loop lets go of him. A remark
 * is an event sent to his state machine: a special one if the state of the cafe calls for it,
 * otherwise a random one, and that only at home.
 */
#include "features/cafe/ai/NCafeBoss.h"
#include "core/events/Timer.h"
#include "engine/machine/StateMachine.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "game/net/ServerStatus.h"

using namespace Engine;

namespace Game {
REGISTER(NCafeBoss)

namespace {
constexpr int BossId = 100;

// Seconds between two remarks.
constexpr int MinSilenceSeconds = 5;
constexpr int MaxSilenceSeconds = 14;
} // namespace

void NCafeBoss::Init() {
    SetUp();
    Id = BossId;
    SetRealArea(NCafeAreaType::Cafe);
    StarThink();
    NCafeManager::Ai->AddAiObject(this, /*doAi=*/true);
}

void NCafeBoss::StarThink() {
    // Deleting the old timer first keeps a second call from starting a second chain of remarks.
    Timer::Delete(ThinkTimer);
    const auto seconds = static_cast<float>(Random::Int(MinSilenceSeconds, MaxSilenceSeconds + 1));
    ThinkTimer = Timer::Add(seconds, {this, [this] {
                                          // This timer has fired, so its number is forgotten
                                          // before StarThink would delete it.
                                          ThinkTimer = 0;
                                          Log::Guard("NCafeBoss.Thinking", [this] { Thinking(); });
                                          StarThink();
                                      }});
}

void NCafeBoss::OnObjectDestroy() { Timer::Delete(std::exchange(ThinkTimer, 0)); }

void NCafeBoss::Thinking() {
    if (!Machine()) return;
    const std::string remark = SpecialRemark();
    if (!remark.empty()) {
        // The value is set before the event, so the state that the event starts can already read
        // it.
        Machine()->Set("SpecialSpeakValue", remark);
        SendEvent("SpecialSpeak");
    } else if (NCafeManager::Data->IsInSelfCafe()) {
        SendEvent("RandomSpeak");
    }
}

// The first matching case wins. With 4 seats in the area but none counted by GetSeatCount it gives
// "SeatUnreach", and coffee isn't looked at until there are seats.
std::string NCafeBoss::SpecialRemark() {
    const auto& data = NCafeManager::Data;
    if (!data->IsInSelfCafe()) {
        const std::uint32_t since = data->EntrustTime();
        const bool hasTask =
            since != 0 && ServerStatus::Timestamp() < std::uint64_t{since} + NCafeManager::TaskTimeLimit;
        return hasTask ? "VisitTask" : "";
    }
    if (data->GetSeatCount() == 0) return data->CalcAreaSeatCount() == 0 ? "NoGuestSeat" : "SeatUnreach";
    return data->GetCoffeeCount() <= 0 ? "NoCoffee" : "";
}
} // namespace Game
