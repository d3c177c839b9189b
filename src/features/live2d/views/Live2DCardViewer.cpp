/*
 * Brings a card to life: it finds or makes a canvas, takes a girl from Live2DMgr and points both
 * the card's raw image and its canvas at her render slot, so that one camera draws her with the
 * backgrounds. Created records the authored scales and the girl's place, and the later scaling
 * starts from those records. Init then binds girl and canvas, LateFrame keeps her on her place,
 * and Hide gives the card and its root back. The gyroscope moves the layers around the positions
 * they rested at when they were added.
 */
#include "features/live2d/views/Live2DCardViewer.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/Live2DRTRenderer.h"
#include "features/live2d/ScrollTexture.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DLoader.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "features/live2d/views/Live2DCardGyroscope.h"
#include "game/assets/AssetCache.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::Live2DCardGyroscope, Game::Live2DCardGyroscope::Group, Game::Live2DCardViewer)

namespace Game {
// The gyroscope

void Live2DCardGyroscope::Init(const std::string& name, const Ref<Live2DCardViewer>& viewer) {
    // AddGroup looks paths up below the viewer, so this has to be set before the rows are read.
    cardViewer = viewer;
    for (const auto& row : Live2DConfig::GetLive2DGyroscope())
        if (row->Name == name) AddGroup(row->Path, row->Offset);
}

// The position at the moment of the call becomes the rest position. Add an object while it is at
// rest, or its tilt is kept as part of the offset.
void Live2DCardGyroscope::AddGroup(const std::string& path, float value) {
    ObjectPtr moved;
    if (!path.empty())
        moved = cardViewer->Object()->Child(path);
    else if (cardViewer->Live2DPosition)
        moved = cardViewer->Live2DPosition->Object();
    if (moved)
        groups.push_back({moved, value, moved->LocalPosition()});
    else
        Logger::Error("【动态卡陀螺仪效果】目标路径不存在:{0}", path);
}

void Live2DCardGyroscope::DoLayerMove(Vec3 offset) {
    // The target is worked out from the rest position and not from the present one, so tilts don't
    // add up. An offset of 2 with scale 3 and a rest of 10 gives 16.
    for (const Group& group : groups) Follow(group.obj, offset * group.scale + group.initOffset);
}

// The card

static bool IsTall() { return Utils::GetScreenRateType() == EScreenType::Type4_3; }

static float BackgroundFactor() { return Utils::L2DCardAdapter(std::nullopt, /*bgScale=*/true); }

// Returns how much larger than 1280 by 720 a background must be to cover the screen.
static Vec2 Covering() {
    // The side that the canvas is matched by picks the argument. A size of 1600 by 720 then gives
    // 1.25 and 1.
    const Vec2 size = Utils::GetScreenSizeWithFixedScale(Utils::IsWidthMatchMode() ? 0 : 1);
    return {size.x / 1280, size.y / 720};
}

Live2DCardViewer::CardPtr Live2DCardViewer::GetCard(const std::string& name) {
    const CardPtr* card = allCards.Find(name);
    return card ? *card : nullptr;
}

void Live2DCardViewer::Created() {
    const auto gyroscope = Utils::CheckandBindComponent<Live2DCardGyroscope>(Object(), /*bEnable=*/true);
    gyroscope->Init(Text::Replace(Object()->Name(), "(Clone)", ""), Ref(this));

    for (const auto& background : bgList) {
        // Null backgrounds get an entry too, so that UpdateParams and Enabled can use one index
        // for both lists. The scale is read before it is changed below.
        orgScales.push_back(background ? background->Object()->LocalScale() : Vec3::One);
        if (!background || isDev) continue;
        const Vec2 covering = Covering();
        // A raw image is stretched through its size, which leaves its scale free for the factors
        // of UpdateParams. Other objects are stretched by scale.
        if (background->Object()->Get<RawImage>())
            background->SetSize(covering * Vec2{1280, 720});
        else
            background->Object()->SetLocalScale({covering.x, covering.y, 0});
    }
    for (const auto& image : Object()->AllBelow<RawImage>(Include::Inactive)) image->takesHits = false;
    // PlaceGirl multiplies this authored place, so repeated calls don't compound.
    if (Live2DPosition) orgL2dPos = Live2DPosition->AnchoredPosition();
    scrollTexture = Object()->Get<ScrollTexture>();
}

// Can be called again: a canvas that is already there is kept. Without a root or a girl it stops
// early, and live2D may then be null.
void Live2DCardViewer::Init() {
    if (!canvas && isDev) canvas = Canvas::Of(Object()->Parent());
    if (!canvas) {
        const ObjectPtr root =
            AssetCache::Alloc("Assets/_Game/AssetBundle/Prefabs/Live2DCard/Live2DCardRoot.prefab", AssetType::Object);
        if (!root) return;
        root->SetParent(nullptr);
        Object()->SetParent(root);
        Object()->SetLocalPosition({});
        Object()->SetLocalScale(Vec3::One);
        canvas = root->Get<Canvas>();
    }

    live2D = Live2DMgr::Preload(GirlId, SuitId, /*forceNew=*/false);
    if (!live2D) return;
    // Preload may hand out a girl that another card still shows. That card has to go before this
    // one takes over the link, as she refers to one card at a time.
    if (const auto earlier = live2D->live2dCard; earlier && earlier != this) earlier->Hide();
    live2D->live2dCard = this;
    live2D->SetActiveSelf(true);
    live2D->SetCustomPos(true);
    live2D->SetOrderInLayer(Layer);
    // Needs both live2D and canvas, which are set above.
    UpdateImage();
    UpdateParams();
    if (Object()->Name().find("_H") != std::string::npos) {
        // This multiplies the scale that UpdateParams has just set, so it has to come after it.
        // Her place gets the same factor, to keep her in proportion to the card.
        live2D->SetScale(live2D->scale() * Utils::GetScreenRate());
        PlaceGirl(Utils::GetScreenRate());
    }
    Utils::setLayer(canvas->Object(), live2D->Model()->Object()->Layer()); // her camera draws both

    if (!scrollTexture || scrollTexture->scrolls.empty()) return;
    for (auto& strip : scrollTexture->scrolls) strip.Start();
    scrollTexture->live2d = live2D;
}

void Live2DCardViewer::PlaceGirl(float factor) {
    if (Live2DPosition) Live2DPosition->SetAnchoredPosition(orgL2dPos * factor);
}

void Live2DCardViewer::UpdateParams() {
    const EScreenType screen = Utils::GetScreenRateType();
    // With a Scale of 9.5 she gets 7.125 on a 4:3 screen, 8.075 on 8:5 and 9.5 elsewhere.
    live2D->SetScale(Scale * (screen == EScreenType::Type4_3 ? 0.75f : screen == EScreenType::Type8_5 ? 0.85f : 1));
    for (std::size_t i = 0; i < bgList.size(); ++i) {
        if (!bgList[i]) continue;
        const ObjectPtr& background = bgList[i]->Object();
        // Starts from the authored scale, so running this again gives the same result.
        const Vec3 scale = orgScales[i] * BackgroundFactor();
        if (background->Get<RawImage>() || background->Get<Image>())
            background->SetLocalScale(scale);
        else if (Utils::IsWidthMatchMode())
            background->SetLocalScale({scale.x * Covering().x, scale.y * Covering().y, 0});
    }
    live2D->SetIdelType(/*active=*/true, "ui_shiyue");
}

void Live2DCardViewer::UpdateImage() {
    const auto* slot = Texture && live2D ? Live2DRTRenderer::GetSlot(live2D) : nullptr;
    // Without an image, a girl or a slot nothing changes, the canvas included.
    if (!slot) return;
    Texture->SetTexture(slot->Texture);
    if (Live2DMgr::IsOpenHDR()) Texture->SetMaterial(GetBlendOffMaterial());
    if (canvas) {
        canvas->SetMode(CanvasMode::Camera);
        canvas->SetCamera(slot->Camera);
    }
    // The slot's own image goes off because Texture now shows the same picture, which would
    // otherwise appear twice.
    slot->Image->SetEnabled(false);
}

Ref<Material> Live2DCardViewer::GetBlendOffMaterial() { return Live2DLoader::LoadBlendOff(); }

// Applies on 4:3 screens only. Her scale here is Scale times Scale4_3, which replaces the 0.75 of
// UpdateParams: 9.5 with a Scale4_3 of 0.8 gives 7.6. A card without backgrounds leaves the girl
// alone.
void Live2DCardViewer::Enabled() {
    if (!IsTall()) return;
    for (std::size_t i = 0; i < bgList.size(); ++i)
        if (bgList[i]) bgList[i]->Object()->SetLocalScale(orgScales[i] * BackgroundFactor() * Scale4_3);
    if (bgList.empty()) return;
    PlaceGirl(Utils::GetScreenRate() * Scale4_3);
    if (live2D) live2D->SetScale(Scale * Scale4_3);
}

// The model isn't a child of the card, so its position is copied each frame. This also carries
// over a tilt of Live2DPosition by the gyroscope.
void Live2DCardViewer::LateFrame() {
    if (!live2D || !live2D->Model()) return;
    const ObjectPtr& place = Live2DPosition ? Live2DPosition->Object() : Object();
    live2D->Model()->Object()->SetPosition(place->Position());
}

void Live2DCardViewer::Hide() {
    if (isDev) return;
    RemoveCard(Name);
    // Each member is emptied before its image lets go of the slot's texture, so a second call
    // finds nothing to clear.
    for (ImagePtr* image : {&Texture, &Texture2})
        if (const ImagePtr shown = std::exchange(*image, nullptr)) shown->SetTexture(nullptr);
    // The root is kept in a local because the member is cleared. It is freed after the card, which
    // sits below it.
    const ObjectPtr root = canvas ? canvas->Object() : nullptr;
    canvas = nullptr;
    AssetCache::Free(Object());
    if (root) AssetCache::Free(root);
}

Ref<Engine::Texture> Live2DCardViewer::GetTexture(const std::string& name) {
    // ShowCard is expected to register the card under this name, hence the second look. If it
    // doesn't, the result is null.
    if (!GetCard(name)) Live2DMgr::ShowCard(name, nullptr, nullptr);
    const CardPtr card = GetCard(name);
    const auto* slot = card ? Live2DRTRenderer::GetSlot(card->live2D) : nullptr;
    if (!slot) return nullptr;
    slot->Image->SetEnabled(false);
    return slot->Texture;
}

// Backgrounds at 0.8 and 1.2 give 1 / 0.8 = 1.25. When none is below 1 the result is 1, and a
// scale of zero or less also gives 1 instead of a division by it.
float Live2DCardViewer::GetScale() const {
    float smallest = 1;
    for (const auto& background : bgList)
        if (background) smallest = std::min(smallest, background->Object()->LocalScale().x);
    return smallest > 0 ? 1 / smallest : 1;
}

// Multiplies the present scales, so each call adds to the one before. A width of 960 gives a
// factor of 2, and 1920 gives exactly 1.
void Live2DCardViewer::BgAdapter() {
    constexpr float widest = 1920; // pixels
    if (Screen::Size().x > widest) return;
    const float factor = 1280 / Screen::Size().x * 1.5f;
    for (const ObjectPtr& child : Object()->Children())
        child->SetLocalScale(Live2DEvent::VerticalScreenMode ? child->LocalScale() * factor
                                                             : child->LocalScale() / factor);
}

bool Live2DCardViewer::bRolling() const { return scrollTexture && scrollTexture->bStart(); }

// The strips change in any case, but the two effect objects are swapped only when both exist.
void Live2DCardViewer::SetRolling(bool value) {
    if (scrollTexture) scrollTexture->SetStart(value);
    const ObjectPtr rolling = Object()->Child("Eff_R");
    const ObjectPtr resting = Object()->Child("Eff");
    if (!rolling || !resting) return;
    rolling->SetActive(value);
    resting->SetActive(!value);
}
} // namespace Game
