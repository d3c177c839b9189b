/*
 * Sizes and places UI rectangles one axis at a time, widths before heights. A change goes to Mark,
 * which queues the outermost object of the layout it belongs to; Update then runs the queued
 * layouts that one rectangle depends on, and UpdateAll empties the whole queue. A run lets the
 * groups store their wishes from the inside outwards and then hands out sizes from the outside
 * inwards, so Arrange relies on the Measure of the same axis just before it. The queue and the
 * running flag live in one shared state.
 */
#include "engine/ui/Layout.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(UiPart, LayoutElement, ContentFitter, LayoutGroup, LineLayout, HorizontalLayout, VerticalLayout, GridLayout)

static float Part(const Vec2& value, int axis) { return axis == 0 ? value.x : value.y; }

static float& Part(Vec2& value, int axis) { return axis == 0 ? value.x : value.y; }

// Relies on the enum listing its values row by row, three to a row: Right is 5, so 5 % 3 = 2 gives
// 1 across and 5 / 3 = 1 gives 0.5 down.
Vec2 AlignmentShare(Alignment alignment) {
    int number = static_cast<int>(alignment);
    return {static_cast<float>(number % 3) / 2, static_cast<float>(number / 3) / 2};
}

// Looked up at the first use and then kept; an object without a UiRect gets one here.
UiRect& UiPart::Rect() const {
    if (!rect) rect = Object()->GetOrAdd<UiRect>();
    return *rect;
}

template <class Part>
static Part* ActivePart(const SceneObject& object) {
    Part* part = object.Get<Part>().Get();
    return part && part->IsActive() ? part : nullptr;
}

// Sizes are found from the innermost objects outwards, then given from the outermost inwards. Heights come after all
// widths, since texts break their lines.
static void Measure(SceneObject& object, int axis) {
    // An inactive object is left out with everything below it. Children go first because the group
    // reads their stored wishes.
    if (!object.IsActive()) return;
    for (int i = 0; i < object.ChildCount(); ++i) Measure(*object.Child(i), axis);
    if (auto* group = ActivePart<LayoutGroup>(object)) group->Measure(axis);
}

static void Arrange(SceneObject& object, int axis) {
    if (!object.IsActive()) return;
    // The fitter comes before the group, since the group divides the size that the fitter has just
    // set, and the children after both.
    auto* fitter = ActivePart<ContentFitter>(object);
    if (fitter && (axis == 0 ? fitter->FitsWidth() : fitter->FitsHeight())) {
        UiRect& rect = fitter->Rect();
        float wanted = Layout::WishOf(rect, axis).wanted;
        axis == 0 ? rect.SetWidth(wanted) : rect.SetHeight(wanted);
    }
    if (auto* group = ActivePart<LayoutGroup>(object)) group->Arrange(axis);
    for (int i = 0; i < object.ChildCount(); ++i) Arrange(*object.Child(i), axis);
}

namespace {
struct State {
    std::vector<Ref<SceneObject>> due; // the outermost object of each layout that has changed
    std::uint32_t poses = 0;           // as all layouts were last brought up to date
    bool isRunning = false;
};

State& LayoutState() {
    // Allocated and never deleted, so it can still be used while other statics are destroyed at
    // exit.
    static State& state = *new State;
    return state;
}

void Run(SceneObject& object) {
    State& state = LayoutState();
    // While this is set, Mark, Update and Rebuild return at once, so the sizes given out here
    // neither queue more work nor start a run inside this one.
    state.isRunning = true;
    Log::Guard("layout", [&] {
        for (int axis : {0, 1}) {
            Measure(object, axis);
            Arrange(object, axis);
        }
    });
    state.isRunning = false;
}
} // namespace

void Layout::Rebuild(const UiRect& rect) {
    if (!LayoutState().isRunning) Run(*rect.Object());
}

void Layout::Mark(const SceneObject& changed) {
    State& state = LayoutState();
    if (state.isRunning || !changed.IsActive()) return;
    // The object itself counts if it has a fitter or a group. The climb then goes on through
    // parents with an active group and stops at the first without one: for a text in a row in a
    // column, the column is queued.
    const SceneObject* outermost =
        ActivePart<ContentFitter>(changed) || ActivePart<LayoutGroup>(changed) ? &changed : nullptr;
    for (auto object = changed.Parent(); object && ActivePart<LayoutGroup>(*object); object = object->Parent())
        outermost = object.Get();
    if (!outermost) return;
    Ref<SceneObject> due = const_cast<SceneObject*>(outermost);
    if (std::ranges::find(state.due, due) == state.due.end()) state.due.push_back(due);
}

// Runs just the due layouts at or above this rectangle; the others stay queued. The pose count
// isn't stored here, because other groups haven't been looked at yet.
void Layout::Update(const UiRect& rect) {
    State& state = LayoutState();
    if (state.isRunning) return;
    if (state.poses != SceneObject::PoseChanges()) // somebody may have moved objects in or out
        for (auto object : {rect.Object(), rect.Object()->Parent()})
            if (auto* group = object ? ActivePart<LayoutGroup>(*object) : nullptr; group && group->HasNewMembers())
                Mark(*object);
    if (state.due.empty()) return;
    // Goes over a copy, as entries are erased from the queue on the way.
    for (auto& object : std::vector(state.due)) {
        if (!object || !object->IsOrIsAbove(rect.Object())) continue;
        std::erase(state.due, object);
        Run(*object);
    }
}

void Layout::UpdateAll() {
    State& state = LayoutState();
    LayoutGroup::ForEachActive([](LayoutGroup& group) {
        if (group.HasNewMembers()) Mark(*group.Object());
    });
    // The queue is emptied before the first run, and the pose count is read after the last one, so
    // that movements made by the layouts themselves don't count as news.
    for (auto& object : std::exchange(state.due, {}))
        if (object) Run(*object);
    state.poses = SceneObject::PoseChanges();
}

void UiPart::Changed() { Layout::Mark(*Object()); }

// Least, wanted and flexible are settled separately, so they may come from different parts. The
// result has no negative numbers left unless a part brings them in through its rank.
LayoutWish Layout::WishOf(const UiRect& rect, int axis) {
    LayoutWish all{-1, -1, -1};
    int rankLeast = -1, rankWanted = -1, rankFlexible = -1;
    // The higher rank wins and equal ranks take the larger value; a negative value is passed over.
    // If a part of rank 0 wants 80 and a LayoutElement, with rank 1, wants 50, the result is 50 in
    // either order.
    auto take = [](float& into, int& rank, float value, int valueRank) {
        if (value < 0 || valueRank < rank) return;
        into = valueRank > rank ? value : std::max(into, value);
        rank = valueRank;
    };
    for (auto& part : rect.Object()->All<UiPart>()) {
        if (!part->IsActive()) continue;
        auto wish = part->Wish(axis);
        if (!wish) continue;
        take(all.least, rankLeast, wish->least, part->WishRank());
        take(all.wanted, rankWanted, wish->wanted, part->WishRank());
        take(all.flexible, rankFlexible, wish->flexible, part->WishRank());
    }
    if (all.least < 0 && all.wanted < 0) all.wanted = Part(rect.PresentSize(), axis); // nobody minds: it stays
    all.least = std::max(all.least, 0.0f);
    all.wanted = std::max(all.wanted, all.least);
    // The upper limit comes last and so wins over the least size, too: least 50 and most 30 leave
    // a wanted size of 30.
    const auto* element = ActivePart<LayoutElement>(*rect.Object());
    if (const float most = element ? Part(element->Most(), axis) : -1; most >= 0)
        all.wanted = std::min(all.wanted, most);
    all.flexible = std::max(all.flexible, 0.0f);
    return all;
}

std::optional<LayoutWish> LayoutElement::Wish(int axis) const {
    return LayoutWish{Part(least, axis), Part(wanted, axis), Part(flexible, axis)};
}

// Negative when the padding is larger than the rectangle.
float LayoutGroup::Room(int axis) const { return Part(Rect().PresentSize(), axis) - Around(axis); }

// A number made from the children's ids and their order: ids 2 and 3 give 1026, 3 and 2 give 1056.
// Without children it is 1, which differs from the initial 0 of a group that was never laid out.
// Inactive children count as well.
static std::uint32_t OrderOf(const SceneObject& object) {
    std::uint32_t order = 1;
    for (int i = 0; i < object.ChildCount(); ++i)
        order = order * 31 + static_cast<std::uint32_t>(object.Child(i)->InstanceId());
    return order;
}

bool LayoutGroup::HasNewMembers() const { return OrderOf(*Object()) != order; }

// Also notes the present order of children, after which HasNewMembers is false until that changes.
// Left out are inactive children, those without a UiRect and those whose active LayoutElement
// ignores layouts.
std::vector<UiRect*> LayoutGroup::Members() {
    order = OrderOf(*Object());
    std::vector<UiRect*> members;
    const SceneObject& object = *Object();
    for (int i = 0; i < object.ChildCount(); ++i) {
        auto child = object.Child(i);
        if (!child->IsActive()) continue;
        UiRect* rect = child->Get<UiRect>().Get();
        auto element = rect ? child->Get<LayoutElement>() : nullptr;
        if (rect && !(element && element->IsActive() && element->IgnoresLayout())) members.push_back(rect);
    }
    return members;
}

void LayoutGroup::Put(UiRect& child, int axis, float start, std::optional<float> size) {
    // The present size is read before the anchors move, since a rectangle stretched between its
    // anchors would lose it.
    Vec2 min = child.AnchorMin(), max = child.AnchorMax(), extent = child.PresentSize();
    Part(min, axis) = Part(max, axis) = axis == 0 ? 0.0f : 1.0f;
    child.SetAnchorMin(min);
    child.SetAnchorMax(max);
    Vec2 own = child.Size(), position = child.AnchoredPosition();
    Part(own, axis) = size ? *size : Part(extent, axis);
    child.SetSize(own);
    float pivot = Part(child.Pivot(), axis), length = Part(own, axis);
    // The position is that of the pivot, and y points up from the top anchor. With start 10,
    // length 40 and pivot 0.25, x becomes 20 and y becomes -40.
    Part(position, axis) = axis == 0 ? start + length * pivot : -(start + length * (1 - pivot));
    child.SetAnchoredPosition(position);
}

// On an axis that the group doesn't set, a child's present size is both its least and its wanted
// one, so it neither shrinks nor grows.
LayoutWish LineLayout::MemberWish(const UiRect& child, int axis) const {
    if (Sets(axis)) return Layout::WishOf(child, axis);
    float size = Part(child.PresentSize(), axis);
    return {size, size, 0};
}

void LineLayout::Measure(int axis) {
    LayoutWish all;
    auto members = Members();
    for (const UiRect* child : members) {
        LayoutWish wish = MemberWish(*child, axis);
        // Along the line sizes add up, across it the largest counts. Three children that want 50
        // each, with spacing 10 and padding 5 on both sides, make 150 + 20 + 10 = 180.
        if (axis == along) {
            all.least += wish.least;
            all.wanted += wish.wanted;
            all.flexible += wish.flexible;
        } else {
            all.least = std::max(all.least, wish.least);
            all.wanted = std::max(all.wanted, wish.wanted);
            all.flexible = std::max(all.flexible, wish.flexible);
        }
    }
    float rest = Around(axis);
    if (axis == along && !members.empty()) rest += spacing * static_cast<float>(members.size() - 1);
    wishes[axis] = {all.least + rest, all.wanted + rest, all.flexible};
}

void LineLayout::Arrange(int axis) {
    if (axis == along)
        ArrangeAlong(axis);
    else
        ArrangeAcross(axis);
}

void LineLayout::ArrangeAcross(int axis) {
    const float room = Room(axis);
    const float share = Part(AlignmentShare(ChildAlignment()), axis);
    for (UiRect* child : Members()) {
        const LayoutWish wish = MemberWish(*child, axis);
        // A flexible child fills the room, another stops at its wanted size, and neither goes
        // below its least here. With room 100 and wanted 60, an inflexible child centred gets 60
        // and starts 20 after the padding.
        float size = std::max(room, wish.least);
        if (wish.flexible <= 0) size = std::min(size, wish.wanted);
        if (!Sets(axis)) size = wish.wanted;
        Put(*child, axis, Before(axis) + (room - size) * share, size);
    }
}

// Between the least and the wanted sizes all give way alike; what is left beyond goes to the flexible ones.
void LineLayout::ArrangeAlong(int axis) {
    const LayoutWish& all = wishes[axis];
    const float share = Part(AlignmentShare(ChildAlignment()), axis);
    // The whole size with padding, because the stored wishes contain padding and spacing, too.
    const float inner = Room(axis) + Around(axis);
    // How far the children get from least to wanted: least 100, wanted 200 and 150 to give make
    // 0.5. Equal sums would divide by zero and take 1.
    const float grown = all.wanted > all.least ? Clamp01((inner - all.least) / (all.wanted - all.least)) : 1;
    const float spare = std::max(inner - all.wanted, 0.0f);
    // Flexible children use up what is left, so alignment matters just without them. If even the
    // least sizes don't fit, the difference is negative and the alignment decides on which side
    // they stick out.
    float start = Before(axis) + (all.flexible > 0 ? 0 : (inner - Lerp(all.least, all.wanted, grown)) * share);
    for (UiRect* child : Members()) {
        LayoutWish wish = MemberWish(*child, axis);
        float size = Lerp(wish.least, wish.wanted, grown);
        // With 60 to spare and flexible values of 1 and 2, the children get 20 and 40 more.
        if (all.flexible > 0) size += spare * wish.flexible / all.flexible;
        Put(*child, axis, start, size);
        start += size + spacing;
    }
}

// At least 1 when counted here, as the callers divide by it. The last column needs no spacing
// after it, so one is added to the room: 320 with cells of 100 and spacing 10 gives 330 / 110 = 3.
// The small addition keeps rounding from losing a column that just fits.
int GridLayout::ColumnCount(int cells) const {
    if (columns > 0) return columns;
    float pitch = cellSize.x + spacing.x;
    return pitch > 0 ? std::max(Floor((Room(0) + spacing.x + 0.001f) / pitch), 1) : std::max(cells, 1);
}

void GridLayout::Measure(int axis) {
    int cells = static_cast<int>(Members().size()), across = std::min(ColumnCount(cells), std::max(cells, 1));
    // Rows are rounded up: 7 cells in 3 columns need (7 + 2) / 3 = 3. By the height pass the width
    // has been given out, so the columns are counted from the new width.
    int count = axis == 0 ? across : (cells + across - 1) / across;
    float size = Part(cellSize + spacing, axis) * static_cast<float>(count) - Part(spacing, axis);
    wishes[axis].least = wishes[axis].wanted = Around(axis) + (count > 0 ? size : 0);
}

void GridLayout::Arrange(int axis) {
    auto members = Members();
    int cells = static_cast<int>(members.size()), across = ColumnCount(cells);
    int count = axis == 0 ? std::min(across, cells) : (cells + across - 1) / across;
    float pitch = Part(cellSize + spacing, axis);
    // The block of cells is aligned as a whole; a last row that isn't full still starts at the
    // first column.
    float spare = Room(axis) - (pitch * static_cast<float>(count) - Part(spacing, axis));
    float start = Before(axis) + spare * Part(AlignmentShare(ChildAlignment()), axis);
    for (int i = 0; i < cells; ++i) {
        // With 3 columns, cell 4 goes to column 1 in the width pass and to row 1 in the height
        // pass.
        int place = axis == 0 ? i % across : i / across;
        Put(*members[static_cast<std::size_t>(i)], axis, start + pitch * static_cast<float>(place),
            Part(cellSize, axis));
    }
}
} // namespace Engine
