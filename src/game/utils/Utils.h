#pragma once
#include "engine/io/Bytes.h"
#include "engine/io/Log.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/random/Random.h"
#include "engine/reflect/Type.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Animator;
class Camera;
class Font;
class HttpRequest;
class Material;
class Renderer;
class Routine;
class Shader;
class ShaderValues;
class Texture;
class TweenAnimation;
class UiRect;
class UiText;
struct UiHit;
} // namespace Engine

namespace Online {
struct Random;
class RoomPlayer;
} // namespace Online

namespace Game {
class BaseItem;
struct ChallengeAttribute;
class CharacterCard;
class FileDownloadHandler;
class PlayerFightingData;
class RuneItem;
class WeaponItem;

// Classes of screens by width to height.
DEFINE_ENUM(EScreenType, int, Type_None, Type2_1, Type16_9, Type4_3, Type8_5, Type2340_1080, Type2248_1080)

// Helpers that every subject and the scripts call. One class, with a source for each topic.
class Utils {
  public:
    using Vec3 = Engine::Vec3;

    // ---- Text, time and numbers (UtilsText.cpp). Dates are in the server's time zone.

    // Returns "1024", "1.00KB" or "1.000M".
    static std::string GetByteDesc(int bytes);
    // Returns "1024B".
    static std::string GetByteDesc2(std::int64_t bytes);
    // Return the present, and a time in seconds since 1970, in this format.
    static std::string DateTime(std::string_view format);
    static std::string DateTime(std::string_view format, std::uint32_t timestamp);
    // "20240131", perhaps with hour, minute and second behind and with ";" between, in seconds since 1970; else -1.
    static std::int64_t ParseTime(std::string_view date);
    // "d h:m:s": each letter that is there takes its share, and larger units that aren't are not split off.
    static std::string Timespan(float time, std::string format);
    // 1 when the time is still to come and -1 otherwise, then days, hours, minutes and seconds up to it or since it.
    // With `bOneResult` the first two are the largest unit left (1 days to 4 seconds) and its number, or 5 and 0.
    static std::vector<int> TimePassFormat(std::uint32_t timestamp, bool bOneResult);
    // "MM-dd-HH-mm" by the device's clock; the range may run over New Year.
    static bool IsCurrTimeInRange(std::string_view startTime, std::string_view endTime);

    // Returns the number in Chinese, digit by digit.
    static std::string NumberToChinese(std::string_view numberStr);
    // Returns "1,234.5" for a number in English, and any other value as it is.
    static std::string FormatString(std::string value);
    static std::optional<float> String2Float(std::string_view str);

    static std::vector<int> String2IntArray(std::string_view src) { return String2Arr<int>(src, '-'); }

    // Throws if a part doesn't fit.
    template <class T>
    static std::vector<T> String2Arr(std::string_view str, char split) {
        std::vector<T> list;
        if (str.empty()) return list;
        for (std::string_view part : Engine::Text::Pieces(str, {&split, 1})) list.push_back(Engine::Text::To<T>(part));
        return list;
    }

    struct ParamNode {
        const Engine::Type* type = nullptr; // wanted
        Engine::Value value;
    };

    // Reads values of the wanted types from a text such as "1,abc,0.5".
    static void String2Params(std::string_view str, std::vector<ParamNode>& results);
    // Bits `begin` to `end` of a word, both included.
    static std::uint32_t LoadBits(std::uint32_t src, int begin, int end);
    static std::uint32_t SetBits(std::uint32_t src, int begin, int end, std::uint32_t val);

    static int EnumToInt(const Engine::Value& e) { return e.As<int>(); }

    // Returns the length, in which ASCII characters count 1 and all others 2.
    static int GetStringLength(std::string_view str);
    static int GetStrLen(std::string_view str);
    static std::string ReverseString(std::string_view str);
    // Cuts a block out of a chat message: three digits, the key and a payload, the digits counting the last two.
    static bool GetByteArrayFromChatMsg(std::string_view strMsg, std::string_view strKey, std::string& strHead,
                                        std::string& strMiddel, std::string& strEnd);

    // ---- Lists

    template <class List, class T>
    static bool IsContains(const List& arr, const T& find) {
        return std::ranges::find(arr, find) != std::end(arr);
    }

    // Returns each value once.
    template <class T>
    static std::vector<T> GetIntersect(const std::vector<T>& ls1, const std::vector<T>& ls2) {
        std::vector<T> both;
        for (const T& item : ls1)
            if (IsContains(ls2, item) && !IsContains(both, item)) both.push_back(item);
        return both;
    }

    template <class T>
    static std::vector<T> MergeArray(std::vector<T> a1, const std::vector<T>& a2) {
        a1.insert(a1.end(), a2.begin(), a2.end());
        return a1;
    }

    static bool CompareArray(const std::vector<int>& arrA, const std::vector<int>& arrB) { return arrA == arrB; }

    // Returns true if the list is empty or holds only 0.
    static bool ArrIsEmptyOrNull(const std::vector<int>& arr);

    static bool IsNullObject(const Engine::Ref<Engine::Object>& o) { return !o; }

    // Returns a map's first entry in its own order, or a default pair when it is empty.
    template <class Map>
    static auto GetFirst(const Map& dic) {
        using Traits = Engine::MapTraits<Map>;
        for (const auto& [key, value] : dic) return std::pair(key, value);
        return std::pair<typename Traits::Key, typename Traits::Mapped>();
    }

    // ---- Chance. Only GetRandom gives numbers on which the peers of a fight agree.

    // Returns an index, drawn by the weights, or -1 for an empty list.
    static int RandomOneResultByWeight(const std::vector<int>& items);

    template <class T>
    static void SetArrayRandom(std::vector<T>& list) {
        for (int k = static_cast<int>(list.size()); k > 0; --k) std::swap(list[k - 1], list[Engine::Random::Int(0, k)]);
    }

    static Vec3 GetRandomCirclePos(float range);
    // Returns the random numbers of the object's unit, or else of the fight's room.
    static Online::Random& GetRandom(const Engine::Ref<Engine::SceneObject>& obj);

    // ---- Geometry (UtilsGeometry.cpp); distances leave out the height.

    static float Distance(Vec3 from, Vec3 to);
    static float SqrDistance(Vec3 from, Vec3 to);
    // Returns the point at a distance from `start` towards `end`, or beyond it.
    static Vec3 GetPointByDistance(Vec3 start, Vec3 end, float distance);
    static Vec3 CalBesselLinePosition(float t, Vec3 p1, Vec3 p2, Vec3 p3);
    // Past the end it returns the third point, by which flights along it end.
    static Vec3 CalBesselLinePosition(float t, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4);

    // ---- What this build and this device are (UtilsPlatform.cpp)

    static bool IsEditor() { return false; }

    // Returns true if the package allows the developers' tools. The room server never has them. Scripts pass the
    // argument, which changes nothing.
    static bool IsEnableGM(bool isMainThread = true);

    static bool IsAndroid();
    static bool IsIOS();
    // Sets the platform of the package.
    static void SetPlatform(const std::string& platform);
    // Returns the platform as requests to the servers carry it.
    static std::string GetPlatform();
    static bool IsNetworkOk();
    // Returns true for exactly four numbers without leading zeros.
    static bool IsValidIpAddess(std::string_view ip);
    static bool CanOpenDeeplink(const std::string& url);
    static bool IsSupportOpenGLES3();
    // Returns the memory in megabytes.
    static int GetMemorySize();
    static std::string GetOperatingSystem();
    static bool IsNotifyPermissionEnabled();
    // Returns the seconds since 1970 UTC by the device's clock.
    static double GetTimeStamp();
    // Vibrates, unless the player has switched that off.
    static void DoVibrate();
    // Return what the package says.
    static bool IsOpenUpdaterWhilePlaying();
    static bool IsOpenQtray();
    // Shows a notification after a delay in seconds.
    static void AddLocalNotification(const std::string& title, const std::string& contxt, int delayTime);
    // Puts the text on the clipboard.
    static void CopyTxt(const std::string& str);
    static void QuitGame();
    static void DeleteAllPlayerPrefs();
    static void SetAutoReconnectTime(int idx, float time);
    // Scripts and the start call these, and patches may fill them. By themselves they do nothing.
    static void LinkGameSir();
    static void InitAdjustEvent();
    static bool FixFunction(int functionID);

    // ---- Switches and tuning values that scripts may change during a run. Times are in seconds, "sqr" is a squared
    // distance.

    static inline float MaxRecoveryNormalStateTime = 15; // a girl waits so long for her animator to stand or run again
    static inline float ShowOrHideReconnectSafeTime = 8; // the reconnect box stays closed at least so long
    static inline float ReportToNRVTime = 5500; // after it, a reconnection may log in through the channel again
    static inline float ReconnectionForActiveGameInterval = 2; // after coming back to the app, it connects by itself
    static inline bool mapdebug = false;
    static inline float sqrECIgnoreDistance = 28 * 28; // in the survival mode, units farther off than this aren't near
    static inline float cartoonAutoPlayTime = 0;       // taken once by the comic's automatic play
    static inline bool IsUpdated = false;              // a patch was applied in this run
    static inline bool IsApplyExitGame = false;        // the app is quitting: nothing is tidied up any more
    static inline bool OpenAssetPreloadWarning = true; // warns of assets that no preload list holds
    static inline bool IsCheckNavMesh = true;          // breaking monsters return to the walkable ground
    static inline bool BlinkDoTrigger = true;          // the level hears its gears' triggers

    // How far units may be off their synchronised place, and how long the local one may stay farther away.
    static inline float sqrOtherPlayerDebugMoveDistance = 9;
    static inline float sqrLocalPlayerDebugMoveDistance = 16;
    static inline float DebugMoveTimeLimit = 4;

    // The end of a won level looks for missing monsters if the first two are set and the third is not.
    static inline bool ExitNeedCheckMon = true;
    static inline bool IsCheckMonsFail = false;
    static inline bool IsMissionSuccess = false;

    // The seconds after which the link to the room is tried again, by attempt.
    static inline std::vector<float> AutoReconnectTime{1.1f, 1.35f, 1.75f, 2, 2.5f};
    static inline std::vector<float> AutoReconnectTimeTCP{2.5f, 3, 3.5f, 4, 4};

    // Free for scripts and patches. With hotFixInt3 set, comics load Live2D models through the group loader.
    static inline float hotFixFloat1 = 0;
    static inline float hotFixFloat2 = 0;
    static inline float hotFixFloat3 = 0;
    static inline bool hotFixBool1 = false;
    static inline bool hotFixBool2 = false;
    static inline bool hotFixBool3 = false;
    static inline int hotFixInt1 = 0;
    static inline int hotFixInt2 = 0;
    static inline int hotFixInt3 = 0;

    // ---- Web requests and the connection (UtilsNetwork.cpp)

    using RequestPtr = std::shared_ptr<Engine::HttpRequest>;
    using Done = Engine::Callback<void()>;
    using TextDone = Engine::Callback<void(std::string)>;

    // Returns a name or value as a query or form carries it.
    static std::string EscapeForm(std::string_view text);
    static RequestPtr HandlerVantroWebRequest(const std::string& url,
                                              const std::shared_ptr<FileDownloadHandler>& downloadHander);
    static Engine::Routine WaitVantroWebSendRequest(RequestPtr w, Done callFail, Done callDone);
    static Engine::Routine WaitVantroWebData(std::string url, TextDone callCompleted, Done callFail, bool isGet,
                                             std::string jsonParam);
    // Returns false if there is no object that could run it.
    static bool ReqestVantroWebData(const std::string& url, const TextDone& callCompleted, const Done& callFail,
                                    bool isGet);
    static Engine::Routine SendHttpData(std::string url, Engine::OrderedMap<std::string, std::string> dicData);
    // Reports a lost connection, at most once in 100 seconds.
    static void ReportDisconnectData();
    // Returns the time in milliseconds, or -1. Waits up to 3 seconds.
    static std::int64_t GetPingTime(const std::string& host);
    // Asks the server, and waits for its answer.
    static bool CanOpenURL(const std::string& url);
    static std::string GetMacAddress();
    static void SetReConnectionWaitTime(float time);
    static float GetLastRevTimeOnline();

    // ---- Sound (UtilsSound.cpp)

    static void RestoreWwiseRender();
    static void SetEnableAnimatorWwise(bool enable);
    static bool GetEnableAnimatorWwise();
    // Lets the sound engine's music go on where that of the patch screen has got to, and ends that one.
    static void SeekLoginBGM();

    // ---- Files, JSON and checksums (UtilsFiles.cpp). Files are replaced only when the new one is complete.

    // Writes lines.
    static bool SaveFile(const std::string& path, const std::vector<std::string>& content);
    // Writes `size` bytes from `beginIdx` on; a size of 0 means to the end.
    static void SaveFile(const std::string& path, const Engine::Bytes& content, int size, int beginIdx);
    // Writes blocks, each cut to its size where there is one.
    static void SaveFile(const std::string& path, const std::vector<Engine::Bytes>& contents,
                         const std::vector<int>& sizes);
    // Creates the folder, or that of a file's path.
    static void CreateDirectory(const std::string& path);
    static void DeleteFile(const std::string& file);
    // Returns true if a bundle holds the file.
    static bool CheckFileExists(std::string_view path);
    static std::int64_t GetFileSize(const std::string& path);
    // Takes a bare file name.
    static void SaveDebugFile(const std::string& file, const std::string& content);
    static std::string LoadDebugFile(const std::string& path);
    static void OpenFileExplore(const std::string& folderPath);
    static void WriteAudio();

    // Writes a record, or one in a std::shared_ptr, as JSON without the members that have their default.
    static void SaveObject(const std::string& path, const Engine::Value& obj);

    template <class T>
    static std::shared_ptr<T> LoadObject(const std::string& path) {
        return FromJson<T>(LoadFileText(path));
    }

    // Reads it from a bundle.
    template <class T>
    static std::shared_ptr<T> LoadJson(const std::string& jsonPath) {
        return FromJson<T>(LoadAssetText(jsonPath));
    }

    // Logs what is wrong with the file instead of throwing.
    template <class T>
    static std::shared_ptr<T> LoadJsonDirect(const std::string& path) {
        std::shared_ptr<T> record;
        Engine::Log::Guard(path, [&] { record = LoadObject<T>(path); });
        return record;
    }

    // Returns maps and lists of values, or an empty value unless the file holds an object.
    static Engine::Value ReadJson(const std::string& path);
    // Writes a form that only this program reads.
    static void Serialize(const Engine::Value& obj, const std::string& savePath);

    // Throws if the file holds another class.
    template <class T>
    static std::shared_ptr<T> DeSerialize(const std::string& path) {
        return std::static_pointer_cast<T>(DeSerialize(path, Engine::TypeOf<T>()));
    }

    // Return the sum of the bytes from `offset` up to the index `len`, going on from the sum `prev`; 0 without bytes.
    static std::uint32_t CalcCRC32(Engine::BytesView content, int len, int offset, std::uint32_t prev);
    static std::uint32_t CalcStringCRC32(std::string_view content, int len, int offset, std::uint32_t prev);
    // Returns the sum that names files and bundles.
    static std::uint32_t CalcStringCRC32(std::string_view content);
    static std::string CalcMD5(Engine::BytesView content);

    // ---- Scene objects (UtilsScene.cpp). Searches reach active objects only, unless they say otherwise.

    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static void SetParent(const ObjectPtr& parent, const ObjectPtr& self, bool bReset, bool bNotScale);
    static ObjectPtr Clone(const ObjectPtr& obj, const ObjectPtr& parent, bool active);
    static void ClearChild(const std::string& socketName, const ObjectPtr& parentTrans);
    // Destroys the object at the end of the frame.
    static bool Destroy(const Engine::Ref<Engine::Object>& obj);
    static bool DestroyImmediate(const ObjectPtr& obj);

    static bool IsDestroyed(const ObjectPtr& obj) { return !obj; }

    static ObjectPtr SearchHierarchyForBone(const ObjectPtr& current, std::string_view name);
    static ObjectPtr FindNameAllChild(const ObjectPtr& parent, std::string_view name, bool includeInactive);
    static std::string GetGameObjectPath(const ObjectPtr& transform);

    // Adds one component of each descendant.
    template <class T>
    static void GetAllComponents(const ObjectPtr& obj, std::vector<Engine::Ref<T>>& rets) {
        for (const ObjectPtr& child : obj->Descendants())
            if (Engine::Ref<T> found = child->template Get<T>()) rets.push_back(std::move(found));
    }

    template <class T>
    static void GetAllComponentsInChildren(const ObjectPtr& obj, std::vector<Engine::Ref<T>>& rets, bool containSelf) {
        rets.clear();
        if (Engine::Ref<T> own = obj->template Get<T>(); own && containSelf) rets.push_back(std::move(own));
        GetAllComponents(obj, rets);
    }

    // Leaves `rets` as it is if the object's name begins with `ignore`.
    template <class T>
    static void GetComponentsInChildren(const ObjectPtr& obj, std::vector<Engine::Ref<T>>& rets,
                                        std::string_view ignore, bool includeInactive) {
        if (!ignore.empty() && obj->Name().starts_with(ignore)) return;
        rets = obj->template AllBelow<T>(includeInactive ? Engine::Include::Inactive : Engine::Include::Active);
    }

    template <class T>
    static void RemoveChildsComponent(const ObjectPtr& obj) {
        for (const Engine::Ref<T>& found : obj->template AllBelow<T>()) Destroy(found);
    }

    template <class T>
    static Engine::Ref<T> CheckandBindComponent(const ObjectPtr& objBind, bool bEnable) {
        if (!objBind) return {};
        const Engine::Ref<T> bound = objBind->template GetOrAdd<T>();
        bound->SetEnabled(bEnable);
        return bound;
    }

    // Set the layer of the whole subtree, but of nothing at and below an object that has a GameobjectLayer or that an
    // ignore rule names by its layer or its name.
    static void setLayer(const ObjectPtr& go, int layer);
    static void setLayer(const ObjectPtr& go, int layer, int ignoreLayer);
    static void setLayer(const ObjectPtr& go, int layer, const std::vector<int>& listIgnoreLayer);
    static void setLayer(const ObjectPtr& go, int layer, const std::vector<std::string>& ignoreSetLayer);
    static void ChangeLayer(const ObjectPtr& trans, std::string_view layerName, bool isContainChilds);

    // Builds a girl to look at.
    static ObjectPtr GetPlayerModel(int girlId, const std::string& headPath, const std::string& bodyPath,
                                    const std::string& hairPath, const std::string& weaponPath1,
                                    const std::string& weaponPath2, const std::string& animPath,
                                    const std::string& hairAnimPath);
    // Plays a state from `normalizedTime` on, or from its usual start for -1.
    static void DoAnimatorPlay(const Engine::Ref<Engine::Animator>& _animator, const std::string& stateName, int layer,
                               float normalizedTime);
    static void BorderEffInit(const ObjectPtr& pool, const std::string& effName, float effSize);

    // ---- Rendering (UtilsRender.cpp)

    using RendererPtr = Engine::Ref<Engine::Renderer>;
    using CameraPtr = Engine::Ref<Engine::Camera>;

    static std::vector<CameraPtr> allCameras;
    static std::vector<Engine::Ref<Engine::Material>> sharedMaterials; // of the renderer that was changed last
    static Engine::ShaderValues& propertyBlock();                      // shared by all callers
    static void ClearTempData();
    static void ChangeSkinedMeshVisibility(const ObjectPtr& go, bool visible);
    static void ChangeMeshVisibility(const ObjectPtr& go, bool visible);
    static void ChangeAllMeshVisibility(const ObjectPtr& go, bool visible);
    static void SetRenderOrderInLayer(const ObjectPtr& obj, int orderLayer, bool isContainChilds);
    static void SetSpriteRenderAddOrderInLayer(const ObjectPtr& obj, int orderAddLayer, bool isContainChilds);
    // Set a value for one material slot of one renderer; the material itself stays as it is.
    static void SetBlockFloat(const RendererPtr& render, std::string_view FloatName, float value, int index);
    static void SetBlockColor(const RendererPtr& render, std::string_view ColorName, Engine::Color value, int index);
    static void SetBlockVector(const RendererPtr& render, std::string_view VectorName, Engine::Vec4 value, int index);
    // Fills the texture with random greys.
    static void GetNoiseTex(const Engine::Ref<Engine::Texture>& texture2D);
    static Engine::Ref<Engine::Shader> LoadShader(const std::string& path);
    static Engine::Ref<Engine::Shader> FindShader(std::string_view name);
    static void LoadBloomShader();
    static Engine::Ref<Engine::Font> LoadFont(const std::string& path);
    static CameraPtr GetMainCamera();
    // Returns the topmost camera that clears in this way, or in any way for 4; if there is none, the main camera.
    static CameraPtr FindTopCamera(int flag);
    static void AddOrClearBlur(bool flag, const CameraPtr& camera);
    static void SetParticleScaler(const ObjectPtr& targetObj, float psScaler, bool bUseScale);
    static void SetPartileLength(const ObjectPtr& trans, float length);
    // Makes the effect smaller on narrow screens, at each call again.
    static void ModifyParticleObj(const ObjectPtr& go);

    // ---- The screen (UtilsScreen.cpp). The user interface is made for 1280 by 720. Where the screen isn't wider than
    // 16:9, it keeps the width and grows in height, otherwise the other way round.

    using Vec2 = Engine::Vec2;

    static EScreenType GetScreenRateType();
    static bool IsWidthMatchMode();
    // Returns the size in these units.
    static Vec2 GetScreenSize();
    // Return the size of 16:9 around the screen, and within it; based on the width where `fMod` is 0, else the height.
    static Vec2 GetScreenSizeWithFixedScale(float fMod);
    static Vec2 GetVedioRectSize(float fMod1);
    // Returns how much narrower than 16:9 the screen is.
    static float GetScreenRate();

    static Vec2 CartoonStandardScreen() { return {1280, 720}; }

    static Vec2 CartoonStandardScreenHight() { return {1920, 1080}; }

    static Vec2 CommonStandardScreenHight();
    // Returns a position in pixels.
    static Vec2 GetLocalScreenPosition(Vec2 screenPos);
    static float CartoonScaleInHeightMatchMode();
    // Returns how much farther off things stand on wide screens.
    static Vec3 AutoAdaptation();
    static float L2DCardAdapter(std::optional<int> width, bool bgScale);
    // Lets the screen turn by itself, but to landscape only.
    static void InitScreenOrientation();
    // Make a picture of a canvas cover the screen.
    static void SetAndModifyBackground(const ObjectPtr& go, const std::string& BgTrans, const std::string& BgPath,
                                       float fSourceRate, bool bOffset);
    static void ModifyBackground(const ObjectPtr& go);

    // ---- The user interface (UtilsUi.cpp). Points are in pixels.

    // Return true if there is UI below a BlockMouseInput.
    static bool IsPointerOverBlockObject();
    static bool IsPointerOverBlockObject(float x, float y);
    // Ignores UI below an IgnoreMouseInput.
    static bool IsNotPointerOverUIObject(float x, float y);
    // Returns what the last of these tests has hit.
    static const std::vector<Engine::UiHit>& GetPointerUIObject();
    // Ignores resting fingers.
    static bool IsPointerOverUIObject();
    static void ExecuteClickEvents(const ObjectPtr& target);
    static void ExecutePointerDownEvents(const ObjectPtr& target);
    static void ExecutePointerUpEvents(const ObjectPtr& target);
    static void RemoveUIEvents(const ObjectPtr& root);
    static void RemoveCollidersInUI(const ObjectPtr& ui);
    static bool ScreenPointToLocalPointInRectangle(const Engine::Ref<Engine::UiRect>& rect,
                                                   std::optional<Vec2> screenPoint, const CameraPtr& cam,
                                                   Vec2& localPoint);
    // Loads the picture, unless it is shown already.
    static void SetRawImage(const ObjectPtr& ins, const std::string& path);
    static void ClearRawImageCache();
    // Fetches all pictures anew.
    static void FixImageMissing(const ObjectPtr& go);
    // Returns true if the tween has completed; false if it has not, or `anim` is null.
    static bool CheckTweenType(const Engine::Ref<Engine::TweenAnimation>& anim);
    // Stores the settings of a list, or returns the stored ones if `str_cfg` is empty.
    static std::string SaveOrGetSortConfig(const std::string& system, const std::string& str_cfg);
    // Returns the width in pixels.
    static int GetTextWidth(const ObjectPtr& textObj, const std::string& text);
    static void SetTextWithEllipsis(const Engine::Ref<Engine::UiText>& textComponent, const std::string& value);

    // ---- Items that belong to no inventory (UtilsItems.cpp)

    using Part = std::uint32_t;

    // These return null for a template of another kind. The first two raise `breakLevel` until it allows the level.
    static std::shared_ptr<CharacterCard> GetNewCard(Part G, Part D, Part P, Part L, int level, int breakLevel);
    static std::shared_ptr<WeaponItem> GetNewWeapon(Part G, Part D, Part P, Part L, int level, int breakLevel);
    static std::shared_ptr<RuneItem> GetNewRune(Part G, Part D, Part P, Part L, const std::vector<int>& skills,
                                                int level, int breakLevel);
    static std::shared_ptr<CharacterCard> GetCCInfo(Part g, Part d, Part p, Part l, int level, int breakLevel);
    // Raises a card or weapon to a level and its skills to `pLevel`, always with three breakthroughs.
    static std::shared_ptr<BaseItem> UpdateItemInfo(const std::shared_ptr<BaseItem>& item, int level, int breakthrouth,
                                                    int pLevel);
    // Replaces the weapon's parts by one for each special skill, or one; the first has the values and affixes.
    static void GetPart(WeaponItem& weapon, int attack, int critRate, int attSpeed, int breakVal,
                        const std::vector<int>& affixType, const std::vector<int>& affixPoint,
                        const std::optional<std::vector<int>>& spskill);
    // Splits id × 1024 + level.
    static void SkillInfo2Id(std::uint32_t skillInfo, int& id, int& level);

    // ---- The running battle (UtilsBattle.cpp). Without the fight, squad or record that they need, these do nothing
    // and return an empty value. Slots are those of the local squad.

    using RoomPlayers = std::vector<std::shared_ptr<Online::RoomPlayer>>;

    // Offline, puts a girl into slot 0 to 2 and makes her the leader; without `data` it empties the slot. `Recover`
    // then heals the squad, and with `skillEnterCD` also starts its cool-downs. (UtilsChangeGirl.cpp)
    static void ChangeGirl(const std::shared_ptr<PlayerFightingData>& data, int changeIndex, bool Recover,
                           bool skillEnterCD);
    static void KillGirlSummon(int girlIdx);
    static void HiddenTeamPlayer(bool flag);
    // Moves all girls along the x axis.
    static void PushGirl(float n);
    // Returns the leader.
    static ObjectPtr GetLevelPlayer();
    static std::optional<RoomPlayers> GetPvpRoomPlayersInfo();
    static void ShowUIPvpFight(bool val);
    static void PlayKillMonsterAnimation(float playtime, float strength);
    // Tunes the break gauges; without `Recovery` it restores the usual values instead.
    static void SetActMonsterParameter(float breakRate, float DamageReduce, bool Recovery);
    static int GetOfflineMonsLevelInConfig();
    static std::shared_ptr<ChallengeAttribute> GetChallengeAttribute(int chapter, int index, int diff);
    static std::vector<std::string> GetChallengeAttributeKeys(const ChallengeAttribute& attr);
    static std::string GetFightGirlNameByIdx(int idx);
    static int GetFightTotalDamageByIdx(int idx);
    static int GetFightSkillDamageByIdx(int idx);
    // Read the automatic control or the mask of automatic skills, or set it. Without a squad: false and -1.
    static bool B_AutoController(std::optional<bool> val);
    static int B_AutoSkill(std::optional<int> val);
    // Sets whether an idle player's squad turns automatic.
    static void OpenAutoFight(bool open);

    // ---- Online fights

    static void RevivePlayer(int idx);
    static void ReviveTeam();
    // Returns true if the player can revive for money.
    static bool CanRevive();
    static int GetReviveMoney();
    // Returns true without a connection to the game server.
    static bool IsOffline();
    static void OnReconnetOnline();

    // ---- For developers. The first three toggle.

    static void Invincible();
    // Reaches only the monsters that exist now.
    static void NpcInvincible();
    static void PauseGame();
    static void GM_KillAllEnemy();
    static void SetForbidEnemy();
    static void KillBattleBot(int count);
    static void OnlineReviveDebug(int id, int type);
    static inline bool isOpen = false; // the state of NpcInvincible
    // Switches the check off for true, and on for false.
    static void OpenAndCloseLightingCheck(bool bVal);

    DESCRIBE_CLASS(Utils, ()); // in Utils.cpp; higher layers add functions of their own

  private:
    static std::string LoadFileText(const std::string& path);
    static std::string LoadAssetText(const std::string& path);
    static std::shared_ptr<void> DeSerialize(const std::string& path, const Engine::Type& type);

    template <class T>
    static std::shared_ptr<T> FromJson(const std::string& text) {
        const Engine::Json::Node node = Engine::Json::ParseRecord(text);
        if (!node) return nullptr;
        auto record = std::make_shared<T>();
        Engine::Json::ReadInto(node, Engine::TypeOf<T>(), record.get());
        return record;
    }
};
} // namespace Game
