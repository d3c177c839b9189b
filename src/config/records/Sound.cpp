/*
 * Registers the audio and music loader records of Sound.h with the reflection system.
 */
#include "config/records/Sound.h"
#include "engine/reflect/Register.h"

REGISTER(Game::AudioInfo, Game::AudioMgrDateCfg, Game::ch2jp, Game::GMusicLoaderMusic, Game::GMusicLoaderEvent,
         Game::GMusicLoaderCombo, Game::GMusicLoaderConfig, Game::GMusicLoaderAction)
