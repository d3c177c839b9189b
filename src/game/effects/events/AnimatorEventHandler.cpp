/*
 * Turns the progress of an animator into calls of events. Every frame, UpdateLayer compares a
 * layer's state with the record in `layers`, decides whether the state was left, entered or
 * restarted, and lets FireUpTo fire what lies between the recorded time and the present one.
 * Nothing fires until LoadData has supplied the data, which also resets the records. Events run in
 * the middle of this walk and may load other data, so records are written before firing and their
 * count is checked again afterwards. Slots and the list of effects serve the events, and the
 * authoring methods edit and save the same data.
 */
#include "game/effects/events/AnimatorEventHandler.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/events/AnimatorEffect.h"
#include "game/effects/events/AnimatorEventData.h"
#include "game/effects/events/AnimatorMsgRegister.h"

using namespace Engine;
using Game::Logger;
REGISTER(AnimatorEventHandler)

constexpr std::string_view SlotPrefix = "FX_";
constexpr float BeforeStart = -1; // a tracked time from which events at 0 still fire

// Life

void AnimatorEventHandler::SetLoadInAwake(bool flag) { m_isLoadInAwake = flag; }

// The callback is shared by all handlers; an empty one turns the reports off.
void AnimatorEventHandler::SetCallbackPreloadPaths(PreloadCallback callback) {
    m_callbackPreloadPaths = std::move(callback);
}

void AnimatorEventHandler::Created() {
    if (m_isLoadInAwake) Init();
}

void AnimatorEventHandler::Enabled() { msgRegister = std::make_shared<AnimatorMsgRegister>(*this); }

void AnimatorEventHandler::Started() { Init(); }

void AnimatorEventHandler::Frame() { UpdateAnimatorLayers(); }

// Can run twice, from Created and again from Started. The second run keeps the data but forgets
// how far each layer had got.
void AnimatorEventHandler::Init() {
    disableAnimatorEffects = false;
    if (!m_animatorEventData) LoadData();
    ResetLayers();
}

const Ref<Animator>& AnimatorEventHandler::GetAnimator() {
    if (!m_animator) m_animator = Object()->Get<Animator>();
    return m_animator;
}

bool AnimatorEventHandler::InLocalTeam() {
    // A hit is kept, but a miss is searched for again on the next call, so a model may be put
    // below its player later.
    if (!playerController) playerController = Object()->Above<SchoolPlayerController>();
    return playerController && playerController->InLocalTeam();
}

// Data

std::string AnimatorEventHandler::ControllerName() {
    if (!GetAnimator() || !m_animator->Controller()) return {};
    // A copied controller such as "Toy(Clone)" thus finds the file of "Toy".
    return Text::Replace(m_animator->Controller()->Name(), "(Clone)", "");
}

// Paths are not made unique: an asset that two events need is listed twice.
static std::vector<std::string> PreloadPathsOf(const AnimatorEventData& data) {
    std::vector<std::string> paths;
    for (const auto& [state, events] : data.m_stateEventDir)
        for (const auto& event : *events) std::ranges::move(event->PreLoadPathList(), std::back_inserter(paths));
    return paths;
}

void AnimatorEventHandler::LoadData(bool isReuseData) {
    const std::string name = ControllerName();
    if (name.empty()) return;

    // LoadAsync calls back before it returns, so animatorEventData can hand out the result at
    // once. Empty data stands in for a missing file, which keeps later calls from looking for it
    // again.
    const auto take = [this](const AnimatorEventData::Ptr& data, bool isNewData) {
        m_animatorEventData = data ? data : std::make_shared<AnimatorEventData>();
        if (data && isNewData && m_callbackPreloadPaths) m_callbackPreloadPaths(PreloadPathsOf(*data));
        ResetLayers();
    };
    AnimatorEventData::LoadAsync(name, take, isReuseData);
}

const std::shared_ptr<AnimatorEventData>& AnimatorEventHandler::animatorEventData() {
    if (!m_animatorEventData) LoadData();
    return m_animatorEventData;
}

// Firing

void AnimatorEventHandler::ResetLayers() {
    // An animator that is not ready gets no records; UpdateLayer adds them once a state has a
    // length.
    const bool isReady = GetAnimator() && m_animator->IsReady();
    layers.assign(isReady ? m_animator->LayerCount() : 0, LayerRuntime());
}

StateInfo AnimatorEventHandler::GetCurrentStateInfo(int layerIndex) {
    if (!GetAnimator()) return {};

    // During a transition the next state counts already, so its events start with the blend and
    // those of the old state stop.
    const StateInfo next = m_animator->Next(layerIndex);
    return next ? next : m_animator->Current(layerIndex);
}

void AnimatorEventHandler::UpdateAnimatorLayers() {
    // The records stay as they are during a pause or while disabled. What a state passes while
    // disabled is therefore still due at the first update afterwards, if the layer has not moved
    // on.
    if (!isEnable || !m_animatorEventData || Time::Delta() <= 0) return;

    for (int layerIndex = 0; GetAnimator() && layerIndex < m_animator->LayerCount(); ++layerIndex)
        UpdateLayer(layerIndex);
}

void AnimatorEventHandler::UpdateLayer(int layerIndex) {
    const StateInfo state = GetCurrentStateInfo(layerIndex);
    if (layerIndex >= std::ssize(layers)) {
        // A layer without a record only gets one here; its events begin with the next update.
        if (state.length > 0) layers.resize(layerIndex + 1);
        return;
    }
    if (state.length <= 0) {
        // A state without length has no share to measure. Its path is still noted, so that going
        // back to the former state counts as entering it.
        layers[layerIndex].stateNameHash = state.pathHash;
        return;
    }

    // A copy, because firing may resize `layers`.
    const LayerRuntime seen = layers[layerIndex];
    const bool hasChanged = state.pathHash != seen.stateNameHash;
    if (hasChanged && IsUpdateEventInStateEndFrame) {
        // The part of the frame not spent in the new state belongs to the old one. With a frame of
        // 0.1 s and a new state of 1 s at share 0.03, 0.07 s remain; an old state of 2 s at 0.5
        // thus reached 0.535.
        const float secondsInOldState = Time::Delta() - state.share * state.length;
        const float reached = seen.stateNormalizedTime + secondsInOldState / seen.stateLength;
        FireUpTo(layerIndex, IsExcuteAllEventInChangeState ? 1 : std::min(reached, 1.0f), Leaving::Yes);
        if (layerIndex >= std::ssize(layers)) return; // an event has changed the controller
    }

    // A loop's share grows past 1, so a fall, say from 0.6 to 0.02, means a new start. So does a
    // share below 1 after a frame longer than the whole state, even if the share has not fallen.
    const bool hasRestarted =
        state.share < 1 && (state.share < seen.stateNormalizedTime || Time::Delta() > state.length);
    if (hasChanged || hasRestarted) layers[layerIndex] = {state.pathHash, BeforeStart, state.length, state.loops};
    FireUpTo(layerIndex, state.share, Leaving::No);
}

// Fires events whose moment lies after the recorded time and no later than `share`, in the order
// of the list and not of their times. In a loop, the whole part of a share is the pass: going from
// 0.9 to 1.1, an event at 0.95 fires for pass 0, and its 1.95 for pass 1 is not due yet.
void AnimatorEventHandler::FireUpTo(int layerIndex, float share, Leaving leaving) {
    constexpr int MaxMissedPasses = 16; // a room server can send any start and speed

    const LayerRuntime seen = layers[layerIndex];
    const auto events = m_animatorEventData->GetEventList(seen.stateNameHash);
    if (!events) return;

    // Set before firing, so that an event which updates the layers itself does not fire the same
    // span again, and because `layers` may be shorter afterwards.
    layers[layerIndex].stateNormalizedTime = share;
    const int lastPass = seen.stateLoop ? Floor(share) : 0;
    // Limits the catching up: a jump from 3.8 to 40.2 fires passes 24 to 40 and drops the earlier
    // ones.
    const int oldestPass = std::max(lastPass, MaxMissedPasses) - MaxMissedPasses;
    const int firstPass = seen.stateLoop ? std::max(Floor(seen.stateNormalizedTime), oldestPass) : 0;

    for (std::size_t i = 0; i < events->size(); ++i) { // firing may add events
        // Holding a pointer of its own keeps the event alive if firing takes it out of the list.
        const auto event = (*events)[i];
        if (!event->IsOnLayer(layerIndex)) continue;

        const float reached = leaving == Leaving::Yes && event->triggeredBeforeChangeState() ? 1 : share;
        for (int pass = lastPass; pass >= firstPass; --pass) {
            const float moment = event->normalizedTime() + static_cast<float>(pass);
            if (moment <= seen.stateNormalizedTime || moment > reached) continue;

            // The time at which the event was due, not the time of this frame: 0.15 of a 2 s state
            // too late gives 0.3 s ago.
            const float fireTime = Time::Now() - seen.stateLength * (reached - moment);
            Log::Guard("animator event", [&] { event->OnFire(*this, layerIndex, seen.stateNameHash, fireTime); });
        }
    }
}

// Slots and effects

void AnimatorEventHandler::FindSlots(bool reportsRepeats) {
    auto objects = Object()->Descendants();
    // The object itself may be a slot, and it comes first, so it wins over a descendant of the
    // same name.
    objects.insert(objects.begin(), Object());

    m_slotDictionary.emplace();
    for (const auto& object : objects) {
        if (!object->Name().starts_with(SlotPrefix)) continue;
        const bool isNew = m_slotDictionary->try_emplace(object->Name(), object).second;
        if (!isNew && reportsRepeats) Logger::Info("Same Key!");
    }
}

// Searches anew. KnownSlots searches once, so slots that are added later are found only after this
// call.
void AnimatorEventHandler::ParseSlotsInformation() { FindSlots(/*reportsRepeats=*/true); }

AnimatorEventHandler::Slots& AnimatorEventHandler::KnownSlots() {
    if (!m_slotDictionary) FindSlots(/*reportsRepeats=*/false);
    return *m_slotDictionary;
}

Ref<SceneObject> AnimatorEventHandler::GetSlotTransform(std::string_view slotName) {
    return KnownSlots().Get(slotName);
}

std::vector<std::string> AnimatorEventHandler::slotsName() {
    std::vector<std::string> names;
    for (const auto& [name, slot] : KnownSlots()) names.push_back(name);
    return names;
}

void AnimatorEventHandler::SetIsDisableAnimatorEffects(bool value) {
    disableAnimatorEffects = value;
    if (!value) return;

    // The list is emptied first, so a RemoveEffectRef during the destruction cannot disturb the
    // loop.
    for (const auto& effect : std::exchange(effects, {}))
        if (effect) effect->DestroyEffect();
}

// Enabling also lifts a suppression of effects or sounds that was set separately.
void AnimatorEventHandler::SetIsEnable(bool value) {
    isEnable = value;
    SetIsDisableAnimatorEffects(!value);
    IsDisableAnimatorWwises = !value;
}

void AnimatorEventHandler::AddEffectRef(const Ref<AnimatorEffect>& effect) {
    if (std::ranges::find(effects, effect) == effects.end()) effects.push_back(effect);
}

void AnimatorEventHandler::RemoveEffectRef(const Ref<AnimatorEffect>& effect) { std::erase(effects, effect); }

// Authoring

void AnimatorEventHandler::SaveData() {
    if (animatorEventData()) AnimatorEventData::Save(ControllerName(), *m_animatorEventData, /*isRefreshAsset=*/true);
}

void AnimatorEventHandler::SaveSelectedStateData(const std::string& suffixName, const AnimatorEventData* data) {
    if (data && !suffixName.empty())
        AnimatorEventData::Save(ControllerName() + suffixName, *data, /*isRefreshAsset=*/true);
}

void AnimatorEventHandler::CombineData() {
    const std::string name = ControllerName() + "_combine";
    // Read anew, because Combine takes events out of the object it is given.
    const auto additions = AnimatorEventData::Load(name, /*isReuseData=*/false);
    if (!additions || !m_animatorEventData) return;

    m_animatorEventData->Combine(additions.get());
    Logger::Info("Combine {0} to {1}", name, ControllerName());
    SaveData();
}

// Keeps the listed states alone, so an empty list removes them all. Saving is left to the caller.
bool AnimatorEventHandler::ClearRedundancyData(const std::vector<int>& stateHashs) {
    if (!m_animatorEventData) return false;

    auto& states = m_animatorEventData->m_stateEventDir;
    const std::size_t countBefore = states.size();
    states.EraseIf([&](const auto& entry) { return std::ranges::count(stateHashs, entry.first) == 0; });
    // Called before the return, since on the right of "||" it would be skipped whenever states
    // went.
    const bool hadDuplicates = m_animatorEventData->RemoveSameEvents();
    return hadDuplicates || states.size() < countBefore;
}
