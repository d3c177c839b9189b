#include "game/combat/damage/DamageTypes.h"
#include "game/combat/units/SchoolBaseController.h"

REGISTER(OnTakeDamageInfo, Game::KUIBuffNode, emSpecialState, emDOTstate)

namespace Game {
namespace {
std::vector<DamageComs> spareLists; // empty, but with the memory of their last use
}

ScratchComs::ScratchComs() {
    if (spareLists.empty()) return;

    LstFindComs = std::move(spareLists.back());
    spareLists.pop_back();
}

ScratchComs::~ScratchComs() {
    LstFindComs.clear();
    spareLists.push_back(std::move(LstFindComs));
}
} // namespace Game
