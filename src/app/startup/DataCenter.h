#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Routine.h"
#include "game/config/records/System.h"
#include <memory>
#include <string>
#include <string_view>

namespace Game {
class GMiniMusicMgr;
class Hardware;

// Addresses that scripts open: localurl.txt
class LocalUrl {
  public:
    Engine::OrderedMap<std::string, std::shared_ptr<LocalUrlData>> datas;
    void Initialize();
    static std::shared_ptr<LocalUrl> GetInstance();
    static std::string Get(std::string_view key); // empty for an unknown key

    DESCRIBE(LocalUrl, (), datas, Initialize, GetInstance, Get)
};

// Holds data that belongs to no single subject.
class DataCenter {
  public:
    static DataCenter& Ins();
    Engine::Routine Init();
    std::shared_ptr<GMiniMusicMgr> GameMusicMgr(); // made when first asked for
    void OnBeginLoadScene();
    void Destroy();

    std::shared_ptr<Hardware> hardWare;
    std::shared_ptr<LocalUrl> localUrl;
    std::shared_ptr<GMiniMusicMgr> gameMusicMgr;

    DESCRIBE_CLASS(DataCenter, ()) {
        MEMBERS(DataCenter, hardWare, localUrl, gameMusicMgr, OnBeginLoadScene, Destroy)
        d.Property("Ins", &DataCenter::Ins);
        d.Property("GameMusicMgr", &DataCenter::GameMusicMgr);
    }

  private:
    DataCenter();
};
} // namespace Game
