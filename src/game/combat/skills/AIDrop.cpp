#include "game/combat/skills/AIDrop.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/monsters/SchoolAIController.h"

REGISTER(Game::AIDrop)

namespace Game {
void AIDrop::Restart() {
    aiController = Object()->Get<SchoolAIController>();
    if (aiController) lastHealthRatio = aiController->GetHealthPercent();
}

void AIDrop::Started() { Restart(); }

void AIDrop::Frame() { PayOut(); }

void AIDrop::Disabled() { PayOut(); }

void AIDrop::PayOut() {
    // A monster without a combat component reads as having no health, though it has lost none.
    if (!aiController || !aiController->HasDamageCom() || bloodPer <= 0) return;

    const float lost = lastHealthRatio - aiController->GetHealthPercent();
    if (lost < bloodPer) return;

    const int steps = Engine::Round(lost / bloodPer);
    lastHealthRatio -= bloodPer * static_cast<float>(steps);

    const int count = Engine::Cut(static_cast<double>(steps) * itemPer);
    if (count > 0) DropMgr::Drop(Object()->Position(), itemId, count, /*useOffset=*/false);
}
} // namespace Game
