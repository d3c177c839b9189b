/*
 * Runs commands by name and loads assets for the viewer. CustomCmdExecutor keeps the commands in a
 * map: Init adds the built-in ones, and Execute picks one by the first word and hands it all the
 * words. RD passes requests on to a loader, which must be set before anything can be loaded.
 */
#include "app/devtools/inspector/CustomCmd.h"
#include "app/devtools/panels/BulletNumTest.h"
#include "engine/bundle/Resources.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"

REGISTER(RemoteDebugger::CustomCmd, RemoteDebugger::CustomCmdExecutor, RemoteDebugger::RDLoader, RemoteDebugger::RD,
         RemoteDebugger::RDDataBase)

namespace RemoteDebugger {
using namespace Engine;

bool CustomCmd::DoBulletNumTest(const Words&) {
    // Without a running instance there is nothing to do, and the command counts as failed.
    const auto test = BulletNumTest::Instance();
    if (test) test->DoTest();
    return static_cast<bool>(test);
}

bool CustomCmd::ClearBulletNumTest(const Words&) {
    const auto test = BulletNumTest::Instance();
    if (test) test->Clear();
    return static_cast<bool>(test);
}

CustomCmdExecutor& CustomCmdExecutor::Instance() {
    static CustomCmdExecutor instance;
    return instance;
}

void CustomCmdExecutor::Init(const std::shared_ptr<NetServer>& server) {
    Register("BulletNumTest", [](const Words& words) { return CustomCmd::DoBulletNumTest(words); });
    Register("ClearBulletNumTest", [](const Words& words) { return CustomCmd::ClearBulletNumTest(words); });
    // A null server leaves the former one in place, though the commands are registered all the
    // same.
    if (server) net_server = server;
}

bool CustomCmdExecutor::Execute(const Words& arrayCmd) const {
    // An empty line and an unknown name both end as a null pointer, and so as false.
    const CustomCmdDelegate* command = arrayCmd.empty() ? nullptr : m_handlers.Find(arrayCmd[0]);
    return command && (*command)(arrayCmd);
}

Ref<Object> RDLoader::Load(const Type& type, const std::string& szPath) { return Resources::Load(szPath, type); }

RD& RD::Instance() {
    static RD instance;
    return instance;
}

Ref<Object> RD::Load(const Type& type, const std::string& szPath) const {
    if (!m_loader) throw ExLoad("There is no asset loader.");
    return m_loader->Load(type, szPath);
}

Ref<Object> RD::LoadMaterial(const std::string& szPath) const {
    Ref<Object> material;
    // If loading throws, the guard logs it and the reference stays null.
    Log::Guard("a material", [&] { material = Load(TypeOf<Material>(), szPath); });
    return material;
}
} // namespace RemoteDebugger
