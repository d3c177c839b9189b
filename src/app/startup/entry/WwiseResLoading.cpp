#include "app/startup/entry/WwiseResLoading.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "engine/bundle/Resources.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/config/settings/Localization.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::WwiseResLoading)

namespace Game {
using namespace Engine;
using Update::Entry;

void WwiseResLoading::Show() {
    if (!Assets::IsInit()) return;

    if (!ins) {
        const Ref<SceneObject> screen = Panels::Instantiate("UI/UI_WwiseResLoading.prefab");
        if (!screen) return;
        Scene::Survive(screen);
        screen->SetActive(true);
        ins = screen->GetOrAdd<WwiseResLoading>();
    }
    ins->Display();
    ins->Object()->SetActive(true);
}

void WwiseResLoading::SetProgress(std::optional<float> value) {
    if (!ins) return;
    ins->progress = value;
    if (value) ins->sldProgress->SetValue(*value);
}

void WwiseResLoading::Hide() { Panels::Show(ins, false); }

bool WwiseResLoading::IsOpen() { return ins && ins->Object()->IsActive(); }

void WwiseResLoading::Destroy() {
    if (ins) Scene::Destroy(std::exchange(ins, nullptr)->Object());
}

void WwiseResLoading::Created() {
    txtTip = Panels::Part<UiText>(Object(), "PnlBG/Text");
    sldProgress = Panels::Part<Slider>(Object(), "PnlBG/Mask/SldProgress");
    imgComic = Panels::Part<RawImage>(Object(), "PnlBG/BGUnpack");

    Panels::Show(txtTip, false);
    if (Entry::IsBarBare()) Panels::Show(Object()->Child("PnlBG/BgProgress"), false);
    Entry::FitPicture(imgComic->Rect());

    uiCanvas = Object()->Get<Canvas>();
    orignalCamera = Object()->Below<Camera>(Include::Inactive);
    UpdateCamera();
}

void WwiseResLoading::Frame() {
    UpdateCamera();
    if (progress) sldProgress->SetValue(*progress);
}

void WwiseResLoading::Disabled() {
    progress.reset();
    if (imgComic) imgComic->SetTexture(nullptr);
    for (const std::string& path : std::exchange(loadedTexs, {})) AssetsUnload::RemoveTexture2D(path);
}

void WwiseResLoading::Display() {
    sldProgress->SetValue(0);
    txtTip->SetText(TipLoad::Get("Tip27"));
    Panels::Show(txtTip, true);

    imgComic->SetTexture(ChoosePicture());
    Utils::SetAndModifyBackground(Object(), "PnlBG/BG", bgImgPath, /*fSourceRate=*/-1, /*bOffset=*/true);
}

Ref<Texture> WwiseResLoading::ChoosePicture() {
    if (Update::EntryMgr::IsOpenUpdaterThread())
        if (auto intro = Update::UpdaterIntroduce::LoadTextureByIndex(0)) return intro;
    if (auto builtIn = Resources::Load<Texture>("Texture/" + Path::StemOf(bgImgPath))) return builtIn;

    loadedTexs.Add(bgImgPath);
    return Assets::Load<Texture>(bgImgPath, Assets::Way::Temp10);
}

void WwiseResLoading::UpdateCamera() {
    if (Entry::Ins && !entryCamera) entryCamera = Entry::Ins->Object()->Below<Camera>();
    if (!uiCanvas || (!entryCamera && !orignalCamera)) return;

    uiCanvas->SetCamera(entryCamera ? entryCamera : orignalCamera);
    if (orignalCamera) orignalCamera->SetEnabled(!entryCamera);
}
} // namespace Game
