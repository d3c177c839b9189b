/*
 * Copies one arrow prefab into a ring and keeps two counts over it: how many arrows have come due
 * and how many are used. Enabled resets both, Frame reveals the arrows and then turns the rest,
 * and casts reach the ring through the launcher's OnCastSkill event. Arrows are used in the order
 * of the vector, so those from `nUse` on are the ones left.
 */
#include "game/combat/weapons/ArrowRingEff.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/ui/widgets/followers/TrackTransform.h"

using Engine::Time;
using Engine::Vec3;

REGISTER(ArrowRingEff)

void ArrowRingEff::OnCastSkill(int nSkillId) {
    if (nSkillId == nArrowSkillId) UseOneArrow();
}

void ArrowRingEff::UseOneArrow() {
    if (nUse >= effTransforms.size()) return;
    effTransforms[nUse++]->SetActive(false);
    // Adds to the turn still owed, so casts in quick succession are all made up for.
    nRotationAngle += AngleBetweenArrows();
}

void ArrowRingEff::Created() {
    if (!effObj) return;
    for (int i = 0; i < nNum; ++i) {
        effTransforms.push_back(Engine::Scene::Copy(effObj, {.parent = Object()}));
        effTransforms.back()->SetLocalPosition({});
    }
}

void ArrowRingEff::Enabled() {
    pLauncher = nullptr;
    showStartTime.reset();
    nShown = 0;
    nUse = 0;
    nRotationAngle = 0;
    nMinusAngle = 0;

    for (const auto& arrow : effTransforms) arrow->SetActive(false);
    PlaceArrows();
}

void ArrowRingEff::Frame() {
    if (effTransforms.empty()) return;
    // Tried again in each frame until the track has a unit with a controller.
    if (!pLauncher) FindLauncher();

    if (!showStartTime) showStartTime = Time::Now();
    const float age = Time::Now() - *showStartTime;
    // An arrow used before its time came counts as shown but stays hidden.
    for (; nShown < effTransforms.size() && age >= showDelay * static_cast<float>(nShown); ++nShown)
        effTransforms[nShown]->SetActive(nShown >= nUse);

    const bool isShowOver = age > showDelay * static_cast<float>(effTransforms.size());
    if (!isShowOver || nRotationAngle <= 0) return;

    // The last step is cut to what is left, so the ring stops exactly on its place.
    const float turn = std::min(nRotationAngle, Time::Delta() * nSpeed);
    nRotationAngle -= turn;
    nMinusAngle += turn;
    PlaceArrows();
}

void ArrowRingEff::Disabled() {
    if (pLauncher) pLauncher->OnCastSkill.Remove(this, &ArrowRingEff::OnCastSkill);
}

void ArrowRingEff::FindLauncher() {
    const auto track = Object()->Get<TrackTransform>();
    if (!track || !track->TrackObj()) return;

    pLauncher = track->TrackObj()->Get<SchoolBaseController>();
    if (pLauncher) pLauncher->OnCastSkill.Add(this, &ArrowRingEff::OnCastSkill);
}

void ArrowRingEff::PlaceArrows() {
    const Vec3 axis = bClockwise ? Vec3::Up : -Vec3::Up;
    for (std::size_t i = nUse; i < effTransforms.size(); ++i) {
        // With four arrows and one used, arrow 1 goes from 90 to 90 - 90 = 0 degrees, where arrow
        // 0 stood.
        const float degrees = AngleBetweenArrows() * static_cast<float>(i) - nMinusAngle;
        effTransforms[i]->SetLocalRotation(Engine::Rotation::About(axis, degrees));
    }
}

// Callers get here only when there is at least one arrow, which keeps the divisor above 0.
float ArrowRingEff::AngleBetweenArrows() const { return 360 / static_cast<float>(effTransforms.size()); }
