// The way through the start, which scripts find in Game.LuaUtils.
#include "game/scripting/LuaUtils.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/LoginNode.h"
#include "engine/reflect/Register.h"

namespace Game {
using Update::EntryMgr, Update::ENodeType;

static bool IsLoginNode() { return EntryMgr::curType() == ENodeType::Login; }

// Null unless the flow is at its login node, so the two callbacks below do nothing when a script
// calls them at another time.
static std::shared_ptr<Update::LoginNode> LoginStep() {
    if (!IsLoginNode()) return nullptr;
    return std::dynamic_pointer_cast<Update::LoginNode>(EntryMgr::Ins->GetCurNode());
}

static void OnOpenUI_Login() {
    if (const auto step = LoginStep()) step->OnOpenUI_Login();
}

static void OnOtherLoginEnd() {
    if (const auto step = LoginStep()) step->OnOtherLoginEnd();
}

static bool IsEntryMgrValid() { return static_cast<bool>(EntryMgr::Ins); }

// Turns a missing flow into an error with a message instead of a null dereference.
static EntryMgr& Flow() {
    if (!EntryMgr::Ins) throw Engine::Error("the entry flow isn't running");
    return *EntryMgr::Ins;
}

static void GotoEntryNode(int type) {
    // Scripts pass the node as the number of an ENodeType. Asking for the node that is already
    // current does nothing, so it isn't entered again.
    if (EntryMgr::curType() != static_cast<ENodeType>(type)) Flow().Goto(static_cast<ENodeType>(type));
}

static void GotoCheckUpdateNode() { GotoEntryNode(static_cast<int>(ENodeType::CheckUpdate)); }

static bool IsUpdating() {
    return EntryMgr::curType() == ENodeType::CheckUpdate || EntryMgr::curType() == ENodeType::Update;
}

static void CheckResource() {
    // Set before the jump, so that the flag is already in place when the node changes. Unlike
    // GotoEntryNode, this jumps even if Update is current.
    Flow().isCheckResource = true;
    Flow().Goto(ENodeType::Update);
}

EXTEND_CLASS(LuaUtils) {
    MEMBERS(Game, IsLoginNode, OnOpenUI_Login, OnOtherLoginEnd, IsEntryMgrValid, GotoCheckUpdateNode, GotoEntryNode,
            IsUpdating, CheckResource)
}
} // namespace Game
