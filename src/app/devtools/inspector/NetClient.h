#pragma once
#include "app/devtools/inspector/NetServer.h"
#include "app/devtools/inspector/Records.h"
#include "engine/net/Socket.h"

// The viewer's end: a window connects, sends commands, calls Update, and draws what ShowPanelDataSet holds.
namespace RemoteDebugger {
class NetClient {
  public:
    // Connects by itself; the outcome is logged. Does nothing while connected.
    void Connect(const std::string& host, int port);
    bool IsConnected() const;
    void Disconnect();

    void Dispose() { Disconnect(); }

    void RegisterHandler(NetCmd id, const CmdHandler& handler) { cmd_parser.RegisterHandler(id, handler); }

    void SendCmd(const Cmd& cmd);
    // Handles what has arrived, and never waits.
    void Update();

    DESCRIBE(NetClient, (), Connect, IsConnected, Disconnect, Dispose, RegisterHandler, SendCmd, Update)

  private:
    static constexpr std::size_t MaxFrameBytes = 64 << 20;

    std::shared_ptr<Engine::TcpClient> tcp_client;
    std::string received;
    std::string unsent;
    CmdParsing cmd_parser;
};

// What the viewer knows of the remote scene.
class ShowPanelDataSet {
  public:
    using GameObjPtr = std::shared_ptr<GameObj>;
    using CompObjPtr = std::shared_ptr<CompObj>;

    static inline Engine::OrderedMap<int, GameObjPtr> ms_GameObjDict; // by their ids
    static inline std::vector<GameObjPtr> ms_lstRootRDObjs;
    static inline Engine::OrderedMap<int, GameObjPtr> ms_rdFrustumObjDict; // what the remote camera sees
    static inline std::vector<GameObjPtr> ms_lstFrustumRootRDObjs;
    static inline Engine::OrderedMap<int, CompObjPtr> ms_CompObjDict; // of the selected object
    static inline std::vector<CompObjPtr> ms_currentSelectComps;      // with those of classes unknown here
    // An inactive object with the same components as the selected one, and the component that mirrors the shown one.
    static inline Engine::Ref<Engine::SceneObject> ms_remoteGameObject;
    static inline Engine::Ref<Engine::Component> ms_remoteComponent;

    static void InitDataSet();

    static void AddGameObj(const GameObjPtr& object);
    static void AddFrustumRDObject(const GameObjPtr& object);

    static GameObjPtr TryGetGameObj(int instanceId) { return ms_GameObjDict.Get(instanceId); }

    static GameObjPtr TryGetFrustumGameObj(int instanceId) { return ms_rdFrustumObjDict.Get(instanceId); }

    static void AddCompObj(const CompObjPtr& component) {
        if (component) ms_CompObjDict[component->m_nInstanceID] = component;
    }

    // Returns false if the class isn't known here.
    static bool AddRemoteComponent(const std::string& szComponentType);
    // Replaces the mirror of the selected object by an empty one.
    static void RenewRemoteObject();

    // The neighbours of a node among those that the tree shows; null at its ends and for a hidden node.
    static GameObjPtr GetPreGameObj(const GameObjPtr& object);
    static GameObjPtr GetNextGameObj(const GameObjPtr& object);

    static void ClearAllData();

    DESCRIBE(ShowPanelDataSet, (), ms_GameObjDict, ms_lstRootRDObjs, ms_rdFrustumObjDict, ms_lstFrustumRootRDObjs,
             ms_CompObjDict, ms_currentSelectComps, ms_remoteGameObject, ms_remoteComponent, InitDataSet, AddGameObj,
             AddFrustumRDObject, TryGetGameObj, TryGetFrustumGameObj, AddCompObj, AddRemoteComponent, GetPreGameObj,
             GetNextGameObj, ClearAllData)

  private:
    static void ClearLists();
    static std::vector<GameObjPtr> Shown();
};

// Takes the game's replies into the data set.
class S2CHandlers {
  public:
    static S2CHandlers& Instance();

    Engine::Callback<void()> OnUpdateData; // after each change

    void Init(NetClient& client);

    DESCRIBE(S2CHandlers, (), Instance, OnUpdateData, Init)

  private:
    using Handler = bool (S2CHandlers::*)(Cmd& cmd);

    bool S2C_QueryAllObjs(Cmd& cmd);
    bool S2C_QueryFrustumObjs(Cmd& cmd);
    bool S2C_SetObjActive(Cmd& cmd);
    bool S2C_SetObjLayer(Cmd& cmd);
    bool S2C_QueryComponent(Cmd& cmd);
    bool S2C_GetComponentProperty(Cmd& cmd);
    bool S2CDebugLog(Cmd& cmd);

    bool Ignore(Cmd&) { return true; }

    void ReplaceTree(Cmd& cmd, void (*add)(const ShowPanelDataSet::GameObjPtr& object));
};
} // namespace RemoteDebugger
