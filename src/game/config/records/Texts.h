/*
 * Declares the rows that carry texts: translations, messages, story lines and descriptions of
 * skills. LetterInfo differs from the rest, as it starts with lists at full size instead of empty
 * ones. Its four lists share the topic as their first index, so they have to keep the same length.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include "game/config/records/Types.h"
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Game {
struct LangInfo {
    std::string key, value;
    DESCRIBE(LangInfo, (), key, value)
};

// GirlMsg.txt by key
struct GirlMsgInfo {
    std::string key, IconPath, Msg, Shake;
    DESCRIBE(GirlMsgInfo, (), key, IconPath, Msg, Shake)
};

struct TipLoadTipData {
    std::string key, nul, zh_CN, ja_JP, zh_TC, ko_KR, en_US;
    DESCRIBE(TipLoadTipData, (), key, nul, zh_CN, ja_JP, zh_TC, ko_KR, en_US)
};

// StoryMsg.txt and Language/ignore/StoryMsg.txt
struct FightStoryMsgMsgInfo {
    std::string Key;
    int Index = 0;
    std::string Content, Picture, Shake;
    DESCRIBE(FightStoryMsgMsgInfo, (), Key, Index, Content, Picture, Shake)
};

// One sender's thread of phone messages: what was said and answered, by topic.
struct LetterInfo {
    static constexpr int Topics = 999, Replies = 50;
    using Numbers = std::vector<std::uint32_t>;

    std::uint32_t Initiator = 0;
    // Without a value there is no title at all, which differs from an empty title.
    std::optional<std::string> MsgTitle;
    std::uint64_t CreateTime = 0;
    std::uint32_t ReplyPos = 0;
    // The parentheses matter: Numbers(Topics) makes 999 zeros, while braces would make a list with
    // the single entry 999.
    Numbers TopicId = Numbers(Topics), AwardFlag = Numbers(Topics);
    // Each topic gets 50 zeros, so one table holds 999 * 50 = 49950 numbers. NpcMsgPos is a copy
    // of MsgId and must be declared after it, since members are initialised in the order of their
    // declaration.
    std::vector<Numbers> MsgId = std::vector(Topics, Numbers(Replies)), NpcMsgPos = MsgId;
    DESCRIBE(LetterInfo, (), Initiator, MsgTitle, CreateTime, ReplyPos, TopicId, AwardFlag, MsgId, NpcMsgPos)
};
} // namespace Game

// Language/ignore/MagicDes.txt by Name
struct MagicDescription {
    std::string Name, ShowName;
    int ShowIndex = 0;
    std::vector<emMagicDesType> TypeArr;
    DESCRIBE(MagicDescription, (), Name, ShowName, ShowIndex, TypeArr)
};

// What the player reads of a skill.
struct SkillDesInfo {
    int SkillId = 0;
    std::string Name, Description, UnLockInfo;
    int SkillLevel = 0;
    std::vector<std::string> ValueArr;
    DESCRIBE(SkillDesInfo, (), SkillId, Name, Description, UnLockInfo, SkillLevel, ValueArr)
};
