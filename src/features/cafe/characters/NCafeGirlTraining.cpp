// What a girl trains on, and her darts.
#include "core/Logger.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "features/cafe/ai/NCafeProp.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/train/TrainControllers.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/assets/Pool.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
REGISTER(NCafeItemDarts)

using Manager = NCafeManager;

namespace {
// One pool serves all girls, and the same name is the key for spawning from it.
constexpr const char* DartPoolName = "DartPool";
constexpr float FlightSeconds = 0.25f;
constexpr float DartScatter = 0.35f; // metres around the board's middle

constexpr int BallGame = 1; // a kind of training
constexpr std::uint32_t BallGameOutDoor = 1000;

// Pos packs two numbers into one: 23 is kind 2 at place 3.
int KindOf(const NCafeTrainInfo& training) { return training.Pos / 10; }

int PlaceOf(const NCafeTrainInfo& training) { return training.Pos % 10; }
} // namespace

void NCafeGirl::UpdateTrainInfo(int pos, std::uint64_t endtime, std::uint64_t totaltime) {
    // The record is replaced as a whole, and before RefreshModel, which reads the kind of training
    // from it.
    TrainInfo = std::make_shared<NCafeTrainInfo>(NCafeTrainInfo{Id, pos, endtime, totaltime});
    RefreshModel();
}

// Returns -1, with an error, if there is none.
int NCafeGirl::TrainingModel() const {
    const auto outDoor = Manager::Data->GetOutDoorItem();
    if (!outDoor) {
        Logger::Error("[NCafeGirl.RefreshModel] 当前场景中无外景");
        return -1;
    }
    const int kind = KindOf(*TrainInfo);
    const auto row = Manager::Settings->GetNCafeOutdoorItem(static_cast<int>(outDoor->Id()), kind);
    if (!row) {
        Logger::Error("[NCafeGirl.RefreshModel] 当前外景找不到对应的特训信息，outDoorId={0}, trainType={1}",
                      outDoor->Id(), kind);
        return -1;
    }
    // A row without a model of its own leaves her in her own outfit. That may be 0, which
    // RefreshModel accepts and Init then treats as a plain suit, not as a training body.
    return row->modelId < 1 ? ModelId() : row->specialModel.Get(Id, row->modelId);
}

// Returns the scene outside; null, if she doesn't train or there is none.
std::shared_ptr<NCafeItem> NCafeGirl::OutDoorOfTraining() const {
    if (TrainInfo) return Manager::Data->GetOutDoorItem();
    Logger::Error("NCafe: cannot get train information.");
    return nullptr;
}

std::shared_ptr<NCafeItem> NCafeGirl::GetTrainItem() const {
    const auto outDoor = OutDoorOfTraining();
    const auto& types = Manager::Settings->TrainItems();
    const int kind = TrainInfo ? KindOf(*TrainInfo) : 0;
    // Kinds count from 1 and the list from 0, so kind 3 reads types[2]. Kind 0, from a Pos below
    // 10 or from missing information, is refused here before it could index in front of the list.
    if (!outDoor || kind < 1 || kind > static_cast<int>(types.size())) return nullptr;

    const int type = types[static_cast<std::size_t>(kind - 1)];
    const int id = Manager::Settings->GetNCafeOutdoorItems(static_cast<int>(outDoor->Id()), kind);
    for (const auto& item : Manager::Data->GetItemsByType(type))
        if (static_cast<int>(item->Id()) == id) return item;
    Logger::Error("[GetTrainItem] 找不到匹配的物体，id={0}, type={1}", id, type);
    return nullptr;
}

Ref<TrainBaseController> NCafeGirl::GetTrainController() const {
    // TrainInfo is tested first because a girl who doesn't train is normal here, while
    // GetTrainItem would log an error for her.
    const auto item = TrainInfo ? GetTrainItem() : nullptr;
    if (!Manager::Utils->IsInSceneAndActive(item)) return {};
    return item->Pool->Obj->Get<TrainBaseController>();
}

Ref<TrainJiPPController> NCafeGirl::TryGetJipp() const { return GetTrainController().As<TrainJiPPController>(); }

NCafeGirl::Node NCafeGirl::GetTrainStartPoint() const {
    const auto outDoor = OutDoorOfTraining();
    if (!outDoor) return {};
    const int kind = KindOf(*TrainInfo);
    const int place = PlaceOf(*TrainInfo);
    // In this one scene the game's controller assigns the places. Elsewhere the place is a named
    // point on the training item: Pos 23 looks up the item of kind 2 and its point "girl_3".
    if (kind == BallGame && outDoor->Id() == BallGameOutDoor) {
        const auto game = TryGetJipp();
        return game ? game->GetGirlPosTran(const_cast<NCafeGirl*>(this)) : Node();
    }

    const int id = Manager::Settings->GetNCafeOutdoorItems(static_cast<int>(outDoor->Id()), kind);
    const auto items = Manager::Data->GetItemByTemplate(static_cast<std::uint32_t>(id), /*onlyOne=*/true);
    if (!items.empty()) return Manager::Utils->GetItemPoint(items.front()->Guid, Text::Format("girl_{0}", place));
    Logger::Error("[GetTrainStartPoint] 找不到特训挂点，id={0}, pos={1}", id, place);
    return {};
}

void NCafeGirl::DartsInit(const std::string& data) {
    const auto parts = Text::Split(data, ",");
    // The text holds a bone and a resource with a comma between them. A bone is looked for only if
    // both parts are there, so parts[1] can be read once it is found.
    const Node bone = parts.size() >= 2 ? Utils::SearchHierarchyForBone(Object(), parts[0]) : Node();
    if (!bone) return;
    const NCafeProp prop = NCafeProp::Load(parts[1]);
    auto pool = Pool::Get(DartPoolName);
    // The pool is made on first use, from the first prop that has a prefab; later calls spawn from
    // the pool that exists.
    if (!pool && prop.prefab) pool = Pool::Create(DartPoolName, prop.Create(Manager::Pool->Root()));
    const Node dart = pool ? pool->Spawn(DartPoolName) : Node();
    if (!dart) return;

    prop.PutBelow(dart, bone);
    // Darts keeps it until DartsTake, while HandDarts only marks the one to throw next.
    Darts.push_back(dart);
    HandDarts = dart;
    // A new dart has to match a girl who is hidden at the moment, or it would float in view
    // without her.
    Utils::ChangeAllMeshVisibility(Object(), Manager::Character->IsShow(this));
}

void NCafeGirl::DartsThrow() {
    // Emptying the hand first makes a second throw without a new DartsInit do nothing. The dart
    // stays in Darts, so DartsTake still finds it even if the throw fails further down.
    const Node dart = std::exchange(HandDarts, nullptr);
    if (!dart) return;
    // Keeping the world place lets the flight begin at her hand; the turn and scale that came from
    // the bone are then reset.
    dart->SetParent(Manager::Pool->Root(), Keep::World);
    dart->SetRotation(Engine::Rotation::Identity);
    dart->SetLocalScale(Vec3::One);

    const Node start = GetTrainStartPoint();
    const Node board = start ? start->Child("DratBar") : Node();
    if (!board) {
        Logger::Error("NCafe: cannot get bar position.");
        return;
    }
    const auto flight = dart->Get<NCafeItemDarts>();
    if (!flight) {
        Logger::Error("Ncafe:飞镖物件上缺少组件NCafeItemDarts");
        return;
    }
    // The goal has to be set before StarMove, which adds its scatter to it.
    flight->Targetos = board->Position();
    flight->StarMove(FlightSeconds);
}

void NCafeGirl::DartsTake() {
    if (const auto pool = Pool::Get(DartPoolName))
        for (const Node& dart : Darts)
            if (dart) pool->Free(dart);
    // The list is cleared even if the pool is gone, so a second call frees nothing twice.
    Darts.clear();
    HandDarts = nullptr;
}

void NCafeItemDarts::StarMove(float time) {
    FlyTime = time;
    const float radius = Random::Float(0, DartScatter);
    const Vec2 point = Random::InDisc();
    // The shift is added to Targetos itself, so the goal must be set afresh before each flight.
    // With a radius of 0.2 and a point of (0.5, -0.5), the dart lands 0.1 higher and 0.1 back
    // along z.
    Targetos += Vec3(0, point.x * radius, point.y * radius); // the board faces along x
    Tween::Move(Object(), Targetos, FlyTime).Ease(Ease::OutQuad);
}
} // namespace Game
