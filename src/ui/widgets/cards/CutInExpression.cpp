/*
 * Defines GetConfig, whose shared pointer is made from what NOT_BUILT yields.
 */
#include "config/records/Skills.h"
#include "engine/NotBuilt.h"

std::shared_ptr<CutInExpression> CutInExpression::GetConfig(const Game::CharacterCard&) {
    return NOT_BUILT("finds the row");
}
