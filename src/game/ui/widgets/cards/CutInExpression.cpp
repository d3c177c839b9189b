/*
 * Finds the cut-in record whose four id parts all equal those of a card, comparing by value across
 * integer types, and returns null without a configuration or a match.
 */
#include "game/combat/skills/DamageConfig.h"
#include "game/config/records/Skills.h"
#include "game/items/kinds/CharacterCard.h"

std::shared_ptr<CutInExpression> CutInExpression::GetConfig(const Game::CharacterCard& card) {
    const auto& config = Game::DamageConfig::Instance;
    if (!config) return nullptr;

    const auto row = std::ranges::find_if(config->CutInExpression, [&](const auto& one) {
        return std::cmp_equal(one->Genre, card.G()) && std::cmp_equal(one->Detail, card.D()) &&
               std::cmp_equal(one->Particular, card.P()) && std::cmp_equal(one->Level, card.L());
    });
    return row != config->CutInExpression.end() ? *row : nullptr;
}
