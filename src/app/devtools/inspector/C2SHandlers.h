#pragma once
#include "app/devtools/inspector/NetServer.h"
#include "app/devtools/inspector/Records.h"

namespace RemoteDebugger {
// What the viewer has been shown and may therefore name by its id, until it lists the scene anew.
class GameRunTimeDataSet {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;
    using ComponentRef = Engine::Ref<Engine::Component>;

    static void InitDataSet();
    static void AddGameObject(const ObjectRef& object);
    static void AddComponent(const ComponentRef& component);
    // Both return null for an unknown id. The object itself may be gone.
    static std::optional<ObjectRef> TryGetGameObject(int instanceId);
    static std::optional<ComponentRef> TryGetComponent(int instanceId);

    DESCRIBE(GameRunTimeDataSet, (), InitDataSet, AddGameObject, AddComponent, TryGetGameObject, TryGetComponent)

  private:
    static inline Engine::OrderedMap<int, ObjectRef> ms_gameObjectDict;
    static inline Engine::OrderedMap<int, ComponentRef> ms_componentDict;
};

// Which objects a change of layers reaches.
DEFINE_ENUM(BatchOption, int, eContainChildren, eOnlySelf, eCancle)

// Carries out the viewer's commands. What a handler throws goes to the viewer's log, and counts as handled.
class C2SHandlers {
  public:
    static C2SHandlers& Instance();

    void Init(const std::shared_ptr<NetServer>& server);
    // Sets a member and returns true, or tells the viewer why that failed.
    bool Modify(const Engine::Ref<Engine::Object>& target, const std::string& szName, const Engine::Value& value);

    DESCRIBE(C2SHandlers, (), Instance, Init, Modify)

  private:
    using Handler = bool (C2SHandlers::*)(Cmd& cmd);

    void Register(NetCmd id, Handler handler);
    void Reply(NetCmd id, const std::string& json);
    // Returns the step's result. A failure is told to the viewer, and gives the other result.
    bool Try(bool resultOfFailure, const std::function<bool()>& step);

    bool C2S_QueryAllObjs(Cmd& cmd);
    bool C2S_SetObjectActive(Cmd& cmd);
    bool C2S_SetObjectLayer(Cmd& cmd);
    bool C2S_QueryComponents(Cmd& cmd);
    bool C2S_GetComponentProperty(Cmd& cmd);
    bool C2S_EnableComponent(Cmd& cmd);
    bool C2S_ModifyComponentProperty(Cmd& cmd);
    bool C2S_CustomCmd(Cmd& cmd);

    std::weak_ptr<NetServer> net_server;
};
} // namespace RemoteDebugger
