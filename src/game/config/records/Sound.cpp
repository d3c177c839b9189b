#include "game/config/records/Sound.h"
#include "engine/reflect/Register.h"

REGISTER(Game::ch2jp)
REGISTER_AS(Game::AudioInfo, "Game.Audio.Info")
REGISTER_AS(Game::AudioMgrDateCfg, "Game.AudioMgr.DateCfg")
REGISTER_AS(Game::GMusicLoaderMusic, "Game.GMusicLoader.Music")
REGISTER_AS(Game::GMusicLoaderEvent, "Game.GMusicLoader.Event")
REGISTER_AS(Game::GMusicLoaderCombo, "Game.GMusicLoader.Combo")
REGISTER_AS(Game::GMusicLoaderConfig, "Game.GMusicLoader.Config")
REGISTER_AS(Game::GMusicLoaderAction, "Game.GMusicLoader.Action")
