#include "app/devtools/build/ResAssets.h"
#include "engine/io/File.h"
#include <gtest/gtest.h>

using namespace Game;
using namespace Engine;

namespace {
std::string InData(const std::string& name) { return Path::DataFolder() + "/" + name; }

TEST(ResAssets, DeletesATableOnlyForItsAsset) {
    ResAssets::Source = InData("Setting/");
    for (auto folder : {"Setting/Skill/Json/deep/", "Setting/Skill/BulletTrack/deep/", "out/Skill/"})
        Folder::Create(InData(folder));
    for (auto file : {"Setting/Skill/Json/deep/a.json", "Setting/Skill/BulletTrack/b.txt",
                      "Setting/Skill/BulletTrack/deep/c.txt", "out/Skill/Bullet.txt", "out/Skill/StateEff.txt"})
        File::Write(InData(file), "x");
    ResAssets::Converters["Game.FileBulletInfoReader.GenAsset"] = [](auto&, auto& to) { File::Write(to, "made"); };
    ResAssets::Converters["Game.FileStateEffInfoReader.GenAsset"] = [](auto&, auto&) {};
    ResAssets::GenerateAllFiles(InData("out/"), true);
    EXPECT_EQ(ResAssets::MakeAssetTb.size(), 32u);
    EXPECT_TRUE(ResAssets::MakeAssetTb.contains("Skill/Json/deep/a.json"));
    EXPECT_EQ(Folder::Files(InData("out/Skill"), "", Folder::Depth::Direct, Folder::Names::Bare),
              (std::vector<std::string>{"Bullet.asset", "StateEff.txt"}));
    ResAssets::UpdateAndCheck();
    EXPECT_FALSE(ResAssets::infos.at("Skill/BulletTrack/b.txt").LastTime.empty());
}
} // namespace
