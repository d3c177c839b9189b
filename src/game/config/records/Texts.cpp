#include "game/config/records/Texts.h"
#include "engine/reflect/Register.h"

REGISTER(Game::LangInfo, Game::GirlMsgInfo, Game::LetterInfo, MagicDescription, SkillDesInfo)
REGISTER_AS(Game::TipLoadTipData, "Game.TipLoad.TipData")
REGISTER_AS(Game::FightStoryMsgMsgInfo, "Game.FightStoryMsg.MsgInfo")
