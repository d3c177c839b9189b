#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/UpdateNode.h"
#include "engine/scene/Scene.h"
#include "game/maps/Map.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"
#include "testing/GameTest.h"

namespace {
using namespace Game;
using namespace Game::Update;

// An update during play. That at start-up is part of the sample's two runs (sample/Play_test.cpp).
class UpdateDuringPlay : public Testing::GameTest {
  protected:
    void SetUp() override {
        AddFile("Lua/Lobby.lua", R"(
            local function Nothing() end
            Lobby = {OpenLogin = Nothing, GoToLogin = Nothing, NeedsLogin = function() return true end}
            PlayerLogic = {OnRealUpdateEnd = function() toldOfUpdate = true end})");
        PackageInfo::Instance.reset();
        Engine::Scene::LoadNow("Entry");
        ASSERT_TRUE(Reaches(ENodeType::Login));
        ASSERT_TRUE(Testing::StepUntil(Map::isLogin));
    }

    static bool Reaches(ENodeType node) {
        return Testing::WaitUntil([&] { return EntryMgr::curType() == node; }, /*frameSeconds=*/0.1);
    }
};

TEST_F(UpdateDuringPlay, EndsWithTheScriptsOnTheEntryMap) {
    EntryMgr::Ins->Goto(ENodeType::Update);
    ASSERT_TRUE(Reaches(ENodeType::UpdateEnd));

    EXPECT_EQ(Map::id(), 0);
    EXPECT_TRUE(Utils::IsUpdated);
    EXPECT_TRUE(Eval<bool>("toldOfUpdate"));
    EXPECT_FALSE(EntryMgr::Ins->localVersion());
}

TEST_F(UpdateDuringPlay, ACheckOfAllFilesEndsAtTheLogin) {
    RunLua("Game.LuaUtils.CheckResource()");
    ASSERT_EQ(EntryMgr::curType(), ENodeType::Update);
    ASSERT_TRUE(Reaches(ENodeType::Login));

    EXPECT_TRUE(Testing::StepUntil(Map::isLogin));
    EXPECT_FALSE(EntryMgr::Ins->isCheckResource);
    EXPECT_FALSE(Eval<bool>("toldOfUpdate == true"));
}
} // namespace
