/*
 * Checks how mirrors and zones are chosen and measured, with environments built from JSON and
 * local test servers in place of real mirrors. The tests work on static state: Install replaces
 * EnvirPackage::Ins, and some tests set PackageInfo::Instance, on which the scheme of the server
 * list address depends. Results of background measurements arrive through the main loop, so tests
 * that wait for them step the app with Until.
 */
#include "engine/scene/App.h"
#include "engine/text/Json.h"
#include "game/net/EnvirPackage.h"
#include "game/net/GamePing.h"
#include "game/package/PackageInfo.h"
#include "testing/GameTest.h"
#include "testing/TestServer.h"
#include <chrono>
#include <gmock/gmock.h>

using Engine::TestServer;
using Game::EnvirPackage;
using Game::GamePing;
using testing::ElementsAre;
using Texts = std::vector<std::string>;

namespace {
// The zones are raw JSON, such as "[2,1]", so that a test can also pass counts that don't fit. A
// fresh package makes the mirror index start at 0 again.
void Install(const Texts& mirrors, const std::string& zones) {
    EnvirPackage::Ins = std::make_shared<EnvirPackage>(*Engine::Json::Read<EnvirPackage>(
        R"({"cur":"live","mapEnvir":{"live":{"updateUrl":"https://patch/","notice":"http://n/",
                                  "chargeCallback":"http://pay/","zoneServerNums":)" +
        zones + R"(,"serverlist":)" + Engine::Json::Write(mirrors) + "}}}"));
}

// The count includes the address in use: 3 means one call of GetServerList and two of
// PeekServerList.
Texts Rotation(int count) {
    Texts urls{EnvirPackage::Ins->GetServerList()};
    while (--count > 0) urls.push_back(EnvirPackage::Ins->PeekServerList());
    return urls;
}

// Steps the app itself, since the callbacks run within its frames and a mere sleep would wait in
// vain. It gives up after 20 seconds.
template <class Condition>
bool Until(Condition condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition() && std::chrono::steady_clock::now() < end) Engine::App::Step(0.001);
    return condition();
}

TEST(EnvirPackage, MirrorsTakeTurnsWithinTheChosenZone) {
    // With package information present and disablegm unset, addresses keep their http scheme.
    Game::PackageInfo::Instance = std::make_shared<Game::PackageInfo>();
    const Texts mirrors{"http://a", "http://b", "http://c", "http://d", "http://e"};
    Install(mirrors, "[]");
    // The sixth address of five mirrors is the first again.
    EXPECT_THAT(Rotation(6), ElementsAre("http://a", "http://b", "http://c", "http://d", "http://e", "http://a"));
    EXPECT_FALSE(EnvirPackage::Ins->CanSelectZone());

    Install(mirrors, "[2,3]");
    EXPECT_TRUE(EnvirPackage::Ins->CanSelectZone());
    EnvirPackage::SetSelectedZoneServerId(1);
    // Zone 1 begins behind the two mirrors of zone 0. The fourth call wraps the index to 0, so the
    // next zone also starts at its first mirror.
    EXPECT_THAT(Rotation(4), ElementsAre("http://c", "http://d", "http://e", "http://c"));
    EnvirPackage::SetSelectedZoneServerId(0);
    EXPECT_THAT(Rotation(3), ElementsAre("http://a", "http://b", "http://a"));

    // Zones that promise more than there is, or nothing.
    Install(mirrors, "[-1,4,4,1]");
    // The count of -1 gives zone 0 nothing, zone 1 takes a to d, zone 2 gets just e of its four,
    // and zone 3 finds nothing left. An empty zone yields an empty address and doesn't borrow a
    // mirror from another.
    for (const auto& [zone, first] : {std::pair(0, ""), {1, "http://a"}, {2, "http://e"}, {3, ""}}) {
        EnvirPackage::SetSelectedZoneServerId(zone);
        EXPECT_EQ(EnvirPackage::Ins->GetServerList(), first);
    }
    EnvirPackage::Ins->SetServerList({"http://x"});
    // The loop above left zone 3 as the choice.
    EXPECT_EQ(EnvirPackage::GetSelectedZoneServerId(), -1);

    EnvirPackage::Ins = std::make_shared<EnvirPackage>();
    EXPECT_EQ(EnvirPackage::Ins->GetServerList() + EnvirPackage::Ins->GetUpdateUrl(), "");
    EXPECT_EQ(EnvirPackage::Ins->GetZoneCount(), 0);
}

TEST(EnvirPackage, OnlyDevelopersReachTheServerListWithoutEncryption) {
    Install({"http://a"}, "[]");
    EXPECT_EQ(EnvirPackage::Ins->GetServerList(), "https://a"); // nothing known of the package
    Game::PackageInfo::Instance = std::make_shared<Game::PackageInfo>();
    EXPECT_EQ(EnvirPackage::Ins->GetServerList(), "http://a");
    EXPECT_EQ(EnvirPackage::Ins->GetUpdateUrl(), "https://patch/");
    Game::PackageInfo::Instance->disablegm = true;
    // The same package object now gives https, so the scheme is decided at each call.
    EXPECT_EQ(EnvirPackage::Ins->GetServerList(), "https://a");
    // The rewriting concerns the server list alone; other addresses come out as they were read.
    EXPECT_EQ(EnvirPackage::Ins->GetNoticeUrl(), "http://n/");
    EXPECT_EQ(EnvirPackage::Ins->GetChargeCallbackUrl(), "http://pay/");
}

TEST(EnvirPackage, TheFastestZoneIsFoundInTheBackground) {
    Game::PackageInfo::Instance = std::make_shared<Game::PackageInfo>();
    TestServer quick([](const auto&) { return TestServer::Reply{}; });
    TestServer broken([](const auto&) { return TestServer::Reply{.status = 500}; });
    const std::string nobody = "http://127.0.0.1:1";
    // Zone 0 holds the two mirrors that fail, zone 1 the one that answers.
    Install({broken.Address(""), nobody, quick.Address("")}, "[2,1]");
    EXPECT_EQ(EnvirPackage::Ins->GetServerList(), broken.Address("")); // at once
    // This wait means something just because the temporary zone is -1 beforehand.
    ASSERT_TRUE(Until([] { return EnvirPackage::temporaryZoneServerId >= 0; }));
    // The times -11, -1 and a good one reduce to -1 for zone 0 and the good one for zone 1, which
    // wins.
    EXPECT_EQ(EnvirPackage::Ins->GetServerList(), quick.Address(""));

    ASSERT_FALSE(quick.Requests().empty());
    const auto request = quick.Requests()[0];
    EXPECT_EQ(request.method + request.path, "POST/checkupdate");
    EXPECT_EQ(request.body, R"({"version":"10003", "platform":"Android", "envir":"dev_en" })");

    const auto zones = EnvirPackage::Ins->GetZoneListPingTime(-1);
    // Index -1 asks for all zones, and the result has one time for each of the two.
    EXPECT_THAT(zones, ElementsAre(-1, testing::Ge(0)));
    // An existing zone gives a single time, whatever its number of mirrors.
    EXPECT_THAT(EnvirPackage::Ins->GetZoneListPingTime(0), ElementsAre(-1));
}

class ZoneScreenTest : public Testing::GameTest {};

TEST_F(ZoneScreenTest, ScriptsMeasureTheZonesAndStoreTheChoice) {
    TestServer quick([](const auto&) { return TestServer::Reply{}; });
    Install({"http://127.0.0.1:1", quick.Address("")}, "[1,1]");
    // The script stores the times in globals, which the checks below read; its indices start at 0,
    // as in C++.
    RunLua("package = Game.EnvirPackage.Ins assert(package:CanSelectZone()) "
           "package:GetZoneListPingTimeAsync(-1, function(times) down, up = times[0], times[1] end)");
    ASSERT_TRUE(Until([&] { return Eval<bool>("up ~= nil"); }));
    EXPECT_TRUE(Eval<bool>("down < 0 and up >= 0"));
    RunLua("Game.EnvirPackage.SetSelectedZoneServerId(1)");
    EXPECT_EQ(EnvirPackage::GetSelectedZoneServerId(), 1);
}

TEST(GamePing, MeasuresARange) {
    TestServer broken([](const auto&) { return TestServer::Reply{.status = 404}; });
    const Texts urls{broken.Address(""), "http://127.0.0.1:1", broken.Address("")};
    // The waiting functions report a wrong status like a missing answer.
    EXPECT_THAT(GamePing::GetServerListPingTime(urls), ElementsAre(-1, -1, -1));

    // In turn: the whole list, an end past the list, a range that is empty, and a start before the
    // list. The background keeps -11 apart from -1.
    const struct {
        int first, last;
        GamePing::Times times;
    } cases[] = {{0, -1, {-11, -1, -11}}, {1, 10, {-1, -11}}, {2, 1, {}}, {-5, 0, {-11}}};

    for (const auto& range : cases) {
        std::optional<GamePing::Times> times;
        GamePing::GetServerListPingTimeAsync(
            urls, [&](GamePing::Times measured) { times = std::move(measured); }, range.first, range.last);
        // The callback mustn't come within the call itself, not even for the empty range.
        EXPECT_FALSE(times);
        ASSERT_TRUE(Until([&] { return times.has_value(); }));
        EXPECT_EQ(*times, range.times);
    }
}
} // namespace
