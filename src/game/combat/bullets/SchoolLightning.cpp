/*
 * Keeps a beam's lines and end effects in place between two points that are either fixed or read
 * from anchor objects. While the main line is shown, Frame animates the texture, moves the flying
 * end and then places everything, in that order, because UpdatePosition reads the point that
 * Fly2End has just computed. Show and Hide switch the parts, and a start effect may fade on a
 * timer after Hide. Live beams are listed in Inss, through which GameEndHide reaches them.
 */
#include "game/combat/bullets/SchoolLightning.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using Engine::Ref;
using Engine::Time;

REGISTER(Game::SchoolLightning)

namespace Game {
namespace {
constexpr float StuckAfterSeconds = 10;

std::vector<Ref<SchoolLightning>> Inss; // every live beam

bool IsOn(const Ref<Engine::SceneObject>& object) { return object && object->IsSwitchedOn(); }

bool IsOn(const SchoolLightning::LineRef& line) { return line && line->Object()->IsSwitchedOn(); }

void SetWidth(Engine::LineRenderer& line, float width) {
    line.startWidth = width;
    line.endWidth = width;
}

Engine::ValueName MainTexture() {
    static const Engine::ValueName name("_MainTex");
    return name;
}
} // namespace

template <class Work>
void SchoolLightning::ForEachLine(Work work) const {
    if (line) work(*line);
    if (light) work(*light);
    for (const LineRef& further : nubOfLight) {
        if (further) work(*further);
    }
}

Engine::Vec3 SchoolLightning::StartPoint() const {
    if (pStart && *pStart != Vec3{}) return *pStart;
    return tStart ? tStart->Position() : Vec3{};
}

// Without pEnd both anchors are needed: tEnd is ignored while tStart is null, and the end is then
// (0, 0, 0).
Engine::Vec3 SchoolLightning::OriEndPoint() const {
    if (pEnd) return *pEnd;
    return tStart && tEnd ? tEnd->Position() : Vec3{};
}

Engine::Vec3 SchoolLightning::EndPoint() const {
    const bool isFlying = nFlyTime > 0 && Time::Now() - nStartTime < nFlyTime;
    return isFlying ? pNow : OriEndPoint();
}

// With 0.5 s of flight from x = 0 to x = 10, the end is at x = 4 after 0.2 s. Once the time is
// over, EndPoint returns the real end and ignores pNow. A time of 0 or less means no flight.
void SchoolLightning::SetFlyTime(float seconds) {
    nFlyTime = seconds;
    nStartTime = Time::Now();
    pNow = StartPoint();
}

bool SchoolLightning::IsLineShown() const { return IsOn(line); }

bool SchoolLightning::IsAnyPartVisible() const {
    return IsOn(StartEffObj) || IsOn(EndEffObj) || IsOn(light) || IsOn(line);
}

void SchoolLightning::Created() {
    Inss.push_back(this);
    // Parent and width are recorded before anything here changes them, since ForceChange and Hide
    // restore these values.
    if (StartEffObj) originalParent = StartEffObj->Parent();
    if (light) originalWidth = light->startWidth;
}

void SchoolLightning::Started() {
    OnStart();
    if (!bNotHide) ForceHide();
    if (line) Utils::setLayer(line->Object(), Layers::Default);
    if (light) Utils::setLayer(light->Object(), Layers::Default);
}

void SchoolLightning::Frame() {
    // The main line decides for the whole beam: while it is off or null, the light line and the
    // effects are not updated either.
    if (!IsLineShown()) return;
    UpdateUV();
    Fly2End();
    UpdatePosition();
    NarrowDown();
}

void SchoolLightning::Destroyed() {
    std::erase(Inss, Ref(this));
    Timer::Delete(TimerID);

    // A shown start effect hangs free in the scene, so it would outlive the beam.
    if (StartEffObj && originalParent.Id() != StartEffObj->Parent().Id()) Engine::Scene::Destroy(StartEffObj);
}

void SchoolLightning::OnStart() {
    lighningMaterial = line ? line->OwnMaterial() : nullptr;
    UpdatePosition();
    if (!lighningMaterial || FrameNum < 2) return;

    const float width = lighningMaterial->GetScale(MainTexture()).x;
    // One picture fills the texture's height divided by FrameNum: with 4 pictures the scale is
    // 0.25, and UpdateUV moves the offset in steps of 0.25.
    lighningMaterial->SetScale(MainTexture(), {width, 1 / static_cast<float>(FrameNum)});
}

void SchoolLightning::Show() {
    // Undoes GameEndHide once; with the parent still off, the parts below it would stay invisible.
    if (std::exchange(parentHiddenAtEnd, false) && originalParent) originalParent->SetActive(true);
    startTime = Time::Now();
    ForEachLine([](Engine::LineRenderer& one) { one.Object()->SetActive(true); });
    ShowEffects(true);
    LightingBindTarget = nullptr;
    bShow = true;
}

void SchoolLightning::Hide() {
    LineHide();
    ShowEffects(false);
    LightingBindTarget = nullptr;
    isLightingBindRange = false;
    bShow = false;

    // An unfinished narrowing is dropped and the full width restored, or the next Show would begin
    // with a thin light line.
    narrowing.reset();
    if (light) SetWidth(*light, originalWidth);
}

void SchoolLightning::ShowEffects(bool show) {
    if (bForceChange)
        ForceChange(show);
    else
        GradualChange(show);
    if (EndEffObj) EndEffObj->SetActive(show);
}

void SchoolLightning::ForceHide() {
    LineHide();
    ForceChange(false);
    if (EndEffObj) EndEffObj->SetActive(false);
}

void SchoolLightning::LineHide() {
    ForEachLine([](Engine::LineRenderer& one) { one.Object()->SetActive(false); });
}

void SchoolLightning::ForceChange(bool show) {
    if (!StartEffObj) return;
    StartEffObj->SetParent(originalParent);
    StartEffObj->SetActive(show);
}

void SchoolLightning::GradualChange(bool show) {
    if (!StartEffObj) return;

    // The looping systems are collected once, before their flag is first changed. After a fade the
    // flag is false, so a later search would miss them and they would not loop again.
    if (!loopingParticles) {
        loopingParticles = StartEffObj->AllBelow<Engine::ParticleSystem>(Engine::Include::Inactive);
        std::erase_if(*loopingParticles, [](const auto& particles) { return !particles->loops; });
    }
    for (const auto& particles : *loopingParticles) {
        if (particles) particles->loops = show;
    }

    // A pending fade has to end first, or its timer could switch off an effect that has been shown
    // again in the meantime.
    if (TimerID) Timer::ForceEnd(std::exchange(TimerID, 0));
    if (show) {
        StartEffObj->SetParent(nullptr);
        StartEffObj->SetActive(true);
    } else {
        // With looping off, the particles already in the air can run out; after GradualTime the
        // effect is switched off and put back under its parent.
        TimerID = Timer::Add(GradualTime, {this, [this] { ForceChange(false); }});
    }
}

void SchoolLightning::SetLightWidth(float dur, float last) {
    if (narrowing || !bShow || !light) return;
    narrowing = {.from = light->startWidth, .to = last, .seconds = dur, .endTime = Time::Now() + dur};
}

void SchoolLightning::UpdatePosition() {
    const Vec3 start = StartPoint();
    const Vec3 end = EndPoint();
    ForEachLine([&](Engine::LineRenderer& one) { one.points = {start, end}; });

    const auto place = [direction = (end - start).Normalized()](const ObjectRef& effect, Vec3 position) {
        if (!effect) return;
        effect->SetPosition(position);
        effect->SetForward(direction);
    };
    place(StartEffObj, start);
    place(EndEffObj, end);
}

void SchoolLightning::UpdateUV() {
    if (!lighningMaterial || FrameNum < 2) return;
    // At 24 pictures per second and a time of 1.05 s this is 25 % 4 = 1, so the offset is 0.25.
    const int picture = Engine::Floor(Time::Now() * Fps) % FrameNum;
    lighningMaterial->SetOffset(MainTexture(), {0, static_cast<float>(picture) / static_cast<float>(FrameNum)});
}

void SchoolLightning::Fly2End() {
    if (nFlyTime > 0) pNow = Lerp(StartPoint(), OriEndPoint(), (Time::Now() - nStartTime) / nFlyTime);
}

void SchoolLightning::NarrowDown() {
    if (!narrowing || !light) return;

    const float secondsLeft = narrowing->endTime - Time::Now();
    // Narrowing from 1 to 0.2 over 2 s, with 1.5 s left, gives a share of 0.25 and a width of 0.8.
    // A duration of 0 goes straight to share 1 without dividing.
    const float share = secondsLeft > 0 ? 1 - secondsLeft / narrowing->seconds : 1;
    SetWidth(*light, Engine::Lerp(narrowing->from, narrowing->to, share));
    if (share >= 1) narrowing.reset();
}

void SchoolLightning::Check(const Ref<SchoolBaseController>& con, int skillid) {
    if (startTime == 0 || Time::Now() - startTime < StuckAfterSeconds || isCloseCheck) return;

    const auto girl = con.As<SchoolPlayerController>();
    if (girl && girl->DamageCom() && !girl->DamageCom()->IsSourceWeaponSkill(skillid)) {
        if (!IsAnyPartVisible()) return;
        Hide();
        girl->OnlineRecoveryNormalState();
    }
    // Clearing the time stops further checks until the next Show, also for a beam that was left on
    // because the skill test did not apply.
    startTime = 0;
}

void SchoolLightning::GameEndHide() {
    // The loop runs over a copy, so it stays valid if hiding a beam changes Inss.
    for (const auto& beam : std::vector(Inss)) {
        if (!beam) continue;

        beam->ForceHide();
        if (IsOn(beam->originalParent)) {
            beam->originalParent->SetActive(false);
            beam->parentHiddenAtEnd = true;
        }
    }
}
} // namespace Game
