/*
 * Derives the server's time from the device clock plus an offset in seconds, which is replaced
 * whenever the server reports its time. The whole-second, fractional and wall-clock readings share
 * that offset, so one update moves them all together.
 */
#include "game/net/ServerStatus.h"
#include "core/Crypto.h"
#include "engine/reflect/Register.h"
#include "engine/time/Date.h"
#include "game/account/Login.h"
#include "game/account/Player.h"
#include "game/config/settings/Configure.h"
#include "game/net/Net.h"

REGISTER(Game::ServerStatus)

namespace Game {
std::uint32_t ServerStatus::MaxPlayerLevel() {
    constexpr int UsualLevel = 99;
    return Configure::Get("Game", "MaxPlayerLevel", UsualLevel);
}

bool ServerStatus::IsTestServer() { return GS_IP.empty() || GS_IP.starts_with("10.") || GS_IP.starts_with("192."); }

std::uint64_t ServerStatus::Timestamp() {
    constexpr std::uint64_t MaxPauseSeconds = 300;
    const auto now = static_cast<std::uint64_t>(TimestampDouble());
    // LastTime is replaced before the request goes out, so a nested call would compare with the
    // new time. The first call has no earlier time and asks nothing; after 1000, a reading of 1300
    // is accepted, while 1301 or 999 asks.
    const std::uint64_t before = std::exchange(LastTime, now);
    if (before != 0 && Player::me && (now < before || now - before > MaxPauseSeconds)) Login::SendServerUpdateTime();
    return now;
}

double ServerStatus::TimestampDouble() { return Engine::Date::UnixNow() + offset; }

std::uint64_t ServerStatus::LocalTime() { return static_cast<std::uint64_t>(TimestampDouble() + zone * 3600.0); }

void ServerStatus::SetClientKey(const std::string& value) {
    clientKey = value;
    const auto crypto = std::make_shared<Crypto>();
    UNet::Net::SetCrypto(crypto); // first, since after a refused key nothing may go out in the clear
    crypto->Init(value);
}

void ServerStatus::SetTime(int newZone, std::uint64_t timestamp, std::uint64_t newStartTime) {
    UpdateServerTime(newZone, timestamp);
    startTime = newStartTime;
}

void ServerStatus::UpdateServerTime(int newZone, std::uint64_t timestamp) {
    // If the server says 1060 when the device says 1000, the offset is 60, and device time 1010
    // then reads as 1070.
    offset = static_cast<double>(timestamp) - Engine::Date::UnixNow();
    zone = newZone;
}
} // namespace Game
