/*
 * Puts girls and weapons on the stage in front of the interface along two paths. The Show methods
 * that take an item go through Begin, which ends the running display and starts a routine that
 * empties the anchor, waits and builds one model there. The AddCache methods build at once and
 * keep named models below the cache, where later calls find them again. Both paths assemble a girl
 * with Build. The static methods act on `ins`, so Initialize has to run first, once the canvas
 * camera exists.
 */
#include "features/preview/PreviewCamera.h"
#include "engine/animation/Animator.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/config/Girl.h"
#include "game/config/records/Features.h"
#include "game/effects/GirlModel.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using ObjectPtr = PreviewStage::ObjectPtr;

namespace {
constexpr Vec3 GirlAngles{0, -120, 0}; // towards the viewer's right

Ref<AnimatorController> LoadController(const std::string& path) {
    return AssetCache::LoadObject<AnimatorController>(path, AssetCache::ObjectRef::Not, true);
}

// Looks for the name anywhere in the text and in any case: "Girl03_Dance" counts, "girl02_idle"
// doesn't.
bool HasStillHair(const std::string& animation) {
    const std::string name = Text::Lower(animation);
    return std::ranges::any_of(std::array{"girl01", "girl03", "girl04"},
                               [&](const char* girl) { return name.find(girl) != name.npos; });
}

void PlayOnAll(const ObjectPtr& model, const std::string& state) {
    for (const auto& animator : model->AllBelow<Animator>()) animator->Play(state);
}

void Place(const ObjectPtr& model, Vec3 position, Vec3 angles, Vec3 scale) {
    model->SetLocalPosition(position);
    model->SetLocalAngles(angles);
    model->SetLocalScale(scale);
}
} // namespace

template <class Reader>
void PreviewCamera::DescribeMembers(Reader& d) {
    using Self = PreviewCamera;
    using Vec = Engine::Vec3;
    using Id = std::uint32_t;
    MEMBERS(Self, hairAnimationPath, mainAnimationPath, CurShowCacheCharactor, ins, nShow, Initialize, Hide,
            ToggleRotate, SetRotation, SetScale, RotationAnchorWeapon, EndRotationAnchorWeapon, RotationCacheCharactor,
            RotationCacheItem, AddCache, AddCacheModel, HideCache, RemoveAllCache, StopCoroutine, Clear)
    d.Member("Show", Overload<void(const Item&, Vec, bool, Text)>(&Self::Show), Defaults(false, std::string()));
    // Shares its name and number of arguments with the first Show; the third argument, a string
    // instead of a flag, tells them apart. Without defaults here, a call with two arguments means
    // the first.
    d.Member("Show", Overload<void(const Item&, Vec, Text, Text)>(&Self::Show));
    d.Member("Show", Overload<void(Id, Id, Id, Id, Vec)>(&Self::Show));
    d.Member("Show", Overload<void()>(&Self::Show));
    d.Member("Move", &Self::Move, Defaults(0.0f, Action()));
    d.Member("AddCacheCharactor", &Self::AddCacheCharactor,
             Defaults(Vec3::One, std::string(), Callback<void(ObjectPtr)>()));
    d.Member("PlayAnimation", Overload<void(Text)>(&Self::PlayAnimation));
    d.Member("PlayAnimation", Overload<void(Text, Text)>(&Self::PlayAnimation));
}

REGISTER(PreviewCamera)

void PreviewCamera::Initialize() {
    PreviewOperations::Initialize();
    // Removing before adding keeps Clear registered once, however often Initialize runs.
    CanvasCamera::BeforeClear.Remove(&PreviewCamera::Clear);
    CanvasCamera::BeforeClear.Add(&PreviewCamera::Clear);
}

// The anchor

void PreviewCamera::Begin(Routine display) {
    // Hide may have switched the anchor off. The old routines end before the new one starts, or a
    // display still waiting for its frame would add its model beside the new one.
    anchor->SetActive(true);
    StopRoutines();
    Start(std::move(display));
}

void PreviewCamera::Show(const Item& item, Vec3 offset, bool rotating, Text _anim) {
    if (!ins || !item) return;
    if (const auto weapon = std::dynamic_pointer_cast<WeaponItem>(item)) {
        // The display switches the rotator off before its first wait, so Rotate has to follow
        // Begin, or `rotating` would be lost.
        ins->Begin(ins->DisplayWeapon(weapon->TemplateInfo()->PreviewPrefab, offset));
        ins->Rotate(rotating);
    } else if (const auto card = std::dynamic_pointer_cast<CharacterCard>(item)) {
        ins->Begin(ins->DisplayCharacher(card, offset, _anim, _anim));
    }
}

// An item that isn't a card becomes null here, and the display then just empties the anchor. The
// Show above leaves the anchor alone in that case.
void PreviewCamera::Show(const Item& item, Vec3 offset, Text bodyAnim, Text hairAnim) {
    if (ins)
        ins->Begin(ins->DisplayCharacher(std::dynamic_pointer_cast<CharacterCard>(item), offset, bodyAnim, hairAnim));
}

void PreviewCamera::Show(std::uint32_t g, std::uint32_t d, std::uint32_t p, std::uint32_t l, Vec3 offset) {
    Show(ItemMgr::CreateItem(g, d, p, l), offset, /*rotating=*/false, "");
}

void PreviewCamera::Show() {
    if (ins) ins->SetStageActive(true);
}

void PreviewCamera::Hide() {
    if (ins) ins->SetStageActive(false);
}

// Takes the card and the strings by value, because the routine goes on after the caller's
// references may have ended.
Routine PreviewCamera::DisplayCharacher(std::shared_ptr<CharacterCard> card, Vec3 offset, std::string bodyAnim,
                                        std::string hairAnim) {
    ++nShow;
    DestroyChildren(anchor);
    Rotate(false);
    anchor->SetLocalAngles(GirlAngles);
    anchor->SetLocalPosition(offset);
    co_await NextFrame();
    co_await NextFrame();

    // Checked after the anchor was emptied, so that a missing card still takes the old model away.
    if (!card) co_return;
    const ObjectPtr girl = Scene::New("Character");
    Utils::SetParent(anchor, girl, /*bReset=*/true, /*bNotScale=*/false);
    Build(girl, *card, bodyAnim, hairAnim);
}

Routine PreviewCamera::DisplayWeapon(std::string path, Vec3 offset) {
    DestroyChildren(anchor);
    Rotate(false);
    anchor->SetLocalAngles({});
    anchor->SetLocalPosition(offset);
    co_await NextFrame();

    if (const ObjectPtr weapon = AddModel(path, anchor)) {
        weapon->SetLocalPosition({});
        weapon->SetLocalScale(Vec3::One);
        weapon->SetRotation(Rotation::Identity);
    }
}

// Body and hair have animators of their own, so each gets its controller and its first state
// separately. An empty `bodyAnim` means "main_idle"; an empty `hairAnim` means the girl's name
// with "_idle" for the hair, but leaves the cloak alone.
bool PreviewCamera::Build(const ObjectPtr& root, const CharacterCard& card, Text bodyAnim, Text hairAnim) const {
    const auto look = GirlLook::OfCard(static_cast<int>(card.D()), card.TemplateInfo().get());
    const auto model = look ? GirlModel::Build(root, *look) : std::nullopt;
    if (!model) return false;

    const int girl = static_cast<int>(card.D());
    GirlModel::PutOnStage(root, girl);
    root->Get<SkinnedMeshRenderer>()->updatesWhileUnseen = false;
    model->animator->SetController(LoadController(mainAnimationPath));
    model->animator->Play(bodyAnim.empty() ? "main_idle" : bodyAnim, /*layer=*/0);
    if (model->cloak && !hairAnim.empty()) model->cloak->Play(hairAnim);
    // A girl without separate hair is complete, not a failure.
    if (!model->hair) return true;

    model->hair->SetWarnings(false);
    // Still hair gets no controller, so no state is played on it either.
    const bool isStill = card.TemplateInfo()->HairModel > 0 || AnimatorConfig::IsCancelHairAnim;
    model->hair->SetController(isStill ? nullptr : LoadController(hairAnimationPath));
    if (!isStill) model->hair->Play(hairAnim.empty() ? Girl::Id2Name(girl) + "_idle" : hairAnim, /*layer=*/0);
    return true;
}

// Adds to the present angles, axis by axis: {0, 30, 0} turned by {0, 10, 0} gives {0, 40, 0}. The
// rotator stops first, or it would go on turning the anchor under the hand. An anchor without a
// rotator isn't turned.
void PreviewCamera::RotationAnchorWeapon(float x, float y, float z) {
    if (!ins || !ins->rotator) return;
    ins->Rotate(false);
    ins->anchor->SetLocalAngles(ins->anchor->LocalAngles() + Vec3{x, y, z});
}

// Switches the rotator on whatever it did before, so a weapon shown with `rotating` false turns
// after this, too.
void PreviewCamera::EndRotationAnchorWeapon() {
    if (ins) ins->Rotate(true);
}

// A display stopped while it waits has already emptied the anchor, which then stays empty until
// the next Show.
void PreviewCamera::StopCoroutine() {
    if (!ins) return;
    ++ins->nShow;
    ins->StopRoutines();
}

// The cache

ObjectPtr PreviewCamera::FindCached(const std::string& name, const CardId& card) {
    // RemoveAllCache and Clear destroy the girls but leave this list as it is; their entries go
    // here, before the search.
    std::erase_if(cachedCards, [](const auto& cached) { return !cached.first; });
    const ObjectPtr namesake = cache->Child(name);
    for (const auto& [girl, id] : cachedCards)
        if (girl == namesake && id == card) return girl;
    // The name alone can't identify a card: both of these give "11111". The namesake goes at once,
    // so that a lookup by name can't find it in place of the new girl.
    if (namesake) Scene::DestroyNow(namesake); // 1-1-11-1 and 1-11-1-1 share a name
    return nullptr;
}

// Hides the former girl, unless she is the same one. Models from AddCache aren't affected, so they
// can stand beside the current girl.
void PreviewCamera::MakeCurrent(const ObjectPtr& girl) {
    if (CurShowCacheCharactor && CurShowCacheCharactor != girl) CurShowCacheCharactor->SetActive(false);
    CurShowCacheCharactor = girl;
    girl->SetActive(true);
}

void PreviewCamera::AddCacheCharactor(const Item& _item, Vec3 _offset, Vec3 _rotation, Vec3 _scale, Text _anim,
                                      const Callback<void(ObjectPtr)>& callback) {
    const auto card = std::dynamic_pointer_cast<CharacterCard>(_item);
    if (!ins || !card) return;

    const CardId id{card->G(), card->D(), card->P(), card->L()};
    const std::string name = Engine::Text::Format("{0}{1}{2}{3}", id[0], id[1], id[2], id[3]);
    // A known girl is placed anew and plays `_anim` if there is one, but `callback` isn't called
    // for her.
    if (const ObjectPtr known = ins->FindCached(name, id)) {
        Place(known, _offset, _rotation, _scale);
        ins->MakeCurrent(known);
        if (!_anim.empty()) PlayOnAll(known, _anim);
        return;
    }

    const ObjectPtr girl = Scene::New(name, ins->cache);
    const auto events = girl->Add<AnimatorEventHandler>();
    events->IsUpdateEventInStateEndFrame = true;
    if (!ins->Build(girl, *card, _anim, _anim)) {
        // Without this, an empty object would stay in the cache under the card's name.
        Scene::DestroyNow(girl);
        return;
    }
    Place(girl, _offset, _rotation, _scale);
    ins->MakeCurrent(girl);
    // Recorded before the callback, so that a call from there for the same card finds this girl
    // instead of building another.
    ins->cachedCards.emplace_back(girl, id);
    callback(girl);

    // The callback may have destroyed the girl, hence the test. The hair loses the controller that
    // Build gave it if `_anim` names one of the girls in HasStillHair.
    const ObjectPtr socket = girl ? Utils::SearchHierarchyForBone(girl, "hair_socket") : nullptr;
    const auto hair = socket ? socket->Below<Animator>() : nullptr;
    if (hair && HasStillHair(_anim)) hair->SetController(nullptr);
}

// Shows the cached model of that name, or a new one, which is then still to be placed. It is null if it can't be
// loaded.
PreviewCamera::Cached PreviewCamera::ShowCached(Text path) {
    // "Map/House.prefab" is kept as "House", so files of the same name in different folders share
    // one entry.
    const std::string name = Path::StemOf(path);
    if (const ObjectPtr known = cache->Child(name)) {
        known->SetActive(true);
        return {.model = known};
    }

    const ObjectPtr model = LoadModel(path, cache);
    // HideCache, PlayAnimation and the lookup above search for this name.
    if (model) model->SetName(name);
    return {.model = model, .isNew = true};
}

void PreviewCamera::AddCache(Text _name, Vec3 _pos, Vec3 _rotation, Vec3 _scale) {
    if (!ins) return;
    // A model shown again keeps its place and the turns that RotationCacheItem gave it.
    if (const auto [model, isNew] = ins->ShowCached(_name); model && isNew) Place(model, _pos, _rotation, _scale);
}

void PreviewCamera::AddCacheModel(Text _name, Vec3 _pos, Vec3 _rotation, Vec3 _scale) {
    if (!ins) return;
    const auto [model, isNew] = ins->ShowCached(_name);
    if (!model) return;

    // Set for a known model as well, since AddCache may have loaded it without this layer.
    Utils::setLayer(model, Layers::ShowModel);
    if (!isNew) return;
    Place(model, {}, _rotation, _scale);
    model->SetPosition(_pos);
}

// Takes the name in the cache, not a path: "House" for a model, or "1234" for the girl of card
// 1-2-3-4. A hidden girl remains the current one, so she can still be turned.
void PreviewCamera::HideCache(Text _name) {
    if (const ObjectPtr model = ins ? ins->cache->Child(_name) : nullptr) model->SetActive(false);
}

void PreviewCamera::RemoveAllCache() {
    if (ins) DestroyChildren(ins->cache);
}

void PreviewCamera::RotationCacheCharactor(float x, float y, float z) {
    if (!ins || !ins->CurShowCacheCharactor) return;
    ins->CurShowCacheCharactor->SetLocalAngles(ins->CurShowCacheCharactor->LocalAngles() + Vec3{x, y, z});
}

// Turns the girls in the cache along with the other models.
void PreviewCamera::RotationCacheItem(float x, float y, float z) {
    if (!ins) return;
    for (const ObjectPtr& model : ins->cache->Children()) model->SetLocalAngles(model->LocalAngles() + Vec3{x, y, z});
}

void PreviewCamera::PlayAnimation(Text _name) {
    if (ins && ins->CurShowCacheCharactor) PlayOnAll(ins->CurShowCacheCharactor, _name);
}

// Reaches the animator on the model itself, while the method above plays the state on those found
// below the girl.
void PreviewCamera::PlayAnimation(Text cacheName, Text animName) {
    const ObjectPtr model = ins ? ins->cache->Child(cacheName) : nullptr;
    if (const auto animator = model ? model->Get<Animator>() : nullptr) animator->Play(animName);
}

void PreviewCamera::Clear() {
    if (!ins) return;
    // Comes first, or a display that is still waiting would put its model on the cleared stage.
    ins->StopRoutines();
    DestroyChildren(ins->anchor);
    DestroyChildren(ins->cache);
}
} // namespace Game
