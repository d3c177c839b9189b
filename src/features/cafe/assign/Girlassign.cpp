/*
 * Lets the player fill the cafe's rooms in two ways, by taps and by drags, which both edit the
 * girls and badges in the screen's cells and then tell the script. A tap on a place selects it,
 * and the next tap on a girl without a badge puts her there; a drag lifts a girl from the list or
 * from a place and drops her on the place under the finger. Both ways take the badge from a girl
 * who is replaced, and refuse to move the cafe's last girl to another room. The cells hold the
 * state, together with the selected place and the static `DragState`.
 */
#include "features/cafe/assign/Girlassign.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/config/Girl.h"
#include "game/config/settings/Localization.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

using namespace Engine;
using namespace Game;

REGISTER(Girlassign, MubanFollow, GirlassignClickcontrol, GirlassignDragitem)

namespace {
constexpr const char* ListArea = "girl";

// Words that scripts and drags use for a badge.
constexpr const char* HideBadge = "隐藏";
constexpr const char* DormBadge = "宿舍";
constexpr const char* CafeBadge = "咖啡馆";
constexpr const char* RestBadge = "休息室";

// Returns the id of the girl with that nickname, or nothing.
std::optional<int> IdOf(const std::string& nickname) {
    // The name is looked up back from the id, so an id that belongs to another name counts as not
    // found.
    const int id = Girl::NickName2Id(nickname);
    return Girl::GetNickName(id) == nickname ? std::optional(id) : std::nullopt;
}

void TellScript() { Game::Lua::Call("UI.Call", "UI_Girlassign", "UpdateGirls"); }

void Put(const AssignCell& place, const std::string& girl) {
    const auto id = IdOf(girl);
    if (!place || !id) return;
    place.PutGirl(girl, LuaUtils::LoadSprite(Girl::IconPath(*id)));
    place.ShowSelection(true);
}

bool Holds(const Ref<SceneObject>& object, Vec2 screenPoint) {
    const auto rect = object ? object->Get<UiRect>() : Ref<UiRect>();
    const auto canvas = rect ? Canvas::Of(object) : Ref<Canvas>();
    return canvas && rect->Contains(screenPoint, canvas->EventCamera());
}
} // namespace

void Girlassign::Started() {
    // `Room_grid` comes before the cafe, and the first unlocked place without a girl wins; if
    // there is none, nothing is selected.
    for (const auto& grid : {Room_grid, Cafe_grid}) {
        if (!grid) continue;
        for (const auto& child : grid->Children()) {
            const AssignCell place(child);
            if (place.IsLocked() || !place.Girl().empty()) continue;
            place.Select();
            return;
        }
    }
}

void MubanFollow::Frame() {
    if (!obj_cafe_parent || !obj_muban_Template) return;
    // Rounds up, so 6 places give 8 / 3 = 2 rows, 7 give 3, and none give 0.
    const auto rows = static_cast<std::size_t>((obj_cafe_parent->ChildCount() + 2) / 3);
    // Copies are only added; when places go, the surplus backdrops are hidden below and used again
    // later.
    while (objs_muban.size() < rows)
        objs_muban.push_back(Scene::Copy(obj_muban_Template, {.parent = obj_muban_parent}));
    for (std::size_t row = 0; row < objs_muban.size(); ++row) {
        objs_muban[row]->SetActive(row < rows);
        if (row >= rows) continue;
        // Row 2 starts at child 6. The position is read anew in each frame, so the backdrops
        // follow the places when these move.
        const Vec3 first = obj_cafe_parent->Child(static_cast<int>(row * 3))->Position();
        objs_muban[row]->SetPosition(first + Vec3(pos_offset.x, pos_offset.y, 0));
    }
}

void GirlassignClickcontrol::Started() {
    const auto listener = EventTriggerListener::Get(Object());
    const auto toList = [this](void (ScrollView::*handler)(const Pointer&)) {
        return EventTriggerListener::PointerEvent::Listener(this, [this, handler](const Pointer& data) {
            if (Looper) ((*Looper).*handler)(data);
        });
    };
    listener->onPointerClick.Add(this, [this](const Pointer&) { OnClick(); });
    listener->onBeginDrag.Add(toList(&ScrollView::OnBeginDrag));
    listener->onDrag.Add(toList(&ScrollView::OnDrag));
    listener->onEndDrag.Add(toList(&ScrollView::OnEndDrag));
    if (but_revokeAll) but_revokeAll->OnClick().Add(this, &GirlassignClickcontrol::RevokeAllGirl);
}

// A tap that changes nothing, on a locked place or on one that the cafe's last girl would have to
// leave for another, skips the update and so doesn't make the script save.
void GirlassignClickcontrol::OnClick() {
    const std::string area = Cell().Area();
    const bool isPlace = area == "caferoom" || area == "rest" || area == "dorm";
    if (area == ListArea)
        OnClickGirl();
    else if (isPlace && !OnClickPlace())
        return;
    UpdateButtom();
}

void GirlassignClickcontrol::OnClickGirl() const {
    const AssignCell selected = AssignCell::Selected();
    if (!selected) return;
    if (!Cell().Badge().empty()) {
        MessageBox::Simple(Localization::Get("ui.UI_Girlassign.Cannot"));
        return;
    }
    // Must come before `Put`, which overwrites the name in the selected place. The new girl's
    // badge is set later, by `UpdateButtom` in `OnClick`.
    ClearBadge(selected.Girl()); // whom she replaces
    Put(selected, Cell().Girl());
    AssignCell::ForgetSelected();
}

bool GirlassignClickcontrol::OnClickPlace() const {
    const AssignCell place = Cell();
    if (place.IsLocked()) return false;
    const AssignCell selected = AssignCell::Selected();
    const std::string girl = place.Girl();

    if (!girl.empty() && selected && selected != place) { // she moves over
        if (!CanDel()) return false;
        // Empties the tapped place; her name was read before, as it is gone from there now.
        RevokeGirl();
        ClearBadge(selected.Girl()); // whom she replaces
        Put(selected, girl);
        AssignCell::ForgetSelected();
        return true;
    }
    // An occupied place loses its girl with this tap. The cafe's last girl stays, but her place is
    // selected all the same, so another girl can take it over.
    if (girl.empty())
        HideSelections();
    else
        RevokeGirl();
    place.Select();
    return true;
}

bool GirlassignClickcontrol::CanDel() const {
    constexpr const char* TellingPlace = "Item (21)"; // the only one that says why
    if (!Cell().IsLastOfCafe()) return true;
    if (Object()->Name() == TellingPlace) MessageBox::Simple(Localization::Get("ui.UI_Girlassign.LeaveOne"));
    return false;
}

bool GirlassignClickcontrol::RevokeGirl() const {
    if (!CanDel()) return false;
    ClearBadge(Cell().Empty());
    HideSelections();
    return true;
}

// Runs in each cell that has the button, but empties only those whose area bears the name of the
// button's parent. In the cafe the cells go one after another, so with three girls the first two
// leave and the third, by then the only one, stays.
void GirlassignClickcontrol::RevokeAllGirl() {
    const auto area = but_revokeAll ? but_revokeAll->Object()->Parent() : Node();
    if (area && Cell().Area() == area->Name() && CanDel()) ClearBadge(Cell().Empty());
    TellScript();
}

void GirlassignClickcontrol::ClearBadge(const std::string& girl) const {
    if (girl.empty()) return;
    AssignCell::ForEach(obj_girls_parent, [&](const AssignCell& one) {
        if (one.Girl() == girl) one.SetBadge("", {});
    });
}

void GirlassignClickcontrol::HideSelections() const {
    for (const Node& grid : {obj_Cafes, obj_Rests, obj_Dorms})
        AssignCell::ForEach(grid, [](const AssignCell& place) { place.ShowSelection(false); });
}

// Only sets badges and never removes one, so whoever takes a girl from a place has to call
// `ClearBadge` as well. Girls in training keep the badge they have.
void GirlassignClickcontrol::UpdateButtom() {
    const auto isIn = [](const Node& grid, const std::string& girl) {
        bool isFound = false;
        AssignCell::ForEach(grid, [&](const AssignCell& place) { isFound |= place.Girl() == girl; });
        return isFound;
    };
    AssignCell::ForEach(obj_All, [&](const AssignCell& one) {
        const std::string girl = one.Girl();
        const auto id = IdOf(girl);
        if (!id || Game::Lua::Call<bool>("GirlCommon.CsGetTraining", *id)) return;
        if (isIn(obj_Cafes, girl))
            one.SetBadge(Localization::Get("ui.UI_cafer"), img_tip_cafer);
        else if (isIn(obj_Dorms, girl))
            one.SetBadge(Localization::Get("ui.UI_dorm"), img_tip_ss);
        else if (isIn(obj_Rests, girl))
            one.SetBadge(Localization::Get("ui.UI_rest"), img_tip_ss);
    });
    TellScript();
}

void GirlassignDragitem::Created() {
    const auto listener = EventTriggerListener::Get(Object());
    listener->onPointerDown.Add(this, &GirlassignDragitem::OnDown);
    listener->onPointerUp.Add(this, &GirlassignDragitem::OnUp);
    listener->onBeginDrag.Add(this, &GirlassignDragitem::OnBeginDrag);
    listener->onDrag.Add(this, &GirlassignDragitem::OnDrag);
    listener->onEndDrag.Add(this, &GirlassignDragitem::OnEndDrag);
    if (img_dragicon) img_dragicon->SetActive(false);
}

void GirlassignDragitem::OnDown(Pointer data) { downPos = data->position; }

void GirlassignDragitem::OnUp(Pointer) {
    if (img_dragicon) img_dragicon->SetActive(false);
}

// Ends the lift without a drop, so a cell that goes away leaves no picture floating.
void GirlassignDragitem::Disabled() {
    if (std::exchange(can_drag_updown, false) && img_dragicon) img_dragicon->SetActive(false);
}

// A badge or training forbids the lift, but only a girl in training without a badge brings up the
// message box.
bool GirlassignDragitem::CanLift() const {
    const AssignCell cell(Object());
    const bool isTraining = [&] {
        const auto id = IdOf(cell.Girl());
        return id && NCafeManager::Utils->IsGirlTraining(NCafeManager::Data->CafeRoleId(), *id);
    }();
    if (cell.Badge().empty() && !isTraining) return true;
    Logger::Info("当前少女正在特训，不能指派到咖啡馆或者宿舍");
    if (cell.Badge().empty()) MessageBox::Simple(Localization::Get("ui.UI_Girlassign.Drag"));
    return false;
}

void GirlassignDragitem::OnBeginDrag(Pointer data) {
    const AssignCell cell(Object());
    const bool isInList = cell.Area() == ListArea;
    DragState = isInList ? "BottomDrag" : "Top2Drag";
    if (!isInList) {
        can_drag_updown = !cell.Girl().empty();
        return;
    }

    // Sideways drags scroll the list.
    constexpr float MinLiftDegrees = 30;
    if (Looper) Looper->OnBeginDrag(data);
    const Vec2 way = data->position - downPos;
    const float angle = Atan2(way.y, way.x) * DegreesPerRadian;
    // Only ways with enough positive y lift her: (10, 10) has 45 degrees and does, (-10, 5) has
    // about 153 and scrolls, and a way with negative y has a negative angle.
    can_drag_updown = CanLift() && angle >= MinLiftDegrees && angle <= 180 - MinLiftDegrees;
}

void GirlassignDragitem::OnDrag(Pointer data) {
    if (!can_drag_updown) {
        if (Looper && DragState == "BottomDrag") Looper->OnDrag(data);
        return;
    }
    if (!img_dragicon) return;
    img_dragicon->SetActive(true);
    if (const auto image = img_dragicon->Get<Image>()) image->SetSprite(AssignCell(Object()).Icon());

    const auto outer = img_dragicon->Parent()->Get<UiRect>();
    const auto canvas = Canvas::Of(img_dragicon);
    Vec2 local;
    if (outer && canvas && outer->ScreenToLocal(data->position, canvas->EventCamera(), local))
        img_dragicon->Get<UiRect>()->SetAnchoredPosition(local);
}

void GirlassignDragitem::OnEndDrag(Pointer data) {
    // The list got the beginning of this drag even if the girl was lifted, so it gets the end in
    // either case.
    if (Looper && DragState == "BottomDrag") Looper->OnEndDrag(data);
    if (!std::exchange(can_drag_updown, false)) return;
    if (DragState == "BottomDrag" && !AssignCell(Object()).Badge().empty()) {
        Logger::Info("对不起，妹子已经被分配到某区域了，不能再拖拽！");
        return;
    }
    Drop(data->position);
}

// Finds the room under the finger, then the place in it, and goes through all refusals before the
// first change, so a refused drop leaves both cells as they were.
void GirlassignDragitem::Drop(Vec2 position) {
    struct Room {
        Node area;
        const char* badge;
    };

    const Room rooms[] = {{obj_dorm, DormBadge}, {obj_caferoom, CafeBadge}, {obj_rest, RestBadge}};
    const auto* const room = std::ranges::find_if(rooms, [&](const Room& one) { return Holds(one.area, position); });
    if (room == std::end(rooms)) return;
    const Node grid = room->area->Child("Scroll/grid");
    AssignCell target{Node()};
    AssignCell::ForEach(grid, [&](const AssignCell& place) {
        if (!target && Holds(place.Object(), position)) target = place;
    });
    const AssignCell source(Object());
    if (!target || target.IsLocked() || target == source) return;
    // Within the cafe its last girl may change places, since the cafe still has her afterwards.
    if (room->area != obj_caferoom && source.IsLastOfCafe()) {
        MessageBox::Simple(Localization::Get("ui.UI_Girlassign.LeaveOne"));
        return;
    }

    // Name and picture are read while she still sits in the source. Whoever sat on the target
    // isn't swapped, but loses her place and her badge.
    const std::string girl = source.Girl();
    const auto icon = source.Icon();
    const std::string replaced = target.Girl();
    if (!replaced.empty()) UISetSrcDragGirlStatus(replaced, HideBadge);
    if (DragState == "Top2Drag") source.Empty();
    target.PutGirl(girl, icon);
    UISetSrcDragGirlStatus(girl, room->badge);
    TellScript();
}

// The list is reached by way of the dormitory's parent, under which the rooms and the list lie
// side by side, so without `obj_dorm` nothing is found.
GirlassignDragitem::Node GirlassignDragitem::ButtomGetGirlByName(const std::string& girlname) const {
    const Node rooms = obj_dorm ? obj_dorm->Parent() : Node();
    Node found;
    AssignCell::ForEach(rooms ? rooms->Child("girl/Scroll/grid") : Node(), [&](const AssignCell& one) {
        if (!found && one.Girl() == girlname) found = one.Object();
    });
    return found;
}

// A status other than the four words changes nothing.
void GirlassignDragitem::UISetSrcDragGirlStatus(const std::string& girlname, const std::string& status) {
    const AssignCell girl(ButtomGetGirlByName(girlname));
    if (status == HideBadge) girl.SetBadge("", {});
    if (status == DormBadge) girl.SetBadge(Localization::Get("ui.UI_dorm"), img_tip_ss);
    if (status == RestBadge) girl.SetBadge(Localization::Get("ui.UI_rest"), img_tip_ss);
    if (status == CafeBadge) girl.SetBadge(Localization::Get("ui.UI_cafer"), img_tip_cafer);
}
