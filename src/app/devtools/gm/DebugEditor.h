#pragma once
#include "app/devtools/ToolServer.h"
#include "engine/scene/Component.h"
#include <memory>
#include <optional>
#include <string>

namespace Game {
class TeamFighting;

// The debug console: runs the texts that arrive at its port as GM commands, and sends the scripts' answers back. A text
// is a target ("CL"), a blank, and the command.
class DebugEditor : public Engine::Component {
  public:
    static constexpr int Port = 12346;

    static inline std::string szIp; // the address listened on; empty while there is no port
    static inline Engine::Ref<DebugEditor> Ins;

    // Creates the console, unless it exists or the developers' tools are off.
    static void Create();
    // Returns this machine's own address, or nothing without a network.
    static std::optional<std::string> GetMyIPAddress();
    // Answers the client that has sent the last text.
    static void SendResult(const std::string& msg);
    // Hands a text such as "CL return 1+1" to the scripts' "GM.DoCommand": the target, and the rest from the blank on.
    // A text without a target does nothing.
    static void Run(const std::string& text);

    // These do nothing.
    static void SendCmdToGame(const std::string& cmd) {}

    static void SendCmdToRelay(const std::string& cmd) {}

    static void SendCmdToPvp(const std::string& cmd) {}

    static void SendCmdToPvpMgr(const std::string& cmd) {}

    // Lets all members of a squad cast a skill straight ahead; without `team`, the local one.
    static void DebugCastSkill(int skillId, int level, const std::shared_ptr<TeamFighting>& team);
    static void DebugRemoveSkill(int skillId);
    static void GM_AddSkillState(int skillId, int level);

    void Started() override;
    void Frame() override;
    void Destroyed() override;

    DESCRIBE_CLASS(DebugEditor, (Engine::Component)) {
        MEMBERS(DebugEditor, szIp, Create, GetMyIPAddress, SendResult, SendCmdToGame, SendCmdToRelay, SendCmdToPvp,
                SendCmdToPvpMgr, DebugRemoveSkill, GM_AddSkillState)
        d.Member("DebugCastSkill", &DebugEditor::DebugCastSkill, Engine::Defaults(nullptr));
        d.Constant("Port", Port);
    }

  private:
    void Receive(const ToolServer::PeerPtr& peer);

    std::shared_ptr<ToolServer> server;
    std::weak_ptr<ToolServer::Peer> cLastOpSock;
};

// Opens the console when the device is shaken for long. Scripts drive it, once a frame.
class shookDebugEditor {
  public:
    static inline int flg = 0; // the score
    static inline float oldY = 0;
    static inline float newY = 0;

    static void Update();
    static void openDeBugEditor();

    DESCRIBE(shookDebugEditor, (), flg, oldY, newY, Update, openDeBugEditor)
};
} // namespace Game
