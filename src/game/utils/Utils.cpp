// What scripts reach of Game.Utils. Its methods lie with their subjects.
#include "game/utils/Utils.h"
#include "core/InDataFolder.h"
#include "core/Random.h"
#include "engine/animation/Animator.h"
#include "engine/io/File.h"
#include "engine/net/Http.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Font.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/routine/Routine.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiText.h"
#include "game/config/records/Levels.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/net/FileDownloadHandler.h"
#include "game/online/room/RoomPlayer.h"

// Hands the static functions and tuning values of Utils to the reflection layer, so that scripts
// find them by name. DescribeMembers gives the reader one entry after another: the MEMBERS lists
// take names as they stand, and single d.Member calls serve where an overload must be picked, a
// template's types fixed, a default supplied or a wrapper put in between. Several file functions
// are entered through InDataFolder or CheckInDataFolder, so a script's call takes another way
// there than a direct C++ call.
REGISTER(Game::Utils)

namespace Game {
// As a template defined in a source file, it can be instantiated implicitly only for readers used
// in this translation unit.
template <class Reader>
void Utils::DescribeMembers(Reader& d) {
    using Engine::Overload, Engine::Bytes;
    using Texts = std::vector<std::string>;
    using Ints = std::vector<int>;
    using Text = std::string;

    // Overloaded names are kept out of these lists, because the address of such a name is
    // ambiguous until a signature picks one; they follow as single entries.
    MEMBERS(Utils, GetByteDesc, GetByteDesc2, ParseTime, Timespan, TimePassFormat, IsCurrTimeInRange, NumberToChinese,
            FormatString, String2Float, String2IntArray, LoadBits, SetBits, EnumToInt, GetStringLength, GetStrLen,
            ReverseString, GetByteArrayFromChatMsg, CompareArray, ArrIsEmptyOrNull, IsNullObject,
            RandomOneResultByWeight, GetRandomCirclePos, Distance, SqrDistance, GetPointByDistance)
    MEMBERS(Utils, GetRandom)
    // Scripts give an example of each value, for its type: String2Params("1,abc", {0, ""}) returns {1, "abc"}.
    d.Member(
        "String2Params", +[](std::string_view str, std::vector<Engine::Value> values) {
            std::vector<ParamNode> nodes;
            // An empty example holds no type, so text is assumed for it. The example also becomes
            // the node's starting value, so a node that String2Params doesn't write gives the
            // example back.
            for (const Engine::Value& example : values)
                nodes.push_back({example ? example.HeldType() : &Engine::TypeOf<Text>(), example});
            String2Params(str, nodes);
            // Results go back by position, into the lambda's own copy of the list. The transform
            // doesn't lengthen that list, so there must still be no more nodes than examples.
            std::ranges::transform(nodes, values.begin(), &ParamNode::value);
            return values;
        });
    // A second script name for the function already listed as IsNullObject; a change to it reaches
    // both.
    d.Member("isNull", &Utils::IsNullObject);
    d.Member("DateTime", Overload<Text(std::string_view)>(&Utils::DateTime));
    d.Member("DateTime", Overload<Text(std::string_view, std::uint32_t)>(&Utils::DateTime));
    // The pieces stay text, and the caller chooses the separator. Numbers have String2IntArray,
    // which splits at '-': "1-2-3" gives {1, 2, 3}. An empty text gives an empty list, not one
    // empty piece.
    d.Member("String2Arr", &Utils::String2Arr<Text>);
    d.Member("IsContains", &Utils::IsContains<Ints, int>);
    d.Member("IsContains", &Utils::IsContains<Texts, Text>);
    d.Member("CalBesselLinePosition", Overload<Vec3(float, Vec3, Vec3, Vec3)>(&Utils::CalBesselLinePosition));
    d.Member("CalBesselLinePosition", Overload<Vec3(float, Vec3, Vec3, Vec3, Vec3)>(&Utils::CalBesselLinePosition));

    // A default argument isn't part of a function pointer's type, so the one in the header is lost
    // here and has to be given again.
    d.Member("IsEnableGM", &Utils::IsEnableGM, Engine::Defaults(true));
    MEMBERS(Utils, IsEditor, IsAndroid, IsIOS, SetPlatform, GetPlatform, IsNetworkOk, IsValidIpAddess, CanOpenDeeplink,
            IsSupportOpenGLES3, GetMemorySize, GetOperatingSystem, IsNotifyPermissionEnabled, GetTimeStamp, DoVibrate,
            AddLocalNotification, CopyTxt, QuitGame, DeleteAllPlayerPrefs, SetAutoReconnectTime, LinkGameSir,
            InitAdjustEvent, FixFunction)
    MEMBERS(Utils, MaxRecoveryNormalStateTime, ShowOrHideReconnectSafeTime, ReportToNRVTime,
            ReconnectionForActiveGameInterval, mapdebug, sqrECIgnoreDistance, cartoonAutoPlayTime,
            sqrOtherPlayerDebugMoveDistance, sqrLocalPlayerDebugMoveDistance, DebugMoveTimeLimit, IsUpdated,
            OpenAssetPreloadWarning, IsApplyExitGame, IsCheckMonsFail, ExitNeedCheckMon, IsMissionSuccess,
            IsCheckNavMesh, AutoReconnectTime, AutoReconnectTimeTCP, BlinkDoTrigger)
    MEMBERS(Utils, hotFixFloat1, hotFixFloat2, hotFixFloat3, hotFixBool1, hotFixBool2, hotFixBool3, hotFixInt1,
            hotFixInt2, hotFixInt3)

    MEMBERS(Utils, HandlerVantroWebRequest, WaitVantroWebSendRequest, WaitVantroWebData, ReqestVantroWebData,
            SendHttpData, ReportDisconnectData, GetPingTime, CanOpenURL, GetMacAddress, SetReConnectionWaitTime,
            GetLastRevTimeOnline)

    MEMBERS(Utils, IsOpenUpdaterWhilePlaying, IsOpenQtray, OpenAndCloseLightingCheck, RestoreWwiseRender,
            SetEnableAnimatorWwise, GetEnableAnimatorWwise, SeekLoginBGM)

    MEMBERS(Utils, CheckFileExists, GetFileSize, SaveDebugFile, LoadDebugFile, WriteAudio, ReadJson)
    constexpr bool (*saveLines)(const Text&, const Texts&) = &Utils::SaveFile;
    // The declared pointer type picks the overload, and constexpr lets the pointer serve as a
    // template argument below. The size comes before the start: size 4 and beginIdx 8 write bytes
    // 8 to 11.
    constexpr void (*savePart)(const Text&, const Bytes&, int, int) = &Utils::SaveFile;
    constexpr void (*saveBlocks)(const Text&, const std::vector<Bytes>&, const Ints&) = &Utils::SaveFile;
    d.Member("SaveFile", &InDataFolder<saveLines>::Run);
    d.Member("SaveFile", &InDataFolder<savePart>::Run);
    // Without sizes the blocks are written whole. With blocks of 10 and 6 bytes and sizes {4}, the
    // file gets 4 + 6 = 10 bytes.
    d.Member("SaveFile", &InDataFolder<saveBlocks>::Run, Engine::Defaults(Ints()));
    d.Member("CreateDirectory", &InDataFolder<&Utils::CreateDirectory>::Run);
    d.Member("DeleteFile", &InDataFolder<&Utils::DeleteFile>::Run);
    d.Member("OpenFileExplore", &InDataFolder<&Utils::OpenFileExplore>::Run);
    d.Member("SaveObject", &InDataFolder<&Utils::SaveObject>::Run);
    // The path is the second argument here, while the functions wrapped above take it first, so
    // the check is called by hand. It must stay ahead of the write, and can prevent it only by
    // throwing.
    d.Member(
        "Serialize", +[](const Engine::Value& obj, const Text& savePath) {
            CheckInDataFolder(savePath);
            Serialize(obj, savePath);
        });
    // Scripts pass Bytes, which the lambda turns into the view that CalcCRC32 takes. `len` is an
    // end index, not a count: len 10 with offset 4 covers the six bytes 4 to 9.
    d.Member(
        "CalcCRC32", +[](const Bytes& content, int len, int offset, std::uint32_t prev) {
            return CalcCRC32(content, len, offset, prev);
        });
    d.Member(
        "CalcMD5", +[](const Bytes& content) { return CalcMD5(content); });
    // Only the form with a range is entered here; the one-argument form, whose sum names files and
    // bundles, is not.
    d.Member("CalcStringCRC32",
             Overload<std::uint32_t(std::string_view, int, int, std::uint32_t)>(&Utils::CalcStringCRC32));

    // The component helpers, such as GetAllComponents, are templates without an address until
    // their type is fixed, and have no entry here.
    MEMBERS(Utils, SetParent, Clone, ClearChild, Destroy, DestroyImmediate, IsDestroyed, SearchHierarchyForBone,
            FindNameAllChild, GetGameObjectPath, ChangeLayer, GetPlayerModel, DoAnimatorPlay, BorderEffInit)
    d.Member("setLayer", Overload<void(const ObjectPtr&, int)>(&Utils::setLayer));
    d.Member("setLayer", Overload<void(const ObjectPtr&, int, int)>(&Utils::setLayer));
    d.Member("setLayer", Overload<void(const ObjectPtr&, int, const Ints&)>(&Utils::setLayer));
    d.Member("setLayer", Overload<void(const ObjectPtr&, int, const Texts&)>(&Utils::setLayer));

    MEMBERS(Utils, allCameras, sharedMaterials, ClearTempData, ChangeSkinedMeshVisibility, ChangeMeshVisibility,
            ChangeAllMeshVisibility, SetRenderOrderInLayer, SetSpriteRenderAddOrderInLayer, SetBlockFloat,
            SetBlockColor, SetBlockVector, GetNoiseTex, LoadShader, FindShader, LoadBloomShader, LoadFont,
            GetMainCamera, FindTopCamera, AddOrClearBlur, SetParticleScaler, SetPartileLength, ModifyParticleObj)
    d.Property("propertyBlock", &Utils::propertyBlock);

    MEMBERS(Utils, GetScreenRateType, IsWidthMatchMode, GetScreenSize, GetScreenSizeWithFixedScale, GetVedioRectSize,
            GetScreenRate, CartoonStandardScreen, CartoonStandardScreenHight, CommonStandardScreenHight,
            GetLocalScreenPosition, CartoonScaleInHeightMatchMode, AutoAdaptation, L2DCardAdapter,
            InitScreenOrientation, SetAndModifyBackground, ModifyBackground)
    d.Member("IsPointerOverBlockObject", Overload<bool()>(&Utils::IsPointerOverBlockObject));
    d.Member("IsPointerOverBlockObject", Overload<bool(float, float)>(&Utils::IsPointerOverBlockObject));
    // GetPointerUIObject returns the hits of the latest pointer test, so a script has to read them
    // before it makes another test.
    MEMBERS(Utils, IsNotPointerOverUIObject, GetPointerUIObject, IsPointerOverUIObject, ExecuteClickEvents,
            ExecutePointerDownEvents, ExecutePointerUpEvents, RemoveUIEvents, RemoveCollidersInUI,
            ScreenPointToLocalPointInRectangle, SetRawImage, ClearRawImageCache, FixImageMissing, CheckTweenType,
            SaveOrGetSortConfig, GetTextWidth, SetTextWithEllipsis)

    MEMBERS(Utils, GetNewCard, GetNewWeapon, GetNewRune, GetCCInfo, UpdateItemInfo, GetPart, SkillInfo2Id)
    MEMBERS(Utils, ChangeGirl, KillGirlSummon, HiddenTeamPlayer, PushGirl, GetLevelPlayer, GetPvpRoomPlayersInfo,
            ShowUIPvpFight, PlayKillMonsterAnimation, SetActMonsterParameter, GetOfflineMonsLevelInConfig,
            GetChallengeAttribute, GetChallengeAttributeKeys, GetFightGirlNameByIdx, GetFightTotalDamageByIdx,
            GetFightSkillDamageByIdx, OpenAutoFight, RevivePlayer, ReviveTeam, CanRevive, GetReviveMoney, IsOffline,
            OnReconnetOnline, Invincible, NpcInvincible, PauseGame, GM_KillAllEnemy, SetForbidEnemy, KillBattleBot,
            OnlineReviveDebug, isOpen)
    d.Member("B_AutoController", &Utils::B_AutoController, Engine::Defaults(std::optional<bool>()));
    // The empty default means "read". It can't be 0, since 0 is itself a mask to set: no argument
    // returns the present mask, while 5 sets bits 0 and 2.
    d.Member("B_AutoSkill", &Utils::B_AutoSkill, Engine::Defaults(std::optional<int>()));
}
} // namespace Game
