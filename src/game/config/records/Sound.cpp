#include "game/config/records/Sound.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/CsvFile.h"

REGISTER(Game::ch2jp)
REGISTER_AS(Game::AudioInfo, "Game.Audio.Info")
REGISTER_AS(Game::AudioMgrDateCfg, "Game.AudioMgr.DateCfg")
REGISTER_AS(Game::GMusicLoaderMusic, "Game.GMusicLoader.Music")
REGISTER_AS(Game::GMusicLoaderEvent, "Game.GMusicLoader.Event")
REGISTER_AS(Game::GMusicLoaderCombo, "Game.GMusicLoader.Combo")
REGISTER_AS(Game::GMusicLoaderAction, "Game.GMusicLoader.Action")

namespace Game {
std::vector<TypeInfo> GMusicLoaderMusic::GetTypeInfo() {
    return {{"Time", "FLOAT", "时间"}, {"Type", "INT", "类型(0白板，1黄，2红)"}, {"Duration", "FLOAT", "持续时间"}};
}
} // namespace Game
