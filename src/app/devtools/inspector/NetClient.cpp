/*
 * Runs the viewer's end of the connection and keeps its picture of the remote scene. Update drains
 * the socket into received, cuts whole frames from it and lets cmd_parser call the handler that
 * S2CHandlers::Init registered while connecting. The handlers write into the static lists of
 * ShowPanelDataSet and then fire OnUpdateData, so a window redraws from those lists and never sees
 * a frame itself. Outgoing commands gather in unsent. SendCmd tries to send them at once, and
 * Update sends the rest, so it has to be called again and again.
 */
#include "app/devtools/inspector/NetClient.h"
#include "app/devtools/Gate.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include <array>

REGISTER(RemoteDebugger::NetClient, RemoteDebugger::ShowPanelDataSet, RemoteDebugger::S2CHandlers)

namespace RemoteDebugger {
using namespace Engine;
using GameObjPtr = ShowPanelDataSet::GameObjPtr;

void NetClient::Connect(const std::string& host, int port) {
    if (IsConnected() || !Game::DevTools::Allow("The inspector's viewer")) return;
    // Half a frame left over from an earlier connection would shift every frame boundary of the
    // new one, so both buffers start empty. Handlers are in place before the first reply can be
    // taken.
    received.clear();
    unsent.clear();
    S2CHandlers::Instance().Init(*this);
    tcp_client = std::make_shared<TcpClient>();
    // A null error reports success.
    const auto report = [](const SocketError* error) { Log::Info(error ? error->what() : "connect successfully"); };
    Log::Guard("connecting to " + host, [&] { tcp_client->Connect(host, static_cast<std::uint16_t>(port), report); });
}

bool NetClient::IsConnected() const { return tcp_client && tcp_client->Connected(); }

void NetClient::Disconnect() {
    // The member is emptied before Close runs, so IsConnected already answers false during the
    // closing. Both buffers keep their content until the next Connect.
    if (const auto closed = std::exchange(tcp_client, nullptr)) closed->Close();
}

void NetClient::SendCmd(const Cmd& cmd) {
    // A command given while the connection is still being made waits in unsent; without a client
    // it is dropped.
    if (tcp_client) unsent += FrameOf(cmd);
    Log::Guard("the inspector's viewer", [this] {
        // TrySend may take only a part. If 60 bytes of a 100 byte frame go out, the other 40 stay
        // at the front and leave first next time, which keeps the frames whole and in order.
        if (IsConnected() && !unsent.empty()) unsent.erase(0, tcp_client->TrySend(unsent.data(), unsent.size()));
    });
}

void NetClient::Update() {
    if (!IsConnected()) return;
    if (!unsent.empty()) unsent.erase(0, tcp_client->TrySend(unsent.data(), unsent.size()));

    std::array<char, 65536> bytes;
    bool isOver = false;
    // Reading ends when nothing is waiting, when a size of 0 tells that the other end has closed,
    // or when more than MaxFrameBytes are held. The buffer passes that limit by at most one read
    // of 65536 bytes; the rest stays in the socket until a later Update.
    while (!isOver && received.size() <= MaxFrameBytes) {
        const auto size = tcp_client->TryReceive(bytes.data(), bytes.size());
        if (!size) break;
        isOver = *size == 0;
        received.append(bytes.data(), *size);
    }
    // After a frame that can't be taken, the start of the next one is unknown. The connection is
    // therefore given up before the error goes on to the caller of Update.
    const auto take = [this] {
        try {
            return TakeFrame(received, MaxFrameBytes);
        } catch (const Error&) {
            Disconnect();
            throw;
        }
    };
    // One read may bring several frames, and an incomplete last one stays in received for the next
    // call.
    while (auto cmd = take()) {
        const CmdExecResult result = cmd_parser.Execute(*cmd);
        if (result == CmdExecResult::HandlerNotFound) Log::Info("net cmd unknown");
        if (result == CmdExecResult::Failed) Log::Info("net cmd execution failed");
    }
    // Closing comes last, so replies that arrived together with the end of the stream are still
    // handled.
    if (isOver) Disconnect();
}

// The first object with an id stays in the map when the id repeats. A parent id of -1 marks a
// root.
static void AddTo(OrderedMap<int, GameObjPtr>& objects, std::vector<GameObjPtr>& roots, const GameObjPtr& object) {
    if (!object) return;
    objects.try_emplace(object->m_nInstanceID, object);
    if (object->m_nParentID == -1) roots.push_back(object);
}

void ShowPanelDataSet::AddGameObj(const GameObjPtr& object) { AddTo(ms_GameObjDict, ms_lstRootRDObjs, object); }

void ShowPanelDataSet::AddFrustumRDObject(const GameObjPtr& object) {
    AddTo(ms_rdFrustumObjDict, ms_lstFrustumRootRDObjs, object);
}

void ShowPanelDataSet::ClearLists() {
    ms_GameObjDict.clear();
    ms_lstRootRDObjs.clear();
    ms_rdFrustumObjDict.clear();
    ms_lstFrustumRootRDObjs.clear();
    ms_CompObjDict.clear();
}

// A new listing makes the selection stale, so the selected components and the mirrored one go as
// well. The mirror object itself is kept if it exists.
void ShowPanelDataSet::InitDataSet() {
    ClearLists();
    ms_currentSelectComps.clear();
    if (!ms_remoteGameObject) RenewRemoteObject();
    if (ms_remoteComponent) Scene::DestroyNow(ms_remoteComponent);
}

void ShowPanelDataSet::ClearAllData() {
    ClearLists();
    if (ms_remoteGameObject) Scene::DestroyNow(ms_remoteGameObject);
}

// Replacing the whole object also removes the components of the earlier selection, which
// AddRemoteComponent would otherwise find and reuse.
void ShowPanelDataSet::RenewRemoteObject() {
    if (ms_remoteGameObject) Scene::DestroyNow(ms_remoteGameObject);
    ms_remoteGameObject = Scene::New("_RemoteDebugger");
    ms_remoteGameObject->SetActive(false);
}

// On the inactive object, the component runs no hook.
bool ShowPanelDataSet::AddRemoteComponent(const std::string& szComponentType) {
    const Type* type = Type::Find(szComponentType);
    if (!type || !type->Is(TypeOf<Component>()) || !ms_remoteGameObject) return false;
    // Two remote components of one class share a single mirror component, and both calls return
    // true.
    if (!ms_remoteGameObject->Get(*type)) ms_remoteGameObject->Add(*type);
    return true;
}

// Walks the main tree depth first with its own stack, listing a collapsed node without its
// children. Ids that the map doesn't hold are passed over.
std::vector<GameObjPtr> ShowPanelDataSet::Shown() {
    std::vector<GameObjPtr> shown;
    std::vector<GameObjPtr> next(ms_lstRootRDObjs.rbegin(), ms_lstRootRDObjs.rend());
    // A damaged listing may hold rings: no node is shown more often than there are nodes.
    while (!next.empty() && shown.size() < ms_GameObjDict.size() + ms_lstRootRDObjs.size()) {
        const GameObjPtr node = next.back();
        next.pop_back();
        shown.push_back(node);
        if (!node->m_bExpand) continue;
        // Children are pushed backwards because the last one pushed is taken first: an expanded
        // node 1 with children 2 and 3 pushes 3, then 2, and the list reads 1, 2, 3.
        for (auto id = node->m_childrenID.rbegin(); id != node->m_childrenID.rend(); ++id)
            if (const auto child = TryGetGameObj(*id)) next.push_back(child);
    }
    return shown;
}

GameObjPtr ShowPanelDataSet::GetPreGameObj(const GameObjPtr& object) {
    const auto shown = Shown();
    // The search compares pointers, not ids, so an object from an earlier listing isn't found and
    // gives null.
    const auto found = std::ranges::find(shown, object);
    return found == shown.end() || found == shown.begin() ? nullptr : *std::prev(found);
}

GameObjPtr ShowPanelDataSet::GetNextGameObj(const GameObjPtr& object) {
    const auto shown = Shown();
    const auto found = std::ranges::find(shown, object);
    return found == shown.end() || std::next(found) == shown.end() ? nullptr : *std::next(found);
}

S2CHandlers& S2CHandlers::Instance() {
    static S2CHandlers instance;
    return instance;
}

void S2CHandlers::Init(NetClient& client) {
    const std::pair<NetCmd, Handler> handlers[] = {
        {NetCmd::S2C_CmdQueryAllObjs, &S2CHandlers::S2C_QueryAllObjs},
        {NetCmd::S2C_CmdSetObjActive, &S2CHandlers::S2C_SetObjActive},
        {NetCmd::S2C_CmdSetObjLayer, &S2CHandlers::S2C_SetObjLayer},
        {NetCmd::S2C_QueryComponent, &S2CHandlers::S2C_QueryComponent},
        {NetCmd::S2C_GetComponentProperty, &S2CHandlers::S2C_GetComponentProperty},
        {NetCmd::S2C_EnableComponent, &S2CHandlers::Ignore},
        {NetCmd::S2C_ModifyComponentProperty, &S2CHandlers::Ignore},
        {NetCmd::S2C_Log, &S2CHandlers::S2CDebugLog},
        {NetCmd::S2C_FinishWait, &S2CHandlers::Ignore},
        {NetCmd::S2C_QueryFrustumObjs, &S2CHandlers::S2C_QueryFrustumObjs},
    };
    // Registering again on a later Connect just replaces the same entries. Replies bound to Ignore
    // need their entry too, or Update would log them as unknown.
    for (const auto& [id, handler] : handlers)
        client.RegisterHandler(id, [this, run = handler](NetCmd, Cmd& cmd) { return (this->*run)(cmd); });
}

// Either listing empties both trees, since InitDataSet clears all lists. That happens before the
// text is parsed, so an unreadable listing leaves the trees empty, and the window is still told to
// redraw.
void S2CHandlers::ReplaceTree(Cmd& cmd, void (*add)(const GameObjPtr& object)) {
    const std::string json = cmd.ReadString();
    Log::Guard("the remote scene", [&] {
        ShowPanelDataSet::InitDataSet();
        for (const GameObj& object : DeserializeList<GameObj>(json)) add(std::make_shared<GameObj>(object));
    });
    OnUpdateData();
}

bool S2CHandlers::S2C_QueryAllObjs(Cmd& cmd) {
    ReplaceTree(cmd, &ShowPanelDataSet::AddGameObj);
    return true;
}

bool S2CHandlers::S2C_QueryFrustumObjs(Cmd& cmd) {
    ReplaceTree(cmd, &ShowPanelDataSet::AddFrustumRDObject);
    return true;
}

bool S2CHandlers::S2C_SetObjActive(Cmd& cmd) {
    const auto changed = Deserialize<GameObj>(cmd.ReadString());
    // The known object is changed in place, so pointers to it and its expanded state survive. An
    // unknown id changes nothing.
    if (const auto known = ShowPanelDataSet::TryGetGameObj(changed.m_nInstanceID)) known->m_bActive = changed.m_bActive;
    OnUpdateData();
    return true;
}

bool S2CHandlers::S2C_SetObjLayer(Cmd& cmd) {
    for (const GameObj& changed : DeserializeList<GameObj>(cmd.ReadString()))
        if (const auto known = ShowPanelDataSet::TryGetGameObj(changed.m_nInstanceID))
            known->m_nLayer = changed.m_nLayer;
    OnUpdateData();
    return true;
}

bool S2CHandlers::S2C_QueryComponent(Cmd& cmd) {
    const std::string json = cmd.ReadString();
    Log::Guard("the remote components", [&] {
        std::vector<ShowPanelDataSet::CompObjPtr> received;
        // The whole reply is read before anything is replaced, so an unreadable one leaves the old
        // mirror and lists standing.
        for (const CompObj& one : DeserializeList<CompObj>(json)) received.push_back(std::make_shared<CompObj>(one));
        ShowPanelDataSet::RenewRemoteObject();
        ShowPanelDataSet::ms_CompObjDict.clear();
        for (const auto& component : received)
            if (ShowPanelDataSet::AddRemoteComponent(component->m_szName)) ShowPanelDataSet::AddCompObj(component);
        ShowPanelDataSet::ms_currentSelectComps = received;
    });
    OnUpdateData();
    return true;
}

bool S2CHandlers::S2C_GetComponentProperty(Cmd& cmd) {
    const std::string json = cmd.ReadString();
    const bool isDone = Log::Guard("the remote members", [&] {
        // Without a mirrored component nothing is set, yet the reply counts as done. A single
        // value that fails is logged inside SetPropertys and doesn't make this false.
        ComponentExtension::SetPropertys(ShowPanelDataSet::ms_remoteComponent, DeserializeList<PropertyObj>(json));
    });
    if (isDone) OnUpdateData();
    return isDone;
}

bool S2CHandlers::S2CDebugLog(Cmd& cmd) {
    Log::Info(cmd.ReadString());
    return true;
}
} // namespace RemoteDebugger
