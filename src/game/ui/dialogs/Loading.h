#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/scene/Component.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Engine {
class RawImage;
class Slider;
class Texture;
class UiText;
} // namespace Engine

namespace Game {
struct LoadingTipsEvent;
struct LoadingTipsTypeWeight;
struct MapInfo;

// A picture of the loading screen: a row of Load/loadingtips.txt.
struct LoadInfo {
    std::string sKey;
    std::string sPath;
    bool bHave = false; // it has a place of its own on 4:3 screens:
    float fPathX = 0;
    float fPathY = 0;
    std::string unlockCondition; // asked of the scripts; empty is always unlocked
    int probability = 0;         // its weight in the draw
    std::string startTime;       // "MM-dd-HH-mm"; empty is always
    std::string endTime;

    DESCRIBE(LoadInfo, (), sKey, sPath, bHave, fPathX, fPathY, unlockCondition, probability, startTime, endTime)
};

// The screen that covers the load of a map, with a drawn picture, a changing tip and a progress bar. It is made from
// "UI/UI_Loading.prefab" and survives scene changes. Closing it raises OnUILoadingClosed.
class Loading : public Engine::Component {
  public:
    static inline bool DontShowLoadingBG = false; // the next showing is plain black
    static inline std::vector<LoadInfo> content;
    static inline Engine::OrderedSet<std::string> ignoreList; // pictures whose path contains one of these are dropped
    // Of the picture that was loaded last.
    static inline std::string lastBundleName;
    static inline std::string lastBgPath;

    std::vector<std::string> MapTypes; // on maps of these types, the close event carries true
    bool bShowComic = true;            // whether there is a picture at all

    static void Show(const std::shared_ptr<MapInfo>& info);
    // From 0 to 1. Without a value the bar stays where it is.
    static void SetProgress(std::optional<float> value);
    static void Hide();
    static void Destroy();
    static bool IsOpen();
    static void RemoveImageLoading(const std::string& name);
    // Loads the picture again after a change of scenes has unloaded it.
    static void ReloadBg();
    // Lets go of the pictures of this showing.
    void UnloadAll();

    void Created() override;
    void Frame() override;
    void Disabled() override;

  private:
    static void Init();
    static bool Create();
    void Display();
    void RandomTip();
    const LoadInfo* DrawPicture();
    Engine::Ref<Engine::Texture> LoadTexture2D(const std::string& path);
    void FitPicture(const std::string& path);
    void RandomTxtTips();
    const LoadingTipsEvent* DrawSpecialTip() const;
    const LoadingTipsEvent* DrawCommonTip() const;

    static inline Engine::Ref<Loading> ins;
    static inline bool isInited = false;

    Engine::Ref<Engine::UiText> txtTip;
    Engine::Ref<Engine::Slider> sldProgress;
    Engine::Ref<Engine::RawImage> imgComic;
    Engine::Ref<Engine::SceneObject> objBgProgress;

    std::vector<std::shared_ptr<LoadingTipsEvent>> tipsEvents;
    std::vector<std::shared_ptr<LoadingTipsTypeWeight>> tipsTypeWeights;
    std::shared_ptr<MapInfo> currMap;
    Engine::OrderedSet<std::string> loadedTexs;
    std::optional<float> progress;
    int preShowIndex = 0;    // of the last picture, among the unlocked ones
    bool isRefresh = false;  // the tip changes every few seconds
    float lastUpdateTip = 0; // real time

    DESCRIBE_CLASS(Loading, (Engine::Component)) {
        MEMBERS(Loading, DontShowLoadingBG, content, ignoreList, lastBundleName, lastBgPath, MapTypes, bShowComic, Show,
                Hide, Destroy, IsOpen, RemoveImageLoading, ReloadBg, UnloadAll)
        d.Member("SetProgress", &Loading::SetProgress, Engine::Defaults(std::optional<float>()));
    }
};
} // namespace Game
