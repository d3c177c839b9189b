/*
 * Runs the wipes between scenes by growing "_CutOut" on the image's material while one group of
 * tweened objects plays over it. StartRoll and RollSpecial set the pattern and height on the
 * material, then call Play, which restarts the chosen group, sets the cut-out to 0 and leaves a
 * repeating timer to raise it. Created has to find the image and the groups first. The latest
 * instance is reachable through `ins`.
 */
#include "features/gacha/MaskController.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Graphic.h"
#include "game/audio/Audio.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;

template <class Reader>
void MaskController::DescribeMembers(Reader& d) {
    using Self = MaskController;
    MEMBERS(Self, allTime, speed, specialPosY, notSpecialPosY, templates, senceEnv, StartRoll, RollSpecial, Play,
            OnComplete)
    d.Member("ins", &Self::ins, ReadOnly);
}

REGISTER(MaskController)

namespace {
constexpr int Patterns = 3; // of StartRoll
constexpr int Special = 5;

struct Wipe {
    const char* node;
    const char* sound;
};

// The position in this table is the number given to Play and the index in `trans`. StartRoll picks
// from the first three, RollSpecial takes the last, and an empty sound plays nothing.
constexpr Wipe Wipes[] = {{"CircleTween", "Play_S_UI_Gacha_Cc_Down_Change"},
                          {"LeftTween", "Play_S_UI_Gacha_Cc_Left_Change"},
                          {"RightTween", "Play_S_UI_Gacha_Cc_Right_Change"},
                          {"UpTween", ""},
                          {"DownTween", ""},
                          {"SpecialTween", "Play_S_UI_Gacha_Cc_Center_Change"}};
} // namespace

Ref<Material> MaskController::Material() const { return image ? image->Material() : nullptr; }

void MaskController::Created() {
    ins = this;
    image = Object()->Get<Graphic>();
    for (std::size_t i = 0; i < Groups; ++i) trans[i] = Object()->Child(Wipes[i].node);
    if (senceEnv) {
        senceEnvIns = Scene::Copy(senceEnv);
        Utils::SetParent(Object(), senceEnvIns, /*bReset=*/true, /*bNotScale=*/false);
        senceEnvIns->SetActive(false);
    }
    PrepareGroups();
}

void MaskController::Enabled() {
    for (const ObjectPtr& group : trans)
        if (group) group->SetActive(false);
}

void MaskController::Destroyed() {
    // A newer controller may have taken `ins` over and must keep it.
    if (ins == this) ins = nullptr;
}

void MaskController::PrepareGroups() {
    anims = Object()->AllBelow<TweenAnimation>(Include::Inactive);
    if (templates.empty()) return;

    // One decoration is picked for all groups, then copied below every tweened object so that it
    // moves along. The upper bound of Random::Int is excluded, so the index stays in range.
    const ObjectPtr& decoration =
        templates[static_cast<std::size_t>(Random::Int(0, static_cast<int>(templates.size())))];
    for (const auto& animation : anims) {
        const ObjectPtr copy = Scene::Copy(decoration, {.parent = animation->Object()});
        copy->SetLocalPosition({});
        copy->SetLocalRotation(Rotation::Identity);
    }
}

void MaskController::StartRoll(bool istotal) {
    int pattern = Random::Int(0, Patterns);
    // Moves a repeat on to the next pattern: after 2, another 2 becomes 0. At first lastType is
    // -1, which no pattern equals.
    if (pattern == lastType) pattern = (pattern + 1) % Patterns;
    lastType = pattern;

    if (const auto material = Material()) {
        material->SetInt("_AnimType", pattern);
        material->SetFloat("_PosY", notSpecialPosY);
    }
    if (image) image->SetEnabled(true);
    Play(pattern);
    // Even with `istotal`, the decoration shows in about half of the wipes.
    const bool showsDecoration = Random::Int(0, 2) == 0 && istotal;
    if (senceEnvIns) senceEnvIns->SetActive(showsDecoration);
}

// Uses the material's pattern 0 at another height. It leaves lastType alone, so the next StartRoll
// still avoids its own previous pattern.
void MaskController::RollSpecial() {
    if (const auto material = Material()) {
        material->SetInt("_AnimType", 0);
        material->SetFloat("_PosY", specialPosY);
    }
    Play(Special);
    if (image) image->SetEnabled(false);
    if (senceEnvIns) senceEnvIns->SetActive(false);
}

void MaskController::Play(int type) {
    // The number indexes the table below, so it has to be checked before anything else.
    if (type < 0 || type >= static_cast<int>(Groups)) {
        Logger::Error("There is no transition {0}.", type);
        return;
    }

    if (image) image->MarkMaterial();
    if (anims.empty()) PrepareGroups();
    for (std::size_t i = 0; i < Groups; ++i) {
        if (!trans[i]) continue;
        const bool isChosen = static_cast<int>(i) == type;
        trans[i]->SetActive(false); // so that its tweens start over
        // OnComplete may have hidden children at the end of an earlier wipe; activating the group
        // alone wouldn't bring those back.
        for (const ObjectPtr& child : trans[i]->Children())
            if (isChosen) child->SetActive(true);
        trans[i]->SetActive(isChosen);
    }
    Object()->SetActive(true);

    if (const auto material = Material()) material->SetFloat("_CutOut", 0);
    // With the defaults, 20 steps of 0.05 reach 1. Rounding up makes an uneven division overshoot
    // rather than fall short: a speed of 0.3 gives 4 steps, up to 1.2.
    const int steps = Ceil(allTime / speed);
    const auto grow = [this, step = speed / allTime] {
        if (const auto material = Material()) material->SetFloat("_CutOut", material->GetFloat("_CutOut") + step);
        if (image) image->MarkMaterial();
    };
    Timer::Add(speed, {this, grow}, steps);
    if (const char* sound = Wipes[type].sound; *sound) Audio::PlaySound(sound);
}
} // namespace Game
