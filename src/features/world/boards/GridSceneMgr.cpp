/*
 * Builds the cells of a checkerboard, makes its two girls and puts items on cells or takes them
 * away. Started fills GridArr and loads the item table, so it has to run before InitGirlInfo can
 * work. Init replaces both girls with their fight data and marks, then hands control to team 1.
 * The static methods reach the board through Ins, which Enabled sets and Disabled clears, and
 * cells are looked up through CellAt, which does the bounds check.
 */
#include "features/world/boards/GridSceneMgr.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/CharacterCard.h"

namespace Game {
using namespace Engine;
using SceneCell = GridSceneMgr::Cell;
using Girl = GridSceneMgr::Girl;
using ObjectPtr = GridSceneMgr::ObjectPtr;

template <class Reader>
void GridSceneMgr::DescribeMembers(Reader& d) {
    using Self = GridSceneMgr;
    d.Member("GridArr", &Self::GridArr, ReadOnly, NotSaved);
    MEMBERS(Self, Ins, GridX, GridY, IsTest, CurrTeamId, CurrPlayerController, playerController1, playerController2,
            MoveDir1, MoveDir2, member1, member2, Team1Pos, Team2Pos, IsInMove, movePath, nowMoveId, SelectedEff,
            TargetEff, PathLine, lineRender, HasLine)
    d.Member("team1", &Self::team1, NotSaved);
    d.Member("team2", &Self::team2, NotSaved);
    d.Member("data1", &Self::data1, NotSaved);
    d.Member("data2", &Self::data2, NotSaved);
    d.Member("moveEndCall", &Self::moveEndCall, NotSaved);
    MEMBERS(Self, Init, InitGirlInfo, SetCardData, CreateOneGridInfo, UpdateGirlPos, UpdateItemInfo, SetCurrTeam,
            UpdateCurrControl, ClickPos, GetPlayerInput, CheckCanAndMoveTo, GoToItem, CheckHasPath, CheckPath,
            TouchItem, ChangeGirlPos, CheckHasUI, DoBeginMove, BeginMove, UpdateMove, CheckIsInMove, Clear,
            CreateLineMesh)
}

REGISTER(GridSceneMgr, GridSceneMgr::GridItemType)
REGISTER_AS(GridSceneInfo, "Game.GridSceneMgr.GridInfo")

namespace {
constexpr int FirstFormation = 4201;
constexpr int SecondFormation = 4202;
constexpr int GroupsOfFormation = 3;
constexpr int NoItemChange = 999;
constexpr float GirlScale = 1.5f;
constexpr float PickEffectSeconds = 2;

// Returns the formation's first group with a girl, or null.
GridSceneMgr::Group GroupOf(int formation) {
    const auto solution = EquipManager::GetEquipSolution(formation);
    for (int slot = 0; solution && slot < GroupsOfFormation; ++slot)
        if (const auto group = solution->GetGroup(slot); group && group->MainCharacterCard) return group;
    return nullptr;
}

ObjectPtr NewMark(std::string_view path) {
    const auto mark = Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    return mark ? Scene::Copy(mark) : nullptr;
}

void DestroyAndForget(ObjectPtr& object) {
    if (object) Scene::Destroy(object);
    object = nullptr;
}
} // namespace

// Its life

void GridSceneMgr::Enabled() { Ins = this; }

// GridCount has to be set before this runs: it fixes how many cells GridArr gets, and a later
// change adds none.
void GridSceneMgr::Started() {
    const Vec2 size = CellSize();
    GridX = size.x;
    GridY = size.y;
    GridArr.clear();
    for (int x = 0; x < GridCount.x; ++x) {
        auto& column = GridArr.emplace_back();
        for (int y = 0; y < GridCount.y; ++y) {
            const Cell cell = CreateOneGridInfo();
            cell->coordinate = {x, y};
            cell->pos = CellCentre(cell->coordinate);
            column.push_back(cell);
        }
    }

    prefabInfoList =
        CsvFile::Load<int, GridSceneMgrItemPrefabInfo>("Activities/RemakeActivity/ItemPrefabPath.txt", "Id", 2);
    // A row whose prefab doesn't load stays in prefabInfoList but gets no entry here; PlaceItem
    // then puts no object on the cell.
    for (const auto& [id, row] : prefabInfoList)
        if (const auto item = Assets::Load<SceneObject>(row->PrefabPath, Assets::Way::Temp10))
            prefabTmpList.try_emplace(id, item);
    IsInMove = false;
}

// UpdateMove comes before the directions are passed on, so a move that ends in this frame also
// stops its girl in this frame.
void GridSceneMgr::Frame() {
    GetPlayerInput();
    UpdateMove();
    if (playerController1) playerController1->SetMoveDirection(MoveDir1);
    if (playerController2) playerController2->SetMoveDirection(MoveDir2);
    UpdateMarks();
    if (IsTest) CheckHasPath({0, 0}, {7, 7});
}

void GridSceneMgr::Disabled() {
    DamageCompentList::Instance().Clear();
    // Another board may have been enabled meanwhile and must keep its place in Ins.
    if (Ins == this) Ins = nullptr;
}

// The girls

void GridSceneMgr::InitGirlInfo(const Cell& cell1, const Cell& cell2) {
    if (!Ins || Ins->GridArr.empty()) return;
    Ins->Init(GroupOf(FirstFormation), GroupOf(SecondFormation));
    // Read after Init, which on success has just put the teams on (0, 0) and (1, 0); without given
    // cells the girls stay there.
    UpdateGirlPos(cell1 ? cell1->coordinate : Ins->Team1Pos, cell2 ? cell2->coordinate : Ins->Team2Pos);
}

// If fight data is missing, the old girls are already gone and no new ones come: the board then
// has no current girl, and DoBeginMove does nothing.
void GridSceneMgr::Init(const Group& group1, const Group& group2) {
    RemoveGirls();
    data1 = std::make_shared<PlayerFightingData>();
    data2 = std::make_shared<PlayerFightingData>();
    if (!SetCardData(data1, group1) || !SetCardData(data2, group2)) {
        Logger::Error("The checkerboard needs a girl with a weapon in each of its two formations.");
        return;
    }

    SelectedEff = NewMark("Particle/other/scene/e_checkerboard_001.prefab");
    TargetEff = NewMark("Particle/other/scene/e_checkerboard_002.prefab");
    if (!PathLine) PathLine = Scene::Find("Line");
    // CreateLineMesh takes its vertices from scene positions, so the object that holds them has to
    // lie at the origin.
    if (PathLine) PathLine->SetPosition({});

    AssetCache::Init();
    team1 = std::make_shared<TeamFighting>();
    team2 = std::make_shared<TeamFighting>();
    Team1Pos = {0, 0};
    Team2Pos = {1, 0};
    playerController1 = NewGirl("team1", data1, team1, Team1Pos);
    playerController2 = NewGirl("team2", data2, team2, Team2Pos);
    if (playerController1) member1 = playerController1->Object()->Get<TeamMember>();
    if (playerController2) member2 = playerController2->Object()->Get<TeamMember>();
    // Comes last, as UpdateCurrControl needs both controllers to switch one mover on and the other
    // off.
    SetCurrTeam(1);
}

// Also drops the running move with its path and callback. Otherwise UpdateMove would lead the next
// girl along the old path, and the script could hear of an arrival that belongs to a girl who is
// gone.
void GridSceneMgr::RemoveGirls() {
    for (Girl* girl : {&playerController1, &playerController2}) {
        if (*girl) Scene::Destroy((*girl)->Object());
        *girl = nullptr;
    }
    CurrPlayerController = nullptr;
    DestroyAndForget(SelectedEff);
    DestroyAndForget(TargetEff);
    IsInMove = false;
    movePath.clear();
    moveEndCall = {};
    MoveDir1 = MoveDir2 = {};
}

// Fills the object that data points to, so the pointer kept by Init stays the same. Returns false,
// with data unchanged, when data is null or the group yields no basic fight data.
bool GridSceneMgr::SetCardData(const FightData& data, const Group& group) {
    const FightData basic =
        data ? SingleFighting::BasicFightData(group, /*index=*/1, /*captainCard=*/nullptr) : nullptr;
    if (basic) *data = *basic;
    return basic != nullptr;
}

// Null if the prefab doesn't load, which Init checks for. The prefab has to carry a
// SchoolPlayerController with a character controller.
Girl GridSceneMgr::NewGirl(const std::string& name, const FightData& data, const std::shared_ptr<TeamFighting>& team,
                           Int2 cell) {
    const auto body = Assets::Load<SceneObject>("Player/Player.prefab", Assets::Way::Temp10);
    if (!body) return nullptr;

    const ObjectPtr girl = Scene::Copy(body);
    girl->SetName(name);
    girl->SetLocalScale(Vec3::One * GirlScale);
    girl->SetPosition(CellCentre(cell));
    girl->SetRotation(Rotation::Identity);
    girl->Add<TeamMember>()->Init(team, data, /*footing=*/nullptr);

    const Girl controller = girl->Get<SchoolPlayerController>();
    controller->characterController()->SetTrigger(false);
    controller->InitComplete = true;
    return controller;
}

// A team's cell changes even without a girl. A target off the board leaves that team as it was,
// while the other is still placed.
void GridSceneMgr::UpdateGirlPos(Int2 cell1, Int2 cell2) {
    if (!Ins) return;
    const auto place = [](const Girl& girl, Int2& from, Int2 to) {
        const Cell cell = Ins->CellAt(to);
        if (!cell) return;
        if (girl && from != to) girl->Object()->SetPosition(cell->pos);
        from = to;
    };
    place(Ins->playerController1, Ins->Team1Pos, cell1);
    place(Ins->playerController2, Ins->Team2Pos, cell2);
}

// An id other than 1 or 2 keeps the current team but still refreshes control. During a move the
// call is ignored, because TeamPos, MoveDir and the arrival callback go by CurrTeamId and would
// switch to the other girl halfway.
void GridSceneMgr::SetCurrTeam(int teamId) {
    if (!Ins || Ins->IsInMove) return;
    if (teamId == 1 || teamId == 2) Ins->CurrTeamId = teamId;
    Ins->UpdateCurrControl();
}

void GridSceneMgr::UpdateCurrControl() {
    if (!playerController1 || !playerController2) {
        Logger::Error("playerController为空");
        return;
    }
    const auto& mover1 = playerController1->characterController();
    const auto& mover2 = playerController2->characterController();
    if (!mover1 || !mover2) {
        Logger::Error("characterController为空");
        return;
    }
    CurrPlayerController = CurrTeamId == 1 ? playerController1 : playerController2;
    mover1->SetEnabled(CurrTeamId == 1);
    mover2->SetEnabled(CurrTeamId == 2);
}

// Items

SceneCell GridSceneMgr::CreateOneGridInfo() { return std::make_shared<GridSceneInfo>(); }

// Measures GridArr and not GridCount, which can be changed from outside after the cells were made.
// The test of x has to come before GridArr[cell.x] is read.
SceneCell GridSceneMgr::CellAt(Int2 cell) const {
    const bool isThere =
        cell.x >= 0 && cell.x < std::ssize(GridArr) && cell.y >= 0 && cell.y < std::ssize(GridArr[cell.x]);
    return isThere ? GridArr[cell.x][cell.y] : nullptr;
}

void GridSceneMgr::UpdateItemInfo(int x, int y, int itemId) {
    const Cell cell = Ins ? Ins->CellAt({x, y}) : nullptr;
    if (!cell || itemId == NoItemChange) return;
    if (cell->itemId == 0)
        Ins->PlaceItem(cell, itemId);
    else if (itemId == 0)
        Ins->TakeItem(cell);
    // Stored last, because TakeItem looks up the pick-up effect by the old id still in the cell.
    cell->itemId = itemId;
}

void GridSceneMgr::PlaceItem(const Cell& cell, int itemId) {
    const auto row = prefabInfoList.Get(itemId);
    const ObjectPtr item = prefabTmpList.Get(itemId);
    if (!row || !item) return;
    cell->obj = Scene::Copy(item);
    cell->obj->SetForward(-Vec3::Forward);
    cell->obj->SetLocalScale(Vec3::One * (row->Scale > 0 ? row->Scale : 1));
    cell->obj->SetPosition(cell->pos);
    for (const auto& collider : cell->obj->AllBelow<Collider>()) collider->SetTrigger(true); // the girls walk there
    cell->IsCanMove = row->IsCanMove;
}

// PlaceItem changes IsCanMove only together with making an object, so a cell without one has
// nothing to undo.
void GridSceneMgr::TakeItem(const Cell& cell) {
    if (!cell->obj) return;
    const auto row = prefabInfoList.Get(cell->itemId);
    if (row && !row->PickEff.empty() && CurrPlayerController)
        CurrPlayerController->ShowShortEff(row->PickEff, {}, 1, {}, {}, {}, PickEffectSeconds);
    DestroyAndForget(cell->obj);
    cell->IsCanMove = true;
}
} // namespace Game
