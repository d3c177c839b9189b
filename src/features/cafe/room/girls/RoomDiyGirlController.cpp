/*
 * Decides what the girls in the room do and leads them through it. InitAction works out which
 * actions the room allows and places the girls; from then on Update drives everything. A girl
 * without an action is in thinkQuery, one with an action has an entry in curStates, and Update
 * moves her from one to the other as actions begin and end. Between the two she walks to her place
 * by herself, waits for her group if she has one, and then plays the animations of the action in
 * order.
 */
#include "features/cafe/room/girls/RoomDiyGirlController.h"
#include "engine/random/Random.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "features/cafe/room/girls/RoomDiyPathController.h"
#include "features/cafe/room/house/RoomDiyManager.h"
#include "features/cafe/room/house/RoomDiyTask.h"
#include "features/cafe/room/pieces/RoomDiyPool.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"

namespace Game {
using Status = RoomDiyGirlFsmStatus;

namespace {
constexpr int AnyGirl = -1;

bool OwnsGirl(int girlId) { return Player::me && Player::me->GetGirl(girlId); }

bool IsForOwnedGirls(const DiyGirlActionCfg& cfg) {
    return std::ranges::any_of(cfg.Girls, [](int girl) { return girl == AnyGirl || OwnsGirl(girl); });
}
} // namespace

// A girl who was loaded before is shown again and not copied a second time. Nothing happens for a
// girl whom the player doesn't own.
void RoomDiyGirlController::Init(int girlId) {
    GirlPtr girl = GetDiyGirl(girlId);
    if (!girl) girl = LoadGirl(girlId);
    if (!girl) return;

    girl->active = true;
    girl->SetActive(true);
}

RoomDiyGirlController::GirlPtr RoomDiyGirlController::LoadGirl(int girlId) {
    constexpr std::string_view Template = "Assets/_Game/Resources/Prefabs/Player/PlayerDiy.prefab";
    if (!OwnsGirl(girlId)) return nullptr;

    const auto prefab = Assets::Load<Engine::SceneObject>(Template, Assets::Way::Temp10);
    const auto object = prefab ? Engine::Scene::Copy(prefab) : nullptr;
    const GirlPtr girl = object ? object->GetOrAdd<RoomDiyGirl>() : nullptr;
    if (!girl || !girl->InitGirl(girlId)) {
        RoomDiyTools::Error("init girl failed. girl id =", girlId);
        // The copy is already in the scene, so it has to be removed here, or a half-built girl
        // would stay behind without an entry in dicGirls.
        if (object) Engine::Scene::Destroy(object);
        return nullptr;
    }

    object->SetPosition({-1.1f, 0, 1.1f});
    object->SetAngles({0, 270, 0});
    object->SetName(Engine::Text::Format("DiyGirl_{0}", girlId));
    object->SetParent(Engine::Scene::Find("Program", Engine::Include::Inactive));
    dicGirls[girlId] = girl;
    return girl;
}

void RoomDiyGirlController::OnDestroy() {
    dicGirls.clear();
    lstActions.clear();
    curStates.clear();
    thinkQuery.clear();
}

void RoomDiyGirlController::HideAll() {
    for (const auto& [id, girl] : dicGirls)
        if (girl) girl->SetActive(false);
}

// Has to run again when the furniture changes, because the pieces and the positions of their
// points are read here once. The actions are built anew, so their cooldowns start afresh.
void RoomDiyGirlController::InitAction() {
    lstActions.clear();
    for (const auto& [id, cfg] : GirlsRooms().tables.actions)
        if (const ActionPtr action = Prepare(cfg)) lstActions.push_back(action);
    BeginAction();
}

// Returns null if the room doesn't allow it.
RoomDiyGirlController::ActionPtr RoomDiyGirlController::Prepare(const std::shared_ptr<DiyGirlActionCfg>& cfg) const {
    if (cfg->Weight <= 0 || !IsForOwnedGirls(*cfg)) return nullptr;
    const auto action = std::make_shared<Action>(Action{cfg, cfg->Animations()});
    // Such an action needs no piece; its place is drawn from the free cells when it begins.
    if (cfg->ObjIndex < 1) return action;

    // One piece is drawn for the action and kept, so all its points, and a group that shares them,
    // belong to the same piece.
    action->piece = GirlsRooms().diyTask->GetRandomObjInRoom(cfg->ObjIndex);
    const auto object = action->piece ? action->piece->Object() : nullptr;
    if (!object) return nullptr;

    const auto& path = *GirlsRooms().pathController;
    for (const std::string& name : cfg->Points) {
        const auto point = object->Child(name);
        if (!point) {
            RoomDiyTools::Error("piece", cfg->ObjIndex, "has no point", name);
            continue;
        }
        const SVector2 cell = path.GetGridIndex(point->Position());
        // A point outside the grid is left out, since no girl could walk there. The action itself
        // is dropped if no point remains.
        if (path.IsGridValid(cell)) action->points.push_back({name, cell, point->Position()});
    }
    return action->points.empty() ? nullptr : action;
}

void RoomDiyGirlController::BeginAction() {
    curStates.clear();
    thinkQuery.clear();
    for (const auto& [id, girl] : dicGirls)
        if (girl && girl->active) PutInRoom(girl);
}

// Returns the cells where the other girls are, and those to which they go.
std::vector<SVector2> RoomDiyGirlController::OthersCells(const RoomDiyGirl& girl) const {
    std::vector<SVector2> cells;
    for (const auto& [id, other] : dicGirls)
        if (other && other->active && other.Get() != &girl)
            cells.insert(cells.end(), {other->curPos(), other->destPos()});
    return cells;
}

// Returns a random cell at a distance from where the others are, or go. In a full room it is the best of some.
SVector2 RoomDiyGirlController::GetFreeGrid(const RoomDiyGirl& girl) const {
    constexpr int Draws = 20;
    constexpr int MinCells = 4;
    const std::vector<SVector2> others = OthersCells(girl);
    const auto distanceTo = [&](SVector2 cell) {
        // The distance is the larger of the two axes, to the nearest girl, and is capped at 4.
        // From (5, 5) to a girl at (7, 8) it is 3, so another cell is drawn; anything from 4 on is
        // equally good and ends the search.
        int least = MinCells;
        for (const SVector2 taken : others)
            least = std::min(least, std::max(std::abs(cell.x - taken.x), std::abs(cell.y - taken.y)));
        return least;
    };

    SVector2 best = GirlsRooms().pathController->GetRandomWalkableGrid();
    for (int i = 1; i < Draws && distanceTo(best) < MinCells; ++i) {
        const SVector2 cell = GirlsRooms().pathController->GetRandomWalkableGrid();
        if (distanceTo(cell) > distanceTo(best)) best = cell;
    }
    return best;
}

void RoomDiyGirlController::PutInRoom(const GirlPtr& girl) {
    const auto& path = *GirlsRooms().pathController;
    const SVector2 cell = GetFreeGrid(*girl);
    girl->SetActive(true);
    girl->SetPosition(cell, path.GetWorldPosByGridPos(cell));
    girl->fsmStatus = Status::Think;

    const ActionPtr first = GetRandomAction(*girl); // alone, whatever it is
    // Group 0 means alone, so even an action meant for several starts without partners here, while
    // the others may not have been placed yet. If nothing suits, the girl is asked again in
    // Update.
    if (!first || !AddAction(first, girl, /*group=*/0)) thinkQuery.push_back(girl);
}

// The points that nobody has and that she can reach.
std::vector<const RoomDiyGirlController::ActionPoint*>
RoomDiyGirlController::FreePoints(const Action& action, const RoomDiyGirl& girl) const {
    std::vector<const ActionPoint*> free;
    for (const ActionPoint& point : action.points) {
        const bool isTaken = std::ranges::any_of(curStates, [&](const ActionStatus& state) {
            // Pieces are compared and not actions, because two actions can use the same point of
            // one piece.
            return state.action->piece == action.piece && state.point == point.name;
        });
        // A path to the cell where she already is comes back empty, so without this test the
        // nearest point of all would count as out of reach.
        const bool isThere = girl.curPos() == point.cell;
        if (!isTaken && (isThere || !GirlsRooms().pathController->GetPath(girl.curPos(), point.cell).empty()))
            free.push_back(&point);
    }
    return free;
}

RoomDiyGirlController::ActionPtr RoomDiyGirlController::GetRandomAction(const RoomDiyGirl& girl) const {
    const float now = Engine::Time::Real();
    std::vector<ActionPtr> candidates;
    int total = 0;
    for (const ActionPtr& action : lstActions) {
        const DiyGirlActionCfg& cfg = *action->cfg;
        const bool isReady = !action->lastPlayTime || now - *action->lastPlayTime >= static_cast<float>(cfg.CD);
        if (!isReady || !cfg.HasGirl(girl.GirlId())) continue;
        // Without this an action could be drawn that has no room left for her, and AddAction would
        // then refuse it.
        if (action->piece && FreePoints(*action, girl).empty()) continue;
        candidates.push_back(action);
        total += cfg.Weight;
    }
    if (candidates.empty()) return nullptr;

    // With weights 3 and 1 the draw is 0 to 3: 0, 1 and 2 fall below zero at the first action, 3
    // at the second.
    int draw = Engine::Random::Int(0, total);
    for (const ActionPtr& action : candidates) {
        draw -= action->cfg->Weight;
        if (draw < 0) return action;
    }
    return candidates.back();
}

// Returns one of the piece's free points, or any cell if the action needs no piece. Groups fill the points in order.
std::optional<RoomDiyGirlController::Place>
RoomDiyGirlController::ChoosePlace(const Action& action, const RoomDiyGirl& girl, bool isInGroup) const {
    if (!action.piece) return Place{.cell = GetFreeGrid(girl)};

    const auto free = FreePoints(action, girl);
    const auto object = action.piece->Object();
    if (free.empty() || !object) return std::nullopt;

    // Free points keep the order of the configuration, and each member takes hers before the next
    // one chooses, so the first free point is the next in line.
    const ActionPoint& point = *free[isInGroup ? 0 : Engine::Random::Int(0, static_cast<int>(free.size()))];
    // The facing follows the piece: with a piece turned by 90 and a Rotate of 180 she faces 270.
    const Engine::Vec3 turn{0, static_cast<float>(action.cfg->Rotate), 0};
    return Place{point.name, point.cell, point.position, Engine::Rotation::FromAngles(object->Angles() + turn)};
}

bool RoomDiyGirlController::AddAction(const ActionPtr& action, const GirlPtr& girl, int group) {
    const std::optional<Place> place = ChoosePlace(*action, *girl, /*isInGroup=*/group != 0);
    if (!place) return false;

    // The cooldown runs from the moment of choosing, so the walk there is part of it. Each girl
    // who joins a group sets it again.
    action->lastPlayTime = Engine::Time::Real();
    // The entry is made before the walk begins, which marks the point as taken for whoever chooses
    // next.
    curStates.push_back({.girl = girl, .action = action, .point = place->point, .group = group});

    const auto& path = *GirlsRooms().pathController;
    auto points = path.GetPathRound(OthersCells(*girl), girl->curPos(), place->cell);
    if (points.empty()) points = path.GetPath(girl->curPos(), place->cell); // somebody blocks the way
    // The path ends in the middle of a grid position; the last point is moved to the exact place
    // on the piece, at floor height.
    if (place->position && !points.empty()) points.back() = {place->position->x, 0, place->position->z};
    path.DrawPathGrid(points);
    girl->animationIdx = 0;
    girl->BeginWalk(place->cell, std::move(points), place->facing);
    return true;
}

// Others who are about something alone join her, as long as there are points.
bool RoomDiyGirlController::BeginGroup(const ActionPtr& action, const GirlPtr& leader) {
    const std::size_t size = action->cfg->Points.size();
    std::vector<GirlPtr> others;
    for (const auto& [id, girl] : dicGirls)
        if (girl && girl->active && girl != leader) others.push_back(girl);
    // Checked before anybody is moved, so that a group too small for the points doesn't begin. It
    // also guarantees that the draws below find somebody left.
    if (others.size() + 1 < size || !AddAction(action, leader, ++lastGroup)) return false;

    const int group = lastGroup;
    const auto& path = *GirlsRooms().pathController;
    for (std::size_t i = 1; i < size; ++i) {
        const int drawn = Engine::Random::Int(0, static_cast<int>(others.size()));
        const GirlPtr girl = others[drawn];
        others.erase(others.begin() + drawn);
        const auto state = std::ranges::find(curStates, girl, &ActionStatus::girl);
        // Girls in another group stay there. Those without an entry are still waiting to think,
        // and would end up with two actions if they were taken here. The place of a girl who is
        // passed over stays empty.
        if (state == curStates.end() || state->group != 0) continue;

        curStates.erase(state);
        // Stops her where she stands and makes that her present cell, since the new path is sought
        // from curPos, which during a walk is still the cell she started from.
        girl->SetPosition(path.GetGridIndex(girl->Object()->Position()), girl->Object()->Position());
        if (!AddAction(action, girl, group)) thinkQuery.push_back(girl);
    }
    return true;
}

bool RoomDiyGirlController::Think(const GirlPtr& girl) {
    const ActionPtr action = GetRandomAction(*girl);
    if (!action) return false;

    // A TriggerType of 0 is an action for one girl; any other value calls for a group.
    return action->cfg->TriggerType == 0 ? AddAction(action, girl, /*group=*/0) : BeginGroup(action, girl);
}

bool RoomDiyGirlController::IsGroupWaiting(int group) const {
    return std::ranges::all_of(curStates, [&](const ActionStatus& state) {
        return state.group != group || state.girl->fsmStatus == Status::Wait;
    });
}

// Girls who walk step round each other, and round those who stand.
void RoomDiyGirlController::GiveWay() const {
    constexpr float Distance = 0.5f;
    constexpr float Sideways = 0.5f; // else two who meet would only stop each other
    std::vector<GirlPtr> girls;
    for (const auto& [id, girl] : dicGirls)
        if (girl && girl->active) girls.push_back(girl);
    // All come back a little before the pushing starts, so a sidestep fades once nobody is near,
    // and whoever is still too close is pushed again below.
    for (const GirlPtr& girl : girls) girl->StepBack();

    for (auto girl = girls.begin(); girl != girls.end(); ++girl) {
        for (auto other = std::next(girl); other != girls.end(); ++other) {
            const float girlsShare = (*girl)->fsmStatus == Status::Walk ? 1 : 0;
            const float othersShare = (*other)->fsmStatus == Status::Walk ? 1 : 0;
            const Engine::Vec3 between = (*girl)->Object()->Position() - (*other)->Object()->Position();
            const float missing = Distance - between.Length();
            // If neither walks, they are left as near as they are, since two points of one piece
            // may lie close together.
            if (missing <= 0 || girlsShare + othersShare == 0) continue;

            // Two girls at the very same place have no direction between them, so one is chosen.
            const Engine::Vec3 apart = between == Engine::Vec3() ? Engine::Vec3::Right : between.Normalized();
            const Engine::Vec3 round = apart + Cross(Engine::Vec3::Up, apart) * Sideways;
            // If both walk 0.3 apart, 0.2 is missing and each moves 0.1 away and 0.05 sideways, to
            // opposite sides. If one stands, the other takes the whole 0.2.
            const Engine::Vec3 step = round * (missing / (girlsShare + othersShare));
            (*girl)->StepAside(step * girlsShare);
            (*other)->StepAside(step * -othersShare);
        }
    }
}

void RoomDiyGirlController::Update() {
    // Comes first because the loops below use the girls without asking whether they still exist.
    std::erase_if(curStates, [](const ActionStatus& state) { return !state.girl; });
    std::erase_if(thinkQuery, [](const GirlPtr& girl) { return !girl; });

    // Settled for all groups before anybody is stepped. The first member to begin is no longer
    // waiting, so a test made girl by girl would hold back the rest of her group.
    std::vector<int> ready; // groups that can begin
    for (const ActionStatus& state : curStates)
        if (state.group == 0 || IsGroupWaiting(state.group)) ready.push_back(state.group);

    // Entries can't be erased while the loop runs over them, so the girls who have finished are
    // gathered and moved to thinkQuery afterwards.
    std::vector<GirlPtr> done;
    for (ActionStatus& state : curStates) {
        const bool mustWait = state.girl->fsmStatus == Status::Wait && std::ranges::count(ready, state.group) == 0;
        if (mustWait)
            state.girl->PlayAnimation("stand", 1);
        else if (!Step(state))
            done.push_back(state.girl);
    }
    for (const GirlPtr& girl : done) {
        std::erase_if(curStates, [&](const ActionStatus& state) { return state.girl == girl; });
        girl->fsmStatus = Status::Think;
        thinkQuery.push_back(girl);
    }
    // The queue is emptied before the loop, because Think can add girls to it by way of
    // BeginGroup. They and those who found nothing are asked again in the next frame.
    for (const GirlPtr& girl : std::exchange(thinkQuery, {}))
        if (!Think(girl)) thinkQuery.push_back(girl);
    GiveWay();
}

// An action with two animations goes from Wait to PreAnimation, PlayAnimation 0 and 1, and
// PostAnimation; then this returns false and the action is over.
bool RoomDiyGirlController::Step(ActionStatus& state) {
    const Status now = state.girl->fsmStatus;
    if (now == Status::Think || now == Status::Walk) return true;
    if (now == Status::Wait) {
        PlayState(state, Status::PreAnimation, 0);
        return true;
    }
    // An empty name counts as not playing, so a step without an animation is passed over in the
    // next frame.
    if (state.girl->IsPlayingAnimation(state.curAnimation)) return true;
    if (now == Status::PostAnimation) return false;

    const int next = now == Status::PreAnimation ? 0 : state.girl->animationIdx + 1;
    const bool hasNext = next < static_cast<int>(state.action->animations.size());
    PlayState(state, hasNext ? Status::PlayAnimation : Status::PostAnimation, next);
    return true;
}

void RoomDiyGirlController::PlayState(ActionStatus& state, Status fsm, int index) const {
    const DiyGirlActionCfg& cfg = *state.action->cfg;
    // The index is used just for the middle part; for PostAnimation it is already one past the
    // last animation.
    const DiyActionAnimator animation = fsm == Status::PreAnimation    ? DiyActionAnimator{cfg.PreAnimation}
                                        : fsm == Status::PostAnimation ? DiyActionAnimator{cfg.PostAnimation}
                                                                       : state.action->animations[index];
    state.curAnimation = animation.name;
    state.girl->fsmStatus = fsm;
    state.girl->animationIdx = index;
    if (!animation.name.empty()) state.girl->PlayAnimation(animation.name, animation.loops);
}
} // namespace Game
