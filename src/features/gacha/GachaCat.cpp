/*
 * Chooses how many cats a draw shows, colours them and plays their clips. ShowCat resets, rolls
 * the number by the weights of the rarity's row, paints the cats and starts the idle clips;
 * CatMove later plays the way out for the same number. All steps go by catCount, which selects the
 * group object, the Motion row and the slots to fill, so it must not change between ShowCat and
 * CatMove.
 */
#include "features/gacha/GachaCat.h"
#include "engine/animation/Animator.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "features/gacha/GachaParts.h"
#include "game/assets/AssetCache.h"
#include "game/config/records/Gacha.h"
#include "game/config/tables/CsvFile.h"

namespace Game {
using namespace Engine;

template <class Reader>
void GachaCat::DescribeMembers(Reader& d) {
    MEMBERS(GachaCat, Cat_1, Cat_2, Cat_3, catCount, rateLst, ShowCat, CatMove, CloseCat)
    d.Member("catRate", &GachaCat::catRate, NotSaved);
}

REGISTER(GachaCat)

namespace {
constexpr int MostCats = 3;
constexpr const char* Slots[MostCats] = {"root_a/cat", "root_b/cat", "root_c/cat"};

// What a group's own animator plays, and what each of its cats does.
struct Motion {
    const char* group;
    const char* cats[MostCats];
};

// Indexed by the number of cats, as MoveMotions is. Slots beyond that number are null and never
// played.
constexpr Motion IdleMotions[] = {
    {"", {}},
    {"", {}}, // a single cat is hidden until it comes out
    {"ty_gacha_cat_02_idle_root_motion", {"ty_gacha_cat_02_a_idle", "ty_gacha_cat_02_b_idle"}},
    {"ty_gacha_cat_03_idle_root_motion",
     {"ty_gacha_cat_03_a_idle", "ty_gacha_cat_03_b_idle", "ty_gacha_cat_03_c_idle"}}};

constexpr Motion MoveMotions[] = {
    {"", {}},
    {"ty_gacha_cat_01_a_out_root_motion", {"ty_gacha_cat_01_a_out"}},
    {"ty_gacha_cat_02_runaway_root_motion", {"ty_gacha_cat_02_a_runaway", "ty_gacha_cat_02_b_runaway"}},
    {"ty_gacha_cat_03_runaway_root_motion",
     {"ty_gacha_cat_03_a_runaway", "ty_gacha_cat_03_b_runaway", "ty_gacha_cat_03_c_runaway"}}};

// A copy, so that changes to it don't reach the cached asset.
Ref<Material> OwnCopy(const std::string& name) {
    const std::string path = "Assets/_Game/AssetBundle/Materials/Gacha/" + name + ".mat";
    const auto material = AssetCache::LoadObject<Material>(path, AssetCache::ObjectRef::Always);
    return material ? material->Copy() : nullptr;
}

void PlayCatState(const GachaCat::ObjectPtr& object, const char* state) {
    const auto animator = object && state ? object->Get<Animator>() : nullptr;
    if (animator) animator->Play(state, /*layer=*/0);
}
} // namespace

void GachaCat::Created() {
    Cat_1 = Object()->Child("cat_01");
    Cat_2 = Object()->Child("cat_02");
    Cat_3 = Object()->Child("cat_03");
    yellowCatMat = OwnCopy("daoju_ts_059_D");
    greyCatMat = OwnCopy("daoju_ts_057_D");
    catRate = CsvFile::Load<int, GachaCatRate>("Gacha/GachaCatRate.txt", "Rarity", 2);
    CloseCat();
}

// Returns a reference, so the case of no cats needs the static empty one. The clamp keeps a number
// set by scripts inside the array.
const GachaCat::ObjectPtr& GachaCat::Group() const {
    static const ObjectPtr none;
    const std::array groups{&none, &Cat_1, &Cat_2, &Cat_3};
    return *groups[static_cast<std::size_t>(Clamp(catCount, 0, MostCats))];
}

void GachaCat::CloseCat() {
    for (const ObjectPtr& group : {Cat_1, Cat_2, Cat_3}) GachaParts::SetActive(group, false);
    catCount = 0;
}

void GachaCat::Roll(int rarity) {
    rateLst.clear();
    const auto row = catRate.Get(rarity);
    if (!row) {
        catCount = 0;
        return;
    }

    rateLst = {row->NoneSeed, row->OneSeed, row->TwoSeed, row->ThreeSeed};
    // With weights 50, 30, 15 and 5 a draw of 60 leaves 10 after the first and -20 after the
    // second, so there is one cat. A weight of 0 can't win, as the draw must fall below 0 at that
    // very step.
    int draw = Random::Int(0, std::accumulate(rateLst.begin(), rateLst.end(), 0));
    for (std::size_t cats = 0; cats < rateLst.size(); ++cats) {
        draw -= rateLst[cats];
        if (draw >= 0) continue;
        catCount = static_cast<int>(cats);
        return;
    }
}

void GachaCat::ShowCat(int MaxLevel) {
    CloseCat();
    Roll(MaxLevel);
    // Painted even when it stays hidden: a single cat is shown only by CatMove.
    Paint();
    if (catCount < 2) return;
    GachaParts::SetActive(Group(), true);
    Play(Act::Idle);
}

// One cat of several is grey; a single one may be.
void GachaCat::Paint() const {
    if (catCount == 0 || !Group()) return;

    // One cat: 0 or 1, so slot 0 is grey half the time. Three cats: 0 to 2, so exactly one is
    // grey.
    const int grey = Random::Int(0, std::max(catCount, 2));
    for (int slot = 0; slot < catCount; ++slot) {
        const ObjectPtr cat = Group()->Child(Slots[slot]);
        const auto renderer = cat ? cat->Below<SkinnedMeshRenderer>(Include::Inactive) : nullptr;
        if (renderer) renderer->SetSharedMaterials({slot == grey ? greyCatMat : yellowCatMat});
    }
}

void GachaCat::Play(Act act) const {
    // No cats means no group, and nothing plays.
    if (!Group()) return;
    const int cats = Clamp(catCount, 0, MostCats);
    const Motion& motion = (act == Act::Idle ? IdleMotions : MoveMotions)[cats];
    PlayCatState(Group(), motion.group);
    for (int slot = 0; slot < cats; ++slot) PlayCatState(Group()->Child(Slots[slot]), motion.cats[slot]);
}

void GachaCat::CatMove() {
    GachaParts::SetActive(Group(), true);
    Play(Act::Move);
}
} // namespace Game
