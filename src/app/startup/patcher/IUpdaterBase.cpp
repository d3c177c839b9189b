#include "app/startup/patcher/IUpdaterBase.h"
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/versions/PatchSteps.h"

namespace Game::Update {
void IUpdaterBase::OnUpdate() {
    SendAppFlysEventKR();
    SendAdjustEventJP();
}

void IUpdaterBase::SendAppFlysEventKR() {
    while (const auto event = queueAF.Pop()) App::AppFlysEventKR(event->name, event->content);
}

void IUpdaterBase::SendAdjustEventJP() {
    while (const auto event = queueAD.Pop()) App::AppAdjustEvent(event->name, event->content);
}

void IUpdaterBase::CacheAppFlysEventKR(std::string eventName, std::string content) {
    queueAF.Push({std::move(eventName), std::move(content)});
}

void IUpdaterBase::CacheAdjustEventJP(std::string eventName, std::string content) {
    queueAD.Push({std::move(eventName), std::move(content)});
}

void IUpdaterBase::ModifyLocalVerion(std::span<const PackBundleNode> lstPackNode) {
    PatchSteps::RecordPackBundles(*EntryMgr::Ins->localVersion(), lstPackNode);
}

bool IUpdaterBase::Write(const std::string& file, Engine::BytesView content, int size, int beginIdx) const {
    return PatchSteps::WriteBelow(storage, file, content, size, beginIdx);
}
} // namespace Game::Update
