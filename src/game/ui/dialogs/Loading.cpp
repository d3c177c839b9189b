/*
 * Covers the loading of a map with a picture, a progress bar and changing tips. Show reads the
 * picture table once, creates the screen if there is none, and lets Display choose a picture and a
 * tip for the current map. Frame then changes the tip every five seconds and refreshes the bar.
 * Hiding the screen leads to Disabled, which drops the map, releases the textures and tells Lua
 * that the screen has closed. The picture table and the path of the last picture outlast the
 * screen object.
 */
#include "game/ui/dialogs/Loading.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/bundle/Resources.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Screens.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include "game/maps/Map.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

REGISTER(Game::LoadInfo, Game::Loading)

using namespace Engine;

namespace Game {
namespace {
constexpr float TipSeconds = 5;
constexpr float UnloadDelaySeconds = 0.1f;
constexpr int LoginMapId = 1;
const std::string FallbackPicture = "BG/bg_loading02.png";
const std::string PicturePart = "PnlBG/BG";

// This picture is too narrow for all but 4:3 screens.
constexpr std::string_view NarrowPicture = "bg_loading07.png";
constexpr float NarrowPictureScale = 1.25f;

void ReleaseUnusedAssetsSoon() {
    Timer::Add(UnloadDelaySeconds, [] { Resources::UnloadUnused(); });
}

// A row without a start time has no time limit, and one without a condition needs no unlocking.
// Rows with a probability below 1 are never drawn, which keeps the weights in DrawPicture
// positive.
bool IsUnlocked(const LoadInfo& row) {
    if (row.probability < 1) return false;
    if (!row.startTime.empty() && !Utils::IsCurrTimeInRange(row.startTime, row.endTime)) return false;
    if (row.unlockCondition.empty()) return true;

    // Stays false unless Lua answers, so a failed call leaves the picture locked.
    bool isUnlocked = false;
    Log::Guard("the loading screen's unlock condition",
               [&] { isUnlocked = Lua::Call<bool>("SystemUnlock.GetIsUnlock", row.unlockCondition); });
    return isUnlocked;
}

using Tips = std::vector<const LoadingTipsEvent*>;

// The result points into `all` and is valid only as long as that list keeps its entries.
template <class Condition>
Tips TipsWhere(const std::vector<std::shared_ptr<LoadingTipsEvent>>& all, Condition condition) {
    Tips tips;
    for (const auto& tip : all)
        if (condition(*tip)) tips.push_back(tip.get());
    return tips;
}

float TotalWeight(const Tips& tips) {
    float total = 0;
    for (const LoadingTipsEvent* tip : tips) total += tip->Weight;
    return total;
}
} // namespace

void Loading::Init() {
    const CsvFile table = CsvFile::Load("Load/loadingtips.txt", /*header=*/1);
    for (int i = 0; i < table.Count(); ++i) {
        LoadInfo row{.sKey = table.Get<std::string>(i, "key"),
                     .sPath = table.Get<std::string>(i, "value"),
                     .fPathX = table.Get<float>(i, "x"),
                     .fPathY = table.Get<float>(i, "y"),
                     .unlockCondition = table.Get<std::string>(i, "unlockCondition"),
                     .probability = table.Get<int>(i, "probability"),
                     .startTime = table.Get<std::string>(i, "startTime"),
                     .endTime = table.Get<std::string>(i, "endTime")};
        // A position of (0, 0) counts as none given; one coordinate other than 0 is enough.
        row.bHave = row.fPathX != 0 || row.fPathY != 0;

        const auto isInPath = [&](const std::string& name) { return row.sPath.find(name) != std::string::npos; };
        if (row.sKey.empty() || row.sPath.empty() || std::any_of(ignoreList.begin(), ignoreList.end(), isInPath))
            continue;
        content.push_back(std::move(row));
    }
}

bool Loading::Create() {
    const Ref<SceneObject> screen = Panels::Instantiate("UI/UI_Loading.prefab");
    if (!screen) return false;

    Scene::Survive(screen);
    CanvasCamera::ShowPanel(screen);
    screen->SetActive(true);
    ins = screen->GetOrAdd<Loading>();
    ins->tipsEvents = CsvFile::Load<LoadingTipsEvent>("Load/LoadingTipsEvent.txt", /*header=*/2);
    ins->tipsTypeWeights = CsvFile::Load<LoadingTipsTypeWeight>("Load/TipsTypeWeight.txt", /*header=*/2);
    return true;
}

void Loading::Created() {
    txtTip = Panels::Part<UiText>(Object(), "PnlBG/Text");
    sldProgress = Panels::Part<Slider>(Object(), "PnlBG/Mask/SldProgress");
    imgComic = Panels::Part<RawImage>(Object(), PicturePart);
    objBgProgress = Panels::Part(Object(), "PnlBG/BgProgress");
}

void Loading::Show(const std::shared_ptr<MapInfo>& info) {
    if (RunState::IsServer()) return;
    if (!std::exchange(isInited, true)) Init();

    // Before the screen is set up, since a listener may hide or destroy it.
    if (info && info->id == LoginMapId) GlobalEvent::DispatchLuaEvent(eEventName::OnUILoadingClosed, {true});
    if (!ins && !Create()) return;

    // Display and the tip draws dereference currMap, so a call without a map gets an empty one.
    // Disabled has cleared the previous map.
    ins->currMap = info ? info : std::make_shared<MapInfo>();
    // Set up before activation, so that a reused screen doesn't appear with its old contents.
    ins->Display();
    ins->Object()->SetActive(true);
}

// A given value is set at once and again by Frame; without one, the bar stays where it is.
void Loading::SetProgress(std::optional<float> value) {
    if (!ins) return;
    ins->progress = value;
    if (value) ins->sldProgress->SetValue(*value);
}

void Loading::Hide() {
    if (!IsOpen()) return;
    ins->Object()->SetActive(false);
    ReleaseUnusedAssetsSoon();
}

void Loading::Destroy() {
    if (!ins) return;
    // `ins` is emptied before the screen is deactivated. A listener that calls Show during the
    // closing event then creates a new screen instead of reusing the one about to be destroyed.
    const Ref<SceneObject> screen = std::exchange(ins, nullptr)->Object();
    screen->SetActive(false);
    Scene::Destroy(screen);
    ReleaseUnusedAssetsSoon();
}

bool Loading::IsOpen() { return ins && ins->Object()->IsActive(); }

// Works before and after the table is read: the list filters rows that Init has yet to read, and
// the search below handles content that is already there.
void Loading::RemoveImageLoading(const std::string& name) {
    ignoreList.Add(name);
    const auto row =
        std::ranges::find_if(content, [&](const LoadInfo& one) { return one.sPath.find(name) != std::string::npos; });
    if (row != content.end()) content.erase(row);
}

void Loading::Frame() {
    if (isRefresh && Time::Real() - lastUpdateTip >= TipSeconds) RandomTxtTips();
    if (progress) sldProgress->SetValue(*progress);
}

void Loading::Disabled() {
    currMap = nullptr;
    progress.reset();
    isRefresh = false;
    UnloadAll(); // before the event, whose listeners may show the screen again
    GlobalEvent::DispatchLuaEvent(eEventName::OnUILoadingClosed, {Utils::IsContains(MapTypes, Map::type())});
}

void Loading::Display() {
    progress.reset();
    sldProgress->SetValue(0);

    // The flag holds for one display only; reading it resets it.
    const bool isPlainBlack = std::exchange(DontShowLoadingBG, false);
    isRefresh = !isPlainBlack;
    // White shows the texture in its own colours, while black without a texture gives a plain
    // surface.
    imgComic->SetColor(isPlainBlack ? Color::Black : Color::White);
    Panels::Show(sldProgress, !isPlainBlack);
    Panels::Show(objBgProgress, !isPlainBlack);
    if (isPlainBlack) {
        imgComic->SetTexture(nullptr);
        Panels::Show(txtTip, false);
        FitPicture(currMap->bg);
        return;
    }

    RandomTip();
    RandomTxtTips();
}

// The picture

void Loading::RandomTip() {
    const bool hasPicture = !content.empty() && bShowComic;
    Panels::Show(imgComic, hasPicture);
    if (!hasPicture) return;

    const LoadInfo* row = DrawPicture();
    // The map's own picture goes first, then the drawn row, then the fallback. The fallback also
    // replaces a drawn picture that fails to load, but not the map's own.
    const std::string path = currMap->useBg ? currMap->bg : row ? row->sPath : FallbackPicture;
    Ref<Texture> texture = LoadTexture2D(path);
    if (!texture && !currMap->useBg && path != FallbackPicture) texture = LoadTexture2D(FallbackPicture);
    imgComic->SetTexture(texture);
    FitPicture(path);

    const bool isFourByThree = Utils::GetScreenRateType() == EScreenType::Type4_3;
    // Comes after FitPicture, so that the row's position has the last word on 4:3 screens.
    if (isFourByThree && !currMap->useBg && row && row->bHave)
        imgComic->Rect().SetAnchoredPosition({row->fPathX, row->fPathY});
    const bool isEnlarged = !isFourByThree && path.ends_with(NarrowPicture);
    // Set for other pictures too, or the enlargement of a narrow one would remain on its
    // successor.
    imgComic->Object()->SetLocalScale(Vec3::One * (isEnlarged ? NarrowPictureScale : 1));
}

// Draws among the unlocked rows, but not the same one twice in a row. Returns null if none is unlocked.
const LoadInfo* Loading::DrawPicture() {
    std::vector<std::size_t> unlocked;
    std::vector<int> weights;
    for (std::size_t i = 0; i < content.size(); ++i) {
        if (!IsUnlocked(content[i])) continue;
        unlocked.push_back(i);
        weights.push_back(content[i].probability);
    }
    if (unlocked.empty()) return nullptr;

    const int drawn = Utils::RandomOneResultByWeight(weights);
    // Both numbers count within `unlocked`, not `content`. With three unlocked rows, drawing 2
    // after 2 gives (2 + 1) % 3 = 0. A single unlocked row is simply repeated.
    preShowIndex = drawn == preShowIndex ? (drawn + 1) % static_cast<int>(unlocked.size()) : drawn;
    return &content.at(unlocked.at(preShowIndex));
}

Ref<Texture> Loading::LoadTexture2D(const std::string& path) {
    // Noted before loading, so that UnloadAll covers the path even if the load fails. When
    // RandomTip falls back, this runs twice, and ReloadBg will use the fallback.
    loadedTexs.Add(path);
    lastBgPath = path;
    lastBundleName = Assets::GetAssetBundleName<Texture>(path);
    Logger::Info("load textrue 2d: {0} {1}", path, lastBundleName);
    return Assets::Load<Texture>(path, Cache::Unload::Temp10);
}

void Loading::FitPicture(const std::string& path) {
    Utils::SetAndModifyBackground(Object(), PicturePart, path, /*fSourceRate=*/-1, /*bOffset=*/true);
}

void Loading::ReloadBg() {
    if (!ins || lastBgPath.empty()) return;
    // If the load throws, the texture is not replaced and the error is only logged.
    try {
        ins->imgComic->SetTexture(Assets::Load<Texture>(lastBgPath, Cache::Unload::Temp10));
    } catch (const std::exception&) {
        Logger::Error("Loading.ReloadBg() Error!!!!");
    }
}

void Loading::UnloadAll() {
    // The image lets go of its texture before the textures are removed. The list is emptied at the
    // same time, so a later call doesn't remove them again.
    if (imgComic) imgComic->SetTexture(nullptr);
    for (const std::string& path : std::exchange(loadedTexs, {})) AssetsUnload::RemoveTexture2D(path);
}

// The tip

void Loading::RandomTxtTips() {
    // Set even if no tip is found, so the next attempt waits its five seconds too. The old text
    // then stays.
    lastUpdateTip = Time::Real();
    const LoadingTipsEvent* tip = DrawSpecialTip();
    if (!tip) tip = DrawCommonTip();
    if (!tip) return;

    txtTip->SetText(Localization::Get("ui_loadingtips." + tip->Key));
    Panels::Show(txtTip, true);
}

// The tips for this very map go before those for its type. Their weights are their chances.
const LoadingTipsEvent* Loading::DrawSpecialTip() const {
    Tips tips = TipsWhere(tipsEvents, [this](const LoadingTipsEvent& tip) { return tip.SceneId == currMap->id; });
    if (TotalWeight(tips) <= 0)
        tips = TipsWhere(tipsEvents, [this](const LoadingTipsEvent& tip) {
            return !tip.SceneType.empty() && tip.SceneType == currMap->type;
        });

    const float total = TotalWeight(tips);
    if (total > 1) Logger::Error("当前特殊场景tip权重超过1");
    // With weights 0.2 and 0.3, a number from 0 to 1 is drawn: below 0.2 picks the first tip,
    // below 0.5 the second, and the rest returns null, which leads to a common tip. If the total
    // is above 1, the range grows with it, so weights of 0.9 and 0.6 become chances of 60 and 40
    // percent.
    float rest = Random::Float(0, std::max(total, 1.0f));
    for (const LoadingTipsEvent* tip : tips) {
        if (rest < tip->Weight) return tip;
        rest -= tip->Weight;
    }
    return nullptr;
}

// Draws a type by weight, then any tip of that type.
const LoadingTipsEvent* Loading::DrawCommonTip() const {
    int total = 0;
    for (const auto& row : tipsTypeWeights) total += row->Weight;

    int type = 0;
    // With type weights 3 and 1, the number is 0 to 3. A 2 falls below zero at the first row and
    // picks its type; a 3 becomes 0 there and falls below zero at the second.
    int rest = Random::Int(0, total);
    for (const auto& row : tipsTypeWeights) {
        rest -= row->Weight;
        if (rest >= 0) continue;
        type = row->Type;
        break;
    }

    const Tips tips = TipsWhere(tipsEvents, [type](const LoadingTipsEvent& tip) { return tip.TypeId == type; });
    // The upper bound is exclusive, so the index stays within the list; a type without tips gives
    // null.
    return tips.empty() ? nullptr : tips[Random::Int(0, static_cast<int>(tips.size()))];
}
} // namespace Game
