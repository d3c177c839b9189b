/*
 * Keeps a row of weapons loaded below the shared anchor and presents one by switching the others
 * off. AddShow loads each weapon at once and appends it to `listItem`; Show then selects by place
 * in that list, ShowModel by place among the anchor's children. The row grows until Clear or Hide
 * empties it, so a new row starts with one of them.
 */
#include "features/preview/PreviewItemCamera.h"
#include "engine/reflect/Register.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using namespace Engine;
using ObjectPtr = PreviewStage::ObjectPtr;

namespace {
constexpr int HiddenNeighbours = 2; // on each side of the presented weapon, with wrapping; they keep their place

// Offset 0 gives height -0.1 and scale 1; offset 5 gives 5 * 0.086 - 0.1 = 0.33 and scale 1.2.
void Present(const ObjectPtr& model, float offset) {
    model->SetActive(true);
    model->SetLocalPosition({0.2f, offset * 0.086f - 0.1f, 25});
    model->SetLocalScale(Vec3::One * (1 + offset * 0.04f));
}

// Returns how many places apart two weapons are in a row that closes to a ring.
int Distance(int a, int b, int count) {
    // Of ten weapons, places 0 and 9 are min(9, 10 - 9) = 1 apart. Both places have to lie within
    // the row.
    const int apart = std::abs(a - b);
    return std::min(apart, count - apart);
}
} // namespace

template <class Reader>
void PreviewItemCamera::DescribeMembers(Reader& d) {
    using Self = PreviewItemCamera;
    MEMBERS(Self, listItem, ins, Initialize, Show, ShowModel, ToggleRotate, SetRotation, SetScale, StopCoroutine, Clear,
            Hide)
    d.Member("AddShow", &Self::AddShow, Defaults(false, std::string()));
    d.Member("Move", &Self::Move, Defaults(0.0f, Action()));
}

REGISTER(ItemPos, PreviewItemCamera)

void PreviewItemCamera::AddShow(const std::shared_ptr<BaseItem>& item, Vec3 offset, bool rotating, const std::string&) {
    if (!ins) return;

    // These three act on the anchor, not on the weapon, so the latest call decides for the whole
    // row.
    ins->Rotate(rotating);
    ins->anchor->SetLocalAngles({});
    ins->anchor->SetLocalPosition(offset);
    const auto weapon = std::dynamic_pointer_cast<WeaponItem>(item);
    const ObjectPtr model = weapon ? AddModel(weapon->TemplateInfo()->PreviewPrefab, ins->anchor) : nullptr;
    if (model) {
        model->SetLocalPosition({});
        model->SetLocalScale(Vec3::One);
        model->SetRotation(Rotation::Identity);
    }
    // An item without a model is added too, which keeps the places in step with the caller's
    // calls. The anchor has no child for it, so ShowModel counts differently from there on.
    ins->listItem.push_back({offset, item, model});
}

void PreviewItemCamera::Show(int nIndex, float nOffSet) {
    if (!ins) return;

    ins->anchor->SetActive(true);
    const int count = static_cast<int>(ins->listItem.size());
    const int selected = nIndex >= 0 && nIndex < count ? nIndex : 0;
    for (int place = 0; place < count; ++place) {
        const ObjectPtr& model = ins->listItem[static_cast<std::size_t>(place)].model;
        if (!model) continue;
        if (place == selected) {
            Present(model, nOffSet);
            continue;
        }

        model->SetActive(false);
        // With ten weapons and the first selected, places 1, 2, 8 and 9 keep their position and
        // size, and 3 to 7 are reset. In a row of five or fewer none is reset.
        if (Distance(place, selected, count) <= HiddenNeighbours) continue;
        model->SetLocalPosition({});
        model->SetLocalScale(Vec3::One);
    }
}

void PreviewItemCamera::ShowModel(int index, float nOffSet) {
    if (!ins) return;

    ins->anchor->SetActive(true);
    for (const ObjectPtr& child : ins->anchor->Children()) child->SetActive(false);
    if (index >= 0 && index < ins->anchor->ChildCount()) Present(ins->anchor->Child(index), nOffSet);
}

void PreviewItemCamera::StopCoroutine() {
    if (ins) ins->StopRoutines();
}

void PreviewItemCamera::Clear() {
    if (!ins) return;
    DestroyChildren(ins->anchor);
    // PreviewCamera shares this cache, so its girls and models go as well.
    DestroyChildren(ins->cache);
    ins->listItem.clear();
}

void PreviewItemCamera::Hide() {
    // The row is gone after this and has to be added again. Show switches just the anchor back on;
    // the cache waits for PreviewCamera::Show().
    Clear();
    if (ins) ins->SetStageActive(false);
}
} // namespace Game
