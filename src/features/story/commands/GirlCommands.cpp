/*
 * Changes settings of girls on the stage in one step, without ids, so there is nothing to wait
 * for. Most commands go through ForEachGirl, which looks up the objects named by the first word
 * and hands each one with a Live2DModel to a small function. Two go their own way: effects are set
 * on the Live2DAnimation, and the automatic mouth finds its girl by number through Live2DMgr.
 */
#include "engine/render/MeshRenderer.h"
#include "engine/text/Text.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DLookAt.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/CartoonMgr.h"
#include "features/story/script/Cartoon.h"
#include "features/story/stage/CartoonObjects.h"

// What is set at once on girls. Other objects of a name are passed over.
namespace Game::Cartoon {
namespace {
template <class Work>
void ForEachGirl(const Execution& run, const Work& work) {
    // Word 0 is the name here, so the words for the work itself start at 1.
    for (const ObjectPtr& object : run.Named(0))
        if (const auto girl = object->Get<Live2DModel>()) work(*girl);
}

// The numbers of Live2DModel::ModifyMaterial
void SetBodyEffect(Execution& run) {
    constexpr int effect = 1;
    constexpr int append = 2;
    constexpr int remove = 4;
    // Only the exact word "true" switches it on; "1" or "True" switches it off.
    const bool isOn = run.Text(1) == "true";
    // On passes 1, 2, 0 and off passes 1, 4, 1.
    ForEachGirl(run, [&](Live2DModel& girl) { girl.ModifyMaterial(effect, isOn ? append : remove, isOn ? 0 : 1); });
}

// "set lookat GIRL X Y"; without a place she looks ahead again
template <auto look>
void Look(Execution& run) {
    // Without even a name there is nobody to turn.
    if (run.Count() == 0) return;
    std::optional<Engine::Vec3> place;
    // A place needs both numbers. A name with just an x counts as no place, and the empty value is
    // passed on.
    if (run.Count() > 2) {
        const Engine::Vec2 pixel = CartoonObjects::RateToScreenPos2(run.Float(1), run.Float(2));
        place = Engine::Vec3{pixel.x, pixel.y, 0};
    }
    ForEachGirl(run, [&](Live2DModel& girl) {
        // The method to call is the template's argument, so both look commands share this body.
        // Girls without a look-at part are passed over.
        if (girl.l2dLookAt) (*girl.l2dLookAt.*look)(place);
    });
}

void SetParameter(Execution& run) {
    // "0.5" sets the parameter to 0.5, while a word such as "off" gives the empty value, the same
    // one that ends a timed parameter in PlayLive2DParameter.
    const auto value = Engine::Text::Try<float>(run.Text(2)); // anything else lets go of it
    ForEachGirl(run, [&](Live2DModel& girl) { girl.SetParameterValue(run.Text(1), value); });
}

void SetSpineKeyword(Execution& run) {
    ForEachGirl(run, [&](Live2DModel& girl) {
        const auto renderer = girl.Object()->Below<Engine::MeshRenderer>();
        // Leaves the function for this girl only; the next one still gets her turn.
        if (!renderer) return;
        // A slot may be empty, hence the check. The keyword is on for 1 and off for any other
        // number.
        for (const auto& material : renderer->SharedMaterials())
            if (material) material->SetKeyword(run.Text(1), run.Int(2) == 1);
    });
}

void SetLive2DEffect(Execution& run) {
    // ForEachGirl can't serve here, since it looks for another component.
    for (const ObjectPtr& object : run.Named(0))
        if (const auto animation = object->Get<Live2DAnimation>()) animation->SetEffectActive(run.Text(1), run.Bool(2));
}

void SetAutoMouth(Execution& run) {
    // The word is the girl's number, not a name on the stage. Unreadable or negative words find
    // nobody, and the command does nothing.
    const auto id = Engine::Text::Try<int>(run.Text(0));
    const auto girl = id && *id >= 0 ? Live2DMgr::GetFirstActiveGirl(*id) : nullptr;
    // A model that rules out the automatic mouth is left as it is, for switching off as well as
    // on.
    if (girl && girl->Model() && !girl->Model()->IsDisableAutoMouth()) girl->SetEnabledAutoMouthInput(run.Int(1) == 1);
}

constexpr CommandKind girlCommands[] = {
    {"setl2dInMirror", "ob",
     [](Execution& run) { ForEachGirl(run, [&](Live2DModel& girl) { girl.MirrorTransition(run.Bool(1)); }); }},
    {"setl2dbodyeffect", "os", &SetBodyEffect},
    {"setl2dmaterial", "oiii",
     [](Execution& run) {
         // The raw numbers of ModifyMaterial: 1 2 0 does the same as setl2dbodyeffect with "true".
         ForEachGirl(run, [&](Live2DModel& girl) { girl.ModifyMaterial(run.Int(1), run.Int(2), run.Int(3)); });
     }},
    {"setlookat", "*", &Look<&Live2DLookAt::SetLookPos>},
    {"setlookto", "*", &Look<&Live2DLookAt::SetLookToPos>},
    {"setparameter", "oss", &SetParameter},
    {"setstand", "*om",
     [](Execution& run) { ForEachGirl(run, [&](Live2DModel& girl) { girl.SetStandMotion(run.Text(1, "")); }); }},
    {"setspinekeyword", "ssi", &SetSpineKeyword},
    {"setanimator_enabled", "ss",
     [](Execution& run) {
         ForEachGirl(run, [&](Live2DModel& girl) { girl.SetAnimatorEnabled(run.Text(1) == "true"); });
     }},
    {"setLive2DEffect", "osb", &SetLive2DEffect},
    {"settouchheadonce", "s",
     [](Execution& run) {
         // The model holds its interface weakly, so lock gives null if that is already gone.
         ForEachGirl(run, [](Live2DModel& girl) { CartoonMgr::OnLive2DTouchHead(girl.Interface.lock()); });
     }},
    {"setautomouth", "si", &SetAutoMouth},
};
} // namespace

std::span<const CommandKind> GirlCommands() { return girlCommands; }
} // namespace Game::Cartoon
