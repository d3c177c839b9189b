/*
 * Registers the text, message and cartoon records of Texts.h; the last two are named without a
 * namespace.
 */
#include "config/records/Texts.h"
#include "engine/reflect/Register.h"

REGISTER(Game::LangInfo, Game::GirlMsgInfo, Game::TipLoadTipData, Game::FightStoryMsgMsgInfo, Game::ChangeCartoonConfig,
         Game::CartoonConfig, Game::LetterInfo, MagicDescription, SkillDesInfo)
