/*
 * Registers the text records for reflection and declares which columns hold sprites and which hold
 * keys of texts.
 */
#include "game/config/records/Texts.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/ContentNames.h"

REGISTER(Game::LangInfo, Game::GirlMsgInfo, Game::LetterInfo, MagicDescription, SkillDesInfo)
REGISTER_AS(Game::TipLoadTipData, "Game.TipLoad.TipData")
REGISTER_AS(Game::FightStoryMsgMsgInfo, "Game.FightStoryMsg.MsgInfo")

// What the tables name.
namespace {
using Game::ContentNames, Game::Names;

// The text's key is built from the cell by putting it in place of {0}: "a7" becomes _GirlMsg.a7.
const ContentNames girlMessages("Setting/Language/ignore/GirlMsg.txt",
                                {{"IconPath", Names::Sprite}, {"Msg", Names::Text("_GirlMsg.{0}")}});
const ContentNames storyMessages("Setting/Language/ignore/StoryMsg.txt",
                                 {{"Picture", Names::Sprite}, {"Content", Names::Text("_StoryMsg.{0}")}});
// All three columns share one prefix, so equal cells lead to the same text.
const ContentNames girls("Setting/Girl/GirlInfo.txt", {{"GirlName", Names::Text("_GirlInfo.{0}")},
                                                       {"NickName", Names::Text("_GirlInfo.{0}")},
                                                       {"GetMsg", Names::Text("_GirlInfo.{0}")}});
// The source here is a name, not a file path; the key "start" leads to ui.start.
const ContentNames labels("Game.Label", {{"key", Names::Text("ui.{0}")}});
} // namespace
