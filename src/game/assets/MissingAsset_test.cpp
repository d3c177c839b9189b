/*
 * Writes a small content folder, makes it the app's folder and checks which file and line are
 * named for a missing asset.
 */
#include "engine/io/File.h"
#include "game/assets/MissingAsset.h"
#include "game/config/tables/TableChecks.h"
#include <gtest/gtest.h>

using namespace Engine;
using Game::MissingAsset::Source;

TEST(MissingAsset, IsFoundInTheContentThatNamesIt) {
    const std::string content = Path::DataFolder() + "/content";
    Folder::Create(content + "/Setting");
    Folder::Create(content + "/Resources");
    File::Write(content + "/Setting/Bullets.txt", "Id\tLook\n1\tBig/Ball\n2\tBig/BallOfFire.prefab\n");
    File::Write(content + "/Resources/Lamp.prefab", "{\n\"light\": \"Prefabs/Lamp/Glow\"}");
    Path::SetFolders({.app = content});

    // While the checks are off nothing is searched or remembered, so the same name can still be
    // found below.
    EXPECT_EQ(Source("Big/Ball.prefab"), "") << "the game plays a package";
    Game::TableChecks::areOn = true;
    EXPECT_EQ(Source("Big/Ball.prefab"), " (named in Setting/Bullets.txt:2)");
    EXPECT_EQ(Source("Assets/_Game/AssetBundle/Prefabs/Big/BallOfFire.prefab"), " (named in Setting/Bullets.txt:3)");
    // The slash before "Lamp/Glow" counts as a boundary, so a longer path in the content matches
    // too.
    EXPECT_EQ(Source("Lamp/Glow"), " (named in Resources/Lamp.prefab:2)");
    EXPECT_EQ(Source("Big/Cube.prefab"), "");
}
