/*
 * Attaches pooled widgets to actors and decides which type an actor shows. The public Attach
 * functions end in the private Attach, which checks the visit, the training, the settings row, the
 * pool and the rank before it replaces what hangs there. huds holds an actor's widgets and
 * guidResType the type that newcomers are ranked against, so the two have to change together.
 * Deattach forgets a widget at once, but its object returns to the pool only after it has been
 * hidden. Attached doesn't mean visible: UpdateShown switches the objects by GetIsObjShowHud.
 * AddHUDType must have made a kind's pool before Attach can use it.
 */
#include "features/cafe/view/NCafeHUDController.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/ai/NCafeAiChar.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/assets/Pool.h"
#include "game/config/records/Cafe.h"
#include "game/config/settings/Localization.h"

using namespace Engine;

namespace Game {
template <class Reader>
void NCafeHUDController::DescribeMembers(Reader& d) {
    d.Constant("Prifix", Prifix);
    d.Constant("TextType", TextType);
    // Scripts change it through SetGlobalShow, which also refreshes the widgets; a plain write
    // would leave them as they are.
    d.Member("bGlobalShow", &NCafeHUDController::bGlobalShow, ReadOnly);
    MEMBERS(NCafeHUDController, AddHUDType, AttachIcon, AttachEventIcon, AttachGirlEvent, AttachVigor, AttachText,
            AttachProgress, Deattach, OnCharacterRemoved, OnCharacterVisibleChanged, SetGlobalShow, GetIsObjShowHud,
            HasHudType, CanShow)
}

REGISTER(NCafeHUDController, NCafeHUDController::ResType)

namespace {
constexpr std::string_view TrainType = "GirlTrain"; // the only one that a training girl shows
constexpr std::string_view RandomType = "Random";   // it stays until it is taken off, and keeps all others away

bool IsTraining(const Ref<NCafeAiObject>& actor) {
    const auto girl = actor.As<NCafeGirl>();
    return girl && NCafeManager::Utils->IsGirlTraining(girl->OwnerId(), girl->Id);
}
} // namespace

void NCafeHUDController::OnEnter() { OnLeave(); }

// Both maps go together: a type left in guidResType would still outrank new widgets after its own
// had been forgotten.
void NCafeHUDController::OnLeave() {
    huds.clear();
    guidResType.clear();
}

// The type here is a ResType such as "EventIcon", since Attach looks the pool up by that column.
// The first object registered for a name stays; later ones are ignored.
void NCafeHUDController::AddHUDType(const std::string& type, const Ref<SceneObject>& obj) {
    if (obj && !Pool::Get(type)) Pool::Create(type, obj);
}

NCafeHUDController::Widget NCafeHUDController::AttachIcon(Guid guid, const std::string& type) {
    return Attach<NCafeHUDIcon>(guid, type, {});
}

NCafeHUDController::Widget NCafeHUDController::AttachEventIcon(Guid guid, const std::string& type) {
    return Attach<NCafeHUDEventIcon>(guid, type, {});
}

NCafeHUDController::Widget NCafeHUDController::AttachGirlEvent(Guid guid, const std::string& type) {
    return Attach<NCafeHUDGirlEvent>(guid, type, {});
}

NCafeHUDController::Widget NCafeHUDController::AttachVigor(Guid guid, const std::string& type) {
    return Attach<NCafeHUDVigor>(guid, type, {});
}

NCafeHUDController::Widget NCafeHUDController::AttachText(Guid guid, const std::string& type, const Arguments& args) {
    return Attach<NCafeHUDText>(guid, type, args);
}

NCafeHUDController::Widget NCafeHUDController::AttachProgress(Guid guid, const std::string& type) {
    return Attach<NCafeHUDProgress>(guid, type, {});
}

// The enum's number is the rank, so GirlEvent (12) beats EventIcon (11), while Text and Icon tie
// at 1. An unknown name gets 0 and loses to them all.
int NCafeHUDController::PriorityOf(const NCafeHUDTemplate& row) {
    if (const auto kind = Text::Try<ResType>(row.ResType)) return static_cast<int>(*kind);
    Logger::Error("NCafe: HUD type {0} has the unknown ResType {1}.", row.Type, row.ResType);
    return 0;
}

// A row of ResType Text ignores its Content and the arguments: its Type "Hello" would be looked up
// as "ncafeTalk.Hello". Other rows fill their Content with the arguments, and show it unfilled if
// one is lacking.
std::string NCafeHUDController::ContentOf(const NCafeHUDTemplate& row, const Arguments& args) {
    if (row.ResType == TextType) return Localization::Get(std::string(Prifix) + row.Type);
    if (args.empty()) return row.Content;

    std::vector<Text::Argument> values(args.begin(), args.end());
    if (const auto content = Text::TryFormatList(row.Content, values)) return *content;
    Logger::Error("NCafe: HUD type {0} has a place without an argument: {1}", row.Type, row.Content);
    return row.Content;
}

// On equal rank another type replaces the current one, but the same type is refused, so repeated
// calls don't restart a widget. With Train (13) showing, EventIcon (11) is refused. A current type
// whose row is gone also blocks the newcomer.
bool NCafeHUDController::IsOutranked(Guid guid, const std::string& type, const NCafeHUDTemplate& row) const {
    const std::string* current = guidResType.Find(guid);
    if (!current) return false;
    const auto currentRow = NCafeManager::Settings->HUDItem(*current);
    if (!currentRow) return true;
    const int priority = PriorityOf(row);
    const int currentPriority = PriorityOf(*currentRow);
    return priority < currentPriority || (priority == currentPriority && type == *current);
}

NCafeHUDController::Widget NCafeHUDController::Attach(Guid guid, const std::string& type, const Arguments& args,
                                                      const Type& widgetClass) {
    if (!CanShow(guid)) return {};
    if (type != TrainType && IsTraining(NCafeManager::Ai->GetObject(guid))) return {};
    const auto row = NCafeManager::Settings->HUDItem(type); // which logs a missing one
    if (!row) return {};
    const auto pool = Pool::Get(row->ResType);
    if (!pool) {
        Logger::Error("NCafe: HUD cannot find type {0}", type);
        return {};
    }
    // The refused call still brings the visibility of the widgets already there up to date.
    if (IsOutranked(guid, type, *row)) {
        UpdateShown(guid);
        return {};
    }

    // Spawned before anything is taken off, so that a prefab without the right component leaves
    // the actor's present widget alone.
    const auto object = pool->Spawn(type);
    const Widget widget = object ? object->Get(widgetClass).As<NCafeHUDBase>() : Widget();
    if (!widget) {
        if (object) pool->Free(object);
        Logger::Error("NCafe: {0} must have {1} component.", type, widgetClass.Name());
        return {};
    }

    // Loops over a copy, because Deattach erases from the same vector.
    for (const ItemInfo& info : std::vector(huds[guid])) {
        if (info.type != RandomType) Deattach(guid, info.type);
    }
    // Random has survived the loop, so it wins even against a type of higher rank that passed
    // IsOutranked. The new object goes back unused.
    if (!huds[guid].empty()) {
        guidResType[guid] = RandomType;
        pool->Free(object);
        return {};
    }
    guidResType[guid] = type; // Deattach forgets it

    widget->SetFollower(guid, row->Offset);
    widget->SetContent(ContentOf(*row, args));
    widget->SetType(row->Type);
    // Undoes the disabling in Release, as the object may have been used before.
    widget->SetEnabled(true);
    // A widget that may not be seen now is still recorded and returned; UpdateShown can switch it
    // on later.
    object->SetActive(GetIsObjShowHud(guid));
    huds[guid].push_back({type, widget});
    return widget;
}

void NCafeHUDController::Deattach(Guid guid, const std::string& type) {
    const auto row = NCafeManager::Settings->HUDItem(type); // which logs a missing one
    if (!row) return;
    // Only the type being taken off is forgotten; the mark of another type has to stay.
    if (guidResType.Get(guid) == type) guidResType.erase(guid);

    auto* widgets = huds.Find(guid);
    if (!widgets) return;
    const auto info = std::ranges::find(*widgets, type, &ItemInfo::type);
    if (info == widgets->end()) return;
    // Copied first, since the erase invalidates info. The callback holds its own widget and kind,
    // so it doesn't depend on the maps when hiding ends.
    const Widget widget = info->widget;
    widgets->erase(info);
    if (widget) widget->HideHud([widget, kind = row->ResType] { Release(widget, kind); });
}

void NCafeHUDController::Release(const Widget& widget, const std::string& resType) {
    if (!widget) return;
    widget->SetFollower(0, {});
    widget->SetEnabled(false);
    if (const auto pool = Pool::Get(resType)) pool->Free(widget->Object());
}

// The erases at the end also drop what Deattach leaves behind when a type has no row.
void NCafeHUDController::OnCharacterRemoved(Guid guid) {
    for (const ItemInfo& info : std::vector(huds.Get(guid))) Deattach(guid, info.type);
    huds.erase(guid);
    guidResType.erase(guid);
}

void NCafeHUDController::UpdateShown(Guid guid) const {
    const auto* widgets = huds.Find(guid);
    if (!widgets || widgets->empty()) return;
    const bool isShown = GetIsObjShowHud(guid);
    for (const ItemInfo& info : *widgets)
        if (info.widget) NCafeHUDProgress::SetShow(info.widget->Object(), isShown);
}

void NCafeHUDController::OnCharacterVisibleChanged(Guid guid) { UpdateShown(guid); }

void NCafeHUDController::SetGlobalShow(bool show) {
    bGlobalShow = show;
    for (const auto& [guid, widgets] : huds) UpdateShown(guid);
}

// A training girl counts as being outdoors, whatever her own area says. Any other character must
// be in the area on view, and actors that aren't an NCafeAiChar get false.
bool NCafeHUDController::GetIsObjShowHud(Guid guid) const {
    const auto actor = NCafeManager::Ai->GetObject(guid).As<NCafeAiChar>();
    const auto& utils = NCafeManager::Utils;
    if (!actor || !bGlobalShow || utils->IsEditorMode() || utils->IsYulanMode()) return false;
    const NCafeAreaType shown = NCafeManager::Scene->Area();
    if (IsTraining(actor)) return shown == NCafeAreaType::Outdoor;
    return utils->IsObjectHUDShow(guid) && actor->Area() == shown;
}

bool NCafeHUDController::HasHudType(Guid guid, const std::string& type) const {
    const auto* widgets = huds.Find(guid);
    return widgets && std::ranges::any_of(*widgets, [&](const ItemInfo& info) { return info.type == type; });
}

// At home every guid passes, even one without an actor; on a visit a missing actor gives false.
bool NCafeHUDController::CanShow(Guid guid) const {
    const auto& data = NCafeManager::Data;
    if (data->IsInSelfCafe()) return true;
    const auto actor = NCafeManager::Ai->GetObject(guid);
    const auto girl = actor.As<NCafeGirl>();
    return girl ? girl->OwnerId() == data->RoleId() : actor && actor->Type() == NCafeAIType::Boss;
}
} // namespace Game
