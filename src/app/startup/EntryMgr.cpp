/*
 * Runs the way from the start of the program to the login as a set of nodes, of which one is
 * current, on an object that survives scene changes. Created makes the shared objects and fills
 * the node table, Goto switches nodes and enters the new one, and Frame steps the updaters
 * meanwhile. Beside the flow it keeps a record of bundle CRCs, written while bundles load and read
 * later by IsCRCOK and GetCRCValue. It also owns one download buffer, which lives outside the
 * component because another thread asks for it, too.
 */
#include "app/startup/EntryMgr.h"
#include "app/devtools/gm/GM.h"
#include "app/startup/bundles/BuildBundleDownload.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/entry/LoginNode.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/UpdateNode.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionRecords.h"
#include "core/LogAlways.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/assets/bundles/BundleEncrypt.h"
#include "game/config/settings/GameSetting.h"
#include "game/maps/ScenePath.h"
#include "game/net/FileDownloadHandler.h"
#include "game/online/OnlineStart.h"
#include "game/package/PackageInfo.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"
#include <mutex>

REGISTER(Game::Update::EntryMgr)

namespace Game::Update {
using namespace Engine;

Ref<EntryMgr> EntryMgr::Ins;
OrderedMap<std::string, std::string> EntryMgr::lastHashCode;

namespace {
constexpr std::string_view CRCPrefix = "crc"; // the game server has the same

std::shared_ptr<BuildBundleMgr> tablesOfAssets; // the asset loader still needs them when the entry flow has ended
std::mutex bufferLock;                          // the threaded updater asks for the buffer, too
std::shared_ptr<Bytes> downloadBuffer;
} // namespace

// Life

void EntryMgr::Init() {
    if (Ins) return;
    const auto object = Scene::New("EntryFlow");
    Scene::Survive(object);
    object->Add<EntryMgr>();
}

void EntryMgr::Destroy() {
    if (!Ins) return;
    // Ins is cleared first, so whatever runs during the destruction already finds no manager.
    Scene::Destroy(std::exchange(Ins, nullptr)->Object());
    DestroyDownloadCache();
}

void EntryMgr::DestroyData() {
    if (!Ins) return;
    // The setter is used instead of a plain reset so that the change shows up in the log. The CRC
    // records and the two minimal versions stay.
    Ins->SetLocalVersion(nullptr);
    Ins->remoteVersion.reset();
    ScenePath::Forget();
}

void EntryMgr::Created() {
    // Frame, Quitting and Destroyed use updateThread without a null check, so it has to be made
    // here.
    Ins = this;
    Utils::InitScreenOrientation();
    packVoice = std::make_shared<PackVoice>();
    downloadProgress = std::make_shared<Progress>();
    updateThread = std::make_shared<UpdaterThread>();

    Register(ENodeType::Notice, std::make_shared<NoticeNode>());
    Register(ENodeType::Login, std::make_shared<LoginNode>());
    Register(ENodeType::Update, std::make_shared<UpdateNode>());
    Register(ENodeType::CheckUpdate, std::make_shared<CheckUpdate>());
    Register(ENodeType::UpdateEnd, std::make_shared<UpdateEndNode>());
}

void EntryMgr::Started() {
    GM::Initialize();
    GameSetting::Init();
    // The list begins with DropGold itself, so dropped gold ignores other dropped gold as well.
    for (const std::string_view layer : {"DropGold", "Pawn", "Monster", "DiyWall", "playerCollider"})
        Physics::IgnoreLayers(Engine::Layers::DropGold, Engine::Layers::Number(layer));
}

void EntryMgr::Frame() {
    const ENodeType type = GetCurNodeType();
    // The threaded updater is stepped in these two nodes only, but the bundle manager in every
    // node, as long as there is one.
    if (type == ENodeType::CheckUpdate || type == ENodeType::Update) updateThread->OnUpdate();
    if (buildBundleMgr) buildBundleMgr->OnUpdate();
}

// The updater's thread fills lists that are emptied as the scenes end.
void EntryMgr::Quitting() { updateThread->Destroy(); }

void EntryMgr::Destroyed() {
    // Quitting may have done this already, so UpdaterThread::Destroy has to bear a second call.
    updateThread->Destroy();
    if (!buildBundleMgr) return;

    buildBundleMgr->downloadHandler()->Destroy();
    // Only the download handler is shut down. The move keeps the manager itself alive beyond this
    // component and releases the one that an earlier flow left here.
    tablesOfAssets = std::move(buildBundleMgr);
}

// Nodes

Routine EntryMgr::Guarded(Routine step) try { co_await std::move(step); } catch (const std::exception&) {

    // The exception ends here, so a caller that awaits Guarded goes on as if the step had
    // succeeded. What isn't derived from std::exception passes through.
    Log::Exception("the entry flow");
    if (RunState::IsServer())
        Online::OnlineStart::Abort("The room can't start.");
    else
        UpdaterTip::TellDamage();
}

void EntryMgr::Register(ENodeType type, std::shared_ptr<BaseNode> node) {
    node->type = type;
    flows.at(static_cast<std::size_t>(type)) = std::move(node);
}

void EntryMgr::Goto(ENodeType type) {
    if (curNode && curNode->type == type) return;

    // A negative type would become a huge index, so the one comparison below covers both ends of
    // the range.
    const auto index = static_cast<std::size_t>(type);
    if (index >= flows.size() || !flows[index]) {
        Logger::Error("The entry flow has no node {0}.", type);
        return;
    }

    Logger::Info("Goto: {0}", type);
    // The node becomes current before it is entered, so OnEnter sees itself as current and may
    // call Goto again. Nothing is written after that call, so the inner switch stands.
    curNode = flows[index];
    curNode->OnEnter();
}

// What the nodes share

void EntryMgr::SetLocalVersion(std::shared_ptr<VersionControl> version) {
    _localVersion = std::move(version);
    if (_localVersion)
        LogAlways("set localVersion. buildVersion={0}", _localVersion->buildVersion);
    else
        LogAlways("set localVersion null");
}

int EntryMgr::GetNoRestartVersion() const {
    // The service's answer wins even if its number is 0; the file counts only when there is no
    // answer.
    if (serverminimal) return serverminimal->norestartversion;
    return minimal ? minimal->norestartversion : 0;
}

bool EntryMgr::IsOpenUpdaterThread() { return UpdaterIntroduce::IsEnable(); }

bool EntryMgr::IsOpenUpdaterWhilePlaying() { return PackageInfo::IsOpenUpdaterWhilePlaying(); }

Routine EntryMgr::VerifyDownloads() {
    // The local copy keeps the manager alive while this routine is suspended, since Destroyed may
    // move the member away in the meantime.
    if (const auto bundles = buildBundleMgr) co_await bundles->downloadMgr->OnVerify();
}

const ScenePath& EntryMgr::sceneBundleDef() { return ScenePath::Instance(); }

// The scrambled bundles

const std::string* EntryMgr::ExpectedCRC(std::string_view bundleName) {
    if (!Ins) return nullptr;
    // The kind of version check decides which record counts, and neither stands in for the other.
    // The pointer leads into that record, so use it before the record is replaced.
    if (PackageInfo::Instance && PackageInfo::Instance->isNewCheckUpdate)
        return Ins->serverminimal ? Ins->serverminimal->crc.Find(bundleName) : nullptr;
    return Ins->minimal ? Ins->minimal->CRC.Find(bundleName) : nullptr;
}

bool EntryMgr::CheckBundleCRC(std::string_view bundleName, BytesView data) {
    // Other bundles pass without being recorded, so they have no part in GetCRCValue.
    if (!BundleEncrypt::names.contains(bundleName)) return true;

    const std::string crc = std::to_string(Utils::CalcCRC32(data, static_cast<int>(data.size()), 0, 0));
    // The CRC is kept as decimal text, 255 rather than ff, and recorded before the comparison,
    // even if it turns out wrong. IsCRCOK can thus judge bundles that were loaded before the
    // server's CRCs were known.
    lastHashCode.insert_or_assign(std::string(bundleName), crc);
    const std::string* expected = ExpectedCRC(bundleName);
    if (!expected) return true;

    Logger::Info("CheckBundleCRC: {0} - {1}", crc, *expected);
    return crc == *expected;
}

bool EntryMgr::IsCRCOK() {
    for (const auto& [name, crc] : lastHashCode) {
        const std::string* expected = ExpectedCRC(name);
        if (!expected) continue;
        if (crc != *expected) return false;
        Logger::Info("IsCRCOK: {0}", name);
    }
    return true;
}

void EntryMgr::ExpectBundlesOf(const VersionControl& installed) const {
    // This must pick the same record as ExpectedCRC, or the new hashes would go where no
    // comparison looks.
    BundleCRCs* expected = nullptr;
    if (PackageInfo::Instance->isNewCheckUpdate)
        expected = serverminimal ? &serverminimal->crc : nullptr;
    else if (minimal)
        expected = &minimal->CRC;
    if (!expected) return;

    // Only names that the server has listed get a new value. A bundle that the manifest lacks or
    // marks absent keeps its old CRC, and none is added.
    for (auto& [name, crc] : *expected) {
        const BundleNode* node = installed.GetBundleNode(name);
        if (node && !node->IsAbsent()) crc = node->hash;
    }
}

std::uint32_t EntryMgr::GetCRCValue() {
    std::string all(CRCPrefix);
    // The texts are joined without separators and in the map's order, which therefore affects the
    // sum: "12" and "34" give "crc1234". With nothing recorded, the sum is that of the prefix
    // alone.
    for (const auto& [name, crc] : lastHashCode) all += crc;
    return Utils::CalcStringCRC32(all);
}

// The download buffer

void EntryMgr::InitDownloadBuffer() { GetDownloadBuffer(); }

std::shared_ptr<Bytes> EntryMgr::GetDownloadBuffer() {
    const std::lock_guard guard(bufferLock);
    if (!downloadBuffer) downloadBuffer = std::make_shared<Bytes>(BUFFERSIZE);
    // The returned pointer is copied before the guard releases the lock, so a concurrent
    // DestroyDownloadCache can't empty it halfway.
    return downloadBuffer;
}

std::shared_ptr<FileDownloadHandler> EntryMgr::AllocDownloadHandler() {
    return std::make_shared<FileDownloadHandler>(GetDownloadBuffer());
}

void EntryMgr::DestroyDownloadCache() {
    const std::lock_guard guard(bufferLock);
    // This drops only the reference held here. A download that still has the buffer keeps it
    // alive, and the next request allocates another.
    downloadBuffer.reset();
}
} // namespace Game::Update
