/*
 * Runs expressions in Lua against the asset classes, each of which must come out true, so a
 * function that scripts can't reach or that answers differently shows up by its text.
 */
#include "game/assets/AssetCache.h"
#include "testing/GameTest.h"

using AssetScripts = Testing::GameTest;

TEST_F(AssetScripts, LoadAndPoolPrefabs) {
    AddFile("Resources/Prefabs/Crate.prefab", R"({"name": "Crate"})");
    StartServices();
    Game::AssetCache::Init();
    // Both are Lua globals, since the expressions below are evaluated separately and still use
    // them.
    RunLua("way = Game.Cache.Unload.WithScene; kind = Game.AssetType.Prefab");
    for (const char* fact : {
             "Game.Assets.Load('Crate.prefab', Engine.SceneObject, way).name == 'Crate'",
             "Game.Assets.Load('None.prefab', Engine.SceneObject, way, false) == nil",
             "Game.AssetCache.Alloc('Crate.prefab', kind) ~= nil",
             "Game.AssetCache.Alloc('Crate.prefab', kind, Engine.Vec3(1, 2, 3)).position.y == 2",
             "not Game.Assets.ExistsBundle('none.u')",
             "CG_ObjectMap.Create()",
             "Game.Utils.String2Params('7,abc', {0, ''})[1] == 'abc'",
             "Game.SVector2(2, 3):Length() == 6",
         })
        EXPECT_TRUE(Eval<bool>(fact)) << fact;
}
