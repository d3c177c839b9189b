#pragma once
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <memory>

namespace Game {
struct MapInfo;

// Every scene of the game is a map, and its root object has this component. Load is the one way to change scenes:
//
//     Load -> onLeave(old) -> onLoading(new) -> the scene is loaded -> onEnter(new)
//
// onReady, onPass and onFailed come from the level while the map is current.
class Map : public Engine::Component {
  public:
    using Info = MapInfo;
    using Handler = Engine::Callback<void(const std::shared_ptr<MapInfo>&)>;

    static Engine::Ref<Map> current;
    static Engine::Ref<Map> preMap;
    static std::shared_ptr<MapInfo> loadingInfo; // of the map that was asked for last

    // On a client, the Lua functions Map.OnLoading and so on.
    static Handler onLoading;
    static Handler onEnter;
    static Handler onLeave;
    static Handler onPass;
    static Handler onFailed;
    static Handler onReady;

    static inline bool PlayZareBGM = true;       // the theme of the player's own cafe should play
    static inline bool PlayOtherZareBGM = false; // that of another player's cafe plays; it survives the next load
    static inline bool IsInOtherCafe = false;    // the music survives the next load

    std::shared_ptr<MapInfo> info; // its row of the map table, or null

    // Loads the map table, binds the callbacks, and finds the row of the current scene.
    static void Initialize();
    static void InitLuaCB();
    static void ReleaseLuaCB();
    // Gives a scene that was started on its own the row of the test map.
    static void InitSingle();
    static std::shared_ptr<MapInfo> Find(int mapId);

    // Starts loading a map. Returns false, and changes nothing, if it is unknown, not allowed or being loaded.
    static bool Load(int mapId);
    // Obsolete: logs an error and returns false.
    static bool Load(const std::string& name, const Engine::Callback<void()>& onComplete);
    // Returns true if the music goes on when the first map is left for the second.
    static bool CheckNeedIgnoreMusic(const std::shared_ptr<MapInfo>& preInfo, const std::shared_ptr<MapInfo>& next);

    // Starts the music, and two frames later calls onEnter.
    void EnterGame();
    void ReadyGame();
    void PassGame();
    void FailedGame();

    // Of the current map; -1, empty or false when there is none.
    static int id();
    static int musicId();
    static std::string scene();
    static std::string type();
    static std::string mapName();
    static bool isFight();
    static bool isOnline(); // for fights on a room server
    static bool isStoryChapter();
    static bool isMain();
    static bool isLogin();
    static int loadingId();

    // Keeps this map's music off; switching back starts it.
    static bool disableMusic() { return disableMusicTemp; }

    static void SetDisableMusic(bool value);
    static void OnButtonClickPhoneBack();
    static void QuitGame();

    void Created() override;
    void PhysicsStep() override;
    void Frame() override;
    void LateFrame() override;
    void Paused(bool pause) override;

    DESCRIBE_CLASS(Map, (Engine::Component)) {
        MEMBERS(Map, onLoading, onEnter, onLeave, onPass, onFailed, onReady, PlayZareBGM, PlayOtherZareBGM,
                IsInOtherCafe, Initialize, InitLuaCB, ReleaseLuaCB, InitSingle, Find, EnterGame, ReadyGame, PassGame,
                FailedGame, OnButtonClickPhoneBack, QuitGame)
        d.Member("Load", Engine::Overload<bool(int)>(&Map::Load));
        d.Member("Load", Engine::Overload<bool(const std::string&, const Engine::Callback<void()>&)>(&Map::Load));
        d.Member("current", &Map::current, Engine::ReadOnly);
        d.Member("preMap", &Map::preMap, Engine::ReadOnly);
        d.Member("loadingInfo", &Map::loadingInfo, Engine::ReadOnly);
        d.Member("info", &Map::info, Engine::ReadOnly, Engine::NotSaved);
        d.Property("id", &Map::id);
        d.Property("musicId", &Map::musicId);
        d.Property("scene", &Map::scene);
        d.Property("type", &Map::type);
        d.Property("mapName", &Map::mapName);
        d.Property("isFight", &Map::isFight);
        d.Property("isOnline", &Map::isOnline);
        d.Property("isStoryChapter", &Map::isStoryChapter);
        d.Property("isMain", &Map::isMain);
        d.Property("isLogin", &Map::isLogin);
        d.Property("loadingId", &Map::loadingId);
        d.Property("disableMusic", &Map::disableMusic, &Map::SetDisableMusic);
    }

  private:
    static Engine::Routine LoadSequence(std::shared_ptr<MapInfo> next);
    static void DecideMusic(const std::shared_ptr<MapInfo>& next);
    Engine::Routine EnterSequence();
    void StartMusic();
    void Preload();
    void CheckScreenSize();

    static constexpr float MusicFadeSeconds = 1;

    static inline bool disableMusicTemp = false;
    static inline bool ignoreMusic = false; // the next map leaves the playing music alone
    static inline int curMapLoading = -1;

    int PreHeight = -1; // of the screen at the last check
    int PreWidth = -1;
    float lastCheckTime = 0; // real time
};
} // namespace Game
