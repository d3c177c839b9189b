#pragma once
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include <cstdint>
#include <memory>
#include <string>

namespace gsproto {
struct ItemNtf;
struct LoginRsp;
struct PhoneMsgNtf;
struct PlayerNtf;
struct TimeRsp;
struct VerifyRsp;
} // namespace gsproto

namespace NRVSDKEntity {
struct RoleInfo;
}

namespace Game {
DEFINE_ENUM(TNRVSDKInitState, int, None, Success, Fail, Initializing)

// The way from the channel's account to the game server, and back to it after a lost connection. Scripts drive it:
//
//     NRVSdkInit, NRVLoginImpl      the SDK answers "NRVSDK.OnLoginSuccess" with its proof
//     Connect, StartVerify          the answer holds the key for ServerStatus.ClientKey
//     Login2Game                    the server sends the player's data (PlayerLogined), then accepts the login
//
// content/Lua/Account.lua is an example.
class Login {
  public:
    using Text = const std::string&;
    using VerifyHandler = Engine::Callback<void(int retCode, std::shared_ptr<gsproto::VerifyRsp>)>;
    using LoginHandler = Engine::Callback<void(int retCode, std::shared_ptr<gsproto::LoginRsp>)>;

    // A game event for the SDK, as the updater's thread queues it.
    struct NRVEvent {
        std::string eventid;
        std::string eventdesc;
        int eventval = 0;
        std::string eventbody;

        DESCRIBE(NRVEvent, (), eventid, eventdesc, eventval, eventbody)
    };

    static constexpr int version = 1; // of the protocol

    // The game server (Login.cpp).

    // Replaces the connection by a new one without a cipher, and remembers the address for reconnections.
    static void Connect(Text sIp, std::uint16_t wPort, const Engine::Callback<void(bool)>& handler);
    static void DisConnect();
    // Names the server for the reports to the SDK, which take the two ids from ServerStatus instead.
    static void SetServerParam(int nAid, int nSid, Text sName);
    // Asks the server to check the SDK's proof. Reconnections answer to the same handler, unless `doNotRecodeHandle`.
    static void StartVerify(Text account, Text platform, Text authStr, const VerifyHandler& handler,
                            bool doNotRecodeHandle);
    static void Login2Game(Text account, std::uint64_t pid, bool bCreate, const LoginHandler& handler);
    // Replaces the proof that the next reconnection sends.
    static void SetAuthInfo(Text str);

    static int GetUserState() { return 0; }

    // Closes the connection and forgets the player and his proof, before a new login.
    static void OnReLoginClear();

    static void SendAliveReq();
    static void SendPing();
    static void SendServerUpdateTime();
    // From `delay` seconds on, sends a keep-alive whenever nothing else has gone out, or come, for a while. A server
    // that doesn't answer it counts as lost.
    static void CreateKeepAliveTimer(float delay);
    static void DeleteKeepAliveTimer();

    static bool IsNetworkReachability();
    // Reconnects, at most every ten seconds, unless the player is being asked or is in an offline fight.
    static void OnServerLost();
    // Connects and logs in again; only while the reconnect box is shown, unless told otherwise. A proof that is too old
    // is replaced by a new login with the SDK.
    static void OnGameServerReconnet(bool ignoreMessageBox);
    // Connects and repeats the last verification.
    static void Reconnect2Server();

    // Handlers of messages.
    static void PlayerLogineRsp(std::uint16_t code, const gsproto::LoginRsp& message);
    static void PlayerLogined(std::uint16_t code, const gsproto::PlayerNtf& message);
    static void PlayerPhoneMsg(std::uint16_t code, const gsproto::PhoneMsgNtf& message);
    static void PlayerLogout(std::uint16_t code, const gsproto::LoginRsp& message);
    static void ItemNtfMsg(std::uint16_t code, const gsproto::ItemNtf& message);
    static void ServerUpdateTime(std::uint16_t code, const gsproto::TimeRsp& message);

    // The channel's SDK (LoginChannel.cpp). Except for NRVLoginImpl and NRVOpenUserCenter, these do nothing before
    // NRVSdkInit; those that name the player do nothing without one. A bool result says whether the SDK was called. Its
    // answers reach the scripts' table NRVSDK.

    static void NRVSdkInit();
    static void NRVLoginImpl();
    static void NRVOpenUserCenter();
    static void NRVBindAccount();
    static void NRVSwitchAccount();
    static void NRVOperateeAccount(Text str);
    static void NrvsdkLogout(Text customParams);
    static bool NRVExit();
    // Leaves the game through the SDK if it can do that, or else directly.
    static void NRVQuitGame();
    // Returns the answer of a method of the SDK; an empty string if it has no such method.
    static std::string CallNRVMethod(Text fun, Text customParams, Text customInfo);
    static void SetConfigProperties(Text jsonProperties);

    static void OnPlayerLevelUp();
    // Also works before the login.
    static void OnEvent(Text eventId, Text eventDesc, int eventVal, Text eventBody);
    static bool NRVExchangeGift(Text giftCode);
    // An empty `missionId` stands for the player's progress.
    static void RefreshQuestion(Text questId, Text missionId);
    // The size is in per cent of the screen.
    static void OpenQuestion(int width, int height);
    // Starts a payment. An empty product id, trade number, unit or currency gets a default.
    static bool NRVCharge(Text productId, Text productName, Text desc, int productNum, int money, int actualPay,
                          Text tradeNo, Text productUnit, Text currencyType, Text cbUrl);
    // Tells the ad tracking.
    static void OnPaySuccess(Text orderid, int payNum, Text payType);

    static std::string Base64Decode(Text str);
    // Encodes twice, so Base64Decode has to be applied twice as well.
    static std::string Base64Encode(Text str);

    static inline bool reconecting = false;
    static inline bool hasUpdate = false; // only scripts use it
    static inline TNRVSDKInitState nrvSDKInitState = TNRVSDKInitState::None;
    static inline bool isNRVLogining = false; // only scripts clear it
    static inline bool bCreateRole = false;
    static inline std::string curAccountOp;      // "login", "bind" or "switch"
    static inline std::string autoLoginAuthInfo; // only scripts use it

    DESCRIBE_CLASS(Login, ());

  private:
    static void SendVerify(Text account, const VerifyHandler& handler);
    static void OnReconnected(bool success);
    static void ForgetPlayer();
    static void OnEnterGame();
    static bool CanReport(std::string_view what);
    static NRVSDKEntity::RoleInfo RoleRecord();

    static inline bool reportToNRV = false; // the SDK has been set up
    static inline std::string serverName;

    // What a reconnection repeats.
    static inline std::string authInfo;
    static inline std::string strPlat;
    static inline std::string lastAccount;
    static inline VerifyHandler lasHandler;

    static inline std::uint32_t nTimerId = 0;            // of the keep-alive
    static inline float lastConnectTime = 0;             // game time
    static inline float lastConnectTimeByServerLost = 0; // game time
};
} // namespace Game
