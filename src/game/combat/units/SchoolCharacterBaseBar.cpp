// A monster's hit-point bar, which is emptied layer by layer.
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/config/records/Strength.h"
#include "game/config/records/Units.h"
#include "game/hud/screen/UIFightInterface.h"

using namespace Engine;
using namespace Game;

namespace {
constexpr float WholeBar = 10000; // the unit of a layer's share

// A unit without a damage component or without a break state reports 0, so the bar can be drawn
// for it too.
float BreakFill(const SchoolBaseController& unit) {
    const auto& com = unit.DamageCom();
    return com && com->breakState ? com->breakState->breakPre() : 0;
}
} // namespace

void SchoolCharacterBase::CreateHeadIcon() {
    const auto screen = UIFightInterface::Current;
    const auto monster = NpcDataMgr::Loaded().GetMonsterTemplateInfo(Controller()->TemplateId);
    // Without a screen there is nothing to draw on, and the two reads below need both entries of
    // BloodLayers. A monster with a shorter list gets no bar here.
    if (!screen || !monster || monster->BloodLayers.size() < 2) return;

    const int first = monster->BloodLayers[0];
    const int last = monster->BloodLayers[1];
    // Both ends count: layers 1 to 3 give 3 - 1 + 1 = 3, and the bar starts on layer 1.
    SetBloodLayer(last - first + 1, first, first);

    if (IsBoss())
        screen->SetBossHpActive(true, currentBloodLayer, monster->BloodForeIcon, bar.layerCount, monster->Icon,
                                monster->Name());
    else
        screen->RegisterMonster(Object(), Object().Id(), currentBloodLayer, bar.layerCount, monster->BloodForeIcon,
                                Controller()->CollideHeigh + monster->BloodHeightOffset, !monster->Break.empty());
}

void SchoolCharacterBase::SetBloodLayer(int layerCount, int startLayer, int currentLayer) {
    bar.layerCount = layerCount;
    bar.startLayer = startLayer;
    // Three layers get 3333 of the 10000 units each. A count of zero or less gives 0, which
    // RegisterBloodIcon takes to mean that there is no bar.
    bar.layerShare = layerCount > 0 ? Cut(1.0f / static_cast<float>(layerCount) * WholeBar) : 0;
    currentBloodLayer = currentLayer;
}

void SchoolCharacterBase::RegisterBloodIcon(bool bRegister, int damage) {
    // This also keeps the divisions by layerShare below from dividing by zero.
    if (bar.layerShare == 0) return;

    bar.endlessLeft -= static_cast<float>(damage);
    const float health =
        isInfiniteHpLayer ? bar.endlessLeft / static_cast<float>(bar.endlessMax) : Controller()->GetHealthPercent();
    const int share = Cut(health * WholeBar);
    // Layers count upwards as health falls. With three layers at half health, share is 5000 and
    // 5000 / 3333 is 1, so the layer is the one before the last. The remainder of 1667 then fills
    // half of it.
    int layer = bar.LastLayer() - share / bar.layerShare;

    // An endless bar gets all its layers back before the last one is reached.
    if (isInfiniteHpLayer && layer >= bar.LastLayer() - 1) {
        // Only whole layers are added, so the fill taken from the old share still holds. With
        // endlessMax 900 and three layers, 900 / 3 * 2 = 600 points come back.
        bar.endlessLeft += static_cast<float>(bar.endlessMax / bar.layerCount * (bar.layerCount - 1));
        layer = bar.startLayer - 1;
    }

    // The endless count above goes on without a screen, so damage dealt in the meantime is not
    // lost.
    if (!UIFightInterface::Current) return;
    if (!bRegister) {
        RemoveBar();
        return;
    }
    // An endless bar counts one layer lower, so after a refill to startLayer - 1 it shows
    // startLayer.
    currentBloodLayer = isInfiniteHpLayer ? layer + 1 : layer;
    ShowBar(static_cast<float>(share % bar.layerShare) / static_cast<float>(bar.layerShare));
}

// The screen must exist, as it is used here without a test. RegisterBloodIcon checks it before it
// calls this or RemoveBar.
void SchoolCharacterBase::ShowBar(float layerFill) const {
    UIFightInterface& screen = *UIFightInterface::Current;
    const float breakFill = BreakFill(*Controller());
    if (IsBoss())
        screen.UpdateBossHp(layerFill, currentBloodLayer, bar.LastLayer(), breakFill, isInfiniteHpLayer);
    else
        screen.UpdateMonsterHp(Object().Id(), layerFill, currentBloodLayer, bar.LastLayer(), breakFill);
}

void SchoolCharacterBase::RemoveBar() const {
    UIFightInterface& screen = *UIFightInterface::Current;
    if (IsBoss())
        screen.SetBossHpActive(false, 0, "", 0, "", "");
    else
        screen.RemoveMonster(Object().Id());
}

void SchoolCharacterBase::InitInfiniteHpInfo(int level) {
    if (!isInfiniteHpLayer) return;

    const auto strength = NpcDataMgr::Loaded().GetMonsterStrength(infiniteHpStrengthId, Controller()->TemplateId);
    if (!strength) {
        Logger::Error("can not find npc strength id: {0}", infiniteHpStrengthId);
        return;
    }
    // At least 1, because RegisterBloodIcon divides by it.
    bar.endlessMax = std::max(SchoolTools::ArrValue2IntbyLevel(strength->BaseHitPoint, level), 1);
    // The bar starts full, and this must be set before the call below draws from it.
    bar.endlessLeft = static_cast<float>(bar.endlessMax);
    RegisterBloodIcon(true);
}

void SchoolCharacterBase::UpdateHPShow() {
    if (Controller()->IsShowBlood) RegisterBloodIcon(true);
}
