/*
 * Registers the sound and rhythm game records for reflection and declares what the columns of
 * their tables refer to: sound events, files, animations, bones, or numbers within bounds. A
 * column may appear several times with different patterns, each capturing another part of the
 * cell. The one method describes the columns of a chart and needs the full definition of TypeInfo,
 * which the header only declares.
 */
#include "game/config/records/Sound.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/CsvFile.h"

REGISTER(Game::ch2jp)
REGISTER_AS(Game::AudioInfo, "Game.Audio.Info")
REGISTER_AS(Game::AudioMgrDateCfg, "Game.AudioMgr.DateCfg")
REGISTER_AS(Game::GMusicLoaderMusic, "Game.GMusicLoader.Music")
REGISTER_AS(Game::GMusicLoaderEvent, "Game.GMusicLoader.Event")
REGISTER_AS(Game::GMusicLoaderCombo, "Game.GMusicLoader.Combo")
REGISTER_AS(Game::GMusicLoaderAction, "Game.GMusicLoader.Action")

// What the tables name.
namespace {
using Engine::TypeOf;
using Game::ContentNames, Game::ContentTable, Game::Names;

const ContentNames sounds("Setting/Audio/audio.txt", {{"path", Names::SoundEvent, "", /*isNeeded=*/true}});
const ContentNames voices("Setting/Audio/voice.txt", {{"path", Names::SoundEvent, "", /*isNeeded=*/true}});
const ContentNames motionVoices("Setting/Audio/voice_live2d.txt", {{"VoiceId", Names::Voice}});
// Players holds entries separated by ";", and each pattern picks one number of an entry. From
// "7,1,20,21,22" they take 7 as the girl, then 20, 21 and 22 as animation rows; the second number,
// 1, is matched by none.
const ContentNames songs("Setting/MiniGame/Music/all.txt",
                         {{"File", Names::File("Setting/MiniGame/Music/{0}")},
                          {"ZareID", Names::Sound, "", /*isNeeded=*/true},
                          {"Players", Names::Girl, R"((?:^|;)(\d+),)"},
                          {"Players", Names::Row("MiniGame/Music/animation.txt"), R"((?:^|;)\d+,\d+,(\d+))"},
                          {"Players", Names::Row("MiniGame/Music/animation.txt"), R"((\d+),\d+(?:;|$))"},
                          {"Players", Names::Row("MiniGame/Music/animation.txt"), R"((\d+)(?:;|$))"}});
// The bounds of Type match the kinds 0, 1 and 2 that GetTypeInfo lists.
const ContentNames notes("Setting/MiniGame/Music/*.txt",
                         {{"Duration", Names::Between(0, 3600)}, {"Type", Names::Between(0, 2)}});
const ContentTable charts("MiniGame/Music/*.txt", &TypeOf<Game::GMusicLoaderMusic>);
const ContentTable dates("Audio/DateVoiceCfg.txt", &TypeOf<Game::AudioMgrDateCfg>);
// Name is read in two ways: a cell that starts with a letter is an animation, one of digits alone
// is a sound. The patterns cannot both match, so "Jump1" is only the former and "1024" only the
// latter.
const ContentNames songEvents("Setting/MiniGame/Music/events.txt",
                              {{"MusicId", Names::Row("MiniGame/Music/all.txt")},
                               {"Type", Names::Between(1, 3)},
                               {"Controller", Names::File("Resources/Prefabs/NCafe/MiniGame/{0}")},
                               {"Name", Names::Animation, R"(^([a-zA-Z].*)$)"},
                               {"Name", Names::Sound, R"(^(\d+)$)"},
                               {"GirlId", Names::Girl}});
const ContentNames
    dances("Setting/MiniGame/Music/animation.txt",
           {{"Animation",
             Names::State("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/MusicGame.controller"), "",
             /*isNeeded=*/true},
            {"Obj", Names::File("Resources/Prefabs/DIY/Outdoor05/{0}")},
            {"Socket", Names::Bone}});
// The cell holds just the end of the event's name: "x" stands for Play_Vo_Girl01_x.
const ContentNames girlsLines("Setting/Feature/PlayerAudioInfoList.txt",
                              {{"AudioPath", Names::SoundEvent.As("Play_Vo_Girl01_{0}")}});
// This source is JSON, so the names are paths into it, with "*" in place of a key under dicInfo.
const ContentNames voicePacks("Setting/Audio/SoundBatchUpdate.json",
                              {{"dicInfo.*.paths", Names::File("AutoAudio/Windows/{0}")},
                               {"dicInfo.*.audition", Names::SoundEvent}});
} // namespace

namespace Game {
std::vector<TypeInfo> GMusicLoaderMusic::GetTypeInfo() {
    // Each entry gives a column's name, cell type and description. The order is that of the fields
    // in DESCRIBE, so a new column belongs in both places.
    return {{"Time", "FLOAT", "时间"}, {"Type", "INT", "类型(0白板，1黄，2红)"}, {"Duration", "FLOAT", "持续时间"}};
}
} // namespace Game
