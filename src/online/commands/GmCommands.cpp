/*
 * Sends the developers' commands and handles two of them, killing monsters and pausing. Senders
 * build their message through MessageBase, while the handlers change the game only if IsOpenGM is
 * set.
 */
#include "online/commands/GmCommands.h"
#include "combat/damage/DamageCompentList.h"
#include "engine/time/Time.h"
#include "fight/monsters/SchoolAICharacter.h"
#include "fight/monsters/SchoolAIController.h"
#include "online/FightConfig.h"
#include "online/link/MemStream.h"

namespace Online {
using namespace Engine;

namespace {
// The whole message is the single command byte that ToServer writes.
void SendWithoutBody(Command command) {
    MessageBase::ToServer(command);
    MessageBase::_SendToServer();
}
} // namespace

void MessageKillAllEnemy::SendToServer() { SendWithoutBody(Command::GM_KillAllEnemy); }

bool MessageKillAllEnemy::Process(RoomPlayer&, MemReader&) {
    // A refused command still returns true, just like one that was carried out.
    if (!FightConfig::IsOpenGM) return true;

    std::vector<Ref<SchoolAIController>> monsters;
    Game::DamageCompentList::Instance().GetControllerByBatchID(monsters, "");
    for (const auto& monster : monsters)
        monster->character()->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/true, /*forceDestroy=*/false);
    return true;
}

void MessagePauseGame::SendToServer() { SendWithoutBody(Command::GM_PauseGame); }

bool MessagePauseGame::Process(RoomPlayer&, MemReader&) {
    Toggle();
    return true;
}

void MessagePauseGame::Toggle() {
    constexpr float PausedScale = 0.01f;
    constexpr float SlowestRunningScale = 0.1f;
    // A scale of 1 is not below 0.1, so it becomes 0.01; the next call finds 0.01 and sets 1. An
    // earlier scale is not remembered: 0.5 goes to 0.01 and then to 1.
    if (FightConfig::IsOpenGM) Time::SetScale(Time::Scale() < SlowestRunningScale ? 1 : PausedScale);
}

void MessageForbidEnemy::SendToServer() { SendWithoutBody(Command::GM_ForbidEnemy); }

void MessageKillBot::SendToServer(std::uint8_t senderIndex, int count) {
    MemWrite& body = MessageBase::ToServer(Command::GM_KillBot);
    // The index byte comes before the count, and a reader must take them in this order.
    body.WriteByte(senderIndex);
    body.WriteInt(count);
    MessageBase::_SendToServer();
}

} // namespace Online
