/*
 * Tests the reading of prefabs and scenes from text written in place, with a few small components
 * registered for it. The built objects are checked through Scene::Find and Get, and mistakes
 * through the lines they leave in the log. Assets come from functions passed in, so the tests need
 * no asset files.
 */
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/ui/Controls.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
struct Lamp : Component {
    float brightness = 1;
    Vec3 offset;
    Ref<SceneObject> holder;
    std::vector<Ref<Lamp>> others;
    // Not described, so a text can't set it. Created copies the brightness here, which shows
    // whether the hook ran and which value it found.
    float seen = 0;

    void Created() override { seen = brightness; }
    DESCRIBE(Lamp, (Component), brightness, offset, holder, others)
};

namespace Cafe {
struct Slider : Component {
    DESCRIBE(Slider, (Component))
};

struct Door : Component {
    DESCRIBE(Door, (Component))
};
} // namespace Cafe

namespace Room {
struct Door : Component {
    DESCRIBE(Door, (Component))
};
} // namespace Room
REGISTER(Lamp, Cafe::Slider, Cafe::Door, Room::Door)

Ref<Object> NoAssets(std::string_view, const Type&) { return {}; }

TEST(TreeFile, BuildsTemplatesAndScenesWithReferences) {
    Ref<SceneObject> lantern = TreeFile::ReadPrefab(R"({
        "name": "Lantern", "components": [{"type": "Lamp", "brightness": 2, "holder": "Glass"}],
        "children": [{"name": "Glass", "layer": "Pawn"}]})",
                                                    "lantern", NoAssets);
    ASSERT_TRUE(lantern);
    EXPECT_EQ(lantern->Get<Lamp>()->seen, 0) << "prefabs get no hooks";

    // Hands out the prefab read above under its name, whatever type is wanted.
    auto assets = [&](std::string_view path, const Type&) -> Ref<Object> {
        return path == "Lantern" ? lantern : nullptr;
    };
    TreeFile::ReadScene(R"([
        {"name": "Room", "position": [1, 0, 0], "children": [
            {"name": "Left", "template": "Lantern", "components": [{"type": "Lamp", "offset": [0, 1, 0]}]},
            {"name": "Right", "components": [{"type": "Lamp", "brightness": 5, "holder": "..", "others": ["/Room/Left"]}]}]}
    ])",
                        "room", assets);
    auto left = Scene::Find("/Room/Left")->Get<Lamp>(), right = Scene::Find("/Room/Right")->Get<Lamp>();
    EXPECT_EQ(left->seen, 2);
    EXPECT_EQ(left->offset, Vec3::Up);
    EXPECT_EQ(left->holder, left->Object()->Child("Glass")) << "points into the copy";
    // The 5 stands in the scene's text. Had Created run before the values were set, this would be
    // the default 1.
    EXPECT_EQ(right->seen, 5);
    EXPECT_EQ(right->holder, Scene::Find("/Room"));
    EXPECT_EQ(right->others, std::vector{left});
    // Room stands at (1, 0, 0) and Left has no position of its own, so both are in the same place.
    EXPECT_EQ(left->Object()->Position(), Vec3::Right);
}

TEST(TreeFile, AMistakeCostsOnlyItself) {
    Testing::ExpectError("hall.json");
    Testing::ExpectError("broken.json");
    testing::internal::CaptureStderr();
    TreeFile::ReadScene(R"([{"name": "Hall", "colour": 1, "layer": "Nowhere", "components": [
        {"type": "Lump"}, {"type": "Lamp", "brightness": "much", "offset": [0, 2, 0], "size": 1, "holder": "Nobody"}]}])",
                        "hall.json", NoAssets);
    EXPECT_FALSE(TreeFile::ReadPrefab("{\n\"name\" 5}", "broken.json", NoAssets));
    std::string log = testing::internal::GetCapturedStderr();
    // The bad brightness stands before the offset in the text and must not stop it.
    EXPECT_EQ(Scene::Find("Hall")->Get<Lamp>()->offset.y, 2);
    for (auto text :
         {"hall.json: \"Hall\": unknown setting \"colour\"", "layer: there is no such layer",
          "There is no Component class \"Lump\"", "Lamp: brightness: ", "Lamp: size: there is no such field",
          "Lamp: holder: there is no object \"Nobody\"", "broken.json: JSON: line 2"})
        EXPECT_NE(log.find(text), std::string::npos) << text << "\nnot in\n" << log;
}

TEST(TreeFile, SiblingsOfOneNameStayApart) {
    const auto panel =
        TreeFile::ReadPrefab(R"({"children": [{"name": "Row"}, {"name": "Row"}, {}, {}]})", "panel", NoAssets);
    // Two of the name "Row" and two without a name: none may be taken for an earlier one.
    EXPECT_EQ(panel->ChildCount(), 4);
}

TEST(TreeFile, ANewClassOfTheSameNameBreaksNoContent) {
    const auto read = [](const std::string& type) {
        return TreeFile::ReadPrefab(R"({"components": [{"type": ")" + type + R"("}]})", "file", NoAssets);
    };
    // Cafe has a Slider too, yet the short name still gives the engine's own.
    EXPECT_TRUE(read("Slider")->Get<Engine::Slider>());
    EXPECT_TRUE(read("Cafe.Slider")->Get<Cafe::Slider>());

    Testing::ExpectError(R"("Door" is ambiguous: write "Cafe.Door" or "Room.Door")");
    // The result doesn't matter here, as the expected error in the log is the test.
    read("Door");
}
} // namespace
