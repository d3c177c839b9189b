/*
 * Builds a drawn girl, gives her a prop at her place, and mixes the order of children.
 * GachaCharactor::Create makes the object and loads her model; `index` and `soap` are set by the
 * caller afterwards and must be there before Play and ThrowSoap use them. GachaMount hangs one
 * copy of its prop on a bone of the girl in its place, and GachaRandomPos reorders its children
 * when it is disabled.
 */
#include "features/gacha/GachaCharactor.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/io/Log.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "features/gacha/GachaParts.h"
#include "game/config/FeatureManage.h"
#include "game/config/Girl.h"
#include "game/config/records/Features.h"
#include "game/effects/GirlModel.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using ObjectPtr = GachaCharactor::ObjectPtr;

template <class Reader>
void GachaCharactor::DescribeMembers(Reader& d) {
    using Self = GachaCharactor;
    MEMBERS(Self, effSoap, index, soap, npc, bodyAnimator, girlId, Create, Play, PlayBodyAnimation, ThrowSoap)
    d.Property("resources", &Self::resources);
}

REGISTER(GachaCharactor, GachaMount, GachaRandomPos)

const std::array<std::string, 4> GachaCharactor::effSoap{"Particle/other/G4_UI/choujiang/e_ui_gacha_soap_1.prefab",
                                                         "Particle/other/G4_UI/choujiang/e_ui_gacha_soap_2.prefab",
                                                         "Particle/other/G4_UI/choujiang/e_ui_gacha_soap_3.prefab",
                                                         "Particle/other/G4_UI/choujiang/e_ui_gacha_soap_4.prefab"};

namespace {
constexpr std::string_view HandBone = "Bip001 Prop1";
constexpr float ThrowSeconds = 0.8f;

// The highest point of a throw, as shares of the way.
constexpr Vec3 ThrowMiddle{0.75f, 1.1f, 0.75f};
} // namespace

Ref<GachaCharactor> GachaCharactor::Create(int girl, int girdSuit) {
    if (girl == 0) return nullptr;

    const auto created = Scene::New("BathGirl_" + Girl::GetName(girl))->Add<GachaCharactor>();
    // Load reads girlId, so it is set first. A failed load still returns the component, with
    // bodyAnimator empty.
    created->girlId = girl;
    created->Load(girdSuit);
    return created;
}

std::vector<std::string> GachaCharactor::resources() {
    std::vector<std::string> paths;
    for (const int girl : Girl::GirlIdList) {
        const auto look = FeatureManage::GetGirlDefaultFeatureById(girl);
        if (!look) continue;
        paths.push_back(FeatureManage::GetGetModelInfoPathById(look->HeadModel));
        paths.push_back(FeatureManage::GetGetModelInfoPathById(look->HairModel));
    }
    return paths;
}

void GachaCharactor::Load(int suit) {
    constexpr int UsualSuit = 1;
    auto card = ItemMgr::FindCharacterCardByGirlModel(girlId, suit);
    // A suit without a card falls back to suit 1; without that card too, no model is built.
    if (!card) card = ItemMgr::FindCharacterCardByGirlModel(girlId, UsualSuit);
    const auto look = GirlLook::OfCard(girlId, card.get());
    if (!look || !card) {
        Logger::Error("{0} is NULL", look ? "tpl" : "baseFeature");
        return;
    }

    const auto model = GirlModel::Build(Object(), *look);
    if (!model) return;
    bodyAnimator = model->animator;
    GirlModel::PutOnStage(Object(), girlId);
}

void GachaCharactor::Play() {
    // SetBathGirl counts `index` from 0, so the first girl plays throw_0.
    if (Throws()) PlayBodyAnimation("throw_" + std::to_string(index));
}

void GachaCharactor::PlayBodyAnimation(const std::string& name) {
    if (bodyAnimator) bodyAnimator->Play(name);
}

void GachaCharactor::ThrowSoap(const ObjectPtr& to) {
    const ObjectPtr hand = Throws() && to ? Utils::SearchHierarchyForBone(Object(), HandBone) : nullptr;
    if (!hand) return;
    if (soap < 1 || soap > static_cast<int>(effSoap.size())) {
        Logger::Error("A drawn girl can't throw a star of rarity {0}.", soap);
        return;
    }

    // The star is an object of its own, not a child of the hand, so it doesn't move with the
    // girl's arm in flight.
    const ObjectPtr star = Scene::New("Soap");
    star->SetPosition(hand->Position());
    star->SetRotation(hand->Rotation());
    GachaParts::Put(effSoap[static_cast<std::size_t>(soap - 1)], star);

    const Vec3 from = hand->Position();
    const Vec3 way = to->Position() - from;
    // From (0, 1, 0) to (4, 2, 8) the way is (4, 1, 8) and the middle (3, 2.1, 6): three quarters
    // along and a little above the goal.
    const Vec3 middle = from + Vec3{way.x * ThrowMiddle.x, way.y * ThrowMiddle.y, way.z * ThrowMiddle.z};
    Tween::Follow(star, {from, middle, to->Position()}, ThrowSeconds).OnComplete({star, [star] {
                                                                                      Scene::Destroy(star);
                                                                                  }});
}

void GachaMount::Mount() {
    // The girl must already be the place's first child, with her head model below her, or nothing
    // is mounted.
    const ObjectPtr girl = Object()->ChildCount() > 0 ? Object()->Child(0) : nullptr;
    const ObjectPtr bone = girl ? girl->Child("player_head_mesh(Clone)/Bip001/" + relativePath) : nullptr;
    if (!bone || !mountObj) return;

    // Copied once and used again for each later girl.
    if (!cachedObj) cachedObj = Scene::Copy(mountObj);
    cachedObj->SetActive(true);
    cachedObj->SetParent(bone);
    cachedObj->SetLocalPosition(position);
    cachedObj->SetLocalAngles(rotation);
    cachedObj->SetLocalScale(Vec3::One);
}

void GachaMount::DeMount() {
    if (!cachedObj) return;
    // Off the bone, the copy no longer depends on the girl and waits for the next Mount.
    cachedObj->SetParent(nullptr);
    cachedObj->SetActive(false);
}

// After DeMount the copy has no parent, so it wouldn't go together with the place.
void GachaMount::Destroyed() { Scene::Destroy(cachedObj); }

void GachaRandomPos::Disabled() {
    if (childCount == 0) childCount = Object()->ChildCount();
    if (Object()->ChildCount() < childCount) Log::Error("子节点超过阈值");

    const int count = std::min(childCount, Object()->ChildCount());
    // Moves a random child to the front `count` times. From A B C, picks 2, 2 and 0 give C A B,
    // then B C A, and leave it so.
    for (int i = 0; i < count; ++i) Object()->Child(Random::Int(0, count))->SetIndex(0);
}
} // namespace Game
