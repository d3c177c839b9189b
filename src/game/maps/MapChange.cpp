// Leaving one map for another.
#include "core/Lua.h"
#include "core/events/Events.h"
#include "core/events/Timer.h"
#include "engine/bundle/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/account/channel/Faultwatch.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/PreloadAsset.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/audio/Audio.h"
#include "game/config/records/Levels.h"
#include "game/fight/results/LevelLog.h"
#include "game/maps/Map.h"
#include "game/maps/MapLoader.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/Loading.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/lists/DelayShow.h"
#include "game/utils/CrashUtils.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;

namespace {
// Lives as long as one change of the map. Another one waits for its end, so that each map gets its own record.
std::weak_ptr<void> change;

// Returns false while something else plays, such as the music of a result.
bool IsPlayingMusicOf(const MapInfo& map) {
    // A track without a name in the audio config counts as not playing.
    const auto music = Audio::GetAudioNameFromAudioConfig(map.music);
    return music && music == Audio::GetIsPlayingMusic();
}

// Ends what lives as long as a scene without being part of it.
void EndSceneServices() {
    Hooks::calls->EndScene();
    LevelLog::Destroy();
    CanvasCamera::Clear();
    Timer::OnDestroy();
    Events::OnDestroy();
    DelayShowNew::Destroy();
    if (SpriteAtlasMgr::Ins) SpriteAtlasMgr::Ins->OnLoadingScene();
    AssetsUnload::UnloadAll();
    Loading::ReloadBg();
}
} // namespace

bool Map::Load(int mapId) {
    // Holds until the MapLoader callback resets `curMapLoading` to -1, so repeated requests for
    // one map start a single load.
    if (mapId == curMapLoading) return false;

    Logger::Info("load map {0}", mapId);
    const auto next = Find(mapId);
    if (!next) return false;
    if (!MapLoader::CheckInBundleScenes(next->scene)) {
        if (Utils::IsEnableGM()) MessageBox::Simple(Text::Format("场景{0}不在BundleScene.txt中", next->scene));
        return false;
    }

    // During a change loadingInfo belongs to the map on its way, whose Created will take it as its
    // row. A waiting request sets it later, in LoadSequence.
    if (change.expired()) loadingInfo = next;
    curMapLoading = mapId;
    Loading::Show(next);
    Loading::SetProgress(0);
    // The routine goes on after the old scene is gone, so it is started on Assets::ins and not on
    // the current map.
    Assets::ins->Start(LoadSequence(next));
    return true;
}

bool Map::Load(const std::string&, const Callback<void()>&) {
    Logger::Error("接口已被废弃，请指定地图id加载场景");
    return false;
}

// A mistake in a script is logged and the load goes on, so that `curMapLoading` is always given back.
Routine Map::LoadSequence(std::shared_ptr<MapInfo> next) {
    co_await NextFrame();
    while (!change.expired()) co_await NextFrame();
    // If 6 and then 7 are asked for while 5 loads, both wait; 6 finds 7 here and gives up, and 7
    // goes on.
    if (curMapLoading != next->id) co_return; // another map has been asked for since

    // Only its lifetime matters. This routine and the MapLoader callback hold it, and `change`
    // expires when both have let go.
    const std::shared_ptr<void> own = std::make_shared<char>();
    change = own;
    loadingInfo = next;
    co_await Hooks::calls->VerifyDownloads();

    disableMusicTemp = false;
    next->preload->Clear();
    // Runs while the old map is still current, and before IsInOtherCafe is cleared, because it
    // reads both.
    Log::Guard("Map.Load", [&] { DecideMusic(next); });
    IsInOtherCafe = false;
    if (current) Log::Guard("Map.OnLeave", [] { onLeave(current->info); });
    Log::Guard("Map.Load", EndSceneServices);

    // An empty scene in between lets go of the old map's objects, so that UnloadUnused can free
    // their assets before the new ones arrive.
    Scene::LoadNow("Empty");
    co_await Resources::UnloadUnused();
    Loading::SetProgress(0.1f);
    co_await NextFrame();

    Faultwatch::LeaveBreadcrumb(Text::Format("load map {0}", next->id));
    CrashUtils::SetFaultwatchScene(Text::Format("{0}-{1}", next->scene, next->prefab));
    Log::Guard("Map.OnLoading", [&] { onLoading(next); });
    MapLoader::Load(next, [own, next, start = Time::Real()] {
        // If another map was asked for meanwhile, `curMapLoading` is already that one's and must
        // be left alone.
        const bool isLatest = curMapLoading == next->id;
        if (isLatest) curMapLoading = -1;
        Logger::Info("load {0} Cost {1}", next->id, Time::Real() - start);
        if (isLatest && !current && !RunState::IsServer()) Lua::Call("Map.OnMissing", next);
    });
}

void Map::DecideMusic(const std::shared_ptr<MapInfo>& next) {
    const auto previous = current ? current->info : nullptr;
    PlayZareBGM = true;
    // Each early return below keeps the playing music; only the end of the method stops it and
    // lets StartMusic choose anew.
    ignoreMusic = true;

    if (PlayOtherZareBGM) {
        PlayZareBGM = false;
        return;
    }
    if (IsInOtherCafe) return;
    if (CheckNeedIgnoreMusic(previous, next)) {
        PlayZareBGM = previous->isNCafe() && next->isNCafe();
        return;
    }
    // The same track is not enough: something else may be playing in its place, and then the map's
    // music has to start again.
    if (next->music == musicId() && IsPlayingMusicOf(*next)) return;

    ignoreMusic = false;
    Audio::StopMusic({}, MusicFadeSeconds);
}

bool Map::CheckNeedIgnoreMusic(const std::shared_ptr<MapInfo>& preInfo, const std::shared_ptr<MapInfo>& next) {
    // Without a previous map the answer is no, which also lets DecideMusic use `previous`
    // unchecked after a yes.
    if (!preInfo || !next) return false;

    const auto isBetweenMainAnd = [&](std::string_view type) {
        return (preInfo->isMain() && next->type == type) || (next->isMain() && preInfo->type == type);
    };
    if (isBetweenMainAnd("SelectChapter")) return true;
    // Between the main map and a cafe the music goes on only if the scripts name the same track
    // for both; from cafe to cafe it does so in any case.
    if (isBetweenMainAnd("NCafe"))
        return Lua::Call<int>("Zare.GetMapBGM", preInfo) == Lua::Call<int>("Zare.GetMapBGM", next);
    return preInfo->isNCafe() && next->isNCafe();
}
} // namespace Game
