/*
 * Finds or makes Live2D models and hands them out as girls. Requests first look in the list that
 * GetGirlList keeps for a girl and suit, and go on to MakeModel when nothing there can be used;
 * MakeModel adds its result to that list, so the next request finds it. Everything runs within the
 * call, and callbacks are called before the loading method returns. Copies carry isMultGirl, which
 * the methods for several models of one girl read and set. Cards take another way, through a
 * viewer that is kept under its name.
 */
#include "engine/io/Log.h"
#include "engine/ui/Image.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DLoader.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/views/Live2DCardViewer.h"
#include "game/assets/AssetCache.h"
#include "game/config/records/Items.h"
#include "game/items/kinds/CharacterCard.h"

using namespace Engine;

namespace Game {
// Makes a model and shows it. Returns null, with a line in the log, when she can't be loaded.
Live2DMgr::Girl Live2DMgr::MakeModel(int girlId, int suitId, bool isCopy) {
    Girl girl;
    // The result is handed out through the captured variable: it stays null if the work ends
    // before the model has its interface.
    Log::Guard("loading a Live2D girl", [&] {
        const std::string name = GetName(girlId, suitId);
        const auto prefab = Live2DLoader::Load<SceneObject>(GetPath(girlId, suitId, name));
        const auto model = Live2DLoader::InitSingleModel(prefab, girlId, suitId, name);
        if (!model) return;

        model->isMultGirl = isCopy;
        Live2DLoader::InitLive2DModel(model, girlId, suitId);
        model->autoLoadAnimatorController = true;
        model->ReloadTextures();
        girl = Live2DInterface::Of(model);
        // From here on GetGirl and the other searches can find her, so the copy flag and the basic
        // set-up have to be done by now.
        GetGirlList(girlId, suitId).push_back(girl);
        girl->SetActiveSelf(true);
        model->LoadAnimatorController();
    });
    return girl;
}

void Live2DMgr::Load(int girlId, int suitId, const Loaded& onComplete) {
    Girl girl = GetGirl(girlId, suitId);
    if (girl) {
        girl->ReloadTextures();
        girl->SetActiveSelf(true);
    } else {
        girl = MakeModel(girlId, suitId, /*isCopy=*/false);
    }
    // When loading fails the callback isn't called at all, so callers can't count on it to end a
    // wait.
    if (girl) onComplete(girl);
}

void Live2DMgr::Load(const std::shared_ptr<CharacterCard>& card, const Loaded& onComplete) {
    const auto info = card ? card->TemplateInfo() : nullptr;
    if (info) Load(static_cast<int>(info->Detail), static_cast<int>(info->ModelId), onComplete);
}

void Live2DMgr::TryLoad(int girlId, int suitId, const Loaded& onComplete) {
    // Unlike Load, this doesn't show a known girl who is hidden; she just gets her textures. An
    // unknown one is made and shown.
    if (GetGirl(girlId, suitId))
        onComplete(LoadImmediately(girlId, suitId));
    else
        Load(girlId, suitId, onComplete);
}

Live2DMgr::Girl Live2DMgr::Preload(int girlId, int suitId, bool forceNew) {
    const Girl known = forceNew ? nullptr : LoadImmediately(girlId, suitId);
    // A model made by force is marked as a copy. A new model comes back shown, while a known one
    // stays shown or hidden as it was; PreloadHidden therefore hides the result in both cases.
    return known ? known : MakeModel(girlId, suitId, forceNew);
}

void Live2DMgr::PreloadHidden(int girlId, int suitId) {
    if (const Girl girl = Preload(girlId, suitId, /*forceNew=*/false)) girl->SetActiveSelf(false);
}

Live2DMgr::Girl Live2DMgr::LoadImmediately(int girlId, int suitId) {
    const Girl girl = GetGirl(girlId, suitId);
    if (girl) girl->ReloadTextures();
    return girl;
}

// Shows the first hidden model of a girl and suit that fits. Returns null when there is none.
template <class Fits>
Live2DMgr::Girl Live2DMgr::HiddenCopy(int girlId, int suitId, const Fits& fits) {
    // Walks a copy of the list, so that changes to the list while a girl is being shown can't
    // disturb the loop. The test comes last because it may change the flags of the model it
    // accepts.
    for (const Girl& girl : Girls(GetGirlList(girlId, suitId))) {
        if (!girl->Model() || girl->activeSelf() || !fits(*girl->Model())) continue;
        girl->SetActiveSelf(true);
        girl->ReloadTextures();
        return girl;
    }
    return nullptr;
}

Live2DMgr::Girl Live2DMgr::LoadMultGirl(int girlId, int suitId) {
    // The assignment is also the answer: it yields true, so the first hidden model is taken and
    // becomes a copy, even if it was loaded as the ordinary one.
    const auto take = [](Live2DModel& model) { return model.isMultGirl = true; };
    const Girl copy = HiddenCopy(girlId, suitId, take);
    return copy ? copy : Preload(girlId, suitId, /*forceNew=*/true);
}

Live2DMgr::Girl Live2DMgr::LoadMultGirlForceNew(int girlId, int suitId) {
    const auto takeUnused = [](Live2DModel& model) {
        // Accepts each copy once. With isMultGirl true and isMultGirlAndHasUsed false, the
        // exchange returns false and leaves true behind, so the copy fits now and is refused next
        // time. Ordinary models stop at the first condition and keep their flags.
        return model.isMultGirl && !std::exchange(model.isMultGirlAndHasUsed, model.isMultGirl);
    };
    const Girl copy = HiddenCopy(girlId, suitId, takeUnused);
    return copy ? copy : Preload(girlId, suitId, /*forceNew=*/true);
}

void Live2DMgr::DealAllMultGirl(const Callback<void(Girl, bool)>& pCall, bool IsExit) {
    ForEachLoaded([&](const Girl& girl) {
        if (girl->Model()->isMultGirl) pCall(girl, IsExit);
    });
}

Live2DMgr::Girl Live2DMgr::ShowCard(const std::string& name, const ObjectPtr& texture1, const ObjectPtr& texture2) {
    SetOpenRenderTexture(true);
    auto card = Live2DCardViewer::GetCard(name);
    const bool isKnown = static_cast<bool>(card);
    if (!isKnown) {
        const std::string path = Text::Format("Assets/_Game/AssetBundle/Prefabs/Live2DCard/{0}.prefab", name);
        const ObjectPtr object = AssetCache::Alloc(path, AssetType::Object);
        if (!object) return nullptr;
        object->SetActive(true);
        card = object->Get<Live2DCardViewer>();
        if (!card) throw Error(path + " has no Live2DCardViewer");
        card->Name = name;
        Live2DCardViewer::AddCard(name, card);
    }

    // Both images are set on every call, so a null object clears the image of an earlier call.
    // They must be in place before UpdateImage or Init runs.
    card->Texture = texture1 ? texture1->Get<RawImage>() : nullptr;
    card->Texture2 = texture2 ? texture2->Get<RawImage>() : nullptr;
    if (isKnown)
        card->UpdateImage();
    else
        card->Init();
    return card->live2D;
}
} // namespace Game
