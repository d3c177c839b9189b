/*
 * Provides GameMode's empty constructor and destructor and the bodies of its methods, which pass
 * their own name to NOT_BUILT. Methods with a result then return an empty, null, zero or false
 * value, whatever the arguments. The bodies do not call one another and do not touch the static
 * members of GameMode, so a setter or Add method has no effect on the matching getter and the
 * calls need no particular order.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/GameMode.h"

// The constructor does not assign GameMode::instance or reset the static lists, so values put
// there during an earlier object's life are still present.
Game::GameMode::GameMode() {}

// With an empty body, the object's own non-static members are still destroyed afterwards, in
// reverse order of declaration. The static members are left as they are.
Game::GameMode::~GameMode() {}

auto Game::GameMode::SpawnPlayer() -> void { NOT_BUILT("SpawnPlayer"); }

// GameStart(0) picks this overload and GameStart() the one below. Both give NOT_BUILT the same
// text.
auto Game::GameMode::GameStart(int) -> void { NOT_BUILT("GameStart"); }

auto Game::GameMode::GameStart() -> void { NOT_BUILT("GameStart"); }

// The end type goes no further than this call: EndOnServer, EndOnClient and ShowResult take the
// same enum but are not called from here.
auto Game::GameMode::GameEnd(Game::emGameEndType, bool) -> void { NOT_BUILT("GameEnd"); }

auto Game::GameMode::OnExit() -> void { NOT_BUILT("OnExit"); }

auto Game::GameMode::SetStage(int) -> void { NOT_BUILT("SetStage"); }

auto Game::GameMode::SetPause(bool) -> void { NOT_BUILT("SetPause"); }

auto Game::GameMode::StartLeftTime(int) -> void { NOT_BUILT("StartLeftTime"); }

auto Game::GameMode::ReCreateGameTimer(float) -> void { NOT_BUILT("ReCreateGameTimer"); }

auto Game::GameMode::NotifyGameLeftTime(int) -> void { NOT_BUILT("NotifyGameLeftTime"); }

auto Game::GameMode::RemoveGameLeftTime() -> void { NOT_BUILT("RemoveGameLeftTime"); }

auto Game::GameMode::GMCloseTimeLimit() -> void { NOT_BUILT("GMCloseTimeLimit"); }

auto Game::GameMode::IsAutoFight() -> bool {
    NOT_BUILT("IsAutoFight");
    // The answer is false even after SetIsAutoFight(true), because that method does not store its
    // argument.
    return {};
}

auto Game::GameMode::SetIsAutoFight(bool) -> void { NOT_BUILT("SetIsAutoFight"); }

auto Game::GameMode::IsSkipStory() -> bool {
    NOT_BUILT("IsSkipStory");
    return {};
}

// With four ints in a row the compiler accepts swapped arguments silently, so check the order at
// each call against the declaration.
auto Game::GameMode::AddSpecialSkill(int, int, int, int) -> void { NOT_BUILT("AddSpecialSkill"); }

auto Game::GameMode::AddDeadGirl(int) -> void { NOT_BUILT("AddDeadGirl"); }

auto Game::GameMode::CloseSuppress() -> void { NOT_BUILT("CloseSuppress"); }

auto Game::GameMode::SetChallengeAttribute(int, int, int) -> void { NOT_BUILT("SetChallengeAttribute"); }

auto Game::GameMode::ApplySpecialSkills(Game::TeamMember&) -> void { NOT_BUILT("ApplySpecialSkills"); }

auto Game::GameMode::SkillEnergyFull() -> void { NOT_BUILT("SkillEnergyFull"); }

auto Game::GameMode::CurrGirlID() const -> int {
    NOT_BUILT("CurrGirlID");
    return {};
}

auto Game::GameMode::ZDL() -> int {
    NOT_BUILT("ZDL");
    return {};
}

auto Game::GameMode::GetDamageRate(int, int) -> float {
    NOT_BUILT("GetDamageRate");
    // The rate is 0.0f, so a caller that multiplies by it gets 0: 250 * 0.0f is 0.
    return {};
}

auto Game::GameMode::GetTeamCards() -> std::vector<std::basic_string<char>> {
    NOT_BUILT("GetTeamCards");
    return {};
}

// This overload takes a position and a rotation by value, while the next two take a SceneObject
// reference, and the argument types choose between them. In all three the callback is not invoked,
// so work placed in it does not run.
auto Game::GameMode::SpawnEnemy(const AIData::FSpawnEnemyParam&, Engine::Vec3, Engine::Rotation, const std::string&,
                                const Engine::Callback<void(const Engine::Ref<Engine::SceneObject>&)>&,
                                const std::shared_ptr<AIData::FSpawnEnemyPlayerModelParam>&, unsigned short)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("SpawnEnemy");
    // The Ref is default-made and names no spawned enemy, so test it before use.
    return {};
}

auto Game::GameMode::SpawnEnemy(const AIData::FSpawnEnemyParam&, const Engine::Ref<Engine::SceneObject>&,
                                const std::string&,
                                const Engine::Callback<void(const Engine::Ref<Engine::SceneObject>&)>&, unsigned short)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("SpawnEnemy");
    return {};
}

// The model parameter comes second here but sixth in the first overload, so moving a call from one
// to the other means reordering the arguments, not just dropping some.
auto Game::GameMode::SpawnEnemy(const AIData::FSpawnEnemyParam&,
                                const std::shared_ptr<AIData::FSpawnEnemyPlayerModelParam>&,
                                const Engine::Ref<Engine::SceneObject>&, const std::string&,
                                const Engine::Callback<void(const Engine::Ref<Engine::SceneObject>&)>&)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("SpawnEnemy");
    return {};
}

// There is no callback parameter here, unlike in the SpawnEnemy overloads, so a caller has the
// returned Ref to go by.
auto Game::GameMode::SpawnEnemyLua(int, int, const Engine::Ref<Engine::SceneObject>&, int, int, int, int, int)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("SpawnEnemyLua");
    return {};
}

auto Game::GameMode::AddReplaceEnemyData(int, int, int) -> void { NOT_BUILT("AddReplaceEnemyData"); }

auto Game::GameMode::AddSomeReplaceEnemyData(const std::vector<Game::GameMode::ReplaceEnemyData>&) -> void {
    NOT_BUILT("AddSomeReplaceEnemyData");
}

auto Game::GameMode::RemoveReplaceEnemyData(int, int) -> void { NOT_BUILT("RemoveReplaceEnemyData"); }

auto Game::GameMode::RemoveSomeReplaceEnemyData(const std::vector<Game::GameMode::ReplaceEnemyData>&) -> void {
    NOT_BUILT("RemoveSomeReplaceEnemyData");
}

auto Game::GameMode::GetReplaceEnemyData(int, int) -> std::optional<Game::GameMode::ReplaceEnemyData> {
    NOT_BUILT("GetReplaceEnemyData");
    // For an optional, {} means no value, not a default ReplaceEnemyData. A caller must test it
    // first, as dereferencing an empty optional is undefined behaviour.
    return {};
}

auto Game::GameMode::GetKey(int, int) -> std::basic_string<char> {
    NOT_BUILT("GetKey");
    // The string is empty for any pair of ints, so GetKey(1, 23) and GetKey(12, 3) compare equal.
    return {};
}

auto Game::GameMode::GetMonsterStrength(int) -> std::shared_ptr<MonsterStrength> {
    NOT_BUILT("GetMonsterStrength");
    return {};
}

// The pointer comes by value, so an lvalue argument adds one owner for the length of the call.
// That share is given up when the parameter is destroyed, and GetMonsterStrength still returns
// null afterwards.
auto Game::GameMode::AddMonsterStrength(int, std::shared_ptr<MonsterStrength>) -> void {
    NOT_BUILT("AddMonsterStrength");
}

auto Game::GameMode::PauseAllEnemy(bool, const std::string&) -> void { NOT_BUILT("PauseAllEnemy"); }

auto Game::GameMode::KillAllEnemy() -> void { NOT_BUILT("KillAllEnemy"); }

auto Game::GameMode::DestoryAllEnemy() -> void { NOT_BUILT("DestoryAllEnemy"); }

auto Game::GameMode::PrintAllEnemyFSMStatus() -> void { NOT_BUILT("PrintAllEnemyFSMStatus"); }

auto Game::GameMode::SetLastMonsPos(Engine::Vec3, Engine::Rotation) -> void { NOT_BUILT("SetLastMonsPos"); }

auto Game::GameMode::SetStaticMosCount(int) -> void { NOT_BUILT("SetStaticMosCount"); }

auto Game::GameMode::RegisterDestructibleController(const Engine::Ref<SchoolDestructibleController>&) -> void {
    NOT_BUILT("RegisterDestructibleController");
}

auto Game::GameMode::BeginDestructibleLogic(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("BeginDestructibleLogic");
}

// A string_view does not own its text and need not end in a zero byte. Text that has to outlive
// the call must be copied into a string first.
auto Game::GameMode::FSMSendEvent(std::basic_string_view<char>) -> void { NOT_BUILT("FSMSendEvent"); }

// The name differs from the method above in letter case alone, so a call typed in the other case
// still compiles. The text passed to NOT_BUILT keeps the two apart.
auto Game::GameMode::FsmSendEvent(std::basic_string_view<char>) -> void { NOT_BUILT("FsmSendEvent"); }

auto Game::GameMode::FsmSetState(std::basic_string_view<char>) -> void { NOT_BUILT("FsmSetState"); }

auto Game::GameMode::GameFsmEnd() -> void { NOT_BUILT("GameFsmEnd"); }

auto Game::GameMode::AddTrgger(const Engine::Ref<Game::GameTrigger>&) -> void { NOT_BUILT("AddTrgger"); }

auto Game::GameMode::RemoveGirlFromTrigger(int) -> void { NOT_BUILT("RemoveGirlFromTrigger"); }

// Both parameters have the same type, so the compiler does not notice when the two members are
// passed in the wrong order.
auto Game::GameMode::DoTriggerEvent(Game::TeamMember&, Game::TeamMember&) -> void { NOT_BUILT("DoTriggerEvent"); }

auto Game::GameMode::SetOnlineLook(bool) -> bool {
    NOT_BUILT("SetOnlineLook");
    return {};
}

auto Game::GameMode::OnlineLookOther(int) -> void { NOT_BUILT("OnlineLookOther"); }

auto Game::GameMode::ShakeCamera(float, float, int, float, bool, bool) -> void { NOT_BUILT("ShakeCamera"); }

auto Game::GameMode::ShakeCameraCancel() -> void { NOT_BUILT("ShakeCameraCancel"); }

auto Game::GameMode::AddBlurOptimized() -> void { NOT_BUILT("AddBlurOptimized"); }

auto Game::GameMode::GetBlur() -> Engine::Ref<Engine::BlurEffect> {
    NOT_BUILT("GetBlur");
    // The result is the same before and after AddBlurOptimized, which records no effect that could
    // be returned here.
    return {};
}

auto Game::GameMode::DeleteBlurOptimized() -> void { NOT_BUILT("DeleteBlurOptimized"); }

auto Game::GameMode::AddCameraInverseRender(const std::string&) -> Engine::Ref<CameraInverseRender> {
    NOT_BUILT("AddCameraInverseRender");
    return {};
}

auto Game::GameMode::LastMonsCam() -> void { NOT_BUILT("LastMonsCam"); }

auto Game::GameMode::Created() -> void { NOT_BUILT("Created"); }

auto Game::GameMode::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto Game::GameMode::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::GameMode::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto Game::GameMode::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::GameMode::BindEvent(bool) -> void { NOT_BUILT("BindEvent"); }

// The arguments come as a list of Values whose length the signature does not fix, so code that
// reads them has to check the size before indexing.
auto Game::GameMode::OnSetGameEndDebuger(const std::vector<Engine::Value>&) -> void {
    NOT_BUILT("OnSetGameEndDebuger");
}

auto Game::GameMode::NotifyPlayerInitComplete(const std::vector<Engine::Value>&) -> void {
    NOT_BUILT("NotifyPlayerInitComplete");
}

auto Game::GameMode::SpawnOnlineSquads() -> void { NOT_BUILT("SpawnOnlineSquads"); }

auto Game::GameMode::SpawnOfflineSquad() -> void { NOT_BUILT("SpawnOfflineSquad"); }

auto Game::GameMode::CountSecond() -> void { NOT_BUILT("CountSecond"); }

auto Game::GameMode::StopCountdown() -> void { NOT_BUILT("StopCountdown"); }

auto Game::GameMode::SampleFrameRate() -> void { NOT_BUILT("SampleFrameRate"); }

auto Game::GameMode::HasFailedSpawnCheck() const -> bool {
    NOT_BUILT("HasFailedSpawnCheck");
    // The result false reads as no failed check, whether or not a squad was spawned.
    return {};
}

auto Game::GameMode::EndOnServer(Game::emGameEndType) -> void { NOT_BUILT("EndOnServer"); }

auto Game::GameMode::EndOnClient(Game::emGameEndType) -> void { NOT_BUILT("EndOnClient"); }

auto Game::GameMode::ShowResult(Game::emGameEndType) -> void { NOT_BUILT("ShowResult"); }

auto Game::GameMode::ResetSettings() -> void { NOT_BUILT("ResetSettings"); }

auto Game::GameMode::SetUpMonster(SchoolAIController&, const AIData::FSpawnEnemyParam&) -> void {
    NOT_BUILT("SetUpMonster");
}

auto Game::GameMode::NotifyGameLogic() -> void { NOT_BUILT("NotifyGameLogic"); }

auto Game::GameMode::TriggerEventStatistic(Engine::StateMachine&) -> void { NOT_BUILT("TriggerEventStatistic"); }
