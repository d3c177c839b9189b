/*
 * Keeps the settings that decide how girls react, and passes them to the loaded models. Levels and
 * HX flags exist once for everybody and once for single girls; a setter stores the value and then
 * UpdateState writes the resulting values into every loaded model. The notices end in the same
 * setters. Voices go through a queue in the model: PlayAudioById adds a line, and PlayGirlAudio
 * takes lines out and turns to hints of the main screen when no queued line can be played.
 */
#include "engine/live2d/Live2DControllers.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/views/Live2DCardGyroscope.h"
#include "game/account/social/EmailManager.h"
#include "game/audio/Audio.h"
#include "game/audio/PlayerAudioState.h"
#include "game/config/settings/Localization.h"
#include "game/ui/dialogs/UI_Guide.h"
#include "protocol/gsproto/Girls.h"

using namespace Engine;

namespace Game {
// What the server allows

int Live2DMgr::GetGirlEnableLevel(int girlId) { return EnableLevelGirl.Get(girlId, EnableLevel); }

// A girl's own entry wins over the common value, even when it is false. A later SetHX therefore
// doesn't change girls who have an entry.
bool Live2DMgr::GetGirlHX(int girlId) { return IsHXGirls.Get(girlId, IsHX); }

void Live2DMgr::UpdateState() {
    // Works out both values anew for each model, so it gives the same result whichever setter was
    // called. UpdateHXStatus comes after the fields it may depend on.
    ForEachLoaded([](const Girl& girl) {
        Live2DModel& model = *girl->Model();
        model.enableLevel = GetGirlEnableLevel(model.girl);
        model.isHX = GetGirlHX(model.girl);
        model.UpdateHXStatus();
    });
}

void Live2DMgr::SetEnableLevel(int level) {
    EnableLevel = level;
    UpdateState();
}

void Live2DMgr::SetGirlEnableLevel(int girl, int level) {
    constexpr int MinOwnLevel = -10;
    // With -11 the girl's entry is erased and she follows EnableLevel again; -10 is still stored
    // as a level of her own.
    if (level < MinOwnLevel)
        EnableLevelGirl.erase(girl);
    else
        EnableLevelGirl[girl] = level;
    UpdateState();
}

void Live2DMgr::SetHX(bool value) {
    IsHX = value;
    UpdateState();
}

void Live2DMgr::SetGirlHX(int girl, bool value) {
    IsHXGirls[girl] = value;
    UpdateState();
}

// In one language, only packages with the enciphered content follow the server's notices.
static bool FollowsNotices() { return Live2DMgr::IsEncrypt || Localization::GetLang() != LangType::zh_CN; }

void Live2DMgr::NoticeLive2dEnableLevel(std::uint16_t, const gsproto::NoticeLive2dEnableLevel& message) {
    if (FollowsNotices()) SetEnableLevel(message.level());
}

void Live2DMgr::NoticeLive2dHX(std::uint16_t, const gsproto::NoticeLive2dHX& message) {
    if (FollowsNotices()) SetHX(message.active());
}

void Live2DMgr::NoticeLive2dEnableLevelGirls(std::uint16_t, const gsproto::NoticeGirlEnableLevel& message) {
    if (FollowsNotices()) SetGirlEnableLevel(message.girlId(), message.level());
}

void Live2DMgr::NoticeLive2dHXGirls(std::uint16_t, const gsproto::NoticeGirlHX& message) {
    if (FollowsNotices()) SetGirlHX(message.girlId(), message.enable());
}

// What the scripts set

void Live2DMgr::SetGirlMood(int girlId, int suitId, int mood) {
    const Girl girl = GetGirl(girlId, suitId);
    if (!girl) return;
    // The mood is kept for a hidden girl too, but her motions are left alone. A shown girl has her
    // stand motions reset and her idle state set again, so that the change takes effect now.
    girl->Mood = mood;
    if (!girl->activeSelf()) return;
    girl->Model()->ResetStandMotions();
    girl->SetIdelType(/*active=*/true, "");
}

void Live2DMgr::SetWind(Vec2 wind) { Live2DPhysicsController::wind = {wind.x, wind.y, 0}; }

void Live2DMgr::SetIsMain(bool value) {
    // Both times start again on every call, even if the value stays the same. The marks of hints
    // already given are kept.
    isMain = value;
    mainStayTime = 0;
    lastPlayLoopAudioTime = 0;
}

static Ref<Live2DCardGyroscope> GyroscopeOf(const std::string& name) {
    const auto object = Scene::Find(name);
    return object ? object->Get<Live2DCardGyroscope>() : nullptr;
}

void Live2DMgr::ClearGyroscopeGroup(const std::string& name) {
    if (const auto gyroscope = GyroscopeOf(name)) gyroscope->ClearGroup();
}

void Live2DMgr::AddGyroscopeGroup(const std::string& name, const std::string& path, float value) {
    if (const auto gyroscope = GyroscopeOf(name)) gyroscope->AddGroup(path, value);
}

// Voices

bool Live2DMgr::PlayAudio(emPlayerAudioState state, int girlIdx, bool moment) {
    return PlayAudioById(static_cast<int>(state), girlIdx, moment);
}

bool Live2DMgr::PlayAudioById(int state, int girlIdx, bool moment) {
    // While a comic plays, nobody is looked up: the call returns false and the line isn't queued.
    const Girl girl = Comics::IsPlaying() ? nullptr : GetFirstActiveGirl(girlIdx);
    if (!girl) return false;
    Live2DModel& model = *girl->Model();
    // An immediate line throws away those still waiting, so it is the next one to be taken;
    // otherwise the new line goes to the end.
    if (moment) model.lstAudio.clear();
    model.lstAudio.push_back({state, Live2DModel::AudioType::Event, 0});
    model.TryPlayAudio(moment);
    return true;
}

// In two languages, one suit gives no hints.
static bool MayHint(const Live2DModel& model) {
    constexpr int silentSuit = 8002;
    const LangType language = Localization::GetLang();
    const bool isSilentLanguage = language == LangType::zh_CN || language == LangType::ja_JP;
    const bool isSilentGirl = (model.girl == 9 || model.girl == 3) && model.suit == silentSuit;
    // Both conditions must hold: girl 3 in suit 8002 is silent under ja_JP, but she may hint in
    // another suit or another language.
    return !(isSilentLanguage && isSilentGirl);
}

// Returns the hint that is due and hasn't been given yet, and marks it as given.
static std::optional<emPlayerAudioState> TakeHint() {
    // The mark is set last and only if the hint is due, so a hint that isn't due yet can still
    // come later. As the calls below return at the first success, one call marks one hint at most:
    // mail goes before the random event, and that before the phone.
    const auto take = [](bool& isGiven, const auto& isDue) { return !isGiven && isDue() && (isGiven = true); };
    if (take(Live2DMgr::IsPlayMailHintAudio, [] { return EmailManager::CheckUnReadMail(); }))
        return emPlayerAudioState::XinYouJian;
    if (take(Live2DMgr::IsPlayRandomEventHintAudio, [] { return Live2DMgr::HasRandomEventCafe; }))
        return emPlayerAudioState::KaFeiGuanShiJian;
    if (take(Live2DMgr::IsPlayPhoneHintAudio, [] { return Live2DMgr::HasPhoneMsg; }))
        return emPlayerAudioState::SiXinTiXing;
    return std::nullopt;
}

Live2DModel::AudioInfo Live2DMgr::PlayGirlAudio(const Ref<Live2DModel>& model) {
    // During a forced guide the queue isn't touched, so its lines are still there afterwards.
    if (!model || UI_Guide::IsInForceGuide()) return {};
    while (!model->lstAudio.empty()) {
        // Copied before pop_front, which destroys the element at the front. A line whose playback
        // returns 0 is dropped and the next one is tried.
        Live2DModel::AudioInfo line = model->lstAudio.front();
        model->lstAudio.pop_front();
        line.id = Audio::PlayAudioFormPlayer(static_cast<emPlayerAudioState>(line.stateId), {}, model->girl, 1);
        if (line.id != 0) return line;
    }

    constexpr float secondsBeforeHints = 2;
    // These tests stand before TakeHint because that marks the hint as given; asking too early
    // would use it up unheard. An aliveTime of exactly 2 is still too early.
    if (model->aliveTime <= secondsBeforeHints || !isMain || !MayHint(*model)) return {};
    const auto hint = TakeHint();
    if (!hint) return {};
    lastPlayLoopAudioTime = Time::Real();
    // The state is 0 here, as hints don't come from the queue; the type Loop tells them from Event
    // lines.
    return {0, Live2DModel::AudioType::Loop, Audio::PlayAudioFormPlayer(*hint, {}, model->girl)};
}
} // namespace Game
