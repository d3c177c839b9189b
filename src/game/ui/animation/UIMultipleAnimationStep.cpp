/*
 * Runs one step of a UI animation: it tweens one property of one object and carries other objects
 * along with it. Properties travel as a Vec4 through Read and Write, so one kind of tween serves
 * them all. Init records the origin value, builds a paused sequence around the tween and hooks its
 * events; the steering methods then act on that sequence. While it plays, OnUpdate reads the value
 * back from the object and copies it to the synchronised objects before listeners are told.
 */
#include "core/Logger.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/ui/animation/UIMultipleAnimation.h"

using namespace Engine;
using MoveParam = UIMultipleAnimation::MoveParam;
using MoveType = UIMultipleAnimation::MoveType;

namespace {
constexpr float MinDuration = 0.001f;
constexpr int EndlessLoops = 0x6FFFFFFF; // a count, so that the step can still be completed

Vec4 Numbers(Vec3 v) { return {v.x, v.y, v.z, 0}; }

Vec4 Numbers(Color c) { return {c.r, c.g, c.b, c.a}; }

Color ColorOf(Vec4 v) { return {v.x, v.y, v.z, v.w}; }

// Relies on the order of MoveType: the graphic kinds must stay together, with GraphicColor first
// and GraphicAlphaScale last.
bool IsGraphicKind(MoveType type) { return type >= MoveType::GraphicColor && type <= MoveType::GraphicAlphaScale; }

bool IsMaterialKind(MoveType type) { return type == MoveType::MaterialColor || type == MoveType::MaterialAlpha; }

// CanvasGroupAlpha isn't among these: Read and Write carry its alpha in x, while these kinds keep
// theirs in w.
bool IsAlphaKind(MoveType type) {
    return type == MoveType::GraphicAlpha || type == MoveType::GraphicAlphaScale || type == MoveType::MaterialAlpha;
}

Ref<Material> MaterialOf(const SceneObject& object) {
    const Ref<Renderer> renderer = object.Get<Renderer>();
    return renderer ? renderer->OwnMaterial() : nullptr;
}

// Returns nothing if the object lacks the component, or the kind is unknown.
std::optional<Vec4> Read(MoveType type, const SceneObject& object) {
    if (type == MoveType::Scale) return Numbers(object.LocalScale());
    if (type == MoveType::Rotation) return Numbers(object.LocalAngles());

    if (IsGraphicKind(type)) {
        if (const auto graphic = object.Get<Graphic>()) return Numbers(graphic->Color());
    } else if (IsMaterialKind(type)) {
        if (const auto material = MaterialOf(object)) return Numbers(material->MainColor());
    } else if (type == MoveType::CanvasGroupAlpha) {
        if (const auto group = object.Get<CanvasGroup>()) return Vec4{group->alpha};
    } else if (const auto rect = object.Get<UiRect>()) {
        if (type == MoveType::Position) return Numbers(rect->AnchoredPosition3D());
        if (type == MoveType::UIWidthHeight) return Vec4{rect->Size().x, rect->Size().y};
    }
    return std::nullopt;
}

// Alpha kinds keep the object's red, green and blue. An object that lacks the component is left alone.
void Write(MoveType type, SceneObject& object, Vec4 value) {
    // This read is also the check that the component exists; the unchecked Get calls below depend
    // on it. For alpha kinds it supplies the colour to keep: writing w = 0.5 to (1, 0, 0, 1) gives
    // (1, 0, 0, 0.5).
    const std::optional<Vec4> present = Read(type, object);
    if (!present) return;
    const Color color = IsAlphaKind(type) ? ColorOf(*present).WithAlpha(value.w) : ColorOf(value);

    if (IsGraphicKind(type)) object.Get<Graphic>()->SetColor(color);
    if (IsMaterialKind(type)) MaterialOf(object)->SetMainColor(color);
    if (type == MoveType::Position) object.Get<UiRect>()->SetAnchoredPosition3D(value.XYZ());
    if (type == MoveType::Scale) object.SetLocalScale(value.XYZ());
    if (type == MoveType::Rotation) object.SetLocalAngles(value.XYZ());
    if (type == MoveType::UIWidthHeight) object.Get<UiRect>()->SetSize({value.x, value.y});
    if (type == MoveType::CanvasGroupAlpha) object.Get<CanvasGroup>()->alpha = value.x;
}
} // namespace

// Building

void MoveParam::Init(UIMultipleAnimation& root, int index) {
    // A copy of a live object has brought these along.
    seq = tween = {};
    originColors.clear();
    isResetStartValue = false;

    if (!trans) trans = root.movePanel;
    if (!trans) return;
    // The step's own object must not follow itself, or each update would write to it a second
    // time.
    std::erase(synObjs, trans->Object());
    // Must be known before JoinSequence, since WholeValue works out both ends of the tween from
    // it.
    originValue = GetCurrentValue();
    seq = Tween::Sequence().Keep().Paused().For(trans);
    if (!originValue) {
        ReportMissingComponent();
        return;
    }

    JoinSequence(root, index);
    // Comes after the tween is built, so that the object shows its origin whatever the building
    // did to it.
    if (keepOriginBeforePlay) SetCurrentValue(*originValue);
    DoSynObjs();
}

void MoveParam::JoinSequence(UIMultipleAnimation& root, int index) {
    if (duration <= 0) duration = MinDuration;
    // The two functions below hold the kind and the target themselves instead of `this`, so they
    // stay valid when the step is moved. If the component disappears later, they read zeros and
    // write nothing.
    const Ref<SceneObject> target = trans->Object();
    tween =
        Tween::To([type = moveType, target] { return Read(type, *target).value_or(Vec4{}); },
                  [type = moveType, target](Vec4 value) { Write(type, *target, value); }, WholeValue(toV4()), duration)
            .Delay(delayTime)
            .Loops(loops < 0 ? EndlessLoops : loops, loopType);
    if (easeType == Ease::OwnCurve)
        tween.Ease(easeCurve);
    else
        tween.Ease(easeType);
    if (isStartWithFrom) tween.From(WholeValue(fromV4()));

    // By index, since the list of steps may be moved or replaced.
    const auto call = [&](void (MoveParam::*hook)()) -> Action {
        return {root, [owner = Ref(&root), index, hook] {
                    if (MoveParam* step = owner->Step(index)) (step->*hook)();
                }};
    };
    seq.Join(tween)
        .OnPlay(call(&MoveParam::OnPlay))
        .OnUpdate(call(&MoveParam::OnUpdate))
        .OnComplete(call(&MoveParam::OnComplete))
        .OnRewind(call(&MoveParam::OnRewind));
}

// Turns the authored numbers into the full value that Write expects. With the origin (1, 0.5, 0,
// 0.8) and an authored x of 0.5, GraphicColorScale gives (0.5, 0.25, 0, 0.4), GraphicAlphaScale
// (1, 0.5, 0, 0.4) and GraphicAlpha (1, 0.5, 0, 0.5). GraphicAlphaScale has to be tested before
// IsAlphaKind, which includes it.
Vec4 MoveParam::WholeValue(Vec4 authored) const {
    const Vec4 origin = originValue.value_or(Vec4{});
    if (moveType == MoveType::GraphicColorScale) return origin * authored.x;
    if (moveType == MoveType::GraphicAlphaScale) return {origin.x, origin.y, origin.z, origin.w * authored.x};
    if (IsAlphaKind(moveType)) return {origin.x, origin.y, origin.z, authored.x};
    return authored;
}

void MoveParam::ReportMissingComponent() const {
    if (IsGraphicKind(moveType))
        Game::Logger::Error("no graphic {0}", trans);
    else if (IsMaterialKind(moveType))
        Game::Logger::Error("Material Alpha error.{0}", trans);
    else if (moveType == MoveType::CanvasGroupAlpha)
        Game::Logger::Error("CanvasGroup Alpha error.{0}", trans);
    else
        Log::Error("InitOriginValue error: " + trans->Object()->Name());
}

// Steering

void MoveParam::Restart() { seq.Restart(); }

// Jumps silently to the end and plays back from there, so the way back has its full length even if
// the step was halfway.
void MoveParam::Rewind() {
    seq.Complete(/*withCallbacks=*/false);
    seq.PlayBackwards();
}

void MoveParam::ToBegin(bool toPlay) {
    seq.Restart();
    if (!toPlay) seq.Pause();
    // A step with a delay gets its start value from OnPlay instead.
    if (delayTime <= 0) ShowStartValue();
}

void MoveParam::Complete(bool withCallbacks) {
    if (!seq.IsPlaying()) return;
    // A step that runs backwards ends at its start, so finishing it means rewinding.
    if (seq.IsBackwards()) {
        seq.Rewind();
        return;
    }

    seq.Complete(withCallbacks);
    // Called directly, so that the synchronised objects reach the end value whether or not
    // OnUpdate is called.
    DoSynObjs();
}

void MoveParam::Pause() { seq.Pause(); }

void MoveParam::Resume() {
    if (seq.IsComplete() && seq.Done())
        seq.Restart();
    else
        seq.Play();
}

// Leaves a sequence that isn't playing alone. The companion is hidden here because a kill without
// completion need not pass through OnComplete.
void MoveParam::Kill(bool complete) {
    if (!seq.IsPlaying()) return;
    seq.Kill(complete);
    ShowCompanion(false);
}

void MoveParam::Destroy() {
    Kill(/*complete=*/true);
    // Kill has skipped a paused or finished sequence, so it is removed here.
    seq.Kill();
}

// Callbacks add up unless isRemoveAllEvents is set, which clears the completion list but not the
// other events. Returns false if the step has no target.
bool MoveParam::SetCallbackComplete(const Action& callback, bool isRemoveAllEvents) {
    if (!trans) return false;
    if (isRemoveAllEvents) callEvent.onComplete.Clear();
    callEvent.onComplete.Add(callback);
    return true;
}

// What the sequence reports

void MoveParam::OnPlay() {
    // Only the first delayed play since Init does this; the flag then stays set.
    if (delayTime > 0 && !std::exchange(isResetStartValue, true)) ShowStartValue();
    ShowCompanion(true);
    callEvent.onPlay();
}

void MoveParam::OnUpdate() {
    DoSynObjs();
    callEvent.onUpdate();
}

void MoveParam::OnComplete() {
    // The end of a backward run is announced by OnRewind, which calls onComplete itself. Without
    // this check listeners could hear of it twice.
    if (seq.IsBackwards()) return;
    ShowCompanion(false);
    callEvent.onComplete();
}

// Starting over also passes the start, but not backwards.
void MoveParam::OnRewind() {
    if (!seq.IsBackwards()) return;
    callEvent.onRewind();
    callEvent.onComplete();
}

void MoveParam::ShowCompanion(bool show) const {
    if (objPlayShowAndEndHide) objPlayShowAndEndHide->SetActive(show);
}

// Values

std::optional<Vec4> MoveParam::GetCurrentValue() const {
    return trans ? Read(moveType, *trans->Object()) : std::nullopt;
}

void MoveParam::SetCurrentValue(Vec4 value) const {
    if (trans) Write(moveType, *trans->Object(), value);
}

void MoveParam::ShowStartValue() {
    if (!isStartWithFrom || !tween.IsAlive()) return;
    SetCurrentValue(WholeValue(fromV4()));
    DoSynObjs();
}

// Takes the ratio from a single part. With the origin (0, 0.5, 1, 1) and the present value (0,
// 0.25, 0.5, 1), x is skipped and y gives 0.5. Alpha kinds look at w alone.
float MoveParam::GetPercentageRelativeToOrigin() const {
    const std::optional<Vec4> present = GetCurrentValue();
    if (!originValue || !present) return 0;

    // The first part that isn't 0 in the origin decides.
    for (const auto part : {&Vec4::x, &Vec4::y, &Vec4::z, &Vec4::w}) {
        if (IsAlphaKind(moveType) && part != &Vec4::w) continue;
        if ((*originValue).*part != 0) return (*present).*part / (*originValue).*part;
    }
    // An origin of zeros has no ratio; 1 leaves the followers' colours unscaled.
    return moveType == MoveType::CanvasGroupAlpha ? 0 : 1;
}

// Synchronised objects

void MoveParam::AddOrRemoveSynObjs(const Objects& objects, bool isAdd, bool isDoSynObj) {
    // Empty and duplicate objects aren't added. A removed object keeps its present value and its
    // entry in originColors, so if it returns, its colour still scales from the first one
    // recorded.
    for (const Ref<SceneObject>& object : objects) {
        if (!isAdd)
            std::erase(synObjs, object);
        else if (object && std::ranges::count(synObjs, object) == 0)
            synObjs.push_back(object);
    }
    if (isAdd && isDoSynObj) DoSynObjs();
}

void MoveParam::DoSynObjs() {
    if (synObjs.empty() || IsMaterialKind(moveType) || !originValue) return;
    const std::optional<Vec4> value = GetCurrentValue();
    if (!value) return;

    // The loop dereferences each entry, so empty references have to go first.
    std::erase(synObjs, nullptr);
    for (const Ref<SceneObject>& object : synObjs) Synchronise(*object, *value);
}

void MoveParam::Synchronise(SceneObject& object, Vec4 value) {
    const std::optional<Vec4> own = Read(moveType, object);
    if (!own) return;

    if (moveType == MoveType::GraphicColorScale || moveType == MoveType::GraphicAlphaScale) {
        // The first colour seen is kept as the base. Scaling the present colour instead would
        // compound: at a ratio of 0.5, an alpha of 0.8 would become 0.4, then 0.2.
        const Vec4 originColor = originColors.try_emplace(object.InstanceId(), *own).first->second;
        Write(moveType, object, originColor * GetPercentageRelativeToOrigin());
    } else if (moveType == MoveType::UIWidthHeight) {
        object.Get<UiRect>()->SetWidth(trans->Width());
        object.Get<UiRect>()->SetHeight(trans->Height());
    } else {
        Write(moveType, object, value);
    }
}

// Gives the stored numbers the type that fits the kind; SetFromTo is the way back. A stored
// GraphicAlpha of 0.3 comes out as white with alpha 0.3 and goes back as x = 0.3.
Value UIMultipleAnimation::GetFromTo(MoveType type, Vec4 numbers) {
    switch (type) {
    case MoveType::Position:
    case MoveType::Scale:
    case MoveType::Rotation:
        return numbers.XYZ();
    case MoveType::GraphicColor:
    case MoveType::MaterialColor:
        return ColorOf(numbers);
    case MoveType::GraphicAlpha:
    case MoveType::MaterialAlpha:
        return Color::White.WithAlpha(numbers.x);
    case MoveType::GraphicColorScale:
    case MoveType::GraphicAlphaScale:
    case MoveType::CanvasGroupAlpha:
        return numbers.x;
    case MoveType::UIWidthHeight:
        return Vec2{numbers.x, numbers.y};
    }
    return numbers;
}

Vec4 UIMultipleAnimation::SetFromTo(MoveType type, const Value& value) {
    // The type held by the value decides here; the kind matters only for a colour, of which alpha
    // kinds keep just the alpha.
    if (const Vec3* vector = value.Get<Vec3>()) return Numbers(*vector);
    if (const Vec2* size = value.Get<Vec2>()) return {size->x, size->y};
    if (const Color* color = value.Get<Color>()) return IsAlphaKind(type) ? Vec4{color->a} : Numbers(*color);
    return {value.As<float>()};
}
