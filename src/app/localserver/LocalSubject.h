#pragma once
#include "app/localserver/LocalPlayer.h"
#include "engine/text/Json.h"

namespace Game {
// What the local game server does on one subject. A source file in subjects/ adds each:
//
//     void ListMails(LocalPlayer& player, const Frame& request) { … player.Answer(request, …); }
//     void Adopt(LocalPlayer& player, const Json::Node& parameters) { … player.CallClient("NewPet", …); }
//
//     const bool isAdded = LocalSubject::Add({.requests = {{CMD_GET_MAIL_REQ, &ListMails}},
//                                             .calls = {{"AdoptPet", &Adopt}}});
//
// All of it runs on the main thread, between two frames, so it may read tables. What it changes is kept.
struct LocalSubject {
    using Frame = LocalServer::Frame;

    // By message id. The client must have logged in.
    std::map<int, void (*)(LocalPlayer& player, const Frame& request)> requests;
    // What scripts reach by Player.CallServer(NAME, JSON). A function refuses by throwing an Engine::Error.
    std::map<std::string, void (*)(LocalPlayer& player, const Engine::Json::Node& parameters)> calls;
    // Fills a new account.
    void (*begin)(LocalPlayer& player) = nullptr;
    // Sends what belongs to the subject at a login, after the player's record.
    void (*greet)(LocalPlayer& player) = nullptr;

    static bool Add(LocalSubject subject);
    static const std::vector<LocalSubject>& All();
};
} // namespace Game
