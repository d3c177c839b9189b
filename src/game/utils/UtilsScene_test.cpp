/*
 * Checks the scene, layer, shader, camera and particle helpers on a small object tree, along with
 * player models, device limits and the choice of random generator. The fixture builds the tree
 * anew for each of its tests. Errors that a test provokes are announced at its start, before the
 * calls that log them. Steps inside a test build on each other, so their order matters.
 */
#include "engine/Error.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/effects/GameobjectLayer.h"
#include "game/fight/level/Fight.h"
#include "game/online/room/BaseRoom.h"
#include "game/package/Hardware.h"
#include "game/utils/Layers.h"
#include "game/utils/ParentObjectId.h"
#include "game/utils/Utils.h"
#include "testing/Log.h"
#include "testing/TestContent.h"
#include <gmock/gmock.h>

using namespace Engine;
using Game::Utils;
using testing::ElementsAre;

// The tree is root with the children a and c, and b below a. That gives one deep branch before a
// shallow one, which the search tests rely on.
class UtilsScene : public testing::Test {
  protected:
    Ref<SceneObject> root = Scene::New("root"), a = Scene::New("a", root), b = Scene::New("b", a),
                     c = Scene::New("c", root);

    // Lists the layers in the order root, a, b, c, which is how the expected lists below must be
    // read.
    std::vector<int> Layers() const { return {root->Layer(), a->Layer(), b->Layer(), c->Layer()}; }
};

TEST_F(UtilsScene, MovesAndFindsObjects) {
    // The uneven scale shows that each axis is inverted by itself: 1/2, 1/2 and 1/4.
    root->SetLocalScale({2, 2, 4});
    const auto child = Scene::New("child");
    Utils::SetParent(root, child, true, true);
    EXPECT_EQ(child->LocalScale(), Vec3(0.5f, 0.5f, 0.25f));
    // From here two objects are called "child": b, deep in the first branch, and the one put
    // directly under root.
    b->SetName("child");
    EXPECT_EQ(Utils::SearchHierarchyForBone(root, "child"), b) << "the earlier branch goes first";
    EXPECT_EQ(Utils::SearchHierarchyForBone(root, "root"), root);
    EXPECT_EQ(Utils::GetGameObjectPath(b), "root/a/child");
    // Switching a off hides b from a search for active objects, so the other "child" is found
    // until inactive ones are included.
    a->SetActive(false);
    EXPECT_EQ(Utils::FindNameAllChild(root, "child", false), child);
    EXPECT_EQ(Utils::FindNameAllChild(root, "child", true), b);

    // The original is inactive and no parent is given, so this covers both the active argument and
    // the fallback to the original's parent.
    const auto clone = Utils::Clone(a, nullptr, true);
    EXPECT_TRUE(clone->IsActive());
    EXPECT_EQ(clone->Parent(), root);
    Utils::ClearChild("a", root);
    // The child is gone from the tree at once, before the step below completes its destruction.
    EXPECT_EQ(a->ChildCount(), 0);
    App::Step(0.1);
    EXPECT_TRUE(Utils::IsDestroyed(b));
    // A destroyed object counts as null, so there is nothing left to destroy.
    EXPECT_FALSE(Utils::Destroy(b));
}

TEST_F(UtilsScene, SetsLayersOfATree) {
    Testing::ExpectError("ChangeLayer错误");
    // This component keeps a and everything below it out of the change, so only root and c move to
    // 8.
    a->Add<GameobjectLayer>();
    Utils::setLayer(root, 8);
    EXPECT_THAT(Layers(), ElementsAre(8, 0, 0, 8));
    // Neither call may change anything: -1 is no layer to set, and in the next one root is itself
    // on the ignored layer 8, so the walk ends before it reaches c.
    Utils::setLayer(root, -1);
    Utils::setLayer(root, 9, 8);
    EXPECT_THAT(Layers(), ElementsAre(8, 0, 0, 8));
    // The component on a no longer counts here, so a moves to 9 while b, which is named, keeps 0.
    Utils::setLayer(root, 9, std::vector<std::string>{"b"});
    EXPECT_THAT(Layers(), ElementsAre(9, 9, 0, 9)) << "names are the only rule then";
    // Reaches a and b despite the component, because ChangeLayer has no exceptions. The unknown
    // name that follows must leave root and c at 9.
    Utils::ChangeLayer(a, "Pawn", true);
    Utils::ChangeLayer(root, "no such layer", true);
    EXPECT_THAT(Layers(), ElementsAre(9, 8, 8, 9));
    EXPECT_EQ(Game::LayerMasks::Pawn, 1 << Game::Layers::Pawn);
}

TEST_F(UtilsScene, ChangesOneSlotOfARenderer) {
    const auto renderer = a->Add<MeshRenderer>();
    // Two materials make 0 and 1 the valid slots.
    renderer->SetSharedMaterials({new Material, new Material});
    Utils::SetBlockFloat(renderer, "_Glow", 2, 1);
    // Setting the colour must keep the float set just before in the same slot.
    Utils::SetBlockColor(renderer, "_Color", Color::Red, 1);
    // Slots 2 and -1 do not exist; had either call landed in slot 1, its float would be 3 instead
    // of 2.
    Utils::SetBlockFloat(renderer, "_Glow", 3, 2);
    Utils::SetBlockFloat(renderer, "_Glow", 3, -1);
    ShaderValues values;
    renderer->ReadOverrides(values, 1);
    EXPECT_EQ(values.GetFloat("_Glow"), 2);
    EXPECT_EQ(values.GetColor("_Color"), Color::Red);
    // Emptied so that the values read from slot 1 cannot pass for values of slot 0.
    values.Clear();
    renderer->ReadOverrides(values, 0);
    EXPECT_TRUE(values.IsEmpty());
}

TEST_F(UtilsScene, FindsTheTopCamera) {
    const auto main = root->Add<Camera>(), top = a->Add<Camera>(), level = c->Add<Camera>();
    root->SetTag("MainCamera");
    // The equal depths check that a tie goes to the camera found first.
    top->depth = 5, level->depth = 5;
    top->clearing = level->clearing = Clearing::Depth;
    EXPECT_EQ(Utils::FindTopCamera(4), top);
    EXPECT_EQ(Utils::FindTopCamera(3), top);
    // Neither of the two raised cameras clears this way, so the main camera remains the answer.
    EXPECT_EQ(Utils::FindTopCamera(2), main);
    const auto particles = a->Add<ParticleSystem>();
    // 1024x768 is three quarters as wide as 16:9, which takes the size from 1 to 0.75. The second
    // screen is 2:1, wider than 16:9, so the size must stay there.
    Screen::SetResolution(1024, 768);
    Utils::ModifyParticleObj(root);
    Screen::SetResolution(2000, 1000);
    Utils::ModifyParticleObj(root);
    EXPECT_FLOAT_EQ(particles->startSize, 0.75f);
}

TEST_F(UtilsScene, ObjectsRegisterUnderANumber) {
    // The object is off while the component is added, so the number is in place before switching
    // it on lets the component register.
    auto add = [](const Ref<SceneObject>& object) {
        object->SetActive(false);
        const auto id = object->Add<ParentObjectId>();
        id->ID = 7;
        object->SetActive(true);
        return id;
    };
    const auto first = add(a), second = add(c);
    // Both registered under 7 and the later one holds the entry. Removing the earlier one must not
    // take that entry away; removing the holder must.
    Scene::DestroyNow(first);
    ASSERT_TRUE(ParentObjectId::table.Find(7));
    EXPECT_EQ(*ParentObjectId::table.Find(7), second);
    Scene::DestroyNow(second);
    EXPECT_FALSE(ParentObjectId::table.Find(7));
}

TEST_F(UtilsScene, PutsAGirlTogether) {
    Testing::ExpectError("Gone.prefab");
    Testing::ExpectError("Hair.prefab");
    Testing::AllowError("Feature"); // this content has no tables
    const std::string folder = "Assets/_Game/AssetBundle/Prefabs/";
    // The content has a head with a socket and a hair prefab, but no "Gone.prefab", so one
    // requested part is missing on purpose.
    TestContent::Begin({{"girl.u",
                         {{{folder + "Head.prefab", R"({"children": [{"name": "hair_socket"}]})"},
                           {folder + "Hair.prefab", R"({"name": "Hair"})"}},
                          {}}}});
    Game::AssetCache::Init();
    const auto girl = Utils::GetPlayerModel(0, folder + "Head.prefab", "", folder + "Hair.prefab",
                                            folder + "Gone.prefab", "", "", "");
    EXPECT_EQ(girl->Name(), "PlayerModel");
    // The hair hangs from the socket inside the head, not from the model's root.
    EXPECT_TRUE(Utils::SearchHierarchyForBone(girl, "hair_socket")->Child("Hair(Clone)"));
    EXPECT_EQ(girl->Descendants().back()->Layer(), Game::Layers::Pawn);
    // Without a head there is no socket, so the hair is not attached and the model stays without
    // children.
    EXPECT_EQ(Utils::GetPlayerModel(0, "", "", folder + "Hair.prefab", "", "", "", "")->ChildCount(), 0);
}

TEST(Hardware, RefusesDevices) {
    using Game::Hardware;
    const auto hardware = Hardware::Get();
    DeviceFacts& device = Device::Facts();
    hardware->SetMomory("shadow", 3000);
    // The empty piece between the separators must not spoil the entries on either side of it.
    hardware->SetPhone("shadow", "AB-1;;cd-2");
    // Memory equal to the limit is enough, while 2999 falls short. Models are compared whole and
    // without regard to case, so "CD-2" is refused but "cd-22" passes.
    for (auto [memory, model, isSupported] : {std::tuple(2999, "x", false),
                                              {3000, "x", true},
                                              {3000, "ab-1", false},
                                              {3000, "CD-2", false},
                                              {3000, "cd-22", true}}) {
        device.memory = memory, device.model = model;
        EXPECT_EQ(Hardware::IsSupport("shadow"), isSupported) << memory << model;
    }
    // A name for which no limits were set refuses no device.
    EXPECT_TRUE(Hardware::IsSupport("unknown"));
    hardware->SetPhone("shadow", "");
    for (auto model : {"a", "b", "ab", "c"}) hardware->AddPhone("shadow", model);
    hardware->RemovePhone("shadow", "b");
    // Removing "b" takes out the whole entry but leaves both separators, and "ab" stays although
    // it contains the letter.
    EXPECT_EQ(hardware->GetData("shadow")->Phone, "a;;ab;c");
}

TEST_F(UtilsScene, DrawsGoByTheUnitOrElseByTheFight) {
    Ref<SceneObject> girl = Scene::New("girl"), stone = Scene::New("stone");
    auto unit = girl->Add<SchoolBaseController>();
    unit->DamageCompentInit();
    // Addresses are compared, since the caller must get the unit's own generator and not a copy of
    // it.
    EXPECT_EQ(&Game::Utils::GetRandom(girl), &unit->DamageCom()->random);
    // The stone has no unit and there is no fight yet, so there is no generator to fall back on.
    // This has to come before the fight is set up.
    EXPECT_THROW(Game::Utils::GetRandom(stone), Engine::Error);
    Game::Fight::Ins = std::make_shared<Game::Fight>();
    Game::Fight::Ins->room = std::make_shared<Online::BaseRoom>();
    EXPECT_EQ(&Game::Utils::GetRandom(stone), &Game::Fight::Ins->room->random);
}
