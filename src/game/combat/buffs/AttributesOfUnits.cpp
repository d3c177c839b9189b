// The lasting attributes that reach beyond the combat component: a unit's look and controller, its squad, other units.
#include "engine/animation/Animator.h"
#include "engine/render/MeshRenderer.h"
#include "game/assets/Assets.h"
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/buffs/SpiritLink.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/units/LinkMgr.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/effects/CharacterCustomization.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamFormation.h"
#include "game/fight/squad/TeamMember.h"

namespace Game {
namespace {
using MatColorChange = SchoolCharacterBase::MatColorChange;

// Switches a parameter of the unit's animator that has the attribute's name.
template <bool SchoolBaseController::*flag>
void SetAnimatorFlag(const MagicUse& use) {
    // Counted before the controller is looked for, so that a start on a unit without one is still
    // matched by its end.
    const bool isHeld = use.Hold();
    const auto controller = use.target.Controller;
    if (!controller) return;

    (*controller).*flag = isHeld;
    const auto body = controller->baseCharacter();
    if (body && body->animator())
        body->animator()->SetBool(MagicDefine::Instance().GetStringFromId(use.attribute.AttribType), isHeld);
}

void Immortal(const MagicUse& use) {
    const bool isHeld = use.Hold();
    // The flag is the reverse of the count: the hit points may reach zero again once the last
    // holder has ended.
    if (use.target.Controller) use.target.Controller->IsCanHitPointToZero = !isHeld;
}

void WeaponShield(const MagicUse& use) {
    const bool isHeld = use.Hold();
    // While another buff still holds the shield, an end changes nothing. Only the last one goes
    // on, and sets the health to 0. A further start sets the shield up again with its own values.
    if (use.isEnd && isHeld) return;

    use.target.InitWeaponShieldHealth(use.isEnd ? 0 : use.Amount(0), use.Plain(1), use.Plain(2), use.Plain(3),
                                      static_cast<emAttributeType>(use.Plain(4)),
                                      static_cast<EPawnMeshMaterialType>(use.Plain(5)));
}

// Nothing is counted here; the list itself may hold a camp several times. Each start puts one
// entry in front, and each end removes one, so two buffs for the same camp need two ends.
void ChangePriorityAttackCamp(const MagicUse& use) {
    const auto monster = use.target.Controller.As<SchoolAIController>();
    if (!monster) return;

    const auto camp = static_cast<ECharacterCamp>(use.Plain(0));
    std::vector<ECharacterCamp>& camps = monster->priorityAttackCamp;
    if (use.isEnd) {
        if (const auto found = std::ranges::find(camps, camp); found != camps.end()) camps.erase(found);
        return;
    }

    camps.insert(camps.begin(), camp);
    // The target is chosen only after the camp has joined the list.
    if (use.Plain(1) == 1) monster->SelectBestTarget(camp);
}

// The division is between whole numbers and drops the remainder towards zero: 25 adds 2 and -25
// takes 2 away, so an end cancels its start exactly. The rate is static and thus not tied to the
// target.
void AddDropHpRate(const MagicUse& use) { DropOthers::drophprate += static_cast<float>(use.Change(0) / 10); }

// ---- Looks

void SwapMaterial(const MagicUse& use) {
    const bool isHeld = use.Hold();
    const auto object = use.target.TransController();
    if (!object) return;

    // The original materials return only with the last holder. An end before that leaves the
    // present look alone, as the row below is then null.
    if (!isHeld) CharactorMaterials::Restore(object);
    const auto row = use.isEnd ? nullptr : FeatureManage::GetChangeMaterialById(use.Plain(0));
    if (!row) return;

    // If the material can't be loaded, the unit keeps the look it has.
    if (const auto material = Assets::Load<Engine::Material>("Assets/" + row->Path, Cache::Unload::WithScene))
        CharactorMaterials::Override(object, material, CharactorMaterials::Lines::Keep);
}

// Returns a fade from the colours that the target has now to the attribute's.
MatColorChange NewColorChange(const MagicUse& use) {
    // Colour parts come as 0 to 255 and are needed as 0 to 1: 51 becomes 0.2.
    const auto part = [&](std::size_t index) { return static_cast<float>(use.Plain(index)) / 255; };
    const Engine::Color wanted{part(1), part(2), part(3), part(4)};

    MatColorChange change;
    change.Type = static_cast<EShaderColorType>(use.Plain(0));
    change.skillid = use.skill.SkillId;
    // Counts the buff that creates the fade; ChangeAmientEmissive counts the later ones.
    change.count = 1;
    change.SetDuration(static_cast<float>(use.Plain(5)));

    for (const auto& renderer : use.target.TransController()->AllBelow<Engine::SkinnedMeshRenderer>()) {
        const auto shared = renderer->SharedMaterial();
        // Materials without this colour are left out, so the fade may end up empty. The map's key
        // is the material, so renderers that share one add a single entry.
        if (shared && shared->Has(change.sType()))
            change.mc.try_emplace(shared, std::array{shared->GetColor(change.sType()), wanted});
    }
    return change;
}

void ChangeAmientEmissive(const MagicUse& use) {
    // The list of fades is on the launcher's body, although the colours are those of the target.
    // Start and end must therefore name the same launcher.
    const auto body = use.launcher && use.launcher->Controller ? use.launcher->Controller->baseCharacter() : nullptr;
    if (!body) return;

    // One skill may run several fades as long as their types differ, so both are compared.
    const auto running = std::ranges::find_if(body->mcc, [&](const MatColorChange& change) {
        return change.skillid == use.skill.SkillId && static_cast<int>(change.Type) == use.Plain(0);
    });

    if (running != body->mcc.end()) {
        running->count += use.isEnd ? -1 : 1;
        // The colours go back once no holder is left. A new start while the fade is still in the
        // list raises the count to 1 and calls that off.
        running->Restore = running->count < 1;
        if (!use.isEnd) running->SetDuration(static_cast<float>(use.Plain(5)));
    } else if (!use.isEnd && use.target.Controller) {
        // A fade without materials isn't kept. The end of its buff then finds nothing and does
        // nothing.
        if (MatColorChange change = NewColorChange(use); !change.mc.empty()) body->mcc.push_back(std::move(change));
    }
}

// ---- Ties between units

void Link(const MagicUse& use) {
    // A unit isn't linked to itself, so neither a start nor an end does anything then.
    if (use.launcher == &use.target) return;

    if (use.isEnd)
        LinkMgr::RemoveLine(use.launcher, &use.target);
    else
        LinkMgr::AddLine(use.launcher, &use.target);
}

// A unit is in one spirit link at a time, with -1 for none, and the first one stays. A buff of
// another skill is ignored meanwhile, and since its id doesn't match, its end can't break the
// link.
void JoinSpiritLink(const MagicUse& use) {
    DamageCompent& unit = use.target;
    if (use.isEnd) {
        if (unit.SpiritLinkSkillId == use.skill.SkillId) unit.LeaveSpiritLink();
    } else if (unit.SpiritLinkSkillId == -1 && unit.IsAlive()) {
        unit.SpiritLinkSkillId = use.skill.SkillId;
        // V1 works the other way round from V2 and V3: the effect shows unless it is 1, while the
        // others are on only when theirs is 1.
        SpiritLinkMgr::Join(
            use.skill.SkillId, unit,
            {.showEff = use.Plain(1) != 1, .breakSync = use.Plain(2) == 1, .breakValSync = use.Plain(3) == 1});
    }
}

// ---- The squad

Engine::Ref<TeamMember> MemberOf(const DamageCompent& unit) {
    // Gives null for a unit that no player controller belongs to, so callers must check.
    return unit.PlayerController ? unit.PlayerController->member : nullptr;
}

// A dead girl's share isn't part of the capacity; her revival brings it back.
void ChangeShieldShare(TeamFighting& squad, TeamMember& member, int points, int skillId) {
    // The share changes even for a dead girl, so that it is right when she is revived.
    member.ActualShield += points;
    if (!member.playerController || member.playerController->IsDead()) return;

    squad.maxShield = std::max(squad.maxShield + points, 0);
    // A gain also fills the shield by the same points. A loss only cuts off what no longer fits:
    // when the capacity falls from 500 to 400, a shield of 450 becomes 400 and one of 300 stays.
    if (points > 0)
        squad.AddShieldEcAuto(static_cast<float>(points), skillId);
    else
        squad.SetCurrShield(std::min(squad.currShield(), static_cast<float>(squad.maxShield)));
}

void AddShieldMax(const MagicUse& use) {
    const auto squad = use.target.team.lock();
    if (!squad) return;

    // Every member gets the full amount: 100 for three living girls adds 300 to the capacity. The
    // loop runs over a copy, so changes to the squad's list can't upset it.
    for (const auto& member : std::vector(squad->members))
        if (member) ChangeShieldShare(*squad, *member, use.Change(0), use.skill.SkillId);
}

void AddSingleShieldMax(const MagicUse& use) {
    const auto squad = use.target.team.lock();
    if (const auto member = MemberOf(use.target); member && squad)
        ChangeShieldShare(*squad, *member, use.Change(0), use.skill.SkillId);
}

void AddShieldPackageRate(const MagicUse& use) {
    if (const auto member = MemberOf(use.target)) use.AddRate(member->AddShieldPick, use.Change(0));
}

void MinusEvadeRecoverRate(const MagicUse& use) {
    const auto squad = use.target.team.lock();
    if (!squad) return;

    // The sign is turned round, so a positive V0 lowers the rate: 200 takes 0.2 off, and the end
    // gives it back.
    use.AddRate(squad->MinusEvadeRecoverRate, -use.Change(0));
    // Must follow the change of the rate, so that the cooldowns can take in the new value.
    squad->ChangeMoveSkillCDRate();
}

// The other girls vanish into the target, who carries them until her own buff ends.
void GirlMerge(const MagicUse& use) {
    const bool isHeld = use.Hold();
    const auto squad = use.target.team.lock();
    const auto carrier = MemberOf(use.target);
    // Nothing is done if the carrier is already in the wanted state, as with a second buff or an
    // end while another holds, or if someone else carries the squad. A buff refused for that last
    // reason never made its target the master, so its end doesn't break up the other merge.
    if (!squad || !carrier || carrier->IsMaster == isHeld || (isHeld && squad->Merge)) return;

    squad->Merge = isHeld;
    carrier->IsMaster = isHeld;
    // The same loop hides the girls and brings them back; the carrier herself is passed over.
    for (const auto& member : squad->members) {
        const auto girl = member ? member->playerController : nullptr;
        if (girl && girl != use.target.PlayerController) girl->OnMerge(isHeld);
    }

    // The centre and the places are worked out last, after every girl has been switched.
    squad->UpdateCenterPosition();
    TeamFormation::UpdateTeamMemberPosition(*squad);
}

constexpr KNpcAttribModifyFunc::Handler UnitAttributes[] = {
    {magic_AnimatorMagicVal1, SetAnimatorFlag<&SchoolBaseController::AnimatorMagicVal1>},
    {magic_AnimatorMagicVal2, SetAnimatorFlag<&SchoolBaseController::AnimatorMagicVal2>},
    {magic_AnimatorMagicVal3, SetAnimatorFlag<&SchoolBaseController::AnimatorMagicVal3>},
    {magic_Immortal, Immortal},
    {magic_WeaponShield, WeaponShield},
    {magic_ChangePriorityAttackCamp, ChangePriorityAttackCamp},
    {magic_AddDropHpRate, AddDropHpRate},
    {magic_ChangeMaterial, SwapMaterial},
    {magic_ChangeAmientEmissive, ChangeAmientEmissive},
    {magic_Link, Link},
    {magic_SpiritLink, JoinSpiritLink},
    {magic_AddShieldMax, AddShieldMax},
    {magic_AddSingleShieldMax, AddSingleShieldMax},
    {magic_AddShieldPackageRate, AddShieldPackageRate},
    {magic_MinusEvadeRecoverRate, MinusEvadeRecoverRate},
    {magic_GirlMerge, GirlMerge},
};
} // namespace

// The three animator rows share one template, with the flag to set as its argument; the
// parameter's name comes from the attribute's id.
std::span<const KNpcAttribModifyFunc::Handler> KNpcAttribModifyFunc::UnitHandlers() { return UnitAttributes; }
} // namespace Game
