/*
 * Prepares a panel's steps and steers them one by one, by group or all at once. Init does its work
 * once, at creation or at the first call that needs a built step: it sorts the steps, builds each
 * of them and then plays those triggered by creation. Calls that may start a step mostly look it
 * up with BuiltStep, which runs Init if need be, while calls on a running step use Step. Group
 * methods turn the group into sorted indexes and pass each to the single-step method.
 * DoSimpleAnimation runs beside all this, with tweens that have no index.
 */
#include "game/ui/animation/UIMultipleAnimation.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiRect.h"
#include <numeric>

using namespace Engine;

template <class Reader>
void UIMultipleAnimation::DescribeMembers(Reader& d) {
    using Self = UIMultipleAnimation;
    MEMBERS(Self, movePanel, moveDatas, Pause, Resume, GetIndexsFromGroup, PauseGroup, ResumeGroup, GetFromTo,
            SetFromTo)
    d.Member("Restart", Overload<void(int, bool)>(&Self::Restart), Defaults(false));
    d.Member("Restart", Overload<void(int, const Action&, bool, bool)>(&Self::Restart), Defaults(false, false));
    d.Member("Rewind", Overload<void(int, bool)>(&Self::Rewind), Defaults(false));
    d.Member("Rewind", Overload<void(int, const Action&, bool, bool)>(&Self::Rewind), Defaults(false, false));

    // Scripts may leave the last flag out.
    const auto no = Defaults(false);
    d.Member("ToBegin", &Self::ToBegin, no);
    d.Member("Complete", &Self::Complete, no);
    d.Member("Kill", &Self::Kill, no);
    d.Member("SetCallbackComplete", &Self::SetCallbackComplete, no);
    d.Member("RestartGroup", &Self::RestartGroup, no);
    d.Member("RewindGroup", &Self::RewindGroup, no);
    d.Member("ToBeginGroup", &Self::ToBeginGroup, no);
    d.Member("CompleteGroup", &Self::CompleteGroup, no);
    d.Member("KillGroup", &Self::KillGroup, no);
    d.Member("CompleteAll", &Self::CompleteAll, no);
    d.Member("KillAll", &Self::KillAll, no);
}

REGISTER(UIMultipleAnimation, UIMultipleAnimation::MoveParam, UIMultipleAnimation::AnimEvent)

// The life of the component

void UIMultipleAnimation::Created() { Init(); }

void UIMultipleAnimation::Enabled() { PlayTriggered(Trigger::Enabled); }

void UIMultipleAnimation::Destroyed() {
    // The list is emptied first, as completing may run callbacks that call DoSimpleAnimation and
    // so add to it during the loop.
    for (const Tween& simple : std::exchange(seqs, {})) simple.Kill(/*complete=*/true);
    for (const int index : excuteOrderIndex)
        if (MoveParam* step = Step(index)) step->Destroy();
}

void UIMultipleAnimation::Init() {
    if (isInited) return;
    // Has to precede the steps' Init, since a step without a target falls back on `movePanel`.
    if (!movePanel) movePanel = Object()->Get<UiRect>();

    excuteOrderIndex.resize(moveDatas.size());
    std::iota(excuteOrderIndex.begin(), excuteOrderIndex.end(), 0);
    SortByExecutionOrder(excuteOrderIndex);
    for (const int index : excuteOrderIndex) moveDatas[index].Init(*this, index);

    // Set before playing, because Step returns null until then and no step would start. It also
    // makes a call to Init from a callback return at once.
    isInited = true;
    PlayTriggered(Trigger::Created);
}

void UIMultipleAnimation::PlayTriggered(Trigger trigger) {
    for (const int index : excuteOrderIndex)
        if (MoveParam* step = Step(index); step && step->trigger == trigger) step->Restart();
}

// Of one target's steps with the same order, the one that plays first comes last, so that its start value is what the
// target shows. That is no total order, hence the hand-written selection sort.
void UIMultipleAnimation::SortByExecutionOrder(std::vector<int>& indexes) const {
    const auto comesFirst = [this](int one, int other) {
        const MoveParam& a = moveDatas[one];
        const MoveParam& b = moveDatas[other];
        if (a.excuteOrder != b.excuteOrder) return a.excuteOrder < b.excuteOrder;
        return a.trans == b.trans && a.delayTime > b.delayTime;
    };

    // Take steps 0 and 2 on one target with delays 0 and 0.5, and step 1 on another, all of the
    // same order. Step 1 ties with both, yet 2 comes before 0, which breaks the ordering that
    // std::sort requires. Here the first pass compares 0 with each later step and swaps 2 to the
    // front, giving 2, 1, 0.
    for (auto place = indexes.begin(); place != indexes.end(); ++place) {
        auto best = place;
        for (auto candidate = place + 1; candidate != indexes.end(); ++candidate)
            if (comesFirst(*candidate, *best)) best = candidate;
        std::iter_swap(place, best);
    }
}

// The pointer leads into `moveDatas`, so it holds only until that vector is resized or replaced.
UIMultipleAnimation::MoveParam* UIMultipleAnimation::Step(int index) {
    return isInited && index >= 0 && index < std::ssize(moveDatas) ? &moveDatas[index] : nullptr;
}

// Init plays the steps triggered by creation, so the first call may start more than the step asked
// for.
UIMultipleAnimation::MoveParam* UIMultipleAnimation::BuiltStep(int index) {
    Init();
    return Step(index);
}

// Single steps

void UIMultipleAnimation::CompleteAllBut(std::span<const int> spared) {
    for (int index = 0; index < std::ssize(moveDatas); ++index)
        if (std::ranges::count(spared, index) == 0) Complete(index, /*withCallbacks=*/false);
}

void UIMultipleAnimation::Restart(int index, bool isCompleteIsPlayingFromOthers) {
    // The others jump to their ends first, so that one on the same target doesn't overwrite what
    // this step then shows. An index outside the list spares nobody: with three steps, Restart(9,
    // true) completes those that play and restarts none.
    if (isCompleteIsPlayingFromOthers) CompleteAllBut({&index, 1});
    if (MoveParam* step = BuiltStep(index)) step->Restart();
}

void UIMultipleAnimation::Restart(int index, const Action& callback, bool isCompleteIsPlayingFromOthers,
                                  bool isRemoveAllEvents) {
    SetCallbackComplete(index, callback, isRemoveAllEvents);
    Restart(index, isCompleteIsPlayingFromOthers);
}

void UIMultipleAnimation::Rewind(int index, bool isCompleteIsPlayingFromOthers) {
    if (isCompleteIsPlayingFromOthers) CompleteAllBut({&index, 1});
    if (MoveParam* step = BuiltStep(index)) step->Rewind();
}

void UIMultipleAnimation::Rewind(int index, const Action& callback, bool isCompleteIsPlayingFromOthers,
                                 bool isRemoveAllEvents) {
    SetCallbackComplete(index, callback, isRemoveAllEvents);
    Rewind(index, isCompleteIsPlayingFromOthers);
}

void UIMultipleAnimation::ToBegin(int index, bool toPlay) {
    if (MoveParam* step = BuiltStep(index)) step->ToBegin(toPlay);
}

void UIMultipleAnimation::Complete(int index, bool withCallbacks) {
    if (MoveParam* step = Step(index)) step->Complete(withCallbacks);
}

void UIMultipleAnimation::Kill(int index, bool isComplete) {
    if (MoveParam* step = Step(index)) step->Kill(isComplete);
}

void UIMultipleAnimation::Pause(int index) {
    if (MoveParam* step = Step(index)) step->Pause();
}

void UIMultipleAnimation::Resume(int index) {
    if (MoveParam* step = Step(index)) step->Resume();
}

bool UIMultipleAnimation::SetCallbackComplete(int index, const Action& callback, bool isRemoveAllEvents) {
    MoveParam* step = BuiltStep(index);
    return step && step->SetCallbackComplete(callback, isRemoveAllEvents);
}

void UIMultipleAnimation::AddOrRemoveDynamicElement(int index, const Objects& objects, bool /*isAdd*/) {
    // Tests the range itself, as Step would give null before Init, when objects may already be
    // added.
    if (index >= 0 && index < std::ssize(moveDatas))
        moveDatas[index].AddOrRemoveSynObjs(objects, /*isAdd=*/true, /*isDoSynObj=*/isInited);
}

// Groups, and all steps

std::vector<int> UIMultipleAnimation::GetIndexsFromGroup(int groupId) const {
    std::vector<int> indexes;
    // Reads `moveDatas` rather than `excuteOrderIndex`, which is empty before Init, so that a
    // group is found even for the very first call.
    for (int index = 0; index < std::ssize(moveDatas); ++index)
        if (moveDatas[index].group == groupId) indexes.push_back(index);
    SortByExecutionOrder(indexes);
    return indexes;
}

void UIMultipleAnimation::RestartGroup(int groupId, bool isCompleteIsPlayingFromOthers) {
    const std::vector<int> group = GetIndexsFromGroup(groupId);
    // Spares the whole group in one go. Passing the flag to Restart in the loop would finish
    // members just started: for steps 2 and 5, starting 5 would complete 2. An empty group leaves
    // the others playing.
    if (isCompleteIsPlayingFromOthers && !group.empty()) CompleteAllBut(group);
    for (const int index : group) Restart(index);
}

void UIMultipleAnimation::RewindGroup(int groupId, bool isCompleteIsPlayingFromOthers) {
    const std::vector<int> group = GetIndexsFromGroup(groupId);
    if (isCompleteIsPlayingFromOthers && !group.empty()) CompleteAllBut(group);
    for (const int index : group) Rewind(index);
}

void UIMultipleAnimation::ToBeginGroup(int groupId, bool toPlay) {
    for (const int index : GetIndexsFromGroup(groupId)) ToBegin(index, toPlay);
}

void UIMultipleAnimation::CompleteGroup(int groupId, bool withCallbacks) {
    for (const int index : GetIndexsFromGroup(groupId)) Complete(index, withCallbacks);
}

void UIMultipleAnimation::KillGroup(int groupId, bool isComplete) {
    for (const int index : GetIndexsFromGroup(groupId)) Kill(index, isComplete);
}

void UIMultipleAnimation::PauseGroup(int groupId) {
    for (const int index : GetIndexsFromGroup(groupId)) Pause(index);
}

void UIMultipleAnimation::ResumeGroup(int groupId) {
    for (const int index : GetIndexsFromGroup(groupId)) Resume(index);
}

void UIMultipleAnimation::CompleteAll(bool withCallbacks) {
    for (const int index : excuteOrderIndex) Complete(index, withCallbacks);
}

void UIMultipleAnimation::KillAll(bool isComplete) {
    // Neither this nor CompleteAll reaches the tweens of DoSimpleAnimation, which run on until
    // they end or Destroyed completes them.
    for (const int index : excuteOrderIndex) Kill(index, isComplete);
}

void UIMultipleAnimation::DoSimpleAnimation(float x, float y, float z, float duration, MoveType type,
                                            const Action& callback) {
    Init();
    // Init has already tried the object's own rectangle; without one, nothing moves and the
    // callback is never called.
    if (!movePanel) return;

    const Vec3 end{x, y, z};
    const Tween simple = Tween::Sequence().OnComplete(callback);
    const auto add = [&](const Tween& tween) { simple.Join(tween.Ease(Ease::Linear)); };
    if (type == MoveType::Position) add(Tween::Member(movePanel, "anchoredPosition3D", end, duration));
    if (type == MoveType::Scale) add(Tween::Scale(movePanel->Object(), end, duration));
    if (type == MoveType::Rotation) add(Tween::Spin(movePanel->Object(), end, duration));

    // Drops ended tweens, or the list would grow with each call until the component is destroyed.
    std::erase_if(seqs, [](const Tween& old) { return !old.IsAlive(); });
    seqs.push_back(simple);
}
