/*
 * Drives the cafe through its manager: EnterCafe loads the scene and steps until the manager
 * reports entry, and AddPiece then Place put furniture into the store and onto a surface. The
 * manager and its Data and Scene are shared statics that outlive a test, so TearDown clears them
 * by OnDestroy.
 */
#include "testing/CafeTest.h"
#include "engine/scene/Scene.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "protocol/gsproto/House.h"

namespace Testing {
using namespace Game;

void CafeTest::SetUp() { StartAllSystems(); }

void CafeTest::TearDown() {
    Engine::Scene::LoadNow("Empty");
    NCafeManager::Ins->OnDestroy(); // the next test has another house
}

// A failed ASSERT leaves only this function; the calling test goes on unless it checks for a fatal
// failure.
void CafeTest::EnterCafe() {
    ASSERT_TRUE(Engine::Scene::LoadNow("Cafe"));
    Engine::Scene::DestroyNow(Engine::Scene::Find("Map")); // which would open the sample's screen
    bool isEntered = false;
    NCafeManager::Ins->OnEnter([&] { isEntered = true; });
    ASSERT_TRUE(StepUntil([&] { return isEntered; }));
}

void CafeTest::LeaveCafe() {
    NCafeManager::Ins->OnLeave();
    Engine::Scene::LoadNow("Empty");
}

// Looks the piece up by guid afterwards, so the caller gets the store's item and not the message.
NCafeItemPtr CafeTest::AddPiece(std::uint32_t templateId, std::uint32_t guid) {
    const auto data = std::make_shared<gsproto::furniture>();
    data->set_templateId(templateId);
    data->set_objId(guid);
    NCafeManager::Data->OnUpdateItem(data);
    return NCafeManager::Data->GetItem(guid);
}

// The position is updated only once AddDiyObj has returned true.
bool CafeTest::Place(std::uint32_t guid, std::uint32_t surface, int x, int y) {
    const auto& scene = NCafeManager::Scene;
    const Engine::Vec2 start{static_cast<float>(x), static_cast<float>(y)};
    return scene->AddDiyObj(guid, surface, x, y, nullptr) && scene->OnUpdateObjPosition(guid, surface, start);
}
} // namespace Testing
