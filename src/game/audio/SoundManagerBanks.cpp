/*
 * Gives back the bank references that posts have taken, and prepares events ahead of their use.
 * AddDelayUnload queues a reference with its due time, and UnloadDueBanks, called from the
 * listener's Frame, releases those at the front of the queue. UnloadAllBanks and UnloadIdleBanks
 * go round the waiting time, so they must also take the matching entries out of delayUnloads.
 * PlayPrepareEvent stands apart: it uses neither the pool nor the queue.
 */
#include "core/Logger.h"
#include "engine/reflect/Type.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/audio/AkEventToBankMapping.h"
#include "game/audio/SoundManager.h"
#include "game/audio/SoundObject.h"

using namespace Engine;
using Sound::Preparation;

namespace Game {
namespace {
bool IsWatched(std::string_view bankName) {
    return SoundManager::IsOpenMusicLog && bankName == SoundManager::MusicBank;
}

void LogPrepared(std::string_view step, std::uint32_t id, SoundResult result, int memoryPool, const Value& cookie) {
    Logger::Info("{0}:  in_bankID:{1} eLoadResult:{2} in_memPollId{3} in_Cookie:{4} time:{5}", step, id, result,
                 memoryPool, cookie, Time::Real());
}

// Prepares a bank, then one of its events, and lets go of that event again.
SoundResult PrepareInSteps(std::string_view bankName, std::uint32_t bankId, std::uint32_t eventId) {
    // The steps are chained through callbacks: the bank's completion prepares the event, and the
    // event's completion releases it. The ids are captured by value because the callbacks may run
    // after this function has returned.
    const Sound::BankCallback onEvent = [eventId](std::uint32_t id, SoundResult result, int pool, const Value& cookie) {
        LogPrepared("pEventCompleted", id, result, pool, cookie);
        SoundManager::PrepareEvent(Preparation::Release, std::array{SoundName(eventId)});
    };
    const auto onBank = [eventId, onEvent](std::uint32_t id, SoundResult result, int pool, const Value& cookie) {
        LogPrepared("pBankCompleted", id, result, pool, cookie);
        Sound::PrepareEvents(Preparation::Load, std::array{SoundName(eventId)}, onEvent, eventId);
    };
    // The result is that of the bank call; what becomes of the event shows up in the log of its
    // callback.
    return Sound::PrepareBank(Preparation::Load, bankName, onBank, bankId);
}
} // namespace

// Returns a copy, because LoadConfig may replace the map that the name lies in.
std::string SoundManager::GetBankNameFromEvent(std::string_view eventName) {
    return IsOn() && BankMap() ? std::string(event_bank_info->GetBankNameByEvent(eventName)) : "";
}

std::vector<std::string> SoundManager::GetAllEvents() {
    return IsOn() && BankMap() ? event_bank_info->GetAllEvents() : std::vector<std::string>();
}

// Works with sound switched off too, since it needs just the map. A map that can't be loaded
// counts as not knowing the event.
bool SoundManager::IsValidEvent(std::string_view eventName) {
    if (BankMap() && event_bank_info->HasEvent(eventName)) return true;
    Logger::Error("Can't Find Wwise Event:{0}", eventName);
    return false;
}

void SoundManager::LoadBank(std::string_view bankName, bool isAsync, const Callback<void()>& callOnCompleted) {
    if (!IsOn()) return;
    // A bank that is already held gets no further reference, so repeated calls don't pile them up.
    if (Sound::IsBankHeld(bankName)) {
        callOnCompleted();
    } else if (isAsync) {
        Sound::LoadBankLater(bankName,
                             [callOnCompleted](std::uint32_t, SoundResult, int, const Value&) { callOnCompleted(); });
    } else {
        Sound::LoadBank(bankName, /*decode=*/true, /*keepDecoded=*/true);
        callOnCompleted();
    }
}

bool SoundManager::IsLoadBankInBankManager(std::string_view bankName) { return Sound::IsBankHeld(bankName); }

void SoundManager::UnloadBank(std::string_view bankName, bool isStopEvent) {
    if (!IsOn()) return;
    if (isStopEvent)
        for (const auto& element : sound_object().GetBusys())
            if (element->bankName == bankName) StopPlayingID(element->playingID);

    // One reference goes, whether or not sounds were stopped. Those that the stopped sounds took
    // themselves are given back separately, when their elements are released.
    Sound::ReleaseBank(bankName);
    if (IsWatched(bankName)) Logger::Warn("SoundManager->AkBankManager.UnloadBank {0} Time={1}", bankName, Time::Now());
}

void SoundManager::UnloadAllBanks() {
    if (!IsOn()) return;

    // Releasing the elements here, and not at their end callbacks, puts their references among those given back below.
    for (const auto& element : std::vector(sound_object().GetBusys())) {
        // The loop runs over a copy of the busy list, because releasing an element may change the
        // list itself.
        StopPlayingID(element->playingID);
        sound_object().Stop(element->index);
    }
    // The exchange empties the queue, so UnloadDueBanks can't give the same references back a
    // second time.
    for (const DelayUnload& waiting : std::exchange(delayUnloads, {})) Sound::ReleaseBank(waiting.bankName);
    Sound::UnloadReleasedBanks();
}

void SoundManager::UnloadIdleBanks() {
    if (!IsOn() || !Sound::IsInitialized() || !event_bank_info) return;

    SoundObject& pool = sound_object();
    pool.removeRedundancyObject(MaxIdleSoundObjects);
    // Must come before the count below, where a stale busy element would pass for a sound that
    // still uses its bank.
    pool.RemoveInvalidBusy();

    // The names are gathered first, because erasing from dicLoadedBank while looping over it would
    // upset the loop. Banks that were loaded through LoadBank and never posted aren't in that map
    // and stay.
    std::vector<std::string> idleBanks;
    for (const auto& [bank, postTime] : dicLoadedBank)
        if (std::ranges::count(pool.GetBusys(), bank, &SoundObject::Element::bankName) == 0) idleBanks.push_back(bank);
    if (idleBanks.empty()) return;

    // Releases until no reference is left: a bank with three ended posts may still be held three
    // times.
    for (const std::string& bank : idleBanks) {
        while (Sound::IsBankHeld(bank)) Sound::ReleaseBank(bank);
        // The references behind these entries are gone now. If the entries stayed, they would
        // later take away a reference that belongs to a new post of the same bank.
        std::erase_if(delayUnloads, [&](const DelayUnload& waiting) { return waiting.bankName == bank; });
        dicLoadedBank.erase(bank);
    }
    Sound::DeliverCallbacks();
    Sound::UnloadReleasedBanks();
    Sound::DeliverCallbacks();
}

void SoundManager::AddDelayUnload(std::string_view bankName) {
    if (IsWatched(bankName)) Logger::Warn("AddDelayUnload {0} Time={1}", bankName, Time::Now());
    // The same time is added for each bank, which keeps the queue in order of due time: sounds
    // released at 100 and 130 seconds are due at 400 and 430. UnloadDueBanks relies on that order.
    delayUnloads.push_back({std::string(bankName), Time::Now() + BankLingerSeconds});
}

// Stops at the first entry that isn't due. With entries due at 400 and 430 and the time at 410, it
// releases the first and returns 20. UnloadBank leaves the queue alone, so the iterator stays
// valid until the erase.
float SoundManager::UnloadDueBanks() {
    auto next = delayUnloads.begin();
    for (; next != delayUnloads.end() && next->exacuteTime <= Time::Now(); ++next)
        UnloadBank(next->bankName, /*isStopEvent=*/false);
    delayUnloads.erase(delayUnloads.begin(), next);
    return delayUnloads.empty() ? 0 : delayUnloads.front().exacuteTime - Time::Now();
}

void SoundManager::LogDelayUnload(std::string_view bankName, bool isNullCook, std::string_view match) {
    if (!IsOpenMusicLog || bankName != match) return;
    Logger::Warn("{0} adddelayunload {1} Time={2}", isNullCook ? "CookieData = Null" : "CookieData != null", bankName,
                 Time::Now());
}

SoundResult SoundManager::PrepareBank(Preparation what, const SoundName& bank) {
    // Cancelled tells the caller that sound is off and nothing was asked of the sound engine.
    return IsOn() ? Sound::PrepareBank(what, bank) : SoundResult::Cancelled;
}

SoundResult SoundManager::PrepareEvent(Preparation what, std::span<const SoundName> events) {
    return IsOn() ? Sound::PrepareEvents(what, events) : SoundResult::Cancelled;
}

SoundResult SoundManager::UnprepareEvent(std::string_view eventName) {
    return PrepareEvent(Preparation::Release, std::array{SoundName(eventName)});
}

SoundResult SoundManager::ClearPreparedEvents() {
    return IsOn() ? Sound::ReleasePreparedEvents() : SoundResult::Cancelled;
}

SoundManager::PlayingId SoundManager::PlayPrepareEvent(std::string_view eventName, ObjectPtr postGO) {
    if (!IsOn()) return 0;
    const std::string bankName = GetBankNameFromEvent(eventName);
    if (bankName.empty()) {
        Logger::Error("PlayPrepareEvent fail: eventName={0}", eventName);
        return 0;
    }

    // The map is sure to be there, since a bank name was found in it.
    const std::uint32_t eventId = event_bank_info->GetEventID(eventName);
    const std::uint32_t bankId = event_bank_info->GetBankID(bankName);
    if (!postGO) postGO = Scene::New("PrepareMusic");
    const SoundResult bankResult = PrepareInSteps(bankName, bankId, eventId);

    const auto onEnd = [](std::uint32_t, const Value& name) { Logger::Info("PlayPrepareCallBack {0}", name); };
    // The event's name travels along as the cookie, so that onEnd can log it. OnSoundEnded isn't
    // used here, because this sound has no pool element to release.
    const PlayingId playingId = Sound::Post(eventName, postGO, onEnd, eventName);
    Logger::Info("PlayPrepareEvent retBank:{0} bankID:{1} retEvent:{2}  eventID:{3} playingID:{4} time:{5}", bankResult,
                 bankId, SoundResult::Cancelled, eventId, playingId, Time::Real());
    return playingId;
}
} // namespace Game
