// Task values, and the best teams of levels.
#include "app/localserver/LocalSubject.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
using namespace gsproto;
using Frame = LocalServer::Frame;

namespace {
// Without this task the client reports a new role to its channel.
constexpr std::uint32_t RoleGroup = 1;
constexpr std::uint32_t RoleCreatedTask = 15;

void SendTasks(LocalPlayer& player) {
    player.Send(CMD_TASK_VALUE_RSP, player.Kept<TaskValueSyncRsp>("tasks"));
    player.SetTask(RoleGroup, RoleCreatedTask, 1);
}

void ChangeTasks(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<TaskValueChangeRsp>(); // the request has the same fields
    for (const auto& task : wanted.task()) player.SetTask(task->id() >> 16, task->id() & 0xFFFF, task->value());
    player.Answer(request, CMD_TASK_CHANGE_RSP, wanted);
}

// Nobody has cleared a level yet.
void ListBestTeams(LocalPlayer& player, const Frame& request) {
    LvFirstSnapRsp answer;
    answer.set_lvid(request.As<LvFirstSnapReq>().lvid());
    answer.set_version(1);
    player.Answer(request, CMD_LV_FIRST_SNAP_RSP, answer);
}

const bool areTasksAdded = LocalSubject::Add(
    {.requests = {{CMD_TASK_CHANGE_REQ, &ChangeTasks}, {CMD_LV_FIRST_SNAP_REQ, &ListBestTeams}}, .greet = &SendTasks});
} // namespace
} // namespace Game
