/*
 * Keeps the girls in loaded, a table from a name such as girl03_l2d01 to the list of that girl's
 * copies, and finds, updates, hides and destroys them there. Work on many girls walks over a
 * snapshot through ForEach, while searches for a shown girl read the table directly through
 * FirstShown. Destruction goes through DestroyAll to the facade's Destroy, which comes back to
 * Forget here and unloads the bundle after the last copy. Initialize reads IsEncrypt, so the
 * content's mark has to be read before it.
 */
#include "features/live2d/Live2DMgr.h"
#include "core/Logger.h"
#include "engine/live2d/Live2DBody.h"
#include "engine/live2d/Live2DRendering.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/live2d/Live2DRTRenderer.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/effects/UIRenderTexture.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/Live2DLoader.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/views/Live2DCardViewer.h"
#include "features/live2d/views/UI_VoiceBubble.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/config/settings/Localization.h"
#include "game/effects/GameQualityManager.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/maps/Map.h"
#include "game/package/PackageInfo.h"
#include <algorithm>

using namespace Engine;

namespace Game {
template <class Reader>
void Live2DMgr::DescribeMembers(Reader& d) {
    using Self = Live2DMgr;
    using GirlsOf = Girl(int, int);
    MEMBERS(Self, loaded, root, CustomLoader, dontUseSharedMesh, EnableLevel, EnableLevelGirl, IsHX, IsHXGirls,
            IsEncrypt, HasPhoneMsg, HasRandomEventCafe, IsPlayMailHintAudio, IsPlayPhoneHintAudio,
            IsPlayRandomEventHintAudio, mainStayTime, lastPlayLoopAudioTime, MaskSize, MaskSubdivisions, isOpenHDR,
            TotalTime, TotalDistance, audioRandomList)
    MEMBERS(Self, Initialize, Clear, UnloadAll, CustomUpdate, CustomLateUpdate, GetName, GetPath, GetControllerPath,
            GetTexturePath, PreloadHidden, LoadImmediately, LoadMultGirl, LoadMultGirlForceNew, GetGirlList, IsLoaded,
            IsShow, GetActiveGirl, GetActiveGirlNum, GetActiveGirlByNum, HideHLive2d, HideAll, HideOther,
            UnloadOtherLive2ds, ResetAllL2dRoot)
    MEMBERS(Self, DestroyLive2d, DestroyAllHides, DestroyOtherLive2ds, DestroyLive2dByActiveTime, GetGirlEnableLevel,
            GetGirlHX, SetEnableLevel, SetGirlEnableLevel, SetHX, SetGirlHX, SetGirlMood, SetWind, ClearGyroscopeGroup,
            AddGyroscopeGroup, PlayAudio, PlayAudioById, PlayGirlAudio, ReloadSetting, ReloadAllModelUIPos,
            DeleteAllTextTexture, UnloadUnusedAssets)
    MEMBERS(Self, SetMaskConfig, IsUseSharedMesh, SetIsUseSharedMesh, GetPunishInfo, GetLive2DGyroscope, HasGame1520,
            GetMotionLimitTime)
    d.Member("Load", Overload<void(int, int, const Loaded&)>(&Self::Load), Defaults(nullptr));
    d.Member("Load", Overload<void(const std::shared_ptr<CharacterCard>&, const Loaded&)>(&Self::Load),
             Defaults(nullptr));
    d.Member("TryLoad", &Self::TryLoad, Defaults(nullptr));
    d.Member("Preload", &Self::Preload, Defaults(false));
    d.Member("DealAllMultGirl", &Self::DealAllMultGirl, Defaults(false));
    d.Member("ShowCard", &Self::ShowCard, Defaults(nullptr, nullptr));
    d.Member("GetGirl", Overload<GirlsOf>(&Self::GetGirl));
    d.Member("GetGirl", Overload<Girl(int)>(&Self::GetGirl));
    d.Member("GetFirstActiveGirl", Overload<Girl()>(&Self::GetFirstActiveGirl));
    d.Member("GetFirstActiveGirl", Overload<Girl(int)>(&Self::GetFirstActiveGirl));
    d.Member("Hide", Overload<void(int)>(&Self::Hide));
    d.Member("Hide", Overload<void(int, int)>(&Self::Hide));
    d.Member("UnLoadAllTextures", &Self::UnLoadAllTextures, Defaults(false));
    d.Property("IsMain", &Self::IsMain, &Self::SetIsMain);
    d.Property("OpenRenderTexture", &Self::OpenRenderTexture, &Self::SetOpenRenderTexture);
    d.Property("DisableVoiceBubble", &Self::DisableVoiceBubble, &Self::SetDisableVoiceBubble);
    d.Property("IsOpenHDR", &Self::IsOpenHDR);
    d.Property("renderTextureFormat", &Self::renderTextureFormat);
}

REGISTER(Live2DMgr)

void Live2DMgr::Initialize() {
    Live2DConfig::Initialize();
    loaded.Clear();
    if (PackageInfo::Instance && Localization::GetLang() == LangType::zh_CN && IsEncrypt) {
        EnableLevel = 2;
        IsHX = true;
    }
    SetMaskConfig("girl12_l2d8001_model(Clone)", 1024, 2);
}

// Calls call(girl) for every model. The call may load, hide and destroy any of them.
template <class Call>
void Live2DMgr::ForEach(const Call& call) {
    // The snapshot holds references, so a girl survives her own removal from loaded during the
    // call. Moving the memory out leaves walked empty, so a ForEach inside the call builds its own
    // list instead of overwriting this one.
    Girls all = std::move(walked); // its memory is used again and again
    all.clear();
    for (const auto& [key, girls] : loaded) all.insert(all.end(), girls.begin(), girls.end());
    // An earlier call may have destroyed a girl of the snapshot. She has no model then and is
    // passed over.
    for (const Girl& girl : all)
        if (girl->Model()) call(girl);
    // Lets go of the girls, since walked would otherwise keep destroyed ones alive until the next
    // walk.
    all.clear();
    walked = std::move(all);
}

// Returns the models that fit.
template <class Fits>
Live2DMgr::Girls Live2DMgr::AllThat(const Fits& fits) {
    Girls found;
    ForEach([&](const Girl& girl) {
        if (fits(*girl)) found.push_back(girl);
    });
    return found;
}

void Live2DMgr::ForEachLoaded(const Callback<void(const Girl&)>& call) { ForEach(call); }

void Live2DMgr::CustomUpdate() {
    ForEach([](const Girl& girl) {
        if (girl->activeSelf()) girl->Model()->CustomUpdate();
    });
}

void Live2DMgr::CustomLateUpdate() {
    if (isMain) mainStayTime += Time::StepLength();
    bool isAnyShown = false;
    ForEach([&](const Girl& girl) {
        if (!girl->activeSelf()) return;
        girl->Model()->CustomLateUpdate();
        isAnyShown = true;
    });
    // The mask buffer steps once, after every shown girl has had her late update, and not at all
    // when none is shown.
    auto* masks = Live2DMaskBuffer::Instance();
    if (isAnyShown && masks) masks->LateStep();
}

// Names and paths

std::string Live2DMgr::GetName(int girlId, int suitId) { return Text::Format("girl{0:D2}_l2d{1:D2}", girlId, suitId); }

// With a name from GetName, girl 3 in suit 1 gives
// Assets/_Game/AssetBundle/Live2D/girl03/l2d01/girl03_l2d01_model.prefab. D2 pads to two digits
// and cuts nothing, so suit 8001 stays 8001. For a model made with 2D animation name isn't used.
std::string Live2DMgr::GetPath(int girlId, int suitId, const std::string& name) {
    if (Live2DConfig::IsMadeWith2DAnimation(girlId, suitId))
        return Text::Format("Assets/_Game/AssetBundle/2D Animation/girl{0:D2}_2da{1:D2}/girl{0:D2}_2da{1:D2}.prefab",
                            girlId, suitId);
    return Text::Format("Assets/_Game/AssetBundle/Live2D/girl{0:D2}/l2d{1:D2}/{2}_model.prefab", girlId, suitId, name);
}

// An empty result means that a comic, fight or story chapter is running and no comic controller
// name is to be had. Elsewhere girl 3 in suit 1 gets girl03_l2d01_controller_ui_full.controller in
// her folder.
std::string Live2DMgr::GetControllerPath(int girlId, int suitId) {
    std::string variant = "ui";
    if (Comics::IsPlaying() || Map::isFight() || Map::isStoryChapter()) {
        const auto comic = Comics::controllerName ? Comics::controllerName() : std::nullopt;
        if (!comic) return "";
        variant = "cartoon";
        // For a comic named x this looks for girl03l2d01x, written without the underscore of
        // GetName. If it is listed the variant becomes cartoon_x, otherwise it stays cartoon.
        const std::string own = Text::Format("girl{0:D2}l2d{1:D2}{2}", girlId, suitId, *comic);
        if (std::ranges::count(Live2DConfig::l2dControllers, own)) variant += "_" + *comic;
    }
    return Text::Format("Assets/_Game/AssetBundle/Live2D/girl{0:D2}/l2d{1:D2}/{2}_controller_{3}_full.controller",
                        girlId, suitId, GetName(girlId, suitId), variant);
}

std::string Live2DMgr::GetTexturePath(const std::string& girl, const std::string& suit) {
    return Text::Format("Assets/_Game/AssetBundle/Live2D/{0}/{1}/{0}_{1}.2048/", girl, suit);
}

// Who is there

Live2DMgr::Girls& Live2DMgr::GetGirlList(int girlId, int suitId) { return loaded.GetOrAdd(GetName(girlId, suitId)); }

// Tells whether the key exists, not whether a girl stands under it: GetGirlList adds an empty list
// for an unknown key. GetGirl returns null for such a list.
bool Live2DMgr::IsLoaded(int girlId, int suitId) { return loaded.ContainsKey(GetName(girlId, suitId)); }

Live2DMgr::Girl Live2DMgr::GetGirl(int girlId, int suitId) {
    const Girls* girls = loaded.Find(GetName(girlId, suitId));
    return girls && !girls->empty() ? girls->front() : nullptr;
}

// Looks at the first copy only. If that is hidden and a second one is shown, this is false though
// GetActiveGirl finds the second.
bool Live2DMgr::IsShow(int girlId, int suitId) {
    const Girl girl = GetGirl(girlId, suitId);
    return girl && girl->activeSelf();
}

// Walks loaded itself, without the snapshot of ForEach, so fits must not load or destroy girls.
// The order is that of the table, then that of each list.
template <class Fits>
Live2DMgr::Girl Live2DMgr::FirstShown(const Fits& fits) {
    for (const auto& [key, girls] : loaded)
        for (const Girl& girl : girls)
            if (girl && girl->activeSelf() && fits(*girl)) return girl;
    return nullptr;
}

Live2DMgr::Girl Live2DMgr::GetFirstActiveGirl() {
    return FirstShown([](const auto&) { return true; });
}

Live2DMgr::Girl Live2DMgr::GetFirstActiveGirl(int girlId) {
    return FirstShown([&](const auto& girl) { return girl.girl() == girlId; });
}

Live2DMgr::Girl Live2DMgr::GetActiveGirl(int girlId, int suitId) {
    return FirstShown([&](const auto& girl) { return girl.girl() == girlId && girl.suit() == suitId; });
}

int Live2DMgr::GetActiveGirlNum() {
    int count = 0;
    FirstShown([&](const auto&) {
        ++count;
        return false;
    });
    return count;
}

Live2DMgr::Girl Live2DMgr::GetActiveGirlByNum(int num) {
    if (num < 1) return nullptr;
    // num counts from 1. With 2, the first shown girl brings it to 1 and the second to 0, so the
    // second is returned. Too few shown girls give null.
    return FirstShown([&](const auto&) { return --num == 0; });
}

Live2DMgr::Girls Live2DMgr::OtherCopies(const Live2DModel& model) {
    return AllThat([&](const auto& girl) {
        return girl.girl() == model.girl && girl.suit() == model.suit && girl.Model().Get() != &model;
    });
}

// Hiding

static void HideShown(const Live2DMgr::Girl& girl) {
    // On a hidden girl SetActiveSelf(false) would still reset HideBubbleWhenSoundPlayEnd and run
    // Forget.
    if (girl->activeSelf()) girl->SetActiveSelf(false);
}

void Live2DMgr::Hide(int girlId) {
    ForEach([&](const Girl& girl) {
        if (girl->girl() == girlId) HideShown(girl);
    });
}

void Live2DMgr::Hide(int girlId, int suitId) {
    ForEach([&](const Girl& girl) {
        if (girl->girl() == girlId && girl->suit() == suitId) HideShown(girl);
    });
}

void Live2DMgr::HideHLive2d(int girlId) {
    ForEach([&](const Girl& girl) {
        if (girl->girl() == girlId && girl->activeSelf()) girl->Model()->SetActive(false);
    });
}

void Live2DMgr::HideAll() { ForEach(&HideShown); }

void Live2DMgr::HideOther(int girlId, int suit) {
    ForEach([&](const Girl& girl) {
        if (girl->girl() != girlId || girl->suit() != suit) HideShown(girl);
    });
}

// Takes the hidden girls too, as their textures may still be loaded, and leaves them all in the
// list. Each has a guard of her own, so an error in one doesn't keep the rest.
void Live2DMgr::UnloadOtherLive2ds(int girlId, int suitId) {
    ForEach([&](const Girl& girl) {
        if (girl->girl() == girlId && girl->suit() == suitId) return;
        Log::Guard("hiding a Live2D girl", [&] {
            girl->SetActiveSelf(false);
            girl->UnLoadTextures();
        });
    });
}

void Live2DMgr::UnLoadAllTextures(bool needUpdateTexture) {
    ForEach([&](const Girl& girl) {
        if (girl->Model()) girl->Model()->UnLoadTextures(needUpdateTexture);
    });
}

void Live2DMgr::ResetAllL2dRoot() {
    ForEach([](const Girl& girl) { girl->SetParent(root); });
}

// Destroying

// Destroys these models; an error in one doesn't keep the others. Each leaves the list of its key.
void Live2DMgr::DestroyAll(const Girls& girls) {
    for (const Girl& girl : girls) {
        // Comes before Destroy so that she leaves the list even if that fails or she has no model;
        // the Remove inside Forget then finds nothing. This also means that girls must not be a
        // list inside loaded, which would shrink during the loop.
        Remove(girl);
        Log::Guard("destroying a Live2D girl", [&] { girl->Destroy(); });
    }
}

void Live2DMgr::Remove(const Girl& girl) {
    for (auto& [key, girls] : loaded) {
        if (std::erase(girls, girl) == 0) continue;
        // The key belongs to the entry that goes, so a copy is passed. The loop ends right after,
        // because its position may no longer be valid.
        if (girls.empty()) loaded.Remove(std::string(key));
        return;
    }
}

void Live2DMgr::UnloadLive2D(int girlId, int suitId) {
    const std::string path = GetPath(girlId, suitId, GetName(girlId, suitId));
    Assets::UnloadBundle<SceneObject>(path, AssetsUnload::UnloadAllLoadedObjects());
}

EXTEND_CLASS(AssetsUnload) { MEMBERS(Live2DMgr, UnloadLive2D) }

void Live2DMgr::DestroyLive2d(int girlId, int suitId) {
    const std::string key = GetName(girlId, suitId);
    // Copies the list, as Remove empties and drops the original while DestroyAll goes through it.
    if (const Girls* girls = loaded.Find(key)) DestroyAll(Girls(*girls));
    // Needed for a key with an empty list, which DestroyAll doesn't touch.
    loaded.Remove(key);
}

void Live2DMgr::DestroyAllHides() {
    DestroyAll(AllThat([](const auto& girl) { return !girl.activeSelf(); }));
}

void Live2DMgr::DestroyOtherLive2ds(int girlId, int suitId) {
    DestroyAll(AllThat([&](const auto& girl) { return girl.girl() != girlId || girl.suit() != suitId; }));
}

// Keeps the liveCount girls that were shown most recently. With times 10, 30 and 20 and a count of
// 2, the sort gives 30, 20, 10 and the last is destroyed. Equal times keep their order. A negative
// count is taken as 0, which keeps nobody.
void Live2DMgr::DestroyLive2dByActiveTime(int liveCount) {
    Girls girls = AllThat([](const auto& girl) { return static_cast<bool>(girl.Model()); });
    std::ranges::stable_sort(girls, std::greater(), [](const Girl& girl) { return girl->Model()->lastActiveTime; });
    const auto kept = std::min(girls.size(), static_cast<std::size_t>(std::max(liveCount, 0)));
    DestroyAll({girls.begin() + static_cast<std::ptrdiff_t>(kept), girls.end()});
}

void Live2DMgr::Forget(const Ref<Live2DModel>& model) {
    // Holds the facade to the end, though Remove may drop the last reference in loaded. Null means
    // that the facade is gone or that Destroy has cut the tie already.
    const Girl girl = model->Interface.lock();
    if (!girl) return;
    girl->Forget();
    Remove(girl);
}

void Live2DMgr::Clear() {
    // The girls go first: Destroy asks for the path of the bundle, which depends on Live2DConfig,
    // and that is cleared below.
    DestroyAll(AllThat([](const auto&) { return true; }));
    // Also drops what DestroyAll left, such as keys with an empty list or girls without a model.
    loaded = {};
    Live2DConfig::Clear();
    Live2DBody::FreeAll();
    Live2DLoader::DestroyMaterials();
    Live2DCardViewer::ClearAll();
    if (root) Scene::Destroy(root);
    root = nullptr;
    Logger::Info("clear all live2d.");
}

void Live2DMgr::UnloadAll() {
    Clear();
    Live2DLoader::UnloadAll();
}

// Settings

void Live2DMgr::ReloadSetting() {
    ForEach([](const Girl& girl) { girl->ReloadSetting(); });
}

void Live2DMgr::ReloadAllModelUIPos() {
    ForEach([](const Girl& girl) {
        if (girl->activeSelf()) girl->ReloadUIPos();
    });
}

bool Live2DMgr::OpenRenderTexture() { return Live2DRTRenderer::Open; }

void Live2DMgr::SetOpenRenderTexture(bool value) { Live2DRTRenderer::Open = value; }

void Live2DMgr::SetDisableVoiceBubble(bool value) {
    disableVoiceBubble = value;
    if (!value) UI_VoiceBubble::ForceHide();
}

void Live2DMgr::DeleteAllTextTexture() { UIRenderTexture::DeleteAllLive2DTextTexture(); }

void Live2DMgr::UnloadUnusedAssets() { Resources::UnloadUnused(); }

bool Live2DMgr::IsOpenHDR() { return isOpenHDR && GameQualityManager::_HDR; }

TextureFormat Live2DMgr::renderTextureFormat() {
    return IsOpenHDR() ? TextureFormat::DefaultHdr : TextureFormat::Default;
}

void Live2DMgr::SetMaskConfig(const std::string& name, int textureSize, int subCount) {
    Live2DConfig::AddMaskConfig(name, std::make_shared<Live2DConfig::MaskConfig>(textureSize, subCount));
}

// Brings the name of an object to the form of GetName before the search:
// girl12_l2d8001_model(Clone) becomes girl12_l2d8001.
bool Live2DMgr::IsUseSharedMesh(const std::string& name) {
    return !dontUseSharedMesh.contains(Text::Replace(Text::Replace(name, "(Clone)", ""), "_model", ""));
}

void Live2DMgr::SetIsUseSharedMesh(int girlId, int suitId, bool use) {
    const std::string key = GetName(girlId, suitId);
    if (use)
        dontUseSharedMesh.insert(key);
    else
        dontUseSharedMesh.erase(key);
}

// Swaps bytes in pairs, so that doing it again restores them. Nothing is protected by it.
void Live2DMgr::HaHa(Bytes& bytes) {
    // Byte 16 changes places with 23, 32 with 39 and so on. As stride is greater than distance no
    // byte takes part twice, which is why a second run restores them. Data of 23 bytes or fewer
    // stays unchanged.
    constexpr std::size_t start = 16, distance = 7, stride = 16;
    for (std::size_t i = start; i + distance < bytes.size(); i += stride) std::swap(bytes[i], bytes[i + distance]);
}

std::shared_ptr<Live2D::PunishInfo> Live2DMgr::GetPunishInfo(int id) { return Live2DConfig::GetPunishInfo(id); }

std::vector<std::shared_ptr<Live2D::L2DGyroscope>> Live2DMgr::GetLive2DGyroscope() {
    return Live2DConfig::GetLive2DGyroscope();
}

bool Live2DMgr::HasGame1520(int girlId, int suitId) { return Live2DConfig::HasGame1520(girlId, suitId); }

// Returns how far into a motion, as a fraction, the point two frames before its end lies at 30
// frames a second. One second has 30 frames and gives 28 / 30, about 0.93. Two frames or fewer
// give 0, which also avoids a division by zero.
float Live2DMgr::GetMotionLimitTime(float length) {
    constexpr float framesPerSecond = 30;
    constexpr float framesBefore = 2;
    const float frames = framesPerSecond * length;
    return frames > framesBefore ? (frames - framesBefore) / frames : 0;
}
} // namespace Game
