#include "app/localserver/LocalManager.h"
#include "engine/Error.h"
#include "engine/scene/App.h"
#include "engine/script/Lua.h"
#include "game/net/Connection.h"
#include "game/net/Net.h"
#include "game/net/ServerStatus.h"
#include "game/online/FightInterface.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Player.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Lobby.h"
#include "testing/Log.h"
#include <chrono>
#include <gmock/gmock.h>
#include <random>
#include <thread>

using Engine::App::Step;
using Game::LocalServer;
using gsproto::TaskInt;
using gsproto::TaskValueChangeReq;
using gsproto::TaskValueChangeRsp;
using testing::ElementsAre;
using UNet::Connection;
using UNet::Net;

namespace {
using Numbers = std::vector<int>;

// One task with a value, and more to make the message long.
template <class T>
T Task(int value, int padding = 0) {
    T message;
    for (int i = 0; i <= padding; ++i) {
        const auto task = std::make_shared<TaskInt>();
        task->set_id(static_cast<std::uint32_t>(i));
        task->set_value(value);
        message.add_task(task);
    }
    return message;
}

class Online : public testing::Test {
  protected:
    Online() {
        Net::Register<gsproto::PlayerNtf>(gsproto::NTF_PLAYERDATA, [this](std::uint16_t, const auto& record) {
            Connection::SetIsLogin(true);
            ++logins;
            OnLogin(record);
        });
        // Tasks that a request sets; the answer repeats them.
        server.On(gsproto::CMD_TASK_CHANGE_REQ, [this](auto& session, const auto& request) {
            const int value = request.template As<TaskValueChangeReq>().task(0)->value();
            arrived.push_back(value);
            session.Answer(request, gsproto::CMD_TASK_CHANGE_RSP, Task<TaskValueChangeRsp>(value));
        });
    }

    ~Online() override { Net::Disconnect(); }

    virtual void OnLogin(const gsproto::PlayerNtf&) {}

    virtual void OnFailure() { ++failures; }

    void Connect() {
        Net::SetCrypto(nullptr);
        Net::Connect("127.0.0.1", server.Port(), [this](bool success) {
            if (!success) return OnFailure();
            gsproto::VerifyReq verify;
            verify.set_platform("test");
            verify.set_account("somebody");
            Net::Send<gsproto::VerifyRsp>(gsproto::CMD_VERIFY_REQ, verify, [](const gsproto::VerifyRsp& answer) {
                Game::ServerStatus::SetClientKey(answer.client_key());
                gsproto::LoginReq login;
                login.set_account(answer.account());
                login.set_equdid("device");
                login.set_iccid("card");
                login.set_platform(11);
                Net::Send(gsproto::CMD_LOGIN_REQ, login);
            });
        });
    }

    // Plays frames until it holds, for some seconds at most.
    template <class Condition>
    static bool Until(Condition condition, int seconds = 20) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            Step(0.001);
            std::this_thread::yield();
        }
        return true;
    }

    bool LogIn() {
        Connect();
        return Until([this, before = logins] { return logins > before; });
    }

    void Ask(int value) {
        Net::Send<TaskValueChangeRsp>(
            gsproto::CMD_TASK_CHANGE_REQ, Task<TaskValueChangeReq>(value),
            [this](const TaskValueChangeRsp& answer) { answers.push_back(answer.task(0)->value()); });
    }

    LocalServer server;
    Numbers arrived, answers; // what the server got, and the client
    int logins = 0, failures = 0;
};

TEST_F(Online, LogsInAndTalksEnciphered) {
    ASSERT_TRUE(LogIn());
    for (int i = 1; i <= 3; ++i) Ask(i);
    ASSERT_TRUE(Until([this] { return answers.size() == 3; }));
    EXPECT_THAT(answers, ElementsAre(1, 2, 3));

    Numbers notices;
    Net::Register<gsproto::TaskValueSyncRsp>(
        gsproto::CMD_TASK_VALUE_RSP, [&](std::uint16_t, const auto& list) { notices.push_back(list.arr_size()); });
    gsproto::TaskValueSyncRsp list;
    for (int size : {1, 3000}) { // the long one travels compressed
        while (list.arr_size() < size) list.add_arr(std::make_shared<TaskInt>());
        server.Push(gsproto::CMD_TASK_VALUE_RSP, list);
    }
    EXPECT_TRUE(Until([&] { return notices.size() == 2; }));
    EXPECT_THAT(notices, ElementsAre(1, 3000));
}

TEST_F(Online, AMessageThatIsTooLongHarmsNoOther) {
    ASSERT_TRUE(LogIn());
    gsproto::KeepAlive message;
    int sent = 0;
    for (int size = 65490; size < 65530; ++size) { // around the longest that fits
        message.set_szData(std::string(static_cast<std::size_t>(size), 'x'));
        try {
            Net::Send(gsproto::CMD_KEEP_ALIVE_REQ, message);
            ++sent;
        } catch (const Engine::Error&) {
        }
    }
    EXPECT_GT(sent, 0);
    EXPECT_LT(sent, 40);
    Ask(1);
    ASSERT_TRUE(Until([this] { return !answers.empty(); }));
}

TEST_F(Online, OnlyTheLoginItselfGoesOutBeforeTheLogin) {
    Testing::AllowError("before Assets.Initialize"); // the reconnect box has no prefab here
    Ask(1);                                          // there isn't even a connection
    bool connected = false;
    Net::Connect("127.0.0.1", server.Port(), [&](bool success) { connected = success; });
    ASSERT_TRUE(Until([&] { return connected; }));
    Ask(2);
    ASSERT_TRUE(LogIn());
    Ask(3);
    ASSERT_TRUE(Until([this] { return !answers.empty(); }));
    EXPECT_THAT(arrived, ElementsAre(3));
}

TEST_F(Online, AnswersFindTheirRequestInAnyOrder) {
    ASSERT_TRUE(LogIn());
    server.Spoil(LocalServer::Fault::Late);
    for (int i = 1; i <= 3; ++i) Ask(i);
    ASSERT_TRUE(Until([this] { return answers.size() == 3; }));
    EXPECT_THAT(answers, ElementsAre(2, 1, 3));
}

TEST_F(Online, ABrokenMessageIsSkippedAndABrokenStreamEnds) {
    Testing::ExpectError("Failed to parse network message");
    Testing::ExpectError("Failed to process message");
    int lost = 0;
    Net::OnServerLost.Add([&] { ++lost; });
    ASSERT_TRUE(LogIn());
    server.Spoil(LocalServer::Fault::BadBody);
    Ask(1);
    Ask(2);
    ASSERT_TRUE(Until([this] { return !answers.empty(); }));
    EXPECT_THAT(answers, ElementsAre(2));
    EXPECT_EQ(lost, 0);

    server.Spoil(LocalServer::Fault::BadLength);
    Ask(3);
    ASSERT_TRUE(Until([&] { return lost > 0; }));
    EXPECT_FALSE(Connection::Get().IsConnected());
    ASSERT_TRUE(LogIn());
    Ask(4);
    ASSERT_TRUE(Until([this] { return answers.size() == 2; }));
    EXPECT_THAT(answers, ElementsAre(2, 4));
    EXPECT_EQ(lost, 1);
}

TEST_F(Online, WhatALostConnectionKeptBackGoesOutAfterTheNextLogin) {
    Testing::AllowError("Lua.Initialize should be called");
    for (const bool isCleared : {false, true}) {
        ASSERT_TRUE(LogIn());
        arrived.clear();
        answers.clear();
        server.CutAfter(0);
        ASSERT_TRUE(Until([] { return !Connection::Get().IsConnected(); }));
        for (int i = 1; i <= 3; ++i) Ask(i);
        ASSERT_TRUE(LogIn());
        Ask(4); // not before the older ones
        if (isCleared) Connection::Get().ResendClear();
        ASSERT_TRUE(Until([this] { return !answers.empty() && answers.back() == 4; }));
        EXPECT_THAT(arrived, isCleared ? Numbers{4} : (Numbers{1, 2, 3, 4}));
        EXPECT_EQ(answers, arrived);
    }
}

TEST_F(Online, ASlowServerNeverBlocksAFrame) {
    server.On(gsproto::CMD_C2S_CALL_REQ, [this](auto&, const auto& request) {
        arrived.push_back(std::stoi(request.template As<gsproto::C2SCallReq>().sFunction()));
    });
    ASSERT_TRUE(LogIn());
    server.Stall(true);
    Numbers all;
    gsproto::C2SCallReq call;
    call.set_sParamStr(std::string(60000, 'x')); // far more in all than the system keeps for a connection
    auto longest = std::chrono::steady_clock::duration::zero();
    for (int i = 1; i <= 400; ++i) {
        all.push_back(i);
        call.set_sFunction(std::to_string(i));
        const auto begin = std::chrono::steady_clock::now();
        Net::Send(gsproto::CMD_C2S_CALL_REQ, call);
        Step(0.001);
        longest = std::max(longest, std::chrono::steady_clock::now() - begin);
    }
    EXPECT_LT(longest, std::chrono::milliseconds(500)); // the machine may be busy, but nothing waits for the server
    server.Stall(false);
    Numbers got;
    EXPECT_TRUE(Until([&] {
        server.Do([&] { got = arrived; });
        return got.size() >= all.size();
    }));
    EXPECT_EQ(got, all);
}

TEST_F(Online, AServerThatTakesNothingAnyMoreIsLost) {
    int lost = 0;
    Net::OnServerLost.Add([&] { ++lost; });
    ASSERT_TRUE(LogIn());
    server.Stall(true);
    gsproto::KeepAlive message;
    message.set_szData(std::string(60000, 'x'));
    for (int i = 0; i < 400; ++i) Net::Send(gsproto::CMD_KEEP_ALIVE_REQ, message);
    Step(1000); // the app slept
    for (int i = 0; i < 20; ++i) Step(1);
    EXPECT_TRUE(Connection::Get().IsConnected());
    EXPECT_TRUE(Until([] {
        Step(1);
        return !Connection::Get().IsConnected();
    }));
    EXPECT_EQ(lost, 1);
    server.Stall(false);
    ASSERT_TRUE(LogIn());
    Connection::Get().ResendClear();
    Ask(1);
    EXPECT_TRUE(Until([this] { return !answers.empty(); }));
    EXPECT_EQ(lost, 1);
}

TEST_F(Online, AnAnswerThatComesFarTooLateReachesNobody) {
    std::uint32_t first = 0;
    server.On(gsproto::CMD_TASK_CHANGE_REQ, [&](auto& session, const auto& request) {
        if (!std::exchange(first, first ? first : request.serial)) return;
        session.Send(gsproto::CMD_TASK_CHANGE_RSP, Task<TaskValueChangeRsp>(1), first);
        session.Answer(request, gsproto::CMD_TASK_CHANGE_RSP, Task<TaskValueChangeRsp>(2));
    });
    ASSERT_TRUE(LogIn());
    Ask(1);
    Step(121);
    Ask(2);
    ASSERT_TRUE(Until([this] { return !answers.empty(); }));
    EXPECT_THAT(answers, ElementsAre(2));
}

TEST_F(Online, ANewerConnectIsNotHarmedByAnOlderOne) {
    Numbers outcomes;
    Net::Connect("127.0.0.1", 1, [&](bool) { outcomes.push_back(1); }); // nobody listens there
    Net::Connect("127.0.0.1", server.Port(), [&](bool success) { outcomes.push_back(success ? 2 : -2); });
    ASSERT_TRUE(Until([&] { return !outcomes.empty(); }));
    for (int i = 0; i < 20; ++i) Step(0.01);
    EXPECT_THAT(outcomes, ElementsAre(2));
    EXPECT_TRUE(Connection::Get().IsConnected());

    outcomes.clear();
    Net::Connect("no.such.host.invalid", server.Port(), [&](bool success) { outcomes.push_back(success); });
    EXPECT_THAT(outcomes, ElementsAre(0)); // at once
    Net::Connect("127.0.0.1", 1, [&](bool success) { outcomes.push_back(success); });
    ASSERT_TRUE(Until([&] { return outcomes.size() == 2; }));
    EXPECT_THAT(outcomes, ElementsAre(0, 0));
}

// A player who sets task after task, is told of each by a notice, too, and is thrown out again and again. The record
// that comes with a login says how far the server got, so every request must arrive once, and every notice, too.
class Thrown : public Online {
  protected:
    Thrown() {
        server.On(gsproto::CMD_TASK_CHANGE_REQ, [this](auto& session, const auto& request) {
            const auto wanted = request.template As<TaskValueChangeReq>();
            const int value = wanted.task(0)->value();
            if (value != handled + 1) misplaced.push_back(value);
            handled = value;
            auto& record = server.Player(session.account);
            record.set_exp(handled);
            session.Answer(request, gsproto::CMD_TASK_CHANGE_RSP,
                           Task<TaskValueChangeRsp>(value, wanted.task_size() - 1));
            gsproto::MoneyUpdateNtf notice;
            notice.set_info(std::make_shared<gsproto::MoneyInfo>());
            notice.info()->set_id(1);
            notice.info()->set_curnum(value);
            session.Send(gsproto::CMD_MONEY_UPDATE_NTF, notice);
        });
        Net::Register<gsproto::MoneyUpdateNtf>(gsproto::CMD_MONEY_UPDATE_NTF,
                                               [this](std::uint16_t, const auto& notice) {
                                                   if (notice.info()->curnum() != ++noticed)
                                                       wrong.push_back("notice " + std::to_string(noticed));
                                               });
        Net::OnServerLost.Add([this] {
            ++lost;
            Connect();
        });
    }

    void OnFailure() override { Connect(); }

    void OnLogin(const gsproto::PlayerNtf& record) override {
        Connection::Get().ResendClear();
        if (record.exp() < answered || record.exp() > asked) wrong.push_back("record " + std::to_string(record.exp()));
        answered = noticed = asked = record.exp();
    }

    void Set(int value, int padding) {
        Net::Send<TaskValueChangeRsp>(gsproto::CMD_TASK_CHANGE_REQ, Task<TaskValueChangeReq>(value, padding),
                                      [this, value, padding](const TaskValueChangeRsp& answer) {
                                          if (value != ++answered || answer.task_size() != padding + 1 ||
                                              answer.task(answer.task_size() - 1)->value() != value)
                                              wrong.push_back("answer " + std::to_string(value));
                                      });
    }

    std::vector<std::string> wrong;
    Numbers misplaced;                        // requests that the server got out of turn
    int handled = 0;                          // by the server
    int asked = 0, answered = 0, noticed = 0; // as the client knows
    int lost = 0;
};

TEST_F(Thrown, NothingIsLostRepeatedOrWrongOverAThousandDisconnects) {
    Testing::AllowError("message received in one frame"); // on a busy machine
    std::mt19937 random(5);
    const auto below = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    constexpr int disconnects = 1000;
    int known = 0, since = 0;
    Connect();
    ASSERT_TRUE(Until(
        [&] {
            if (Connection::IsLogin())
                for (int more = below(4); more > 0 && asked < answered + 20; --more)
                    Set(++asked, below(10) ? below(5) : below(300));
            // A fault can hit what the server still sends to the last session, and harm nobody: then comes another.
            if (lost == known && logins && answered < since + 300) return false;
            known = lost;
            since = answered;
            if (lost >= disconnects) return true;
            if (below(10))
                server.CutAfter(static_cast<std::size_t>(below(below(2) ? 500 : 8000)));
            else
                server.Spoil(LocalServer::Fault::BadLength);
            return false;
        },
        100))
        << lost << " disconnects, " << handled << " requests";
    const int last = asked + 100;
    EXPECT_TRUE(Until([&] {
        if (Connection::IsLogin() && asked < last) Set(++asked, 0);
        return answered >= last && noticed >= last;
    }));
    EXPECT_THAT(wrong, testing::IsEmpty());
    EXPECT_THAT(misplaced, testing::IsEmpty());
    EXPECT_EQ(handled, last);
    EXPECT_GT(handled, disconnects);
}

TEST_F(Online, ARequestWaitsForThePendingConnect) {
    Net::Connect("127.0.0.1", server.Port(), {});
    gsproto::VerifyReq verify;
    verify.set_platform("test");
    verify.set_account("somebody");
    bool isAnswered = false;
    Net::Send<gsproto::VerifyRsp>(gsproto::CMD_VERIFY_REQ, verify,
                                  [&](const gsproto::VerifyRsp&) { isAnswered = true; });
    EXPECT_TRUE(Until([&] { return isAnswered; }));
}

TEST_F(Online, WhoeverWaitsForARoomHearsAtOnceThatItHasNotStarted) {
    using pvpproto::ApplyBeginMatchRsp;
    std::vector<std::uint32_t> answered;
    Net::Register<ApplyBeginMatchRsp>(pvpproto::CMD_APPLY_BEGIN_MATCH_RSP,
                                      [&](std::uint16_t, const auto& answer) { answered.push_back(answer.ret()); });
    pvpproto::ApplyBeginMatchReq request;
    request.set_mapId(::Online::LevelKey::RoyaleId);

    for (const std::string program : {"false", "/no/such/program"}) {
        if (program != "false") Testing::ExpectError(program);
        const Game::LocalManager manager(server, {.servesOnce = false, .roomCommand = {program}});
        ASSERT_TRUE(LogIn());
        for (int attempt = 1; attempt <= 2; ++attempt) {
            answered.clear();
            Net::Send(pvpproto::CMD_APPLY_BEGIN_MATCH_REQ, request);
            EXPECT_TRUE(Until([&] { return answered.size() == 2; })) << program;
            EXPECT_THAT(answered, ElementsAre(0, pvpproto::ERR_NOTEXIST));
        }
    }
}

TEST_F(Online, ScriptsSendAndGetAnswers) {
    constexpr int Id = 5000;
    server.On(Id, [](auto& session, const auto& request) {
        session.Answer(request, Id + 1, request.template As<gsproto::objPose>());
    });
    ASSERT_TRUE(LogIn());

    Engine::Lua lua;
    lua.Run(R"(local pose = gsproto.objPose(); pose.posX = 3
               UNet.Net.Send(5000, pose, gsproto.objPose, function(code, answer) echo = answer.posX end))",
            "test");
    EXPECT_TRUE(Until([&] { return lua.Find<int>("echo") == 3; }));
}
} // namespace
