#pragma once
#include "core/SimpleDictionary.h"
#include "engine/live2d/Live2DHooks.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/config/Live2DRecords.h"
#include "features/live2d/model/Live2DAudioInfo.h"
#include <unordered_set>

enum class emPlayerAudioState : int;

namespace gsproto {
struct NoticeLive2dEnableLevel;
struct NoticeLive2dHX;
struct NoticeGirlEnableLevel;
struct NoticeGirlHX;
} // namespace gsproto

namespace Engine {
enum class TextureFormat : int;
}

namespace Game {
class CharacterCard;

// Owns the Live2D girls outside the battle, and drives those that are shown. There is one model for each girl and suit,
// unless a comic asks for copies:
//
//     Live2DMgr::Load(3, 1, [](const Live2DInterface::Ptr& girl) { girl->SetOffsetType("ui_main"); });
class Live2DMgr {
  public:
    using Girl = Live2DInterface::Ptr;
    using Girls = std::vector<Girl>;
    using Loaded = Engine::Callback<void(Girl)>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline SimpleDictionary<std::string, Girls> loaded; // by GetName
    static inline ObjectPtr root;                              // of the models, in the present scene
    static inline bool CustomLoader = false;                   // loads from the built-in resources
    static inline std::unordered_set<std::string> dontUseSharedMesh;

    static inline int EnableLevel = 3; // how many reactions the server allows
    static inline Engine::OrderedMap<int, int> EnableLevelGirl;
    static inline bool IsHX = false;
    static inline Engine::OrderedMap<int, bool> IsHXGirls;
    static inline bool IsEncrypt = true; // the content has the enciphered set of models and pictures
    static inline bool HasPhoneMsg = false;
    static inline bool HasRandomEventCafe = false;
    static inline bool IsPlayMailHintAudio = false; // the hints that were given
    static inline bool IsPlayPhoneHintAudio = false;
    static inline bool IsPlayRandomEventHintAudio = false;
    static inline float mainStayTime = 0;          // seconds that the main screen has shown its girl
    static inline float lastPlayLoopAudioTime = 0; // real time of the last hint
    static inline int& MaskSize = Engine::Live2DHooks::sharedMasks.pixels; // of the masks that all models share
    static inline int& MaskSubdivisions = Engine::Live2DHooks::sharedMasks.subdivisions;
    static inline bool isOpenHDR = false;
    // Only for the scripts
    static inline float TotalTime = 0.35f;
    static inline float TotalDistance = 45;
    static inline std::vector<std::shared_ptr<Live2D::L2dAudioRandom>> audioRandomList;

    static void Initialize();
    static void Clear();     // destroys all models
    static void UnloadAll(); // … and forgets the materials that they share

    // The steps of all models; the current map calls them.
    static void CustomUpdate();
    static void CustomLateUpdate();

    // Names and paths
    static std::string GetName(int girlId, int suitId); // "girl03_l2d01"
    static std::string GetPath(int girlId, int suitId, const std::string& name);
    static std::string GetControllerPath(int girlId, int suitId);
    static std::string GetTexturePath(const std::string& girl, const std::string& suit);

    // Loading (Live2DMgrLoading.cpp). A model is shown once it is loaded.
    static void Load(int girlId, int suitId, const Loaded& onComplete);
    static void Load(const std::shared_ptr<CharacterCard>& card, const Loaded& onComplete);
    static void TryLoad(int girlId, int suitId, const Loaded& onComplete); // leaves a known model as it is
    static Girl Preload(int girlId, int suitId, bool forceNew);            // null when she can't be loaded
    static void PreloadHidden(int girlId, int suitId);
    static Girl LoadImmediately(int girlId, int suitId); // a known model, with its textures
    static Girl LoadMultGirl(int girlId, int suitId);    // a copy that isn't shown, or a new one
    static Girl LoadMultGirlForceNew(int girlId, int suitId);
    static void DealAllMultGirl(const Engine::Callback<void(Girl, bool)>& pCall, bool IsExit);
    // Shows a card in the raw images of these objects, and returns its girl.
    static Girl ShowCard(const std::string& name, const ObjectPtr& texture1, const ObjectPtr& texture2);

    // Who is there
    static Girls& GetGirlList(int girlId, int suitId); // made when missing
    static bool IsLoaded(int girlId, int suitId);
    static bool IsShow(int girlId, int suitId);
    static Girl GetGirl(int girlId, int suitId); // the first, shown or not

    static Girl GetGirl(int girlId) { return GetFirstActiveGirl(girlId); }

    static Girl GetFirstActiveGirl();
    static Girl GetFirstActiveGirl(int girlId);
    static Girl GetActiveGirl(int girlId, int suitId);
    static int GetActiveGirlNum();
    static Girl GetActiveGirlByNum(int num);            // counted from 1
    static Girls OtherCopies(const Live2DModel& model); // of the same girl and suit

    // Hiding and destroying
    static void Hide(int girlId);
    static void Hide(int girlId, int suitId);
    static void HideHLive2d(int girlId); // only her object
    static void HideAll();
    static void HideOther(int girlId, int suit);
    static void UnloadOtherLive2ds(int girlId, int suitId); // hides them and frees their textures
    static void UnLoadAllTextures(bool needUpdateTexture);
    static void ResetAllL2dRoot();
    static void DestroyLive2d(int girlId, int suitId);
    static void UnloadLive2D(int girlId, int suitId); // closes the bundle of a girl who is destroyed
    static void DestroyAllHides();
    static void DestroyOtherLive2ds(int girlId, int suitId);
    static void DestroyLive2dByActiveTime(int liveCount);      // all but those that were shown last
    static void Forget(const Engine::Ref<Live2DModel>& model); // it is being destroyed

    // State of the girls (Live2DMgrState.cpp). Some of it comes from the server.
    static int GetGirlEnableLevel(int girlId);
    static bool GetGirlHX(int girlId);
    static void SetEnableLevel(int level);
    static void SetGirlEnableLevel(int girl, int level); // below -10: she has none of her own any more
    static void SetHX(bool value);
    static void SetGirlHX(int girl, bool value);
    static void SetGirlMood(int girlId, int suitId, int mood);
    static void SetWind(Engine::Vec2 wind); // of the physics of all models

    static bool IsMain() { return isMain; }

    static void SetIsMain(bool value);
    static void ClearGyroscopeGroup(const std::string& name);
    static void AddGyroscopeGroup(const std::string& name, const std::string& path, float value);

    // Lets a shown girl say her line for a situation: at once with `moment`, else when she stands. Returns false when
    // she isn't shown.
    static bool PlayAudio(emPlayerAudioState state, int girlIdx, bool moment);
    static bool PlayAudioById(int state, int girlIdx, bool moment);
    // Plays the next line that waits, or else a hint of the main screen.
    static Live2DAudioInfo PlayGirlAudio(const Engine::Ref<Live2DModel>& model);

    // Handlers of the server's notices
    static void NoticeLive2dEnableLevel(std::uint16_t code, const gsproto::NoticeLive2dEnableLevel& message);
    static void NoticeLive2dHX(std::uint16_t code, const gsproto::NoticeLive2dHX& message);
    static void NoticeLive2dEnableLevelGirls(std::uint16_t code, const gsproto::NoticeGirlEnableLevel& message);
    static void NoticeLive2dHXGirls(std::uint16_t code, const gsproto::NoticeGirlHX& message);

    // Settings
    static void ReloadSetting(); // the tables have changed
    static void ReloadAllModelUIPos();
    static bool OpenRenderTexture(); // models are drawn into slots
    static void SetOpenRenderTexture(bool value);

    static bool DisableVoiceBubble() { return disableVoiceBubble; }

    static void SetDisableVoiceBubble(bool value);
    static void DeleteAllTextTexture();
    static void UnloadUnusedAssets();
    static bool IsOpenHDR();
    static Engine::TextureFormat renderTextureFormat();
    static void SetMaskConfig(const std::string& name, int textureSize, int subCount);
    static bool IsUseSharedMesh(const std::string& name);
    // Scripts pass true for models that shall not share their meshes.
    static void SetIsUseSharedMesh(int girlId, int suitId, bool use);
    static void HaHa(Engine::Bytes& bytes); // scrambles model data, and puts it in order again
    static std::shared_ptr<Live2D::PunishInfo> GetPunishInfo(int id);
    static std::vector<std::shared_ptr<Live2D::L2DGyroscope>> GetLive2DGyroscope();
    static bool HasGame1520(int girlId, int suitId);
    // Returns the share of a motion of this length at which the next one may start: two frames before its end.
    static float GetMotionLimitTime(float length);

  private:
    template <class Call>
    static void ForEach(const Call& call);
    template <class Fits>
    static Girl FirstShown(const Fits& fits);
    template <class Fits>
    static Girls AllThat(const Fits& fits);
    static void DestroyAll(const Girls& girls);
    static void Remove(const Girl& girl);
    static Girl MakeModel(int girlId, int suitId, bool isCopy);
    template <class Fits>
    static Girl HiddenCopy(int girlId, int suitId, const Fits& fits);
    static void ForEachLoaded(const Engine::Callback<void(const Girl&)>& call); // ForEach for the other sources
    static void UpdateState();

    static inline Girls walked;
    static inline bool isMain = false;
    static inline bool disableVoiceBubble = false;

    DESCRIBE_CLASS(Live2DMgr, ()); // in the source
};
} // namespace Game
