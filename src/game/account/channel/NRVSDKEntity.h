/*
 * Defines the plain records that are filled in for the channel's SDK, and the constants that go
 * with two of its calls. Most fields are Text, an optional string, so a field left alone travels
 * as null, while one set to an empty string travels as an empty string. DESCRIBE lists a record's
 * fields for reflection, so a new field has to be declared and listed there too. The records hold
 * no logic and check nothing, so whoever fills one answers for its content.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include <optional>
#include <string>

// The records that the channel's SDK takes. Each travels as a JSON object with all its fields, in their order.
namespace NRVSDKEntity {
using Text = std::optional<std::string>; // null in JSON until it is set

namespace Constants {
// Kinds of openWebActivity.
inline constexpr const char* ACTIVITY_TYPE_GIFT = "GIFT";
inline constexpr const char* ACTIVITY_TYPE_MOBILE_BIND = "MOBILE_BIND";

// States of initNrvLiveRtmpUrl.
inline constexpr int LIVE_STATE_SAVEFILES = 4112;
inline constexpr int LIVE_STATE_UPLOAD = 4113;
inline constexpr int LIVE_STATE_UPLOAD_SAVEFILES = 4114;
} // namespace Constants

// Level, balance, ages and creation time are Text like the rest, so numbers have to be turned into
// text before they are put in.
struct RoleInfo {
    Text Uid;
    Text RoleId;
    Text RoleType;
    Text RoleLevel;
    Text RoleVipLevel;
    Text ServerId;
    Text ZoneId;
    Text RoleName;
    Text ServerName;
    Text ZoneName;
    Text PartyName;
    Text Gender;
    Text Balance;
    Text RoleCreateTime;
    Text AgeInGame;
    Text AccountAgeInGame;
    Text RoleFigure;
    Text Ext;

    DESCRIBE(RoleInfo, (), Uid, RoleId, RoleType, RoleLevel, RoleVipLevel, ServerId, ZoneId, RoleName, ServerName,
             ZoneName, PartyName, Gender, Balance, RoleCreateTime, AgeInGame, AccountAgeInGame, RoleFigure, Ext)
};

struct PayInfo {
    Text Uid;
    Text ProductId;
    Text ProductName;
    Text ProductDesc;
    Text ProductUnit;
    // These four are plain ints, so unlike a Text they cannot be missing: one that is not set
    // travels as 0, not as null.
    int ProductUnitPrice = 0;
    int ProductQuantity = 0;
    int TotalAmount = 0;
    int PayAmount = 0;
    Text CurrencyName;
    Text RoleId;
    Text RoleName;
    Text RoleLevel;
    Text RoleVipLevel;
    Text ServerId;
    Text ZoneId;
    Text PartyName;
    Text VirtualCurrencyBalance;
    Text CustomInfo;
    Text GameTradeNo;
    Text GameCallBackURL;
    Text AdditionalParams;

    DESCRIBE(PayInfo, (), Uid, ProductId, ProductName, ProductDesc, ProductUnit, ProductUnitPrice, ProductQuantity,
             TotalAmount, PayAmount, CurrencyName, RoleId, RoleName, RoleLevel, RoleVipLevel, ServerId, ZoneId,
             PartyName, VirtualCurrencyBalance, CustomInfo, GameTradeNo, GameCallBackURL, AdditionalParams)
};

struct ShareInfo {
    Text Uid;
    Text RoleId;
    Text ShareChannel;
    Text ShareLinkUrl;
    Text ShareTitle;
    Text ShareCaption;
    Text ShareContent;
    Text SharePictureUrl;
    // The picture has a URL field and a path field. Both travel, and the one that is not used
    // stays null.
    Text SharePicturePath;
    Text Ext;

    DESCRIBE(ShareInfo, (), Uid, RoleId, ShareChannel, ShareLinkUrl, ShareTitle, ShareCaption, ShareContent,
             SharePictureUrl, SharePicturePath, Ext)
};

struct BindMobileInfo {
    Text Mobile;
    Text Uid;
    Text ServerId;
    Text ZoneId;
    Text RoleId;
    Text RoleName;

    DESCRIBE(BindMobileInfo, (), Mobile, Uid, ServerId, ZoneId, RoleId, RoleName)
};

struct QuestInfo {
    Text QuestId;
    Text QuestName;
    Text MissionId;
    Text MissionName;
    Text CustomParams;

    DESCRIBE(QuestInfo, (), QuestId, QuestName, MissionId, MissionName, CustomParams)
};

struct InviteInfo {
    Text AppLinkUrl;
    Text ChannelName;
    Text PreviewImageUrl;
    // This is text that holds JSON, so it travels as a string inside the record's own object and
    // not as a nested object.
    Text ExtJsonParams;

    DESCRIBE(InviteInfo, (), AppLinkUrl, ChannelName, PreviewImageUrl, ExtJsonParams)
};

struct RequestChallengeInfo {
    Text Message;
    Text ChannelName;
    Text ExtJsonParams;

    DESCRIBE(RequestChallengeInfo, (), Message, ChannelName, ExtJsonParams)
};

struct AchivementInfo {
    Text AchievementId;
    Text ChannelName;
    Text ExtJsonParams;

    DESCRIBE(AchivementInfo, (), AchievementId, ChannelName, ExtJsonParams)
};
} // namespace NRVSDKEntity
