// One step of a room server (0.05 s) whose clients are on loopback sockets and acknowledge what they get. With the
// synchronisation it shall cost at most 1.5 times the same battle without a receiver ("step_ratio"), and encoding and
// sending at most twice a bare sendto of the same frames ("send_ratio"). Times are the thread's processor time.
#include "engine/scene/App.h"
#include "engine/text/Text.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SpawnParams.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/ServerRoom.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/status/StatusSync.h"
#include "game/online/units/DamageStatus.h"
#include "testing/Memory.h"
#include "testing/fight/RoomTest.h"
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <ctime>
#include <unistd.h>

using namespace Engine;
using namespace Online;
using Game::Fight;

namespace {
constexpr int Slime = 101;
constexpr int EndlessHitPoints = 100'000'000;
constexpr int Rounds = 300;
constexpr double StepMicroseconds = 50'000;

double Microseconds(auto work) {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e6 + double(time.tv_nsec) / 1e3;
    };
    const double start = now();
    work();
    return now() - start;
}

// A plain socket that sends datagrams to another one on loopback.
class BareLink {
  public:
    BareLink() {
        socklen_t size = sizeof address;
        bind(receiver, Address(), size);
        getsockname(receiver, Address(), &size);
    }

    ~BareLink() {
        close(sender);
        close(receiver);
    }

    // Returns the microseconds of the sending.
    double Send(const std::vector<Bytes>& frames) {
        const double time = Microseconds([&] {
            for (const Bytes& frame : frames) sendto(sender, frame.data(), frame.size(), 0, Address(), sizeof address);
        });
        for (char byte; recv(receiver, &byte, 1, MSG_DONTWAIT) >= 0;) {
        }
        return time;
    }

  private:
    sockaddr* Address() { return reinterpret_cast<sockaddr*>(&address); }

    const int sender = socket(AF_INET, SOCK_DGRAM, 0);
    const int receiver = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
};

// A co-operative fight in which the squads fight by themselves, and nobody can fall.
class Arena : public Testing::RoomTest {
  public:
    struct Totals {
        double withSync = 0, withoutSync = 0, sending = 0, bareSending = 0; // microseconds
        double bytes = 0, allocations = 0;
    };

    static Arena& Get() {
        static Arena& arena = *new Arena;
        return arena;
    }

    void Fill(int players, int monsters) {
        StartServer({.humans = players});
        for (int i = 0; i < monsters; ++i) {
            const float angle = float(i) * 2.4f;
            const Vec3 place = Vec3{Sin(angle), 0, Cos(angle)} * Lerp(6.0f, 14.0f, float(i % 10) / 10);
            const auto monster =
                Game::GameMode::instance->SpawnEnemy({.enemyID = Slime}, place, Rotation::Identity, "");
            Room().OnSpawnNpc(monster->Get<SchoolAIController>()->Index());
        }
        for (const auto& player : Fight::Players()) player->team->SetAutoController(true);
        for (const auto& unit : Player(1).visibles) {
            unit->BaseHitPoint = EndlessHitPoints;
            unit->SetCurrHitPoint(unit->MaxHitPoint());
        }
        Play(2);
    }

    // The two kinds of step take turns in one battle, so that they see the same work.
    void MeasureRound(Totals& totals) {
        Acknowledge();
        totals.withSync += Microseconds([] { App::Step(StepLength); });
        TakeFrames(totals);

        SetReceiving(false);
        totals.withoutSync += Microseconds([] { App::Step(StepLength); });
        SetReceiving(true);

        const std::size_t allocations = Testing::Allocations();
        totals.sending += Microseconds([] {
            for (const auto& player : Fight::Players()) {
                MessageSyncStatus::SyncRoomTo(*player);
                player->SendCurrentFrameToClient();
            }
        });
        totals.allocations += double(Testing::Allocations() - allocations);
        for (const auto& frames : TakeFrames(totals)) totals.bareSending += bareLink.Send(frames);
    }

  private:
    void TestBody() override {}

    // The server treats a robot's squad as a player's, but sends it nothing.
    static void SetReceiving(bool receives) {
        for (const auto& player : Fight::Players()) player->isRobot = !receives;
    }

    // Returns each client's frames.
    std::vector<std::vector<Bytes>> TakeFrames(Totals& totals) {
        std::vector<std::vector<Bytes>> all;
        for (const auto& player : Fight::Players()) {
            auto& frames = all.emplace_back();
            for (const std::string& frame : Client(player->index).TakeFrames())
                totals.bytes += double(frames.emplace_back(Text::FromHex(frame)).size());
        }
        return all;
    }

    // Lets every client say that it has all that was sent.
    void Acknowledge() {
        MemWrite body;
        body.WriteByte(0);
        std::uint8_t count = 0;
        const auto add = [&](StatusType type, const StatusEntity& entity) {
            if (entity.Version == Player(1).GetStatusVersion(type, entity.GetOwnerIndex())) return;
            body.WriteInt(StatusEntity::GetStatusId(type, entity.GetOwnerIndex()));
            body.WriteUInt(entity.Version);
            body.InsertByte(0, ++count);
        };

        add(StatusType::Global, *Room().globalStatus);
        add(StatusType::Room, *Room().roomStatus);
        for (const auto& player : Fight::Players()) add(StatusType::PlayerServer, *player->playerStatus);
        for (const auto& unit : Player(1).visibles) add(StatusType::Damage, *unit->damageStatus);
        for (const auto& player : Fight::Players())
            Client(player->index).Send(Command::SendVersion, Text::Hex(body.GetBuffer()));
    }

    BareLink bareLink;
};

void ServerStep(benchmark::State& state) {
    const int players = int(state.range(0));
    Arena::Get().Fill(players, /*monsters=*/int(state.range(1)));

    Arena::Totals totals;
    for (auto _ : state) {
        const double before = totals.withSync;
        Arena::Get().MeasureRound(totals);
        state.SetIterationTime((totals.withSync - before) / 1e6);
    }

    state.counters["step_ratio"] = totals.withSync / totals.withoutSync;
    state.counters["send_ratio"] = totals.sending / totals.bareSending;
    state.counters["sync_us_per_player"] = (totals.withSync - totals.withoutSync) / Rounds / players;
    state.counters["bytes_per_player"] = totals.bytes / (2 * Rounds) / players;
    state.counters["sync_allocations"] = totals.allocations / Rounds;
    state.counters["rooms_per_core"] = StepMicroseconds / (totals.withSync / Rounds);
}

BENCHMARK(ServerStep)
    ->ArgNames({"players", "monsters"})
    ->Iterations(Rounds)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond)
    ->Args({10, 60})
    ->Args({20, 120});
} // namespace
