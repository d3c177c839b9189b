#pragma once
#include "app/devtools/inspector/NetServer.h"
#include "engine/Asset.h"
#include <string>
#include <string_view>
#include <vector>

namespace RemoteDebugger {
// Commands that a tester types in the viewer. A command gets its words, its own name first, and returns true if it has
// succeeded.
class CustomCmd {
  public:
    using Words = std::vector<std::string>;

    static bool DoBulletNumTest(const Words& words);
    static bool ClearBulletNumTest(const Words& words);

    DESCRIBE(CustomCmd, (), DoBulletNumTest, ClearBulletNumTest)
};

// Finds them by name. Scripts may add their own.
class CustomCmdExecutor {
  public:
    using Words = CustomCmd::Words;
    using CustomCmdDelegate = Engine::Callback<bool(Words)>;

    static CustomCmdExecutor& Instance();

    void Init(const std::shared_ptr<NetServer>& server);

    void UnInit() { m_handlers.clear(); }

    void Register(const std::string& name, const CustomCmdDelegate& command) { m_handlers[name] = command; }

    // Returns false for an unknown command, too.
    bool Execute(const Words& arrayCmd) const;

    // The server that commands may reply to.
    std::shared_ptr<NetServer> net_conn() const { return net_server.lock(); }

    DESCRIBE_CLASS(CustomCmdExecutor, ()) {
        MEMBERS(CustomCmdExecutor, Instance, Init, UnInit, Register, Execute)
        d.Property("net_conn", &CustomCmdExecutor::net_conn);
    }

  private:
    Engine::OrderedMap<std::string, CustomCmdDelegate> m_handlers;
    std::weak_ptr<NetServer> net_server;
};

struct ExLoad : Engine::Error {
    using Engine::Error::Error;
};

// Loads assets for the viewer: here, those that are built into the app.
class RDLoader {
  public:
    virtual ~RDLoader() = default;
    // Returns null if there is no such asset.
    virtual Engine::Ref<Engine::Object> Load(const Engine::Type& type, const std::string& szPath);

    DESCRIBE(RDLoader, (), Load)
};

class RD {
  public:
    static RD& Instance();

    void SetAssetLoader(const std::shared_ptr<RDLoader>& loader) { m_loader = loader; }

    // Throws without a loader.
    Engine::Ref<Engine::Object> Load(const Engine::Type& type, const std::string& szPath) const;
    // Returns null on any failure, which is logged.
    Engine::Ref<Engine::Object> LoadMaterial(const std::string& szPath) const;

    // These load nothing.
    static Engine::Ref<Engine::Object> LoadShader() { return {}; }

    static Engine::Ref<Engine::Object> LoadMesh() { return {}; }

    DESCRIBE(RD, (), Instance, SetAssetLoader, Load, LoadMaterial, LoadShader, LoadMesh)

  private:
    std::shared_ptr<RDLoader> m_loader;
};

class RDDataBase {
  public:
    static std::string GetAssetPathOrName(const Engine::Ref<Engine::Asset>& asset) { return asset->Name(); }

    DESCRIBE(RDDataBase, (), GetAssetPathOrName)
};
} // namespace RemoteDebugger
