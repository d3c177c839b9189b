/*
 * Gathers what happens in a fight and picks at most one spoken reaction per physics step for the
 * local squad. Init readies the shared instance for a level; after that, reports either speak
 * directly through PlayAudioFormPlayer or set bits in the girls' Speaker entries and in
 * SoundSwitch. FixedUpdate hands those bits to Step, which counts down the cool-downs, lets
 * SpeakArmedLine try the candidates and then clears the bits. Only lines started through
 * PlayAndEnterCD are held back by cool-downs or start new ones.
 */
#include "game/fight/sound/LevelSound.h"
#include "core/Logger.h"
#include "game/Hooks.h"
#include "game/audio/Audio.h"
#include "game/audio/PlayerAudioInfo.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Configure.h"
#include "game/fight/drops/DropItem.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/maps/Map.h"

using namespace Engine;
using enum emPlayerAudioState;

namespace Game {
namespace {
constexpr float BadlyHurtHpRate = 0.5f;
constexpr int BossType = 100;

// What each flag says, in the order of the flags.
constexpr emPlayerAudioState TeamLines[] = {ShuaGuaiPuTong, ShuaGuaiTeShu, ShouShang};
// Indexed by emGirlSoundBoolType, so a new flag needs its line at the same position. The empty
// entry stands at shieldBreak and is never played, because that flag is never armed.
constexpr emPlayerAudioState GirlLines[] = {ShiQuChongNengBao, ShiQuZhiLiaoBao, ShiQuXiangZi, ZhongShang,   {},
                                            JiShaGuaiWu,       CheTui,          ShiFangFuZhu, ShiFangGongJi};
// Compares lengths only; a swapped order would still compile and pair flags with the wrong lines.
static_assert(std::size(TeamLines) == LevelSound::TeamFlagCount && std::size(GirlLines) == LevelSound::GirlFlagCount);

bool IsFirstTutorial() { return Map::id() == SingleFighting::Level1_0; }

bool IsLocal(const LevelSound::Girl& girl) { return girl && girl->member && girl->InLocalTeam(); }

bool IsSquadGirl(const TeamMember& member) { return !member.IsPet() && !member.isAssisting; }
} // namespace

LevelSound& LevelSound::Ins() {
    static LevelSound instance;
    return instance;
}

void LevelSound::Init() {
    LevelSound& self = Ins();
    if (IsFirstTutorial()) self.ReadTutorialSilence();

    // With a default of 0, a missing setting means no cool-down, and for special_mon_count no
    // special waves.
    self.singleCoolDown = Configure::Get("FightVoice", "single_cd", 0.0f);
    self.publicCoolDown = Configure::Get("FightVoice", "public_cd", 0.0f);
    self.arg_spawnEnemy = Configure::Get("Voice", "special_mon_count", 0);
    self.publicTimeLeft = 0;
    self.DcSet.clear();
    self.lastDefeat = nullptr;
    self.SoundSwitch.reset();
    // Emptied before InitGirlSequence, which skips girls it already finds and would otherwise keep
    // their old cool-downs and flags.
    self.girlSeq.clear();
    self.InitGirlSequence();
}

// Rows with the same State add their girls to one list. Without any rows the map stays empty and
// nobody is silenced.
void LevelSound::ReadTutorialSilence() {
    ignore1_0.clear();
    const auto rows = GameConfig::GetWithFileName<PlayerAudioInfo>("PlayerAudioInfoList");
    if (rows.empty()) Logger::Error("not find config PlayerAudioInfoList!");
    for (const auto& row : rows) std::ranges::copy(row->Ignore, std::back_inserter(ignore1_0[row->State]));
}

// May run again during a level: girls already listed keep their cool-downs and flags, and new ones
// are appended.
void LevelSound::InitGirlSequence() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;
    for (const Ref<TeamMember>& member : team->members)
        if (member && member->playerController && !Find(member->playerController))
            girlSeq.push_back({member->playerController});
}

// The pointer leads into girlSeq, so don't keep it across a call that adds or clears speakers.
LevelSound::Speaker* LevelSound::Find(const Girl& girl) {
    const auto found = std::ranges::find(girlSeq, girl, &Speaker::girl);
    return found == girlSeq.end() ? nullptr : &*found;
}

// Reports that arm a flag

void LevelSound::Arm(const Girl& girl, emGirlSoundBoolType flag) {
    // Null girls, girls of other squads and girls without a Speaker are dropped here, so the
    // reports needn't check for them.
    if (Speaker* speaker = IsLocal(girl) ? Find(girl) : nullptr) speaker->armed.set(flag);
}

void LevelSound::AddEnemy(const DamageCompent& compent) {
    if (!compent.Controller || !compent.CanAutoAim() || !compent.Controller->characterController()) return;
    // An enemy counts once per level, however often it is reported.
    if (!DcSet.insert(compent.Controller.Id()).second) return;
    // With a setting of 10, the 10th and 20th distinct enemies arm the special line and the others
    // the ordinary one. The test for 0 also prevents a division by zero.
    const bool isSpecialWave = arg_spawnEnemy != 0 && std::ssize(DcSet) % arg_spawnEnemy == 0;
    SoundSwitch.set(isSpecialWave ? spawnEnemyS : spawnEnemyG);
}

void LevelSound::ShieldBreak() { SoundSwitch.set(teamShieldBreak); }

void LevelSound::PickItem(const DropItem& item, const TeamMember& picker) {
    if (item.type == DropType::Item || item.type == DropType::Buff) Arm(picker.playerController, pickCoin);
    if (item.type == DropType::Energy || item.type == DropType::CD) Arm(picker.playerController, pickCD);
    if (item.type == DropType::HP || item.type == DropType::Shield) Arm(picker.playerController, pickHp);
}

void LevelSound::KillMonster(const Ref<SchoolBaseController>& killer, const Ref<SchoolAIController>& monster) {
    const auto row = monster && monster->character() ? monster->character()->templateInfo : nullptr;
    // In the first tutorial level, killing a boss arms no line. A null monster skips this check
    // and counts as an ordinary kill.
    if (IsFirstTutorial() && row && static_cast<int>(row->Type) == BossType) return;
    Arm(killer.As<SchoolPlayerController>(), killMonster);
}

// Exactly half health already counts. Nothing remembers an earlier report, so each call at or
// below half arms the flag again and only the cool-downs space the lines.
void LevelSound::CheckTeamHp(const Girl& suffer) {
    if (suffer && suffer->HasDamageCom() && suffer->DamageCom()->currHpRateF() <= BadlyHurtHpRate) Arm(suffer, hurt_50);
}

void LevelSound::PlayGirlTacticalSkillVoice(const Ref<SchoolBaseController>& launcher, int skillId,
                                            const SkillAimCfg* aimCfg) {
    const Girl girl = launcher.As<SchoolPlayerController>();
    if (!aimCfg || !IsLocal(girl)) return;
    const auto& tacticalSkill = girl->member->data->tacticalSkill1;
    // Only the girl's own tactical skill gets a comment, not her other skills.
    if (!tacticalSkill || tacticalSkill->skillId != skillId) return;

    // The way of aiming decides between the attack line and the support line; other aim types arm
    // nothing.
    switch (aimCfg->AimType) {
    case ESkillAimType::Throw:
    case ESkillAimType::Line:
    case ESkillAimType::Fan:
    case ESkillAimType::Directional:
        Arm(girl, castDamageSkill);
        break;
    case ESkillAimType::Buff:
    case ESkillAimType::Place:
        Arm(girl, castAuxiliarySkill);
        break;
    default:
        break;
    }
}

// Reports that speak at once

void LevelSound::GirlDefeat(const Girl& girl) {
    if (!IsLocal(girl)) return;
    PlayAudioFormPlayer(CheTui, girl);
    // Kept even if her line didn't start: once no girl is alive, RadomAliveMember returns her, so
    // the failure line still has a speaker.
    lastDefeat = girl;
}

void LevelSound::PlayAssistGirlVoice(const Girl& girl) {
    // Goes past CanPlay, which turns down assisting members.
    if (IsLocal(girl)) PlayAudioFormPlayer(ZhuZhanChuChang, girl);
}

void LevelSound::PlayStartVoice() { PlayAudioFormPlayer(ChuJi, RadomAliveMember(/*ignoreCD=*/true)); }

void LevelSound::PlayMissionFailedVoiceByDead() {
    PlayAudioFormPlayer(ZhanDouShiBai, RadomAliveMember(/*ignoreCD=*/true));
}

void LevelSound::PlayMissionCompleteVoice(const Girl& leader) {
    // Only the leader's report counts, so reporting each girl of the squad still gives one line.
    // The speaker is drawn separately and need not be the leader.
    if (IsFirstTutorial() || !leader || !leader->member || !leader->member->IsLeader()) return;
    PlayAudioFormPlayer(TongGuanPuTong, RadomAliveMember(/*ignoreCD=*/true));
}

// Speaking

void LevelSound::FixedUpdate(float deltaTime) {
    const auto team = Fight::GetLocalTeam();
    if (!team || team->AliveGirlCount < 1) return;
    // While one of these holds, Step doesn't run: cool-downs stand still, and flags armed
    // meanwhile wait for the next step that does.
    if (GameMode::IsEnd() || Hooks::calls->IsComicPlaying() || GameMode::Pause()) return;
    Ins().Step(deltaTime);
}

void LevelSound::Step(float deltaTime) {
    for (Speaker& speaker : girlSeq)
        if (speaker.coolDown > 0) speaker.coolDown -= deltaTime;

    // The step that uses up the shared pause stays silent itself; the next one may speak.
    if (publicTimeLeft > 0)
        publicTimeLeft -= deltaTime;
    else
        SpeakArmedLine();
    // Also drops flags that found no chance to speak, so a comment never trails long after its
    // event in running play.
    Reset();
}

// Goes girl by girl, then flag by flag: any armed flag of the first girl comes before all flags of
// the second, and the team's flags come last. A line that doesn't start, for instance because of a
// cool-down, passes the turn to the next candidate.
bool LevelSound::SpeakArmedLine() {
    for (const Speaker& speaker : girlSeq)
        for (int flag = 0; flag < GirlFlagCount; ++flag)
            if (speaker.armed[flag] && PlayAndEnterCD(GirlLines[flag], speaker.girl)) return true;

    // Each armed team flag draws its own speaker; a null draw fails in CanPlay and the next flag
    // is tried.
    for (int flag = 0; flag < TeamFlagCount; ++flag)
        if (SoundSwitch[flag] && PlayAndEnterCD(TeamLines[flag], RadomAliveMember(/*ignoreCD=*/false))) return true;
    return false;
}

void LevelSound::Reset() {
    for (Speaker& speaker : girlSeq) speaker.armed.reset();
    SoundSwitch.reset();
}

bool LevelSound::CheckIsIgnore(emPlayerAudioState state, int girlId) const {
    const auto silent = ignore1_0.find(static_cast<int>(state));
    return silent != ignore1_0.end() && std::ranges::count(silent->second, girlId) > 0;
}

bool LevelSound::PlayAudioFormPlayer(emPlayerAudioState state, const Girl& girl) const {
    const auto team = Fight::GetLocalTeam();
    if (!team || !girl || !girl->member) return false;
    const int girlId = girl->member->data->GirlID;
    if (CheckIsIgnore(state, girlId)) return false;
    // A result of 0 counts as no line, which keeps PlayAndEnterCD from starting the cool-downs.
    return Audio::PlayAudioFormPlayer(state, girl->Object(), girlId, team->AliveGirlCount) != 0;
}

// Pets and assisting members never pass. A squad girl without a Speaker has no cool-down of her
// own and does.
bool LevelSound::CanPlay(const Girl& girl) {
    if (!girl || !girl->member || !IsSquadGirl(*girl->member)) return false;
    const Speaker* speaker = Find(girl);
    return !speaker || speaker->coolDown <= 0;
}

bool LevelSound::PlayAndEnterCD(emPlayerAudioState state, const Girl& girl) {
    if (!CanPlay(girl) || !PlayAudioFormPlayer(state, girl)) return false;
    // Reached only when a line has begun, so a failed attempt costs neither this girl nor the
    // others any time.
    publicTimeLeft = publicCoolDown;
    if (Speaker* speaker = Find(girl)) speaker->coolDown = singleCoolDown;
    return true;
}

// Draws a number below the count of living girls and passes over that many eligible ones. With
// three alive, a draw of 0.7 gives 2 and picks the third; if one of them is resting, the loop runs
// out and the result is null. The more girls rest, the likelier silence becomes.
LevelSound::Girl LevelSound::RadomAliveMember(bool ignoreCD) {
    const auto team = Fight::GetLocalTeam();
    if (!team || team->AliveGirlCount < 1) return lastDefeat;

    // Not from the room's shared table: who speaks depends on local cool-downs, and the peers' cursors must agree.
    int skipped = static_cast<int>(PlayerAudioInfo::Draw() * static_cast<float>(team->AliveGirlCount));
    for (const Ref<TeamMember>& member : team->members) {
        if (!member || !member->IsAlive() || !IsSquadGirl(*member)) continue;
        const Girl& girl = member->playerController;
        // Hidden girls are left out even when cool-downs are ignored.
        if (girl->IsHide || !(ignoreCD || CanPlay(girl))) continue;
        if (skipped-- == 0) return girl;
    }
    return nullptr;
}
} // namespace Game
