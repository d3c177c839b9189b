/*
 * Decides which motion she plays, when it starts and what she says meanwhile. Requests such as
 * Play only fill nextMotions and set needToNext; UpdateMotion later takes the front entry, once
 * the present clip has reached its end or may be cut, and StartMotion passes it to the animators,
 * skeletons and effects. When the queue runs dry, Refill draws on idle, whose sequences may nest
 * two levels deep. A voice, known by a non-zero audioInfo.id, keeps her standing and holds back
 * the refill. Play refuses each request until LoadAnimatorController has set
 * animatorControllerLoaded.
 */
#include "core/Logger.h"
#include "engine/input/Input.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/time/Time.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/effects/Live2DEffectBase.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/L2DAnimator.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DLoader.h"
#include "features/live2d/model/Live2DLookAt.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "features/live2d/views/ShowConcertModel.h"
#include "features/live2d/views/UI_VoiceBubble.h"
#include "game/audio/Audio.h"
#include <cmath>

using namespace Engine;

namespace Game {
using Live2D::NextMotionCfg;
using Live2D::NextMotionType;

namespace {
constexpr float DefaultFadeSeconds = 0.3f;
// Counted in real time from lastPlayTime, which TakeNextMotion sets.
constexpr float MinSecondsBetweenMotions = 0.3f;
constexpr float MaxLostSeconds = 1;       // in which the animator may play something else than it should
constexpr float EndlessPlaySeconds = 999; // for a part of a motion that has no end
constexpr std::string_view sequencePrefix = "girl";
} // namespace

struct Live2DModel::Playing {
    L2DAnimator::L2DAnimatorStateInfo state;
    bool isCurrent = false; // it is curMotion
    float passes = 0;
    float share = 0; // of the present pass
};

// Without animators the snapshot stays empty and isCurrent false, which callers read as "not
// playing curMotion".
Live2DModel::Playing Live2DModel::NowPlaying() const {
    Playing playing;
    if (!animators) return playing;
    playing.state = animators->GetCurrentAnimatorStateInfo(0);
    playing.isCurrent = curMotion && playing.state.IsName(curMotion->motion);
    playing.passes = playing.state.normalizedTime();
    playing.share = playing.passes - std::trunc(playing.passes);
    return playing;
}

// The order matters: the voice is followed first, then a clip with its own end may stop, and only
// after that do effects, clothes and the next motion get their turn.
void Live2DModel::UpdateMotion() {
    aliveTime += Time::Delta();
    const bool isVoicePlaying = audioInfo.id != 0 && Audio::IsPlaying(audioInfo.id);
    if (!Comics::IsPlaying()) FollowVoice(isVoicePlaying);

    const Playing playing = NowPlaying();
    // __endPlayTime is in seconds and the share is not, hence the product with the length: a clip
    // of 4 seconds with an end of 3 stops once its share passes 0.75. The early return also keeps
    // a next motion from starting in that update.
    const bool hasOwnEnd = playing.isCurrent && motionStop.IsFor(curMotion) && motionStop.__endPlayTime > 0;
    if (hasOwnEnd && motionStop.__endPlayTime < playing.state.length() * playing.share) {
        motionStop.Stop();
        return;
    }
    if (motionStop.isHolding) motionStop.Continue();
    // Effects get 0 while the animator shows some other clip, since its share says nothing about
    // curMotion.
    ForeachEffect([&](Live2DEffectBase& effect) { effect.NotifyPlayTime(playing.isCurrent ? playing.share : 0); });
    UpdateClothMeshInfo();
    UpdateClothBoneInfo();

    const bool isTooSoon = Time::Real() - lastPlayTime < MinSecondsBetweenMotions;
    if (!isTooSoon && animators && animators->enabled()) TakeNextMotion(playing, isVoicePlaying);
}

// Her mouth moves and her bubble stays for as long as she speaks.
void Live2DModel::FollowVoice(bool isVoicePlaying) {
    const auto facade = Interface.lock();
    if (!facade) return;
    facade->SetEnabledAutoMouthInput(isVoicePlaying);
    if (audioInfo.id != 0 && !isVoicePlaying && facade->HideBubbleWhenSoundPlayEnd) UI_VoiceBubble::Hide(Self());
}

// Starts the motion that comes next, if the present one lets it.
void Live2DModel::TakeNextMotion(const Playing& playing, bool isVoicePlaying) {
    // The limit is compared with passes, so it is a part of a pass and not a number of seconds.
    const float limit = Live2DMgr::GetMotionLimitTime(playing.state.length());
    // A slow frame may step over the end, so a pass that has ended meanwhile counts as well.
    const bool isReached = playing.isCurrent && playing.passes >= nextEnd + limit;
    // This is a copy, because ChooseNext may put a stand in its place while the queue still holds
    // the entry that was due.
    NextMotionCfg next = nextMotions.empty() ? NextMotionCfg() : nextMotions.front();
    if (!MayStartNext(next, playing, isReached)) return;

    lastPlayTime = Time::Real();
    // Sets the pass whose end counts next, so that one end is not taken twice. With a limit of
    // 0.9, starting at 0.95 passes gives 1, and the next end is due at 1.9; at 2.3 passes it gives
    // 2, due at 2.9. A cut at 0.5 gives 0.
    nextEnd = playing.isCurrent ? std::max(0.0, std::floor(double{playing.passes} - limit) + 1) : 0;
    ChooseNext(next, isVoicePlaying, isReached);

    const MotionPtr previous = curMotion;
    if (next.motion) StartMotion(next, playing, isReached);
    needToNext = false;
    // The due entry is used up even if a stand was played in its place. Refill comes after this,
    // or its new entry could be the one removed.
    if (!nextMotions.empty()) nextMotions.pop_front();
    if (nextMotions.empty() && !(l2dEvent && l2dEvent->IsTouching())) Refill();
    // Told last, when curMotion and the queue are settled: a motion that a listener asks for here
    // is not popped above.
    if (!previous) return;
    if (const auto facade = Interface.lock()) facade->eventMotionEnd(previous->motion);
}

// With no curMotion anything may start. If the animator shows another clip, it first gets
// MaxLostSeconds to arrive, which covers a fade. Otherwise the end must be reached, or a request
// must be waiting for a different motion while the present one allows a break; asking for the same
// motion again does not cut it short.
bool Live2DModel::MayStartNext(const NextMotionCfg& next, const Playing& playing, bool isReached) const {
    if (!curMotion) return true;
    if (!playing.isCurrent) return Time::Real() - lastPlayTime > MaxLostSeconds;
    return isReached || (needToNext && next.motion != curMotion && !curMotion->dontBreak);
}

// Replaces the entry that is due where she must stand, and lets her speak while she does.
void Live2DModel::ChooseNext(NextMotionCfg& next, bool isVoicePlaying, bool isReached) {
    // While she speaks, a clip that reaches its end is followed by the stand, whereas a request
    // that cuts in keeps its motion. Once the voice is over its id is cleared, and the return
    // leaves the next line to a later call.
    if (audioInfo.id != 0) {
        if (isVoicePlaying && isReached) next = StandEntry();
        if (!isVoicePlaying) SetVoice({});
        return;
    }

    // A finger that has just left a button may have called for this motion.
    const bool isLookingAt = l2dLookAt && l2dLookAt->IsLookAt() && Input::PointerHeld();
    const bool isTouching = l2dEvent && l2dEvent->IsTouching();
    // An empty queue means standing, except during a touch: then no motion is put in, and
    // TakeNextMotion starts none.
    if (isLookingAt || (!next.motion && !isTouching)) {
        next = StandEntry();
        return;
    }
    // Only a stand that came through the queue as a loop lets her speak; the stands put in above
    // return before this.
    const bool isStandLoop = next.type == NextMotionType::Loop && next.motion->name.find("stand") != std::string::npos;
    if (isStandLoop && !Comics::IsPlaying()) SpeakNext();
}

// Passes the motion to the animators or skeletons and makes it curMotion. Effects end while
// curMotion is still the old one and begin after the new clip was started.
void Live2DModel::StartMotion(const NextMotionCfg& next, const Playing& playing, bool isReached) {
    const std::string& clip = next.motion->motion;
    const float start = motionStop.IsFor(next.motion) ? motionStop.__beginPlayTime : 0;
    const bool isSame = next.motion == curMotion;
    // Two cases go without a fade: the same motion again, and a clip starting with 'M' that has
    // reached its end, unless the next one begins part of the way in.
    const bool cuts = isSame || (curMotion && curMotion->motion.starts_with('M') && isReached && start == 0);

    ForeachEffect([](Live2DEffectBase& effect) { effect.EndPlay(); });
    const auto onAnimator = [&](const Ref<Animator>& animator) {
        if (!cuts)
            animator->FadeSeconds(clip, next.fadeTime, Animator::AnyLayer, start > 0 ? start : Animator::NoStart);
        else if (start > 0)
            animator->PlaySeconds(clip, 0, start);
        else if (isSame && !playing.state.loops())
            animator->Play(clip, 0, 0);
        else
            animator->Play(clip);
    };
    const auto onSkeleton = [&](const Ref<Skeleton2D>& skeleton) {
        if (!cuts && curMotion) skeleton->SetFade(curMotion->motion, clip, next.fadeTime);
        skeleton->SetCurrent(clip);
    };
    ForeachAnimator(onAnimator, onSkeleton);
    if (print)
        Logger::Info(cuts ? "play: {0} {1} {2} {3}" : "cross fade: {0} {1} {2} {3}", clip, playing.share,
                     Live2DMgr::GetMotionLimitTime(playing.state.length()), playing.state.length());

    // A looping clip that follows itself goes on counting passes, so the value from TakeNextMotion
    // must stay. Anything else counts from 0 again.
    if (!isSame || !playing.state.loops()) nextEnd = 0;
    // For a motion that is not meant for this suit, effects still hear of the start but get no
    // entry.
    const bool isForSuit = next.motion->ContainSuit(suit);
    ForeachEffect([&](Live2DEffectBase& effect) { effect.BeginPlay(isForSuit ? std::optional(next) : std::nullopt); });
    curMotion = next.motion;
    // A start and end time belong to one motion and must not outlive it.
    if (!motionStop.IsFor(curMotion)) motionStop.Release();
}

// Adds at most one entry, and none while a finger holds her, looping is disabled or a voice is
// set. A plain clip is queued as it is; a sequence opens the second level, which queues its own
// first clip. A sequence found inside the second level is reported and stepped over, and one that
// cannot start is skipped.
void Live2DModel::Refill() {
    if ((Input::PointerHeld() && isTouchable) || disableLoop || audioInfo.id != 0) return;

    const std::string due = idle.Due();
    if (due.empty()) return;
    if (!Live2DConfig::IsSequence(due)) {
        Queue(NextMotionType::Loop, due);
        idle.Advance();
    } else if (idle.IsInSecond()) {
        idle.ReportTooDeep(due);
        idle.Advance();
    } else if (!StartSecondSequence(due)) {
        idle.Skip();
    }
}

void Live2DModel::Queue(NextMotionType type, const std::string& motion) {
    nextMotions.push_back({type, GetMotionCfg(motion), DefaultFadeSeconds});
}

// Never returns null: a name without a row gets a plain MotionCfg. The same name yields the same
// object until ReloadSetting clears the cache, and comparisons such as next.motion == curMotion
// rely on that.
Live2DModel::MotionPtr Live2DModel::GetMotionCfg(const std::string& motion) {
    MotionPtr& known = motions[motion];
    if (!known) known = Live2DConfig::GetMotionCfg(girl, suit, motion);
    if (!known) known = std::make_shared<Live2D::MotionCfg>(motion);
    return known;
}

// Girl 5 usually stands in "Mgirl05_stand". If the loaded clips lack it, one that begins with that
// name is taken; with no clips loaded yet, the usual name is returned unchecked.
std::string Live2DModel::GetStandMotion() const {
    const std::string usual = Text::Format("Mgirl{0:D2}_stand", girl);
    if (allMotions.empty() || std::ranges::find(allMotions, usual) != allMotions.end()) return usual;
    const auto similar = std::ranges::find_if(allMotions, [&](const auto& clip) { return clip.starts_with(usual); });
    return similar == allMotions.end() ? usual : *similar;
}

void Live2DModel::SetStandMotion(const std::string& motion) {
    standMotion = GetMotionCfg(motion.empty() ? GetStandMotion() : motion);
}

bool Live2DModel::IsRolling() const {
    const auto facade = Interface.lock();
    return facade && facade->bRolling();
}

// While rolling, the usual stand with an "R" behind it replaces whatever SetStandMotion chose.
Live2DModel::MotionPtr Live2DModel::CurrentStand() {
    return IsRolling() ? GetMotionCfg(GetStandMotion() + "R") : standMotion;
}

NextMotionCfg Live2DModel::StandEntry(NextMotionType type) { return {type, CurrentStand(), DefaultFadeSeconds}; }

void Live2DModel::ClearNext() {
    nextMotions.clear();
    nextMotions.push_back(StandEntry(NextMotionType::Loop));
}

// Starts the stand directly as well as through the queue, because Play may refuse, for instance
// while a test controller is in use. Effects are told by hand, since StartMotion is not involved
// in the direct start.
void Live2DModel::ResetStandMotions() {
    standMotion = curMotion = GetMotionCfg(GetStandMotion());
    // The suit's own row of the same clip may have effects of its own.
    for (const auto& row : Live2DConfig::GetMotionCfgs(girl, suit)) {
        if (row->motion != curMotion->motion) continue;
        standMotion = row;
        break;
    }
    ForeachAnimator([&](const Ref<Animator>& animator) { animator->Play(standMotion->motion); },
                    [&](const Ref<Skeleton2D>& skeleton) { skeleton->SetCurrent(standMotion->motion); });
    Play(standMotion->motion, DefaultFadeSeconds);
    const NextMotionCfg entry{NextMotionType::Normal, standMotion, DefaultFadeSeconds};
    ForeachEffect([&](Live2DEffectBase& effect) { effect.BeginPlay(entry); });
}

// True means queued, not started; TakeNextMotion starts it in a later update. A model that is
// still loading, a motion with dontBreak or an unknown clip makes it refuse, and her voice then
// goes on. The sub model gets its own motion before these checks, so it plays even when this one
// refuses.
bool Live2DModel::Play(const std::string& motion, float fadeTime) {
    const MotionPtr cfg = GetMotionCfg(motion);
    const auto facade = Interface.lock();
    if (facade && facade->subModel && !cfg->SubMotion.empty()) facade->subModel->Play(cfg->SubMotion);

    if (motion.empty() || !animatorControllerLoaded || (curMotion && curMotion->dontBreak)) return false;
    // The row's clip is looked up and not the name asked for, as the two may differ.
    if (!allMotions.contains(cfg->motion)) {
        Logger::Error("can not find motion: {0} in {1}", motion, Name());
        return false;
    }
    StopAudioPlay();
    nextMotions.clear();
    nextMotions.push_back({NextMotionType::Normal, cfg, fadeTime});
    needToNext = true;
    motionStop.Release();
    return true;
}

// Replaces the queue by the chain. Only its first motion can cut in, because TakeNextMotion clears
// needToNext when it starts; the others wait for the end of the one before.
bool Live2DModel::Play(const std::vector<std::string>& chain) {
    if (!animatorControllerLoaded || (curMotion && curMotion->dontBreak)) return false;
    nextMotions.clear();
    for (const std::string& motion : chain) {
        if (motion.empty() || !allMotions.contains(GetMotionCfg(motion)->motion)) {
            Logger::Error("can not find motion: {0} in {1}", motion, Name());
            return false;
        }
        Queue(NextMotionType::Normal, motion);
    }
    needToNext = true;
    motionStop.Release();
    return true;
}

void Live2DModel::PlayWithStop(const std::string& motion, float startTime, float endTime) {
    PlayWithStopWithFade(motion, startTime, endTime, DefaultFadeSeconds);
}

// Plays the part of a motion between two times in seconds. A model with live2dAnimaton plays the
// whole motion and ignores the times and the fade.
void Live2DModel::PlayWithStopWithFade(const std::string& motion, float startTime, float endTime, float FadeTime) {
    if (live2dAnimaton) {
        live2dAnimaton->Play(motion);
        return;
    }
    if (!Play(motion, FadeTime)) return;

    const MotionPtr cfg = GetMotionCfg(motion);
    // No end time means staying in this motion: clearing needToNext makes a different clip wait
    // for the present one to end, and the large end time stands in for none.
    if (endTime <= 0) {
        if (IsPlay(cfg->motion)) nextMotions.clear();
        needToNext = false;
        endTime = EndlessPlaySeconds;
    }
    // Must follow Play, which releases the stop that was set before.
    motionStop.Set(cfg, startTime, endTime);
    // MayStartNext does not cut a motion for itself, so the jump to the start time is made here.
    if (cfg == curMotion)
        ForeachAnimator([&](const Ref<Animator>& animator) { animator->PlaySeconds(cfg->motion, 0, startTime); }, {});
}

// Names that begin with "girl" are looked up first. What has no sequence is played as a single
// motion, and true is returned then even if Play refuses.
bool Live2DModel::PlayMotionOrSequence(const std::string& motion) {
    std::string found = motion;
    if (motion.starts_with(sequencePrefix)) found = Live2DConfig::GetMotion(Self(), girl, motion);
    if (found.empty()) return false;
    if (Live2DConfig::GetSequence(Self(), girl, found).empty()) {
        Play(found, DefaultFadeSeconds);
        return true;
    }

    const auto facade = Interface.lock();
    // Rolling must be set before ClearNext, which picks the stand by it.
    if (facade && found.ends_with('R')) facade->SetRolling(true);
    ClearNext();
    SetSequence(found);
    // The entry that was due first has already gone to Play inside SetSequence.
    idle.idelIdx = 1;
    return true;
}

// Goes from the action to its level for Level(), takes the first motion there and resolves that
// name for Play. A missing action is logged; a missing level or an empty motion ends quietly.
void Live2DModel::PlayAction(const std::string& actionName, bool force) {
    if (isDisableAllAction()) return;
    const auto action = GetAction(actionName);
    if (!action) {
        Logger::Error("找不到live2d action配置, girl:{0}  action:{1}，相关配置表action.txt", Name(), actionName);
        return;
    }
    const auto level = action->GetLevel(Level());
    const std::string sequence = level ? level->GetMotion(0) : "";
    if (sequence.empty()) return;
    if (force) curMotion = nullptr; // not even an unbreakable one may refuse
    Play(Live2DConfig::GetMotion(Self(), girl, sequence), DefaultFadeSeconds);
}

bool Live2DModel::IsPlay(const std::string& clip) const { return curMotion && curMotion->motion == clip; }

// Active with no type takes the configured loop type; inactive, or a type without an action,
// leaves idle with nothing to play. The type is kept in szIdel for ReloadSetting.
void Live2DModel::SetIdelType(bool active, std::string type) {
    if (!active) type.clear();
    if (active && type.empty()) type = Live2DConfig::GetLoopType();
    szIdel = type;
    const auto action = type.empty() ? nullptr : GetAction(type);
    if (!action) {
        idle.Start({});
        return;
    }

    idle.idelIdx = 0;
    const auto level = action->GetLevel(Level());
    if (!level) {
        Logger::Error("not find {0} action {1} levelInfo", type, Level());
        return;
    }
    std::string sequence = level->GetMotion(0);
    if (sequence.empty()) return;
    if (IsRolling()) {
        // While rolling she idles in the sequence with an "R" behind its name, and ClearNext swaps
        // what waits for the rolling stand.
        sequence += "R";
        ClearNext();
    }
    idle.Start(Live2DConfig::GetSequence(Self(), girl, sequence));
}

// Opens the second level and queues its first clip. Returns false, with idle's sequences
// unchanged, if the sequence is empty or begins with yet another sequence; Refill then skips it.
bool Live2DModel::StartSecondSequence(const std::string& sequence) {
    const auto list = Live2DConfig::GetSequence(Self(), girl, sequence);
    const std::string first = list.empty() ? "" : list.front()->GetName();
    if (first.empty()) return false;
    if (Live2DConfig::IsSequence(first)) {
        idle.ReportTooDeep(sequence);
        return false;
    }
    idle.StartSecond(list);
    Queue(NextMotionType::Loop, first);
    return true;
}

void Live2DModel::SetSecondSequence(const std::string& sequence) {
    if (!live2dAnimaton) StartSecondSequence(sequence);
}

void Live2DModel::SetSequence(const std::string& key) {
    StartSequence(Live2DConfig::GetSequence(Self(), girl, key), key);
}

// Each motion becomes an entry with a single name, so there is nothing to choose between. No key
// exists for such a list, hence the empty one.
void Live2DModel::SetSequence(const std::vector<std::string>& list) {
    Live2D::RandomMotions entries;
    for (const std::string& motion : list) {
        entries.push_back(std::make_shared<Live2D::RandomMotion>());
        entries.back()->name[motion] = entries.back()->weight;
    }
    StartSequence(std::move(entries), "");
}

// If the first entry is itself a sequence, the second level is opened and asked again. A third
// level is reported and nothing is played.
void Live2DModel::StartSequence(Live2D::RandomMotions list, const std::string& key) {
    idle.Start(std::move(list));
    std::string first = idle.Due();
    if (Live2DConfig::IsSequence(first)) {
        idle.StartSecond(Live2DConfig::sequences.Get(first)->motions);
        first = idle.Due();
        if (Live2DConfig::IsSequence(first)) {
            idle.ReportTooDeep(key);
            return;
        }
    }
    if (!first.empty()) Play(first, DefaultFadeSeconds);
}

// A skeleton brings its own animations, so their names are enough. Otherwise the object must be
// active, and a controller that fails to load leaves the flag unset, so a later call tries again.
void Live2DModel::LoadAnimatorController(bool) {
    if (live2dAnimaton) {
        animatorControllerLoaded = true;
        if (live2dAnimaton->skeleton)
            for (const std::string& animation : live2dAnimaton->skeleton->Animations()) allMotions.insert(animation);
        return;
    }
    if (animatorControllerLoaded || !Object()->IsActive()) return;
    const auto controller = Live2DLoader::Load<AnimatorController>(Live2DMgr::GetControllerPath(girl, suit));
    if (controller) OnAnimatorControllerLoaded(controller, /*isTest=*/false);
}

// A test controller leaves animatorControllerLoaded unset, so the real one can still replace it.
// The clip names must be in allMotions before ResetStandMotions, which searches them for the
// stand.
void Live2DModel::OnAnimatorControllerLoaded(const Ref<AnimatorController>& controller, bool isTest) {
    if (animatorControllerLoaded) return;
    if (!isTest) animatorControllerLoaded = true;
    if (!controller) return;
    ForeachAnimator(
        [&](const Ref<Animator>& animator) {
            animator->SetController(nullptr);
            animator->SetController(controller);
            animator->SetLayerWeight(1, 1);
        },
        {});
    allMotions.clear();
    for (int i = 0; i < controller->ClipCount(); ++i)
        if (const std::string clip = controller->ClipName(i); !clip.empty()) allMotions.insert(clip);
    ResetStandMotions();
}

void Live2DModel::SetAnimatorEnabled(bool value) {
    ForeachAnimator([&](const Ref<Animator>& animator) { animator->SetEnabled(value); }, {});
}

void Live2DModel::ForeachAnimator(const Callback<void(Ref<Animator>)>& pCall,
                                  const Callback<void(Ref<Skeleton2D>)>& pSpineCall) {
    if (animators) animators->CallFunc(pCall, pSpineCall);
}

// Clears the mark on the voice of the motion that is left; setting the same motion again keeps it.
void Live2DModel::SetLastMotionPlay(const std::string& value) {
    if (_lastMotionPlay == value) return;
    if (const auto voice = Live2DConfig::GetMotionVoice(_lastMotionPlay)) voice->isPlayed = false;
    _lastMotionPlay = value;
}

// Returns true if this clip, or the one that comes next, has a row of cartoon.txt that `fits` accepts.
bool Live2DModel::HasCartoonRow(const std::string& clip, bool (*fits)(const Live2D::L2dCartoon&)) const {
    const auto next = nextMotions.empty() ? nullptr : nextMotions.front().motion;
    return curMotion && std::ranges::any_of(Live2DConfig::l2dCartoons, [&](const auto& row) {
               const bool isNamed =
                   !row->Motion.empty() && (row->Motion == clip || (next && row->Motion == next->motion));
               return isNamed && row->GirlID == girl && fits(*row);
           });
}

bool Live2DModel::HasCartoonConf() const {
    return HasCartoonRow(curMotion ? curMotion->motion : "", [](const Live2D::L2dCartoon&) { return true; });
}

// Goes by the last motion played, not the present one, though HasCartoonRow still needs a
// curMotion.
bool Live2DModel::IsDisableAutoMouth() const {
    return HasCartoonRow(_lastMotionPlay, [](const Live2D::L2dCartoon& row) { return row.DisableAutoMouth; });
}

// Voices

void Live2DModel::SetVoice(const AudioInfo& voice) {
    audioInfo = voice;
    if (mouthInput) mouthInput->voice = static_cast<std::uint32_t>(voice.id);
}

// Says the next line that waits, or gives a hint.
void Live2DModel::SpeakNext() {
    SetVoice(Live2DMgr::PlayGirlAudio(Self()));
    if (audioInfo.id != 0)
        UI_VoiceBubble::Show(Audio::LastPlayerAudioName().value_or(""), Self(), audioInfo.id, /*bRight=*/true);
}

// With `moment` she speaks whatever she is doing; otherwise only if she is silent and stands.
void Live2DModel::TryPlayAudio(bool moment) {
    const bool stands = curMotion && curMotion->name.find("stand") != std::string::npos;
    if (moment || (audioInfo.id == 0 && stands)) SpeakNext();
}

void Live2DModel::StopAudioPlay() {
    if (audioInfo.id == 0) return;
    // The id is needed here, so SetVoice may clear it only afterwards. FollowVoice hides no bubble
    // once the id is 0, hence the call below.
    Audio::StopSound(audioInfo.id, DefaultFadeSeconds);
    SetVoice({});
    UI_VoiceBubble::Hide(Self());
}

// Nothing is stored in audioInfo here.
void Live2DModel::Speek(const std::string& audio, const std::string&) { Audio::PlayVoice(girl, audio, Object()); }
} // namespace Game
