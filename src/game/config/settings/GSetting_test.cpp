#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "game/config/settings/GSetting.h"
#include "testing/Log.h"
#include "testing/TestContent.h"
#include "testing/TestTables.h"

using namespace Game;
using Engine::Scene;

namespace {
struct GSettingTest : TestTables {};

TEST_F(GSettingTest, PutsImagesOnTheirElements) {
    Testing::ExpectError("Can NOT load CSV file at GSetting/");
    Testing::ExpectError("can not find");
    Testing::ExpectError("invalid image type");
    const std::string path = "Assets/_Game/AssetBundle/Textures/a.png";
    tables["GSetting/GImages.txt"] =
        "INT\tINT\tSTR\nnotes\nId\tType\tPath\n1\t1\t" + path + "\n2\t2\t" + path + "\n3\t3\t" + path + "\n";
    GSetting::Initialize();
    const Engine::Bytes png = Engine::Ref(new Engine::Texture(4, 4))->ToPng();
    TestContent::Begin({{"a.u", {{{path, std::string(png.begin(), png.end())}}, {}}}});
    Logger::SetLevel(6);

    const auto image = Scene::New("image")->Add<Engine::Image>();
    const auto raw = Scene::New("raw")->Add<Engine::RawImage>();
    GSetting::SetImage(1, image->Object());
    GSetting::SetImage(2, raw->Object());
    EXPECT_TRUE(image->OverrideSprite());
    EXPECT_TRUE(raw->Texture());

    Logged();
    GSetting::SetImage(1, raw->Object());
    GSetting::SetImage(2, image->Object());
    GSetting::SetImage(3, raw->Object());
    GSetting::SetImage(4, raw->Object());
    GSetting::SetImage(4, nullptr);
    EXPECT_THAT(Logged(), testing::ElementsAre(testing::StartsWith("can not find image : "),
                                               testing::StartsWith("can not find rawimage : "),
                                               "invalid image type: 3 3", "can not find GImage, Id=4"));
}
} // namespace
