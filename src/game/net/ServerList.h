#pragma once
#include "engine/routine/Callback.h"
#include <memory>
#include <string>

namespace Engine {
class HttpRequest;
class Routine;
} // namespace Engine

namespace Game {
// Fetches the list of game servers, and the state of one, for the scripts, which parse the replies.
class ServerList {
  public:
    using TextCallback = Engine::Callback<void(std::string)>;

    static inline std::string sUrl;        // of the request for the list
    static inline std::string sPlatform;   // goes with the requests for the list and the login
    static inline std::string serversData; // the last valid reply

    // Builds sUrl for another service, and asks it if there is a callback. With `isSetServerList` it also replaces the
    // environment's mirrors.
    static void ChangeBaseUrl(const std::string& sBaseUrl, const TextCallback& OnGetState, bool isSetServerList);

    // Fetch the list, going from mirror to mirror. After 11 failures the callback gets an empty string.
    static void Init(const TextCallback& OnGetData);
    static Engine::Routine Initialize(TextCallback OnGetData);

    // Fetch the state of a server. After a failure the callback isn't called.
    static void QueryServerState(int id, const TextCallback& OnGetState);
    static Engine::Routine GetServerState(int id, TextCallback OnGetState);

    // Returns true if the request has brought a text, and logs why not.
    static bool IsRespinsevalid(const std::shared_ptr<Engine::HttpRequest>& request, int count);

    // Addresses of the current environment.
    static std::string GetUrlErrorServerlist();
    static std::string GetUrlErrorGate();
    static std::string GetUrlErrorServer();
    static std::string GetHelpUrl();
    static std::string GetNoticeUrl();
    static std::string GetWordUrl();
    static std::string GetChargeCallbackUrl();

    DESCRIBE(ServerList, (), sUrl, sPlatform, serversData, ChangeBaseUrl, Init, Initialize, QueryServerState,
             GetServerState, IsRespinsevalid, GetUrlErrorServerlist, GetUrlErrorGate, GetUrlErrorServer, GetHelpUrl,
             GetNoticeUrl, GetWordUrl, GetChargeCallbackUrl)
};
} // namespace Game
