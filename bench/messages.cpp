// Our messages against Google's generated classes, on the same bytes. "faster" is Google's time by ours, "memory" our
// memory by Google's.
#include "bench/messages.pb.h"
#include "protocol/gsproto/Player.h"
#include "protocol/pvpproto/Room.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdlib>
#include <malloc.h>

// All memory in use, with the word that the heap adds to each piece.
static std::size_t heap = 0;

// Replaces the operator for the whole program, so the memory of both sides is counted alike. The
// standard new[] comes through here too.
void* operator new(std::size_t size) {
    void* const at = std::malloc(size);
    if (!at) throw std::bad_alloc();
    // Counts what the heap really gave, which may be more than was asked for. The same sum is
    // taken off in delete, so the total returns to where it was once everything is freed.
    heap += malloc_usable_size(at) + 8;
    return at;
}

void operator delete(void* at) noexcept {
    // The size must be read before the block is freed. A null pointer was never counted, so
    // nothing is taken off for it.
    if (at) heap -= malloc_usable_size(at) + 8;
    std::free(at);
}

// The compiler may choose this form when it knows the size. The heap can tell the size itself, so
// both forms share one path.
void operator delete(void* at, std::size_t) noexcept { operator delete(at); }

namespace {
using Bytes = std::vector<std::uint8_t>;

// The fill function runs at once, on the new message, so calls can be nested into a whole tree,
// and lambdas may capture loop variables by reference.
template <class T>
std::shared_ptr<T> New(auto fill) {
    auto message = std::make_shared<T>();
    fill(*message);
    return message;
}

// The small case: a single message inside another, with two numbers.
Bytes MakeNotice() {
    gsproto::MoneyUpdateNtf notice;
    notice.set_info(New<gsproto::MoneyInfo>([](auto& m) { m.set_id(2), m.set_curnum(12'345); }));
    return notice.Serialize();
}

// A player in mid-game.
Bytes MakePlayer() {
    using namespace gsproto;
    PlayerNtf player;
    player.set_name("\xE5\xB0\x8F\xE9\x9B\xAA");
    player.set_level(57), player.set_exp(123'456), player.set_fightpower(98'765);
    player.set_register_time(1'600'000'000), player.set_servertime(1'700'000'000), player.set_serverzone(8);
    player.set_signinfo("See you in the cafe after school!");
    player.set_roleid(0x1234'5678'9ABC);
    for (int i = 1; i <= 20; ++i)
        player.add_moneyinfo(New<MoneyInfo>([&](auto& m) { m.set_id(i), m.set_curnum(i * 1000); }));
    player.set_girllist(New<GirlList>([](auto& list) {
        for (std::uint32_t i = 1; i <= 20; ++i)
            list.add_girls(New<GirlInfo>([&](auto& girl) {
                girl.set_girlid(i), girl.set_level(i * 3), girl.set_exp(i * 1000), girl.set_modelid(i * 100 + 1);
                girl.set_moodvalue(50), girl.set_vigor(100), girl.set_flag(1);
            }));
    }));
    for (std::uint32_t i = 1; i <= 10; ++i)
        player.add_formationlist(New<FormationInfo>([&](auto& formation) {
            formation.set_id(i), formation.set_title("Formation");
            // Ten formations of three cards make 30 cards, each with lists of three and four
            // numbers, so that nested messages and repeated fields both carry weight.
            for (std::uint32_t girl = 0; girl < 3; ++girl)
                formation.add_fightcard(New<FightCard>([&](auto& card) {
                    card.set_maincardguid(1000 + girl), card.set_usedcardguid(1000 + girl), card.set_weaponguid(2000);
                    for (std::uint32_t n = 0; n < 3; ++n) card.add_secondarycardguid(1100 + n);
                    for (std::uint32_t n = 0; n < 4; ++n) card.add_runeitem(3000 + n);
                }));
        }));
    player.set_levellist(New<LevelList>([](auto& list) {
        // Each id holds i / 10 from bit 16 up and i % 10 from bit 8 up: 123 gives 12 and 3, so
        // 0xC0300. All 200 ids differ.
        for (std::uint32_t i = 0; i < 200; ++i)
            list.add_levels(
                New<Level>([&](auto& level) { level.set_id((i / 10) << 16 | (i % 10) << 8), level.set_star(3); }));
    }));
    return player.Serialize();
}

// A room of three players with three girls each.
Bytes MakeMatch() {
    using namespace pvpproto;
    // The card, like the part, rune and group below, is built once and put in many places by its
    // pointer. Serializing writes it out in full at each place: three players with three groups of
    // four cards make 36 cards in the bytes, and parsing has to read them all.
    const auto card = New<CardInfo>([](auto& m) {
        m.set_g(1), m.set_d(6), m.set_p(2), m.set_l(1), m.set_level(60), m.set_breaklevel(5);
        m.set_lv1(10), m.set_lv2(10), m.set_lv3(8), m.set_lv4(8), m.set_syncrate(100), m.set_refitnum(2);
    });
    const auto part = New<WeaponPartInfo>([](auto& m) {
        // Types and values are added in pairs, so both lists have three entries, with the values
        // 150, 300 and 450.
        for (std::uint32_t i = 1; i <= 3; ++i) m.add_attributeType(i), m.add_attributeVal(i * 150);
        for (std::uint32_t i = 1; i <= 2; ++i) m.add_affixType(i), m.add_affixPoint(i);
    });
    const auto rune = New<RuneInfo>([](auto& m) {
        m.set_g(3), m.set_d(1), m.set_p(4), m.set_l(5), m.set_level(20), m.set_breaklevel(2);
        for (std::uint32_t i = 0; i < 2; ++i) m.add_skills(30'000 + i), m.add_skilllevels(5), m.add_skillTypes(2);
    });
    const auto group = New<CardGroup>([&](auto& m) {
        m.set_maincard(card), m.set_deputy1(card), m.set_deputy2(card), m.set_deputy3(card);
        m.set_weapon(New<WeaponInfo>([&](auto& weapon) {
            weapon.set_g(2), weapon.set_d(3), weapon.set_p(1), weapon.set_l(5), weapon.set_level(60);
            weapon.set_part1(part), weapon.set_part2(part), weapon.set_part3(part), weapon.set_part4(part);
        }));
        m.set_rune1(rune), m.set_rune2(rune), m.set_rune3(rune), m.set_rune4(rune);
        m.set_suit(New<SuitInfo>([](auto& suit) { suit.set_bodyId(3), suit.set_hairId(1); }));
    });
    NotifyConnectToPvp match;
    match.set_seed(123'456'789), match.set_ip("10.20.30.40"), match.set_port(33'322), match.set_mapid(0x70003);
    match.set_code(987'654), match.set_myidx(1), match.set_roomId(0x1234'5678'9ABC);
    match.set_players(New<PlayerList>([&](auto& list) {
        for (std::uint32_t i = 1; i <= 3; ++i)
            list.add_list(New<PlayerInfo>([&](auto& player) {
                player.set_index(i), player.set_name("Player " + std::to_string(i)), player.set_roleId(i << 20);
                player.set_serverid(1001), player.set_level(60), player.set_code(i * 1'234'567);
                player.set_solution(New<EquipSolution>([&](auto& solution) {
                    solution.set_teampower(98'765), solution.set_headframe(3), solution.set_girl(6);
                    // The same group three times, once for each girl of the player.
                    for (int n = 0; n < 3; ++n) solution.add_groups(group);
                }));
            }));
    }));
    return match.Serialize();
}

// The quickest of several batches, so that other work on the machine doesn't count.
class Stopwatch {
  public:
    template <class Work>
    void Run(int times, Work work) {
        const auto start = std::chrono::steady_clock::now();
        // What work returns is dropped at once, so for parsing the time includes destroying the
        // message.
        for (int i = 0; i < times; ++i) work();
        const std::chrono::duration<double, std::nano> took = std::chrono::steady_clock::now() - start;
        // The average within a batch, then the least of the batches. times must be above zero,
        // which Compare ensures for its batches.
        best = std::min(best, took.count() / times);
    }

    // Starts far above any real time, so the first batch always replaces it.
    double best = 1e18; // nanoseconds for one
};

// What a parsed message holds on the heap, itself included.
double Memory(auto make) {
    const std::size_t before = heap;
    const auto message = make();
    // The difference is taken while the message still lives. Whatever make allocated and freed
    // again on the way cancels out.
    return static_cast<double>(heap - before);
}

template <class Ours, class Theirs>
void Compare(benchmark::State& state, const Bytes& bytes) {
    const int size = static_cast<int>(bytes.size());
    const auto parseOurs = [&] {
        // Created on the heap, as Google's is below, so that Memory counts the object itself along
        // with its contents.
        auto message = std::make_unique<Ours>();
        // A failed parse ends the program, since the time of a message read only in part would
        // mean nothing.
        if (!message->Parse(bytes)) std::abort();
        return message;
    };
    const auto parseTheirs = [&] {
        auto message = std::make_unique<Theirs>();
        if (!message->ParseFromArray(bytes.data(), size)) std::abort();
        return message;
    };
    // Both writers start from messages parsed from the same bytes, so they have the same content
    // to write.
    const auto ours = parseOurs();
    const auto theirs = parseTheirs();
    // Both buffers live outside the loop and keep their capacity, so after the first writes the
    // times don't include growing them.
    Bytes frame;
    std::string theirFrame;
    // Small messages get more rounds, so that each batch lasts long enough to time: 10 bytes give
    // 1,001 rounds, 10,000 bytes give 3. The 20 stands in for the cost that doesn't depend on
    // size, and the 1 at the end keeps the batch from being empty.
    const int batch = 30'000 / (size + 20) + 1;
    Stopwatch parse[2], write[2];
    for (auto _ : state) {
        // Ours has index 0 and Google's index 1. The batches take turns within each iteration, so
        // a slow spell of the machine doesn't fall on one side alone.
        parse[0].Run(batch, parseOurs);
        parse[1].Run(batch, parseTheirs);
        write[0].Run(batch, [&] {
            frame.clear();
            ours->AppendTo(frame);
            benchmark::DoNotOptimize(frame.data());
        });
        write[1].Run(batch, [&] {
            // The partial form leaves out the check for required fields.
            theirs->SerializePartialToString(&theirFrame);
            benchmark::DoNotOptimize(theirFrame.data());
        });
    }
    // After the loop each buffer holds its side's last write. Speeds are only comparable if both
    // wrote the same, so a difference reports an error in place of a result.
    if (std::string(frame.begin(), frame.end()) != theirFrame)
        state.SkipWithError("the two sides write different bytes");
    state.counters["bytes"] = size;
    state.counters["parse_ns"] = parse[0].best;
    state.counters["write_ns"] = write[0].best;
    // Above 1 means ours is quicker: 300 ns against 100 ns gives 3. For memory it is the other way
    // round, and below 1 means ours takes less.
    state.counters["parse_faster"] = parse[1].best / parse[0].best;
    state.counters["write_faster"] = write[1].best / write[0].best;
    // Parses one more message on each side, outside the timing, and measures it while it is held.
    state.counters["memory"] = Memory(parseOurs) / Memory(parseTheirs);
}

void Notice(benchmark::State& state) {
    // The two types must describe the same message, field for field, or the comparison of bytes
    // fails.
    Compare<gsproto::MoneyUpdateNtf, google_side::MoneyUpdateNtf>(state, MakeNotice());
}

void Player(benchmark::State& state) { Compare<gsproto::PlayerNtf, google_side::PlayerNtf>(state, MakePlayer()); }

void Match(benchmark::State& state) {
    Compare<pvpproto::NotifyConnectToPvp, google_side::NotifyConnectToPvp>(state, MakeMatch());
}

// The time that the library prints covers all four batches of an iteration together; the counters
// hold the figures for single messages.
BENCHMARK(Notice);
BENCHMARK(Player);
BENCHMARK(Match);
} // namespace
