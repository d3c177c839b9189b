/*
 * Reveals objects one after another. DelayShow keeps its entries sorted by due time and switches
 * whole objects on from ShowDue, in game time. DelayShowNew hides the children of list items in
 * Hide and brings them back in Restore, in real time; StartDelayShow begins a run, and callbacks
 * on the recycling list keep it going as cells are reused. Showing an object can run hooks that
 * change these lists, so both classes update their records first.
 */
#include "game/ui/widgets/lists/DelayShow.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/RecyclingList.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Game::DelayShow, Game::DelayShow::Data, Game::DelayShowNew, Game::DelayShowItem)

using namespace Engine;

namespace Game {
// Objects with delays of their own

void DelayShow::Add(const Ref<SceneObject>& trans, float delayTime) {
    if (!trans) return;
    trans->SetActive(false);
    datas.push_back({.trans = trans, .time = Time::Now() + delayTime, .canDelete = true});
    SortAndRun();
}

bool DelayShow::Remove(const Ref<SceneObject>& trans) {
    const auto entry =
        std::ranges::find_if(datas, [&](const Data& data) { return data.canDelete && data.trans == trans; });
    // Authored entries are never removed here, and the object of a removed entry stays hidden or
    // shown as it is.
    if (entry == datas.end()) return false;
    datas.erase(entry);
    return true;
}

void DelayShow::Clear() {
    // Also ends a ShowDue loop that is under way, if a hook calls this.
    isRuning = false;
    SetDataTransformsActive(true);
    std::erase_if(datas, [](const Data& data) { return data.canDelete; });
    for (Data& data : datas) data.expired = false;
}

// Each reference is copied before the call, as a hook may reallocate the list.
void DelayShow::SetDataTransformsActive(bool isActive) {
    // By index, since the hooks of an object may change the list.
    for (std::size_t i = 0; i < datas.size(); ++i) Panels::Show(Ref(datas[i].trans), isActive);
}

void DelayShow::Enabled() {
    for (Data& data : datas) {
        data.expired = false;
        data.time = Time::Now() + data.delayTime;
    }
    SetDataTransformsActive(false);
    SortAndRun();
}

void DelayShow::Disabled() {
    // Clear then switches the same objects on again.
    if (hideAllOnDisable) SetDataTransformsActive(false);
    Clear();
}

void DelayShow::SortAndRun() {
    // Entries due at the same time keep their order.
    std::ranges::stable_sort(datas, {}, &Data::time);
    isRuning = true;
    if (IsActive()) ShowDue();
}

void DelayShow::ShowDue() {
    while (isRuning) {
        // The list is sorted, so the first entry not yet shown is the next one due. It is searched
        // for anew each time, because a hook may have changed the list.
        const auto next = std::ranges::find(datas, false, &Data::expired);
        isRuning = next != datas.end();
        if (!isRuning || next->time > Time::Now()) return;

        const Ref<SceneObject> object = next->trans;
        // Marked or erased before the object is shown, so a nested call can't show it twice; the
        // reference is copied because the entry may be gone.
        next->expired = true;
        if (next->canDelete) datas.erase(next);
        Panels::Show(object, true);
    }
}

// The items of a list

// Reads the 7 of "Item7" or "Item7_Gift". Any other name gives 0.
static int TryGetIndex(std::string_view name) {
    // The array's size counts the terminator, hence 4. Only the length is checked, not the
    // letters.
    constexpr std::size_t prefixLength = std::size("Item") - 1;
    name = name.substr(0, name.find('_'));
    return name.size() > prefixLength ? Text::Try<int>(name.substr(prefixLength)).value_or(0) : 0;
}

static std::vector<Ref<SceneObject>> ShownItems(const Ref<ScrollView>& list) {
    if (!list || !list->content) return {};
    std::vector<Ref<SceneObject>> items = list->content->Object()->Children();
    std::erase_if(items, [](const Ref<SceneObject>& item) { return !item->IsSwitchedOn(); });
    return items;
}

void DelayShowNew::StartDelayShow() {
    // Hide records only children that are switched on, so those hidden by an earlier run must come
    // back first.
    RestoreAll();

    int place = 0;
    // With a Delay of 0.2 and an Interval of 0.5, the third item appears after 1.2 seconds.
    for (const ObjectPtr& item : ShownItems(Rect1)) Hide(item, Delay + Interval * place++);

    if (!Rect2) return;
    fstLoopScrollIndex = lstLoopScrollIndex = 0;
    for (const ObjectPtr& cell : ShownItems(Rect2)) {
        // The wait follows the index in the name, since the order of the children needn't match
        // it.
        lstLoopScrollIndex = TryGetIndex(cell->Name());
        Hide(cell, Delay + Interval * lstLoopScrollIndex);
    }
    Rect2->SetBeforeItem({Ref(this), &DelayShowNew::OnBeforeUpdateItemIndex});
    Rect2->SetAfterItem({Ref(this), &DelayShowNew::OnAfterUpdateItemIndex});
}

void DelayShowNew::Clear() {
    if (Rect2) {
        // Detached first, so that nothing is hidden again while the items come back.
        Rect2->SetBeforeItem(nullptr);
        Rect2->SetAfterItem(nullptr);
    }
    RestoreAll();
    fstLoopScrollIndex = lstLoopScrollIndex = 0;
}

void DelayShowNew::Frame() {
    for (std::size_t i = 0; i < showInfos.size();) {
        // Restore erases the entry, and the next one moves into its place, so the index advances
        // only otherwise.
        if (showInfos[i].ShowTime <= Time::Real())
            Restore(i);
        else
            ++i;
    }
}

void DelayShowNew::Hide(const ObjectPtr& item, float seconds) {
    ShowInfo info{.item = item, .ShowTime = Time::Real() + seconds};
    for (const ObjectPtr& child : item->Children()) {
        // Children that were already off aren't recorded and so stay off afterwards.
        if (!child->IsSwitchedOn()) continue;
        child->SetActive(false);
        info.hidden.push_back(child);
    }
    showInfos.push_back(std::move(info));
}

void DelayShowNew::Restore(std::size_t index) {
    const ShowInfo info = std::move(showInfos[index]);
    showInfos.erase(showInfos.begin() + index);
    for (const ObjectPtr& child : info.hidden) Panels::Show(child, true);
}

void DelayShowNew::RestoreAll() {
    while (!showInfos.empty()) Restore(0);
}

// A reused cell gets its children back before its new item is set, so the Hide that follows
// records the right ones.
void DelayShowNew::OnBeforeUpdateItemIndex(ObjectPtr cell, int /*index*/) {
    const auto info = std::ranges::find(showInfos, cell, &ShowInfo::item);
    if (info != showInfos.end()) Restore(info - showInfos.begin());
}

void DelayShowNew::OnAfterUpdateItemIndex(ObjectPtr cell, int index) {
    // The signed distance from the range staggered last, or 0 inside it. For a range of 2 to 7,
    // index 9 gives 2 and moves the range to 4 to 9; index 1 gives -1 and moves it to 1 to 6.
    const int beyond = index - std::min(std::max(index, fstLoopScrollIndex), lstLoopScrollIndex);
    if (beyond != 0) { // it has scrolled into view
        fstLoopScrollIndex += beyond;
        lstLoopScrollIndex += beyond;
        Hide(cell, Delay + Interval);
    } else if (fstLoopScrollIndex == 0) {
        lstLoopScrollIndex = index;
        // While the range starts at the top, cells wait by their index as in StartDelayShow.
        Hide(cell, Delay + Interval * index);
    } else {
        Hide(cell, Delay);
    }
}
} // namespace Game
