/*
 * Registers the model, socket, expression and animator records of Features.h for reflection; a
 * type left off the list isn't registered here.
 */
#include "config/records/Features.h"
#include "engine/reflect/Register.h"

REGISTER(Game::ItemModelInfo, Game::GirlDefaultFeature, Game::ItemSocketInfo, Game::ItemExpressionPathInfo,
         Game::ItemExpressionInfo, Game::GirlSkillExpression, Game::FightSkillExpression, Game::AnimatorMixis,
         Game::AnimatorConfig, Game::GirlTransformer, Game::ChangeMaterial, Game::SettlementModel)
