// The way through the start, for scripts, and what they reach of Game.LuaUtils.
#include "game/scripting/LuaUtils.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/LoginNode.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/tween/Tween.h"
#include "engine/ui/EventTrigger.h"

REGISTER(Game::LuaUtils)

namespace Game {
using Update::EntryMgr, Update::ENodeType;

static std::shared_ptr<Update::LoginNode> LoginStep() {
    if (!LuaUtils::IsLoginNode()) return nullptr;
    return std::dynamic_pointer_cast<Update::LoginNode>(EntryMgr::Ins->GetCurNode());
}

bool LuaUtils::IsLoginNode() { return EntryMgr::curType() == ENodeType::Login; }

void LuaUtils::OnOpenUI_Login() {
    if (const auto step = LoginStep()) step->OnOpenUI_Login();
}

void LuaUtils::OnOtherLoginEnd() {
    if (const auto step = LoginStep()) step->OnOtherLoginEnd();
}

bool LuaUtils::IsEntryMgrValid() { return static_cast<bool>(EntryMgr::Ins); }

static EntryMgr& Flow() {
    if (!EntryMgr::Ins) throw Engine::Error("the entry flow isn't running");
    return *EntryMgr::Ins;
}

void LuaUtils::GotoCheckUpdateNode() { GotoEntryNode(static_cast<int>(ENodeType::CheckUpdate)); }

void LuaUtils::GotoEntryNode(int type) {
    if (EntryMgr::curType() != static_cast<ENodeType>(type)) Flow().Goto(static_cast<ENodeType>(type));
}

bool LuaUtils::IsUpdating() {
    return EntryMgr::curType() == ENodeType::CheckUpdate || EntryMgr::curType() == ENodeType::Update;
}

void LuaUtils::CheckResource() {
    Flow().isCheckResource = true;
    Flow().Goto(ENodeType::Update);
}

template <class Reader>
void LuaUtils::DescribeMembers(Reader& d) {
    MEMBERS(LuaUtils, CreateListObject, CreateStringList, CreateIntList, CreateUIntList, CreateComponentList,
            CreateStringDictionary, LoadPrefab, LoadTexture2D, RemoveTexture2D, RemoveSprite, LoadText, LoadMaterial,
            LoadLua, GetSprite, SetRendererSprite, GetConfigure, PreloadAtlas, RemoveSpriteAtlas, ExistFile, GetFileCRC,
            LoadSubFiles, OpenFile, InstantiateFromAB, DestroyABObject, SetUnloadWithScene, BundleRefInfo)
    MEMBERS(LuaUtils, AddEventTrigger, ClearChild, TweenComplete, GetComponentList, UIResNormalization, OpenUrl,
            Disconnect, IsAndroid, IsIphone, GC, IsLoginNode, OnOpenUI_Login, OnOtherLoginEnd, IsEntryMgrValid,
            GotoCheckUpdateNode, GotoEntryNode, IsPackFirstLevel, IsUpdating, CheckResource)
    d.Member("LoadSprite", Engine::Overload<SpritePtr(const std::string&)>(&LuaUtils::LoadSprite));
    d.Member("LoadSprite", Engine::Overload<SpritePtr(const std::string&, const std::string&)>(&LuaUtils::LoadSprite));
}
} // namespace Game
