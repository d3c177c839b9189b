/*
 * Keeps the server's time as an offset to the device's clock, so that it runs on between two
 * messages of the server. SetTime and UpdateServerTime renew the offset, and the getters add it on
 * each call. Until the first update the offset is 0 and the device's own time is returned.
 */
#include "startup/ServerStatus.h"
#include "core/Crypto.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/time/Date.h"
#include "net/Net.h"

REGISTER(Game::ServerStatus)

namespace Game {
std::string ServerStatus::clientKey;
double ServerStatus::offset = 0;
int ServerStatus::zone = 8;
std::uint64_t ServerStatus::startTime = 0;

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
    // If the server says 1000 while the device says 990, the offset is 10; at 995 TimestampDouble
    // returns 1005, and LocalTime in zone 8 returns 1005 + 28800 = 29805.
    offset = static_cast<double>(timestamp) - Engine::Date::UnixNow();
    zone = newZone;
}

bool ServerStatus::IsTestServer() { return NOT_BUILT("tests the game server's address"); }
} // namespace Game
