/*
 * Fetches the operator's notices as JSON and keeps the parsed document in a component on the asset
 * loader's object, where later calls read it.
 */
#include "app/startup/NoticeHelper.h"
#include "core/Logger.h"
#include "engine/net/Http.h"
#include "engine/reflect/Register.h"
#include "game/assets/Assets.h"
#include "game/net/ServerStatus.h"
#include "game/utils/Utils.h"

REGISTER(Game::BannerData, Game::NoticeData, Game::SimpleNoticeData, Game::Notice, Game::NoticeHelper)

namespace Game {
using namespace Engine;

Ref<NoticeHelper> NoticeHelper::Get() {
    return Assets::ins ? Utils::CheckandBindComponent<NoticeHelper>(Assets::ins->Object(), /*bEnable=*/true) : nullptr;
}

void NoticeHelper::GetData(bool, const std::string& url, const Callback<void()>& callback) {
    const auto parse = [this, callback](const std::string& text) {
        // The text is parsed into a local first, so a document that can't be read leaves the
        // former notice in place. The callback runs after the replacement and sees the new one.
        std::optional<Notice> read = Json::Read<Notice>(text);
        if (!read) throw Error("the notice service has sent no document");
        notice = std::move(*read);
        callback();
    };
    Assets::ins->Start(DownLoadData(url, {this, parse}));
}

Routine NoticeHelper::DownLoadData(std::string url, Callback<void(std::string)> parse) {
    const auto request = Utils::HandlerVantroWebRequest(url, nullptr);
    const auto onFailure = [&] { Logger::Error("download notice : {0} {1}", request->ErrorText(), url); };
    // Both lambdas capture by reference. That holds because the routine's frame, with its own copy
    // of the url, lives until the request has been awaited.
    co_await Utils::WaitVantroWebSendRequest(request, onFailure, [&] { parse(request->Text()); });
}

Date NoticeHelper::GetServerTime() { return Date::FromUnix(static_cast<double>(ServerStatus::LocalTime())); }
} // namespace Game
