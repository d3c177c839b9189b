/*
 * Checks the awakening scene and the item cell with a few table rows and pictures made for the
 * purpose. The constructor adds them, so they are in place when SetUp initialises the asset cache
 * and the item catalogue. The tests then build small object trees, act through scripts and read
 * back materials, texts and visibility.
 */
#include "engine/io/File.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "game/assets/AssetCache.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/ui/items/CardAwakeAnim.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
class ItemWidgetsTest : public UiTest {
  protected:
    ItemWidgetsTest() {
        // One image serves as both the card's face and the border of rarity 3; only the names
        // matter to the tests. No file is added for "missing.png".
        const Bytes png = File::ReadBytes("content/Resources/Textures/Shapes/disc.png");
        for (const char* name : {"face", "Border_zise"})
            AddFile(std::string("Resources/Textures/Card/") + name + ".png", std::string(png.begin(), png.end()));

        AddRow("Item/ItemList.txt",
               {{"Genre", "6"}, {"Detail", "1"}, {"Particular", "1"}, {"Level", "1"}, {"IconId", "Card/face.png"}});
        // The three cards cover a rarity with a border, a rarity above the four known ones, and a
        // picture that can't be loaded.
        AddCard("2", "3", "Card/face.png");
        AddCard("3", "5", "Card/face.png");
        AddCard("4", "3", "Card/missing.png");
    }

    void SetUp() override {
        UiTest::SetUp();
        AssetCache::Init();
        ItemMgr::Initialize();
    }

    // Show type 2 makes the picture count as 1200 by 720 whatever the image's real size, which
    // gives the tests fixed numbers to expect.
    void AddCard(const std::string& particular, const std::string& rarity, const std::string& picture) {
        AddRow("Item/CharacterCard.txt", {{"Genre", "1"},
                                          {"Detail", "1"},
                                          {"Particular", particular},
                                          {"Level", "1"},
                                          {"Rarity", rarity},
                                          {"PicCard", picture},
                                          {"CardShowType", "2"},
                                          {"ScaleNum", "1"}});
    }

    // The names must match the paths that CardAwakeAnim looks up when it is created. The third
    // card needs no mesh, since it is just switched on and off.
    ObjectPtr AddAwakening() {
        const std::string plane =
            R"("children": [{"name": "Plane001", "components": [{"type": "SkinnedMeshRenderer"}]}])";
        const ObjectPtr scene =
            Add(R"({"components": [{"type": "Game.CardAwakeAnim"}], "children": [{"name": "Camera", "children": [
            {"name": "cc_awken_card", "children": [{"name": "Card1", )" +
                plane + R"(}, {"name": "Card2", )" + plane + R"(}, {"name": "Card3"}]}]}]})");
        // A model without a material would not be dressed at all.
        for (const auto& model : scene->AllBelow<SkinnedMeshRenderer>()) model->SetSharedMaterial(Material::Default());
        return scene;
    }

    // Card and flag are set before Show, which reads both. The template's genre, detail and level
    // are 1, so the particular alone picks the card.
    void ShowCard(int particular, bool isCard) {
        Scripts().Run(
            Text::Format("local anim = Game.CardAwakeAnim.Ins  anim.card = Game.ItemMgr.CreateItem(1, 1, {0}, 1) "
                         "anim.isCard = {1}  anim:Show()",
                         particular, isCard ? "true" : "false"),
            "test");
    }
};

TEST_F(ItemWidgetsTest, TheAwakeningShowsACardWithItsBorder) {
    // The older scene goes after the newer one was created, and Ins must still refer to the newer.
    const ObjectPtr older = AddAwakening();
    const ObjectPtr cards = AddAwakening()->Child("Camera/cc_awken_card");
    Scene::DestroyNow(older);
    ASSERT_TRUE(CardAwakeAnim::Ins);

    ShowCard(2, /*isCard=*/true);
    const Ref<Material> material = cards->Child("Card2/Plane001")->Get<SkinnedMeshRenderer>()->OwnMaterial();
    // The window of 520 by 620 is centred: 600 - 260 = 340 and 360 - 310 = 50, with no shift and a
    // zoom of 1.
    EXPECT_EQ(material->GetOffset("_Card_Texture"), (Vec2{340.0f / 1200, 50.0f / 720}));
    EXPECT_EQ(material->GetScale("_Card_Texture"), (Vec2{520.0f / 1200, 620.0f / 720}));
    EXPECT_THAT(material->GetTexture("_Border_Texture")->Name(), testing::HasSubstr("Border_zise"));
    EXPECT_FALSE(cards->Child("Card3")->IsActive());

    // This card has rarity 5, so the border left by the previous card must go.
    ShowCard(3, /*isCard=*/true);
    EXPECT_FALSE(material->GetTexture("_Border_Texture")) << "no border for this rarity";

    // The picture fails to load, so the first model must keep the one from the card before. The
    // second is switched off all the same, because that doesn't depend on the picture.
    ExpectError("missing.png");
    ShowCard(4, /*isCard=*/false);
    EXPECT_TRUE(cards->Child("Card1/Plane001")->Get<SkinnedMeshRenderer>()->OwnMaterial()->GetTexture("_Card_Texture"));
    EXPECT_FALSE(cards->Child("Card2")->IsActive());
}

TEST_F(ItemWidgetsTest, ACellShowsAnItemAndWhatIsMissingOfIt) {
    Add(R"({"name": "Cell", "components": [{"type": "Game.UI_Item"}], "children": [
        {"name": "Icon", "components": [{"type": "Image"}]}, {"name": "TxtNum", "components": [{"type": "UiText"}]},
        {"name": "New"}, {"name": "Mask"}]})");
    // The second call has genre 0 and must change neither the icon nor the count of 12,345.
    RunLua("cell = find('Cell'):Get('Game.UI_Item')  cell:SetGDPL(6, 1, 1, 1, 12345)  cell:SetGDPL(0, 0, 0, 0, 1)");
    EXPECT_EQ(TextOf("TxtNum"), "12,345");
    EXPECT_TRUE(Find<Image>("Icon")->Sprite());
    EXPECT_FALSE(IsShown("New"));

    // Having exactly enough is no shortage; 3 of 10 is.
    RunLua("cell:ShowCount(10, 10)");
    EXPECT_FALSE(IsShown("Mask"));
    RunLua("cell:ShowCount(3, 10)");
    EXPECT_EQ(TextOf("TxtNum"), "3/10");
    EXPECT_TRUE(IsShown("Mask"));
    // A boolean selects the other overload, which hides the mask along with the count.
    RunLua("cell:ShowCount(false)");
    EXPECT_FALSE(IsShown("TxtNum") || IsShown("Mask"));
}
} // namespace
