/*
 * Puts many widget types through one rough life cycle, and checks where the pool hangs a copy of a
 * template. The first test builds each widget from a text description with its fields left empty,
 * drags it, switches it off and on, and destroys it before the pointer is lifted. Errors are
 * collected after each round, so a failure names its type.
 */
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Pool.h"
#include "testing/Log.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

using WidgetTest = UiTest;

// All that can do without parts, settings or assets of their own.
constexpr std::string_view Widgets =
    "Game.SetShaderProperty Game.UILoadMaterial Game.UIScanlineImage Game.Noise_UI Game.ColorGradient "
    "Game.CoopEventWhiteMat Game.NewWeaponGlowEffect Game.AlphaMaskableGraphic Game.CutInMask MaskImage "
    "Game.UIGreyEffect Game.UIColorEffect UISpriteMaskAlpha TextAlphaSync Game.TextNonBreakingSpaceComponent "
    "Game.TextScoll Game.TextAppearAnimation Game.Label Game.MultiStyleText Game.TextOutline MeshModifyTextGlow "
    "Game.ScrollTexture Game.UI_GameRT Game.UIWeaponRender Game.UI_LevelMapBg Game.UISlider Game.UISliderExp "
    "Game.CustomExpSlider GradualText Game.CardCollection Game.UI_Card Game.CardMask "
    "Game.UI_RoguelikeCardAnim Game.CardRoundSelector Game.ModifyUISafePos Game.SafeAreaModifyBg Game.AspectFitter "
    "Game.UIResetScale Game.UIRect ScreenAdaptation CartoonUIModify Game.UIDepth Game.LongPressButton "
    "Game.LongPushCount Game.CrazyClick Game.PressAddOutline Game.PressActiveUIEffect Game.ChangeColor Game.DragEvent "
    "Game.DropEvent Game.Dragger Game.TouchHelper UITouchScale Game.RoleCardDrag Game.GirlGiftDragItem Game.UIDrag "
    "Game.LongDrag Game.ScrollItemDrag Panel Game.ColliderImage Game.VisibleTrigger "
    "Game.ScrollItemPushEvent Game.ScrollItemLean ArchingScroll Game.DelayShow Game.DelayShowNew Game.SlideSelector "
    "BindTransform SyncPosAndRot SyncActive FreezeRotate PointLine Game.ParticleScaler Game.ParticleCheck "
    "Game.FadeImage Game.Alternate ImgAlphaChange UIMultipleAnimation UIMultipleAnimationPointer "
    "UIMultipleAnimationElement DoTweenUIToLua Game.RelevantAnimator DelayPlayAnimation Game.SliderAnimation "
    "Game.WeaponGirlAnimation Game.TransformObjectRotation Game.ScrewMove Game.EffectFly";

TEST_F(WidgetTest, EachBearsEmptyFieldsAndAnEndInTheMiddleOfADrag) {
    Game::AssetCache::Init();
    // The compiler joins the pieces of the list, so each piece but the last must end with a space.
    // Otherwise two names would merge into one.
    for (const std::string& type : Text::Split(Widgets, " ")) {
        // A size of zero shows up a division by the width or height, which would give an infinite
        // or undefined place or scale.
        for (const std::string size : {"[100, 100]", "[0, 0]"}) {
            const ObjectPtr widget = Add(R"({"components": [{"type": "UiRect", "size": )" + size +
                                         R"(}, {"type": "Image"}, {"type": ")" + type + "\"}]}");
            Press(Vec2{});
            MoveBy({40, 40}, 2);
            // Lengths aren't negative, so they can't cancel each other out: one bad coordinate in
            // either makes the sum not finite.
            EXPECT_TRUE(std::isfinite(widget->Position().Length() + widget->LocalScale().Length())) << type;

            // The pointer is still down here, so a widget is disabled in the middle of its drag
            // and has to let go of it by itself.
            widget->SetActive(false);
            widget->SetActive(true);
            Scene::Destroy(widget);
            // Lifting comes after Destroy, so the release concerns a widget that is already given
            // up.
            Lift();
            EXPECT_THAT(TakeErrors(), testing::IsEmpty()) << type;
        }
    }
}

// The upper right corner of a full-screen panel is where a copy made at the top of the scene would land off screen.
TEST_F(WidgetTest, APooledCopyHangsAtTheAnchorOfItsTemplate) {
    Add(R"({"components": [{"type": "UiRect", "size": [1280, 720]}], "children": [{"name": "Template",
        "components": [{"type": "UiRect", "anchorMin": [1, 1], "anchorMax": [1, 1], "anchoredPosition": [-20, -10]}]}]})");
    const ObjectPtr copy = Game::Pool::Create("corner", Find("Template"))->Spawn("Copy");
    // The anchored place alone could also be right under a wrong parent, so the local position is
    // checked as well.
    EXPECT_THAT(PlaceOf("Copy"), IsAt(-20, -10));
    // Counted from the middle of the panel, the corner is at (640, 360), which the offset turns
    // into (620, 350).
    EXPECT_THAT(copy->LocalPosition(), IsAt(1280 / 2 - 20, 720 / 2 - 10, 0));
}
