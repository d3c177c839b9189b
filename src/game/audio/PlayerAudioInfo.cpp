/*
 * Holds the lines by situation and decides whether one may be said now. Init parses the rows and
 * groups them into one StateInfo for each situation. CanTriggerRandom checks the chance and the
 * situation's cooldown, TriggerAudio records a line as said, and GetAudioPath builds the event's
 * name and can start the girl's own silence. The cooldowns all compare stored times with the game
 * clock.
 */
#include "game/audio/PlayerAudioInfo.h"
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include <algorithm>
#include <random>

REGISTER(Game::PlayerAudioInfo)

namespace Game {
static Engine::OrderedMap<int, std::shared_ptr<PlayerAudioInfo::StateInfo>> states;

void PlayerAudioInfo::Init(const std::vector<Row>& rows) {
    Clear();
    for (const Row& row : rows) {
        Engine::Log::Guard("PlayerAudioInfoList", [&] {
            row->ParseTriggerProb();
            row->ParseOverrideAudioPath();
        });
        auto& state = states[row->State];
        if (!state) state = std::make_shared<StateInfo>();
        state->infos.push_back(row);
    }
}

void PlayerAudioInfo::Clear() { states.clear(); }

float PlayerAudioInfo::Draw() {
    constexpr unsigned Steps = 1 << 16;
    static std::mt19937 generator;
    // The largest result is 65535 / 65536, which a float holds exactly, so rounding can't turn it
    // into 1.
    return static_cast<float>(generator() % Steps) / Steps;
}

// The last chance that is listed, for whatever team size, is also the default.
void PlayerAudioInfo::ParseTriggerProb() {
    chances.clear();
    // For example, [50] and [3, 80] give a team of three 80 and, as the later entry, make 80 the
    // default too. A second entry for three is logged and changes nothing.
    for (const std::vector<int>& chance : TriggerProbability) {
        if (chance.empty()) continue;
        if (chance.size() == 1)
            defaultChance = chance[0];
        else if (chances.try_emplace(chance[0], chance[1]).second)
            defaultChance = chance[1];
        else
            Logger::Error("TriggerProbs state:{0}", State);
    }
}

void PlayerAudioInfo::ParseOverrideAudioPath() {
    own.clear();
    for (std::size_t i = 0; i + 1 < OverrideAudioPaths.size(); i += 2)
        own[Engine::Text::To<int>(OverrideAudioPaths[i])] = OverrideAudioPaths[i + 1];
}

std::shared_ptr<PlayerAudioInfo::StateInfo> PlayerAudioInfo::GetPlayerAudioInfos(int curState) {
    return states.Get(curState);
}

std::vector<std::string> PlayerAudioInfo::GetAudioList(int state, int girlId) {
    std::vector<std::string> list;
    if (const auto lines = GetPlayerAudioInfos(state))
        for (const Row& line : lines->Info()) list.push_back(line->GetAudioPath(girlId, /*isSetCD=*/false));
    return list;
}

bool PlayerAudioInfo::Triggered() const { return triggered && Engine::Time::Now() - lastTime <= StateLoopInterval; }

std::string PlayerAudioInfo::GetAudioPath(int girlIdx, bool isSetCD) {
    const float now = Engine::Time::Now();
    if (silentTill.Get(girlIdx, now) > now) return "";
    if (isSetCD && AudioCD > 0) silentTill[girlIdx] = now + AudioCD;
    return Engine::Text::Format("Play_Vo_Girl{0:D2}_{1}", girlIdx, own.Get(girlIdx, AudioPath));
}

bool PlayerAudioInfo::StateInfo::CanTriggerRandom(float paramRandomTrigger, int playerNum) const {
    const auto withChances = std::ranges::find_if(infos, [](const Row& row) { return !row->chances.empty(); });
    // There is a first row, since Init creates a StateInfo only to add a row to it. It supplies
    // the default chance and the cooldown for the whole situation.
    const int usual = infos[0]->defaultChance;
    const int chance = withChances == infos.end() ? usual : (*withChances)->chances.Get(playerNum, usual);
    if (chance < paramRandomTrigger) return false;
    return triggerTime <= 0 || Engine::Time::Now() >= triggerTime + infos[0]->TriggerCD;
}

void PlayerAudioInfo::StateInfo::TriggerAudio(PlayerAudioInfo& info) {
    info.lastTime = triggerTime = Engine::Time::Now();
    if (infos.size() == 1) return;

    // The line that completes a round stays marked, so that it isn't said twice in a row.
    if (triggerNum + 1 == std::ssize(infos)) ResetTriggerData();
    // With lines A, B and C, saying C finds triggerNum at 2, clears all marks and leaves only C
    // marked with a count of 1. A and B are then free again.
    ++triggerNum;
    info.triggered = true;
}

void PlayerAudioInfo::StateInfo::ResetTriggerData() {
    triggerNum = 0;
    for (const Row& row : infos) row->triggered = false;
}
} // namespace Game
