/*
 * Keeps shared data in one DataCenter, which LocalUrl also goes through to find its own instance.
 * The constructor makes the LocalUrl, but its table is empty until Init has run, so earlier
 * lookups give "".
 */
#include "app/startup/DataCenter.h"
#include "engine/reflect/Register.h"
#include "features/cafe/rhythm/GMiniMusicMgr.h"
#include "game/config/tables/CsvFile.h"
#include "game/package/Hardware.h"

REGISTER(Game::LocalUrl, Game::DataCenter)

namespace Game {
void LocalUrl::Initialize() { datas = CsvFile::Load<std::string, LocalUrlData>("localurl.txt", "Key", 2); }

std::shared_ptr<LocalUrl> LocalUrl::GetInstance() { return DataCenter::Ins().localUrl; }

std::string LocalUrl::Get(std::string_view key) {
    const auto* row = GetInstance()->datas.Find(key);
    return row ? (*row)->Value : "";
}

DataCenter::DataCenter() : hardWare(Hardware::Get()), localUrl(std::make_shared<LocalUrl>()) {}

DataCenter& DataCenter::Ins() {
    // Allocated and never deleted, so it stays usable while other statics are destroyed at exit.
    static DataCenter& center = *new DataCenter;
    return center;
}

Engine::Routine DataCenter::Init() {
    hardWare->LoadConfig();
    localUrl->Initialize();
    // Gives the frame back after both files have been read.
    co_await Engine::NextFrame();
}

std::shared_ptr<GMiniMusicMgr> DataCenter::GameMusicMgr() {
    if (!gameMusicMgr) gameMusicMgr = GMiniMusicMgr::Get();
    return gameMusicMgr;
}

void DataCenter::OnBeginLoadScene() {
    // The pointer is kept, so GameMusicMgr goes on returning the same object.
    if (gameMusicMgr) gameMusicMgr->OnDestroy();
}

void DataCenter::Destroy() {
    if (gameMusicMgr && gameMusicMgr->loader) gameMusicMgr->loader->Destroy();
}
} // namespace Game
