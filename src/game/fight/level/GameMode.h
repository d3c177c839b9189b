#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "game/fight/level/GameEndType.h"
#include <memory>
#include <optional>
#include <vector>

class CameraInverseRender;
class Game_GearTriggerEvent;
class SchoolAIController;
class SchoolDestructibleController;
struct MonsterStrength;

namespace AIData {
struct FSpawnEnemyParam;
struct FSpawnEnemyPlayerModelParam;
} // namespace AIData

namespace Engine {
class StateMachine;
struct BlurEffect;
} // namespace Engine

namespace Online {
class BaseRoom;
class RoomAISync;
} // namespace Online

namespace Game {
class DamageStatistic;
class FightingCamera;
class GameTrigger;
class TeamFighting;
class TeamMember;
struct ChallengeAttribute;
struct HideMonsterEffect;

// EST_SpawnAll takes the level's monsters from the waves of MultiGirlMissionManager.
DEFINE_ENUM(emEnemySpawnType, int, EST_Normal, EST_SpawnAll)

// Runs one battle level, offline, on an online client or on the room server. It lives on the level's root object and
// ends with the scene. The map's script leads it through the level:
//
//     GameMode.instance:SpawnPlayer()
//     GameMode.instance:GameStart(180) -- sends "BeginPlay" to the level's state machines
//
// and one of these, the countdown or the squad's death calls GameEnd.
class GameMode : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    // Receives the spawned object, or null when its prefab could not be created.
    using BornCallback = Engine::Callback<void(const ObjectRef&)>;

    // A skill that the whole level adds to every girl or to monsters.
    struct SpecialSkillInfo {
        static constexpr int ForGirls = 1;
        static constexpr int ForMonsters = 2;

        int skillId = 0;
        int level = 0;
        int Type = 0;
        int MonId = 0;

        DESCRIBE(SpecialSkillInfo, (), skillId, level, Type, MonId)
    };

    // Makes the spawn actions of a map create another monster than they name.
    struct ReplaceEnemyData {
        static constexpr int AnyMap = -1;

        int mapID = 0;
        int oldEnemyID = 0;
        int newEnemyID = 0;

        DESCRIBE(ReplaceEnemyData, (), mapID, oldEnemyID, newEnemyID)
    };

    static constexpr int NoTimeLimit = -1;

    static Engine::Ref<GameMode> instance; // null outside a level

    // Authored with the level.
    ObjectRef bronPlace; // where the squads are born; the level's own object when unset
    std::vector<Engine::Ref<Engine::StateMachine>> gameFsm;
    std::string cameraPosName = "CameraPosition";

    Engine::Ref<FightingCamera> fightCamera;
    Engine::Ref<Online::RoomAISync> roomAISync; // only in online fights
    std::shared_ptr<DamageStatistic> damageStatistic;
    bool isBegin = false;
    bool isEnd = false;
    float SuccessGirlHPPer = 1;
    int PassEnemyCount = 0; // monsters that got past the level's pass triggers
    int SpawnMonsFailCount = 0;
    int SpawnMonsSuccessCount = 0;
    int AnimFailCount = 0; // monsters without an animator, and animation states that monsters lacked

    // Settings of the running level, mostly made by scripts. They are reset when the level is destroyed.
    static inline int levelType = 0; // also the bit of the auto-fight setting
    static inline int CurrLevelStar = 0;
    static inline int BaseZDL = -1; // the level's power rating; -1 switches level suppression off
    static inline emEnemySpawnType CurrSpawnType = emEnemySpawnType::EST_Normal;
    static inline bool pauseTime = false;         // stops the countdown and the skill energy
    static inline bool isChallengeCK = false;     // death and time-out count as success
    static inline bool isTimeOverSuccess = false; // time-out counts as success
    static inline bool forceSkipStory = false;
    static inline bool DontAddShieldAuto = false;
    static inline bool freezeShield = false;
    static inline bool IsTestFightCountOpen = false; // the squad is TestFightingDataCount girls of the test table
    static inline float BossPriorityDistence = 0;    // metres
    static std::vector<SpecialSkillInfo> specialSkill;
    static std::vector<int> DeadGirlList; // ids of girls who are left out of the squad
    static std::shared_ptr<ChallengeAttribute> challengeAttr;
    static std::optional<std::vector<std::shared_ptr<HideMonsterEffect>>> challengeHideEff;

    // These outlive a level.
    static inline bool CanAutoFight = false;
    static inline bool IsTestCameraAnim = true; // the last monster's death gets a camera shot
    static inline int TestFightingDataCount = 6;
    static inline bool isFirst = true; // the player has not cleared this level before
    static inline int Score = 0;
    static Engine::OrderedSet<int> tacticalSkillIDSet;

    // Lets a test driver take over a client's end of the level, in place of the log and the result.
    static inline Engine::Callback<void(emGameEndType)> endOverride;

    // Only scripts use these.
    static inline bool IsInProfiler = false;
    static inline bool isPause = false;
    static inline std::string levelName;
    static inline int MonsCount = 0;
    static inline int nowCount = 0; // monsters killed

    // The clock.
    static inline float GameTime = 0;       // the sum of all physics steps of all levels, in seconds
    static inline float fixedDeltaTime = 0; // the length of the last step

    // Spectating another player's squad, on an online client.
    static inline bool IsInOnlineLook = false;
    static inline std::optional<std::string> LookPlayerName;
    static std::shared_ptr<TeamFighting> followTeam;

    // Where the last monster died.
    static inline std::optional<Engine::Vec3> lastMonsPos;
    static inline std::optional<Engine::Rotation> lastMonsRoa;

    GameMode();
    ~GameMode() override;

    // ---- Start (GameMode.cpp) and end (GameModeEnd.cpp)

    // Spawns the squads of all room players and begins the fight's runtime.
    void SpawnPlayer();
    // Starts the level with a time limit in seconds, or NoTimeLimit. With 0 it stays paused. A second start is ignored.
    void GameStart(int fGameTime);
    void GameStart();
    // Ends the level once. An online client ends only on the room server's order.
    void GameEnd(emGameEndType reason, bool isOrder = false);
    // Ends the running level because the player leaves it.
    static void OnExit();

    // Draws where a new unit's cursor into the shared random table starts.
    static int DrawRandomOffset();

    static bool IsBegin() { return instance && instance->isBegin; }

    // Returns true when the level has ended or there is none.
    static bool IsEnd() { return !instance || instance->isEnd; }

    // The reason as it was given, before the challenge rules turned it into a success.
    emGameEndType currEndReson() const { return _currEndReson; }

    bool isGameEnded() const { return _currEndReson > emGameEndType::GET_Fighting; }

    bool Successed() const { return _currEndReson == emGameEndType::GET_Success; }

    static int Stage() { return instance ? instance->stage : 0; }

    static void SetStage(int value);

    // ---- The clock (GameModeEnd.cpp)

    // Returns true while the level is paused or has not been given a time.
    static bool Pause() { return instance && instance->IsPaused(); }

    static void SetPause(bool value);

    // Returns the physics steps since the level started.
    static int FrameCount() { return _frameCount; }

    // Starts the countdown anew with this total.
    void StartLeftTime(int fGameTime);

    void SetGameTime(int fGameTime) { StartLeftTime(fGameTime); }

    // Replaces the countdown's timer; its first tick comes after `delay` seconds.
    void ReCreateGameTimer(float delay);
    // Sets the seconds left. At 0 the level ends.
    void NotifyGameLeftTime(int time);
    // Stops the countdown and takes it off the screen.
    void RemoveGameLeftTime();
    // Stops the countdown.
    static void GMCloseTimeLimit();

    // Returns true once a second of the countdown has passed.
    bool IsGameBegin() const { return _gameLeftTime != _gameTotalTime; }

    float GameUsedTime() const { return static_cast<float>(_gameTotalTime - _gameLeftTime); }

    float GameleftTime() const { return static_cast<float>(_gameLeftTime); }

    // ---- Settings and the local squad (GameModeSettings.cpp)

    static int MonLevel() { return _MonLevel < 1 ? 1 : _MonLevel; }

    static void SetMonLevel(int value) { _MonLevel = value; }

    // The player's stored choice for levels of this type.
    static bool IsAutoFight();
    static void SetIsAutoFight(bool value);
    static bool IsSkipStory();
    static void AddSpecialSkill(int skillId, int type, int level, int monId);
    static void AddDeadGirl(int girlId);
    static void CloseSuppress();
    static void SetChallengeAttribute(int chapter, int index, int diff);
    // Gives a girl the level's special skills that are meant for girls.
    static void ApplySpecialSkills(TeamMember& girl);
    static void SkillEnergyFull();
    // The girl id and the power rating of the local squad's leader; 0 without one.
    int CurrGirlID() const;
    static int ZDL();
    // Returns the factor, 1 or more, by which a level of power `baseZdl` suppresses a squad of power `zdl`.
    static float GetDamageRate(int zdl, int baseZdl);
    // Returns "[G-D-P-L]" for the main card of each girl of the local squad.
    static std::vector<std::string> GetTeamCards();

    // ---- Monsters (GameModeEnemies.cpp)

    // Brings a monster, NPC or destructible into the level. After the level's end and for an unknown template it
    // returns null without calling back. A `dmgIndex` other than 0 asks for a unit index of the server's range; on an
    // online client it is that index.
    ObjectRef SpawnEnemy(const AIData::FSpawnEnemyParam& inParams, Engine::Vec3 position, Engine::Rotation rotation,
                         const std::string& batchId, const BornCallback& onBornEnemyHandle = {},
                         const std::shared_ptr<AIData::FSpawnEnemyPlayerModelParam>& PlayerModel = {},
                         std::uint16_t dmgIndex = 0);
    ObjectRef SpawnEnemy(const AIData::FSpawnEnemyParam& inParams, const ObjectRef& bornPlace,
                         const std::string& batchId, const BornCallback& onBornEnemyHandle = {},
                         std::uint16_t dmgIndex = 0);
    ObjectRef SpawnEnemy(const AIData::FSpawnEnemyParam& inParams,
                         const std::shared_ptr<AIData::FSpawnEnemyPlayerModelParam>& PlayerModel,
                         const ObjectRef& bornPlace, const std::string& batchId,
                         const BornCallback& onBornEnemyHandle = {});
    // Spawns at `bornPlace`, or at the squad without one. An online client asks the room server and returns null.
    ObjectRef SpawnEnemyLua(int NpcTid, int NpcLevel, const ObjectRef& bornPlace, int charType, int skill1, int skill2,
                            int skill3, int skill4);

    static void AddReplaceEnemyData(int mapID, int oldEnemyID, int newEnemyID);
    static void AddSomeReplaceEnemyData(const std::vector<ReplaceEnemyData>& datas);
    static void RemoveReplaceEnemyData(int mapID, int enemyID);
    static void RemoveSomeReplaceEnemyData(const std::vector<ReplaceEnemyData>& datas);
    // Returns the rule for this map, or else the first one for any map.
    static std::optional<ReplaceEnemyData> GetReplaceEnemyData(int mapID, int enemyID);
    static std::string GetKey(int mapID, int enemyID);

    // The running level's cache of computed strengths. Returns null without a level or an entry.
    static std::shared_ptr<MonsterStrength> GetMonsterStrength(int StrengthID);
    static void AddMonsterStrength(int StrengthID, std::shared_ptr<MonsterStrength> ms);

    // Sends "Idle" or "Think" to every monster outside the batch `batchId`.
    static void PauseAllEnemy(bool bPause, const std::string& batchId);
    static void KillAllEnemy();
    // Removes the enemies without a death.
    static void DestoryAllEnemy();
    static void PrintAllEnemyFSMStatus();
    static void SetLastMonsPos(Engine::Vec3 pos, Engine::Rotation roa);
    static void SetStaticMosCount(int count);

    static void AddStaticMosCount(int count) { MonsCount += count; }

    // Starts the destructible at once if BeginDestructibleLogic has run, and otherwise leaves it to that.
    static void RegisterDestructibleController(const Engine::Ref<SchoolDestructibleController>& controller);
    // Starts the waiting destructibles in growing rings around the player.
    static void BeginDestructibleLogic(const ObjectRef& transPlayer);

    // ---- Level scripts and triggers (GameModeScripts.cpp)

    // Sends an event to the level's state machines. An online client's only get "WaitServer".
    void FSMSendEvent(std::string_view eventName);
    // The same for the running level, if there is one.
    static void FsmSendEvent(std::string_view eventName);
    void FsmSetState(std::string_view stateName);
    void GameFsmEnd();
    static void AddTrgger(const Engine::Ref<GameTrigger>& t);
    static void RemoveGirlFromTrigger(int GirlIdx);
    // Lets the triggers see a girl who was moved to another one in an instant.
    static void DoTriggerEvent(TeamMember& mover, TeamMember& target);

    // ---- Spectating and the camera (GameModeView.cpp)

    // Starts watching the first squad that lives, or stops watching. Returns false unless this is an online client.
    static bool SetOnlineLook(bool IsLook);
    // While spectating, watches room player `id`, counted from 1.
    static void OnlineLookOther(int id);
    static void ShakeCamera(float strength, float time, int vibrato, float randomness, bool fadeout,
                            bool IsInDependentOfTime);
    static void ShakeCameraCancel();
    static void AddBlurOptimized();
    static Engine::Ref<Engine::BlurEffect> GetBlur();
    static void DeleteBlurOptimized();
    static Engine::Ref<CameraInverseRender> AddCameraInverseRender(const std::string& matPath);
    // Takes the camera to where the last monster died.
    static void LastMonsCam();

    void Created() override;
    void PhysicsStep() override;
    void Frame() override;
    void LateFrame() override;
    void Destroyed() override;

  private:
    using Arguments = std::vector<Engine::Value>;

    bool IsPaused() const { return _pause || (_gameTotalTime <= 0 && _gameTotalTime != NoTimeLimit); }

    void BindEvent(bool bind);
    void OnSetGameEndDebuger(const Arguments& parm);
    void NotifyPlayerInitComplete(const Arguments& parm);
    void SpawnOnlineSquads();
    void SpawnOfflineSquad();
    void CountSecond();
    void StopCountdown();
    void SampleFrameRate();
    bool HasFailedSpawnCheck() const;
    void EndOnServer(emGameEndType reason);
    void EndOnClient(emGameEndType reason);
    void ShowResult(emGameEndType reason);
    static void ClearLinks();
    static void ResetSettings();
    void SetUpMonster(SchoolAIController& monster, const AIData::FSpawnEnemyParam& inParams);
    void NotifyGameLogic();
    void TriggerEventStatistic(Engine::StateMachine& machine);

    std::weak_ptr<Online::BaseRoom> ownRoom; // an invitation to a match can replace the fight's room during a level

    static inline int _MonLevel = 0;
    static inline int _frameCount = 0;
    static std::vector<Engine::Ref<GameTrigger>> triggers;
    static std::vector<Engine::Ref<SchoolDestructibleController>> destructibleList; // those that wait for their start
    static SimpleDictionary<std::string, ReplaceEnemyData> dicReplaceEnemyData;

    emGameEndType _currEndReson = emGameEndType::GET_Fighting;
    int stage = 0;
    bool _pause = false;
    int _gameLeftTime = 0;        // seconds
    int _gameTotalTime = 0;       // seconds
    std::uint32_t _timerLeft = 0; // the countdown's LevelTimer
    int renderFrame = 0;          // frames in the current second
    float deltaFrameTime = 0;     // how much of that second has passed
    int outTime = 0;              // the screen's sleep timeout before the level
    bool hasInitDestructible = false;
    Engine::OrderedMap<int, std::shared_ptr<MonsterStrength>> mapCacheMonsterStrength;
    std::vector<Engine::Ref<Game_GearTriggerEvent>> tEvents;

    DESCRIBE_CLASS(GameMode, (Engine::Component)) {
        using Engine::Defaults, Engine::Overload;
        using Params = const AIData::FSpawnEnemyParam&;
        using Model = const std::shared_ptr<AIData::FSpawnEnemyPlayerModelParam>&;
        using Batch = const std::string&;
        using Born = const BornCallback&;

        MEMBERS(GameMode, bronPlace, gameFsm, cameraPosName, isBegin, isEnd, SuccessGirlHPPer, PassEnemyCount,
                SpawnMonsFailCount, SpawnMonsSuccessCount, AnimFailCount)
        d.Member("instance", &GameMode::instance, Engine::ReadOnly);
        d.Member("fightCamera", &GameMode::fightCamera, Engine::NotSaved);
        d.Member("damageStatistic", &GameMode::damageStatistic, Engine::NotSaved);
        MEMBERS(GameMode, levelType, CurrLevelStar, BaseZDL, CurrSpawnType, pauseTime, isChallengeCK, isTimeOverSuccess,
                forceSkipStory, DontAddShieldAuto, freezeShield, IsTestFightCountOpen, BossPriorityDistence,
                specialSkill, DeadGirlList, challengeAttr, challengeHideEff)
        MEMBERS(GameMode, CanAutoFight, IsTestCameraAnim, TestFightingDataCount, isFirst, Score, IsInProfiler, isPause,
                levelName, MonsCount, nowCount, GameTime, fixedDeltaTime, IsInOnlineLook, LookPlayerName)

        d.Property("IsBegin", &GameMode::IsBegin);
        d.Property("IsEnd", &GameMode::IsEnd);
        d.Property("currEndReson", &GameMode::currEndReson);
        d.Property("isGameEnded", &GameMode::isGameEnded);
        d.Property("Successed", &GameMode::Successed);
        d.Property("Stage", &GameMode::Stage, &GameMode::SetStage);
        d.Property("Pause", &GameMode::Pause, &GameMode::SetPause);
        d.Property("FrameCount", &GameMode::FrameCount);
        d.Property("IsGameBegin", &GameMode::IsGameBegin);
        d.Property("GameUsedTime", &GameMode::GameUsedTime);
        d.Property("GameleftTime", &GameMode::GameleftTime);
        d.Property("MonLevel", &GameMode::MonLevel, &GameMode::SetMonLevel);
        d.Property("IsAutoFight", &GameMode::IsAutoFight, &GameMode::SetIsAutoFight);
        d.Property("CurrGirlID", &GameMode::CurrGirlID);
        d.Property("ZDL", &GameMode::ZDL);

        d.Member("GameStart", Overload<void(int)>(&GameMode::GameStart));
        d.Member("GameStart", Overload<void()>(&GameMode::GameStart));
        d.Member("GameEnd", &GameMode::GameEnd, Defaults(false));
        MEMBERS(GameMode, SpawnPlayer, OnExit, StartLeftTime, SetGameTime, ReCreateGameTimer, NotifyGameLeftTime,
                RemoveGameLeftTime, GMCloseTimeLimit, IsSkipStory, AddSpecialSkill, AddDeadGirl, CloseSuppress,
                SetChallengeAttribute, SkillEnergyFull, GetDamageRate, GetTeamCards)

        d.Member("SpawnEnemy",
                 Overload<ObjectRef(Params, const ObjectRef&, Batch, Born, std::uint16_t)>(&GameMode::SpawnEnemy),
                 Defaults(nullptr, 0));
        d.Member("SpawnEnemy", Overload<ObjectRef(Params, Model, const ObjectRef&, Batch, Born)>(&GameMode::SpawnEnemy),
                 Defaults(nullptr));
        d.Member("SpawnEnemy",
                 Overload<ObjectRef(Params, Engine::Vec3, Engine::Rotation, Batch, Born, Model, std::uint16_t)>(
                     &GameMode::SpawnEnemy),
                 Defaults(nullptr, nullptr, 0));
        d.Member("SpawnEnemyLua", &GameMode::SpawnEnemyLua, Defaults(nullptr, 0, 0, 0, 0, 0));
        d.Member("PauseAllEnemy", &GameMode::PauseAllEnemy, Defaults(std::string()));
        MEMBERS(GameMode, AddReplaceEnemyData, AddSomeReplaceEnemyData, RemoveReplaceEnemyData,
                RemoveSomeReplaceEnemyData, GetReplaceEnemyData, GetKey, KillAllEnemy, DestoryAllEnemy,
                PrintAllEnemyFSMStatus, SetLastMonsPos, SetStaticMosCount, AddStaticMosCount, BeginDestructibleLogic)

        MEMBERS(GameMode, FSMSendEvent, FsmSendEvent, FsmSetState, GameFsmEnd, RemoveGirlFromTrigger, SetOnlineLook,
                OnlineLookOther, ShakeCamera, ShakeCameraCancel, AddBlurOptimized, GetBlur, DeleteBlurOptimized,
                AddCameraInverseRender, LastMonsCam)
    }
};
} // namespace Game
