/*
 * Answers the viewer's commands about the running scene. Init ties command ids to handlers; a
 * handler reads its arguments from the command, looks up its target by instance id in
 * GameRunTimeDataSet, acts, and in many cases replies with JSON. The lookup finds just what an
 * earlier query has listed, so the viewer must query the objects first, and then an object's
 * components, before it can address them. Most handlers run their work inside Try, which turns an
 * exception into a message to the viewer.
 */
#include "app/devtools/inspector/C2SHandlers.h"
#include "app/devtools/inspector/CustomCmd.h"
#include "engine/io/Log.h"
#include "engine/reflect/Call.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"

REGISTER(RemoteDebugger::GameRunTimeDataSet, RemoteDebugger::C2SHandlers, RemoteDebugger::BatchOption)

namespace RemoteDebugger {
using namespace Engine;

namespace {
// With all below it, depth first.
std::vector<Ref<SceneObject>> TreeOf(const Ref<SceneObject>& root) {
    std::vector<Ref<SceneObject>> tree = root->Descendants();
    tree.insert(tree.begin(), root);
    return tree;
}

// Throws for an id that isn't listed, so it belongs inside Try, which passes the message on to the
// viewer.
Ref<SceneObject> ObjectOf(const GameObj& record) {
    const auto object = GameRunTimeDataSet::TryGetGameObject(record.m_nInstanceID);
    if (!object) throw Error(Text::Format("The object {0} has not been listed.", record.m_nInstanceID));
    return *object;
}
} // namespace

// Drops both dictionaries together: after a new listing of the objects, component ids are unknown
// too until they are queried again.
void GameRunTimeDataSet::InitDataSet() {
    ms_gameObjectDict.clear();
    ms_componentDict.clear();
}

void GameRunTimeDataSet::AddGameObject(const ObjectRef& object) {
    // An object that is already listed keeps its entry.
    ms_gameObjectDict.try_emplace(object->InstanceId(), object);
}

void GameRunTimeDataSet::AddComponent(const ComponentRef& component) {
    ms_componentDict.try_emplace(component->InstanceId(), component);
}

std::optional<Ref<SceneObject>> GameRunTimeDataSet::TryGetGameObject(int instanceId) {
    const ObjectRef* known = ms_gameObjectDict.Find(instanceId);
    return known ? std::optional(*known) : std::nullopt;
}

std::optional<Ref<Component>> GameRunTimeDataSet::TryGetComponent(int instanceId) {
    const ComponentRef* known = ms_componentDict.Find(instanceId);
    return known ? std::optional(*known) : std::nullopt;
}

C2SHandlers& C2SHandlers::Instance() {
    static C2SHandlers instance;
    return instance;
}

void C2SHandlers::Init(const std::shared_ptr<NetServer>& server) {
    if (!server) return;
    // Has to come before the calls of Register, which reach the server through this weak pointer.
    net_server = server;
    Register(NetCmd::C2S_CmdQueryAllObjs, &C2SHandlers::C2S_QueryAllObjs);
    Register(NetCmd::C2S_CmdSetObjActive, &C2SHandlers::C2S_SetObjectActive);
    Register(NetCmd::C2S_CmdSetObjLayer, &C2SHandlers::C2S_SetObjectLayer);
    Register(NetCmd::C2S_QueryComponent, &C2SHandlers::C2S_QueryComponents);
    Register(NetCmd::C2S_GetComponentProperty, &C2SHandlers::C2S_GetComponentProperty);
    Register(NetCmd::C2S_EnableComponent, &C2SHandlers::C2S_EnableComponent);
    Register(NetCmd::C2S_ModifyComponentProperty, &C2SHandlers::C2S_ModifyComponentProperty);
    Register(NetCmd::C2S_CustomCmd, &C2SHandlers::C2S_CustomCmd);
    CustomCmdExecutor::Instance().Init(server);
}

void C2SHandlers::Register(NetCmd id, Handler handler) {
    const auto run = [this, handler](NetCmd, Cmd& cmd) { return (this->*handler)(cmd); };
    // Locks without a check: Init, the one caller, has just stored a server that its own caller
    // still holds.
    net_server.lock()->RegisterHandler(id, run);
}

void C2SHandlers::Reply(NetCmd id, const std::string& json) {
    // Once the server is gone, the reply is dropped silently.
    if (const auto server = net_server.lock()) server->SendCommand(Cmd(id, json));
}

// With true as the result of failure, the message sent here is the whole answer. With false, the
// caller also learns that the command has failed.
bool C2SHandlers::Try(bool resultOfFailure, const std::function<bool()>& step) {
    try {
        return step();
    } catch (const std::exception& error) {
        if (const auto server = net_server.lock()) server->LogMsgToClient(error.what());
        return resultOfFailure;
    }
}

bool C2SHandlers::Modify(const Ref<Object>& target, const std::string& szName, const Value& value) {
    return Try(false, [&] {
        // An unknown member gives false without a message; an exception from SetMember is also
        // reported to the viewer.
        if (!target->DynamicType().FindMember(szName)) return false;
        SetMember(*target, szName, value);
        return true;
    });
}

// Lists every active root with all below it.
bool C2SHandlers::C2S_QueryAllObjs(Cmd&) {
    GameRunTimeDataSet::InitDataSet();
    std::vector<GameObj> records;
    // The result is ignored on purpose of the next step: if the walk throws, the records gathered
    // so far are still sent.
    Try(true, [&] {
        for (const auto& scene : Scene::AllLoaded())
            for (const auto& root : scene->Roots())
                if (root->IsActive())
                    for (const auto& object : TreeOf(root)) {
                        // Objects below an active root are listed even if they are inactive
                        // themselves. An object becomes addressable only after its record could be
                        // made.
                        records.emplace_back(object);
                        GameRunTimeDataSet::AddGameObject(object);
                    }
        return true;
    });
    return Try(false, [&] {
        Reply(NetCmd::S2C_CmdQueryAllObjs, Serialize(records));
        return true;
    });
}

bool C2SHandlers::C2S_SetObjectActive(Cmd& cmd) {
    return Try(true, [&] {
        const auto record = Deserialize<GameObj>(cmd.ReadString());
        const auto object = ObjectOf(record);
        object->SetActive(record.m_bActive);
        // The record is built anew from the object, so the viewer sees the state after the change
        // and not the one it asked for.
        Reply(NetCmd::S2C_CmdSetObjActive, Serialize(GameObj(object)));
        return true;
    });
}

bool C2SHandlers::C2S_SetObjectLayer(Cmd& cmd) {
    return Try(true, [&] {
        const std::string json = cmd.ReadString();
        // The scope lies behind the text in the buffer, so the text must be read first.
        const auto scope = static_cast<BatchOption>(cmd.ReadInt32());
        const auto record = Deserialize<GameObj>(json);

        std::vector<Ref<SceneObject>> objects;
        // With eCancle neither line applies: nothing changes, and the reply is an empty list.
        if (scope == BatchOption::eContainChildren) objects = TreeOf(ObjectOf(record));
        if (scope == BatchOption::eOnlySelf) objects = {ObjectOf(record)};
        std::vector<GameObj> changed;
        for (const auto& object : objects) {
            // A failure is reported for this object and the loop goes on. The reply then shows the
            // object as it is, changed or not.
            Modify(object, "layer", record.m_nLayer);
            changed.emplace_back(object);
        }
        Reply(NetCmd::S2C_CmdSetObjLayer, Serialize(changed));
        return true;
    });
}

bool C2SHandlers::C2S_QueryComponents(Cmd& cmd) {
    return Try(true, [&] {
        const auto record = Deserialize<GameObj>(cmd.ReadString());
        const auto object = GameRunTimeDataSet::TryGetGameObject(record.m_nInstanceID);
        // An unlisted object counts as handled and gets no reply, whereas ObjectOf would throw.
        if (!object) return true;

        std::vector<CompObj> records;
        for (const auto& component : (*object)->Components()) {
            records.emplace_back(component);
            // Makes the component's id known to the handlers that read, enable or modify
            // components.
            GameRunTimeDataSet::AddComponent(component);
        }
        Reply(NetCmd::S2C_QueryComponent, Serialize(records));
        return true;
    });
}

bool C2SHandlers::C2S_GetComponentProperty(Cmd& cmd) {
    return Try(false, [&] {
        const auto record = Deserialize<CompObj>(cmd.ReadString());
        const auto component = GameRunTimeDataSet::TryGetComponent(record.m_nInstanceID);
        // An unlisted id fails without a message of its own, while a listed component that has
        // been destroyed throws one.
        if (!component) return false;
        if (!*component) throw MissingReference("The component no longer exists.");
        Reply(NetCmd::S2C_GetComponentProperty, Serialize(ComponentExtension::GetPropertys(*component)));
        return true;
    });
}

bool C2SHandlers::C2S_EnableComponent(Cmd& cmd) {
    // Parsed outside the guard, so a malformed record leaves this handler as an exception. A
    // failure to set the member goes to the game's log, and an unlisted id is passed over; both
    // return true.
    const auto record = Deserialize<CompObj>(cmd.ReadString());
    if (const auto component = GameRunTimeDataSet::TryGetComponent(record.m_nInstanceID))
        Log::Guard("enabling a component",
                   [&] { ComponentExtension::SetValue(*component, "enabled", record.m_bEnable); });
    return true;
}

bool C2SHandlers::C2S_ModifyComponentProperty(Cmd& cmd) {
    // Read outside Try: a text that is cut short throws to the caller, while bad JSON inside is
    // reported to the viewer.
    const std::string json = cmd.ReadString();
    return Try(true, [&] {
        const auto records = DeserializeList<PropertyObj>(json);
        if (records.empty()) throw Error("There is no member to change.");
        // The first record picks the component, and all records are applied to that one.
        const auto component = GameRunTimeDataSet::TryGetComponent(records.front().m_nComponentID);
        if (!component) return false;
        ComponentExtension::SetPropertys(*component, records);
        return true;
    });
}

bool C2SHandlers::C2S_CustomCmd(Cmd& cmd) {
    // The first word is the command's name. An unknown name makes Execute, and so this handler,
    // return false.
    return Try(
        true, [&] { return CustomCmdExecutor::Instance().Execute(Text::SplitAtAny(cmd.ReadString(), " \t\r\n\v\f")); });
}
} // namespace RemoteDebugger
