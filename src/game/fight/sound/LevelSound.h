#pragma once
#include "engine/Object.h"
#include "game/audio/PlayerAudioState.h"
#include <bitset>
#include <map>
#include <unordered_set>
#include <vector>

class SchoolAIController;
class SchoolBaseController;
class SchoolPlayerController;
struct SkillAimCfg;

namespace Engine {
class SceneObject;
}

namespace Game {
class DamageCompent;
class TeamMember;
struct DropItem;

// Lets the girls of the local squad comment on the fight. Some reports speak at once; the others arm a flag, and the
// next physics step turns the most important flag into a line, if the cool-downs allow, and drops the rest.
class LevelSound {
  public:
    using Girl = Engine::Ref<SchoolPlayerController>;

    // Both in order of priority.
    enum emTeamSoundBoolType { spawnEnemyG, spawnEnemyS, teamShieldBreak, TeamFlagCount };

    enum emGirlSoundBoolType {
        pickCD,
        pickHp,
        pickCoin,
        hurt_50,
        shieldBreak, // never armed
        killMonster,
        defeat, // never armed: a retreat speaks at once
        castAuxiliarySkill,
        castDamageSkill,
        GirlFlagCount
    };

    static LevelSound& Ins();

    // Prepares a level. Call it when the local squad has spawned.
    static void Init();
    // Gives flags to the girls of the local squad who have none yet.
    void InitGirlSequence();
    static void FixedUpdate(float deltaTime);

    // Reports that arm a flag
    void AddEnemy(const DamageCompent& compent);
    void PickItem(const DropItem& item, const TeamMember& picker);
    void KillMonster(const Engine::Ref<SchoolBaseController>& killer, const Engine::Ref<SchoolAIController>& monster);
    void ShieldBreak();
    void CheckTeamHp(const Girl& suffer);
    void PlayGirlTacticalSkillVoice(const Engine::Ref<SchoolBaseController>& launcher, int skillId,
                                    const SkillAimCfg* aimCfg);

    // Reports that speak at once
    void GirlDefeat(const Girl& girl);
    void PlayStartVoice();
    void PlayMissionCompleteVoice(const Girl& leader);
    void PlayMissionFailedVoiceByDead();
    void PlayAssistGirlVoice(const Girl& girl);

  private:
    struct Speaker {
        Girl girl;
        std::bitset<GirlFlagCount> armed;
        float coolDown = 0; // seconds until she may speak again
    };

    void ReadTutorialSilence();
    Speaker* Find(const Girl& girl);
    void Arm(const Girl& girl, emGirlSoundBoolType flag);
    void Step(float deltaTime);
    bool SpeakArmedLine();
    void Reset();

    bool CheckIsIgnore(emPlayerAudioState state, int girlId) const;
    // Returns whether a line started.
    bool PlayAudioFormPlayer(emPlayerAudioState state, const Girl& girl) const;
    bool CanPlay(const Girl& girl);
    bool PlayAndEnterCD(emPlayerAudioState state, const Girl& girl);
    // Draws among all living girls, and returns null if the drawn one may not speak.
    Girl RadomAliveMember(bool ignoreCD);

    std::vector<Speaker> girlSeq; // in squad order
    std::bitset<TeamFlagCount> SoundSwitch;
    std::unordered_set<int> DcSet;             // this level's enemies, by their controller's instance id
    std::map<int, std::vector<int>> ignore1_0; // girls who keep silent in the first tutorial level, by situation
    Girl lastDefeat;
    int arg_spawnEnemy = 10;  // every so many enemies count as a special wave
    float singleCoolDown = 0; // seconds, for the girl who spoke
    float publicCoolDown = 0; // seconds, for all
    float publicTimeLeft = 0;
};
} // namespace Game
