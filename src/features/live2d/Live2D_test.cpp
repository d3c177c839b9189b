#include "engine/io/File.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/maps/Map.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Game;

namespace {
struct Live2DGirlTest : Testing::GameTest {
    Live2DGirlTest() { Testing::GameTest::StartAllSystems(); }
};

TEST_F(Live2DGirlTest, Shows) {
    Map::ReleaseLuaCB(); // no menu opens
    Scene::New("Map")->Add<Map>();
    for (int i = 1; i <= 3; ++i) {
        auto girl = Live2DMgr::Preload(i, 1, false);
        ASSERT_TRUE(girl);
        girl->SetOffsetCamera({(i - 2) * 330.0f, 0, 0});
        girl->SetScale(9.5f);
        girl->Model()->offsetCamera = {(i - 2) * 330.0f, 0, 0};
    }
    Testing::StepSeconds(1.5f);
    File::Write("/tmp/pic.png", RenderTexture::Screen().ToPng());
}
} // namespace
