// What the girls may show: how many of their reactions, and the badge that each can wear.
#include "protocol/gsproto/Girls.h"
#include "app/localserver/LocalSubject.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
using namespace gsproto;

namespace {
constexpr int AllReactions = 3;
constexpr int Girls = 3;
constexpr std::uint32_t BadgeGroup = 950; // a task for each girl

// Who keeps the player company on the main screen. The scripts change it.
constexpr std::uint32_t CompanyGroup = 951;
constexpr std::uint32_t MainGirlTask = 1001;
constexpr int FirstMainGirl = 1;

void ChooseMainGirl(LocalPlayer& player) { player.SetTask(CompanyGroup, MainGirlTask, FirstMainGirl); }

void SendBadge(LocalPlayer& player, int girl) {
    NoticeGirlHX notice;
    notice.set_girlId(girl);
    notice.set_enable(player.Task(BadgeGroup, static_cast<std::uint32_t>(girl)) != 0);
    player.Send(NTF_GIRL_HX_STATE, notice);
}

void GreetGirls(LocalPlayer& player) {
    NoticeLive2dEnableLevel level;
    level.set_level(AllReactions);
    player.Send(NTF_LIVE2D_ENABLE_LEVEL, level);
    for (int girl = 1; girl <= Girls; ++girl) SendBadge(player, girl);
}

// {"girl": 3}: she puts her badge on, or takes it off.
void SwitchBadge(LocalPlayer& player, const Engine::Json::Node& parameters) {
    const int girl = parameters["girl"].As<int>();
    const auto task = static_cast<std::uint32_t>(girl);
    player.SetTask(BadgeGroup, task, player.Task(BadgeGroup, task) == 0 ? 1 : 0);
    SendBadge(player, girl);
}

const bool areGirlsAdded =
    LocalSubject::Add({.calls = {{"SwitchBadge", &SwitchBadge}}, .begin = &ChooseMainGirl, .greet = &GreetGirls});
} // namespace
} // namespace Game
