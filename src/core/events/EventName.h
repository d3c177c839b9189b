/*
 * Lists the events that GameEvent and GlobalEvent use as keys, in one enumeration that scripts can
 * also reach by name. A handler is registered under one of these values and hears only dispatches
 * of that same value. Names with a common beginning are still separate events: a handler of
 * OnGameQulitySettingChanged does not hear OnGameQulitySettingChanged_MSAA.
 */
#pragma once
#include "engine/reflect/Describe.h"

namespace Game {
// Scripts know the first one as "NULL".
#pragma push_macro("NULL")
#undef NULL
// NULL is a macro in the standard headers and would be replaced before the compiler saw an
// enumerator of that name, so it is undefined for this definition and restored right after it. The
// values count up from 0: NULL is 0, OnNotifyKill 32, OnUpdater_BGMusic 95. A name put in the
// middle shifts all those behind it. Count must stay last, and the assertion below has to be
// raised with each new name, or the build stops.
DEFINE_ENUM(eEventName, int, NULL, OnNotifyTouchCat, OnEnterCafe, OnLeaveCafe, OnCafeRoomChange, OnScaleAnimFinished,
            OnEnterGacha, OnLeaveGacha, OnNotifyItemDataChange, OnNotifyEquipDataChange, OnNotifyCharacterCardChange,
            OnNotifyMoneyChange, OnNotifyPlayerDataChange, OnNotifyMailDataChange, OnNotifyChatChange,
            OnNotifyFriendDataChange, OnNotifyCommentDataChange, OnNotifyHouseDataChange, OnUILoadingClosed,
            OnNotifyPlayerNameChange, OnNotifyPetDataChange, OnNotifyCafeChange, OnNotifyNewRandomEvent,
            OnNotifyNewPromiseData, OnNotifyGirlDataChange, OnNotifyOriginalDataChange, OnNotifyApplyUseSkill,
            OnNotifyUseSkillRet, OnNotifyApplyUseVehicleSkill, OnNotifyUseVehicleSkillRet, OnNotifyPlayerInitComplete,
            OnNotifySwitchGirlSuccess, OnNotifyKill, OnShowFbGuideIcon, OnHideFbGuideIcon, OnNotifyGameStart,
            OnNotifyGameEnd, OnNotifyGamePause, OnNotifyGameGoOn, OnSetGameEndDebuger, OnNotifyGirlDeath,
            OnNotifyEquipSkillSealed, OnNotifyUpdateAutoFight, OnEnterScene, OnLeaveScene, OnEnterSelectChapter,
            OnLeaveSelectChapter, OnHighlightCameraEnable, OnHighlightCameraDisable, OnLevelMissEnemy,
            OnLevelShowMissEnemyCount, OnLevelGoldCount, OnNotifyOnVehicle, OnLevelDropItemNumber, OnBuffLevel,
            OnGlobalVariable, OnNotifyTaskValueChanged, OnCafeDiyObjSelected, OnCafeDiyRoomStatusChanged,
            OnCafeDiyGridSelected, OnCafeDiyUpdateDiyShow, OnCafeDiyUpdateDiyTask, OnCafeDiyObjDragStatus,
            OnCafeLevelUp, OnCafeGirlControlAreaChange, OnRecivePromiseIsOpen, OnRecivePromiseOpenList,
            OnGameQulitySettingChanged, OnGameQulitySettingChanged_Resolution, OnGameQulitySettingChanged_Effect,
            OnGameQulitySettingChanged_MSAA, OnGameQulitySettingChanged_FrameRate,
            OnGameQulitySettingChanged_Reflection, OnGameQulitySettingChanged_Shadow,
            OnGameQulitySettingChanged_PostProcess, OnGameQulitySettingChanged_Outline, OnGameQulitySettingChanged_HDR,
            OnGameQulitySettingChanged_FastShadow, OnGameQulitySettingChanged_OnlineMode, OnLanguageReload,
            OnGetAchieveAward, ShowMonsterHpPer, ShowActivityInfo, ShowSmallTowerInfo, HighLightInfo,
            OnCameraEffect_RainningSetEnablePlayAudio, OnWwiseUpdate_ContinueOrPause, OnWwiseUpdate_AllProgress,
            OnWwiseUpdate_IDProgress, OnWwiseUpdate_DownloadAllComplete, OnWwiseUpdate_AllComplete,
            OnWwiseUpdate_IDComplete, OnWwiseUpdate_IDFailed, OnWwiseUpdate_ChangeAsset,
            OnWwiseUpdate_CancelAllDownload, OnUpdater_BGMusic, Count)
#pragma pop_macro("NULL")
static_assert(static_cast<int>(eEventName::Count) == 96);
} // namespace Game
