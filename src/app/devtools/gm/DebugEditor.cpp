#include "app/devtools/gm/DebugEditor.h"
#include "app/devtools/Gate.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/net/Network.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/room/RoomPlayer.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

REGISTER(Game::DebugEditor, Game::shookDebugEditor)

namespace Game {
using namespace Engine;

namespace {
constexpr std::size_t MaxCommandBytes = 4096;
constexpr float CastHeight = 0.5f;

void CastAhead(const TeamMember& member, int skillId, int level) {
    const auto& girl = member.playerController;
    if (!girl) return;
    const ShotPose pose{girl->Object()->Position() + Vec3::Up * CastHeight, girl->Object()->Rotation()};
    girl->CastSkill(skillId, level, nullptr, std::nullopt, {.pose = pose});
}
} // namespace

void DebugEditor::Create() {
    if (Ins || !Utils::IsEnableGM() || RunState::IsServerStart() || !DevTools::AreAllowed()) return;
    const auto object = Scene::New("DebugEditor");
    Scene::Survive(object);
    Ins = object->Add<DebugEditor>();
}

std::optional<std::string> DebugEditor::GetMyIPAddress() {
    const std::string own = Network::OwnAddress();
    return own.empty() ? std::nullopt : std::optional(own);
}

void DebugEditor::Started() {
    if (!DevTools::Admit(*this) || ToolServer::address.empty()) return;
    Log::Guard("the debug console", [this] {
        server = std::make_shared<ToolServer>(Port, [this](const ToolServer::PeerPtr& peer) { Receive(peer); });
        szIp = ToolServer::address;
        Logger::Info("[DebugEditor] ip:{0} port:{1}", szIp, Port);
    });
}

void DebugEditor::Frame() {
    if (const auto polled = server) polled->Poll(); // a command may end the console
}

void DebugEditor::Destroyed() {
    server.reset();
    szIp.clear();
    if (Ins == Ref(this)) Ins = nullptr;
}

// What arrives together is one text.
void DebugEditor::Receive(const ToolServer::PeerPtr& peer) {
    const std::string text = std::exchange(peer->received, {});
    if (text.size() > MaxCommandBytes) {
        peer->Send(Text::Format("A command has {0} bytes at most. This one has {1} and didn't run.", MaxCommandBytes,
                                text.size()));
        return;
    }
    Logger::Info("[DebugEditor] receive : {0}", text);
    cLastOpSock = peer;
    Run(text);
}

void DebugEditor::Run(const std::string& text) {
    const auto blank = text.find(' ');
    if (blank == 0 || blank == std::string::npos) return;
    Log::Guard("GM.DoCommand", [&] { Game::Lua::Call("GM.DoCommand", text.substr(0, blank), text.substr(blank)); });
}

void DebugEditor::SendResult(const std::string& msg) {
    if (const auto peer = Ins ? Ins->cLastOpSock.lock() : nullptr) peer->Send(msg);
}

void DebugEditor::DebugCastSkill(int skillId, int level, const std::shared_ptr<TeamFighting>& team) {
    const auto squad = team && TeamFighting::IsOpen ? team : Fight::GetLocalTeam();
    if (!squad) return;
    if (!TeamFighting::IsOpen) {
        if (squad->leader) CastAhead(*squad->leader, skillId, level);
        return;
    }
    for (const auto& member : std::vector(squad->members.begin(), squad->members.end()))
        if (member) CastAhead(*member, skillId, level);
}

void DebugEditor::DebugRemoveSkill(int skillId) {
    const auto squad = Fight::GetLocalTeam();
    if (squad && squad->leader && squad->leader->playerController)
        squad->leader->playerController->RemoveStateSkillEffect(skillId);
}

void DebugEditor::GM_AddSkillState(int skillId, int level) {
    const auto player = Utils::IsEnableGM() ? Fight::GetLocalPlayer() : nullptr;
    if (!player || !player->team) return;
    for (const auto& member : std::vector(player->team->members.begin(), player->team->members.end()))
        if (member && member->playerController) member->playerController->AddSkillState(skillId, level);
}

void shookDebugEditor::Update() {
    constexpr float Jerk = 2;
    constexpr int ScoreToOpen = 1000;

    newY = Input::Acceleration().y;
    const float change = newY - std::exchange(oldY, newY);
    if (change > Jerk)
        flg += 2;
    else if (change > 0 && change < Jerk && flg > 0)
        --flg;
    if (flg > ScoreToOpen) openDeBugEditor();
}

void shookDebugEditor::openDeBugEditor() {
    Logger::Error("摇一摇开启DebugEditor！！！");
    DebugEditor::Create();
}
} // namespace Game
