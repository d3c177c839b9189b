#pragma once
#include "core/SimpleDictionary.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace gsproto {
struct PhoneMsgNtf;
}

namespace Game {
struct LetterInfo;

// A post of the board, with the player's reaction.
struct BBSInfo {
    std::uint32_t TopicId = 0;
    std::uint64_t CreateTime = 0; // server seconds
    std::uint32_t ReplyInfo = 0;

    DESCRIBE(BBSInfo, (), TopicId, CreateTime, ReplyInfo)
};

// The in-game phone: each character's letter, made of topics (`msgId`) with the player's replies, and the board. The
// game server sends all of it after the login; from then on the screens change it here, and nothing is sent.
class PhoneMsgMgr {
  public:
    using Id = std::uint32_t;
    using Letter = std::shared_ptr<LetterInfo>;
    using Post = std::shared_ptr<BBSInfo>;

    static PhoneMsgMgr& Instance();

    // Replaces all letters and posts. Of two with the same id the first counts.
    void PhoneMsgData(const gsproto::PhoneMsgNtf& message);

    // Return empty lists that a script can have filled.
    static std::vector<Letter> NewLetterList() { return {}; }

    static std::vector<Post> NewBBSList() { return {}; }

    static void GetAllLetterInfo(std::vector<Letter>& infos);
    static Letter GetLetterInfo(Id npcId);
    static bool CheckLetterInfo(Id npcId, Id msgId);
    // Returns true if some topic has neither a reply nor a reward.
    static bool CheckLetterUnRead();
    // An empty title removes it.
    static void ModefyLetterTitle(Id npcId, const std::string& strTitle);
    // Removes a topic, and with its last topic the letter.
    static void RemoveLetterMsg(Id npcId, Id msgId);

    // Records the player's reply. Returns the letter only if this call has created it.
    static Letter AddLetterReplyInfo(Id npcId, Id msgId, Id selectId);
    // Returns the reply to the character's message at a position, or 0.
    static Id GetLetterNpcReplyInfo(Id npcId, Id msgId, Id nPos);
    // Gives the topic's slot and the number of its replies; both -1 if there is no such topic.
    static void GetLetterReplyPos(Id npcId, Id msgId, int& slot, int& replies);

    // Records the position that the character's messages have reached, and returns the letter.
    static Letter AddLetterNpcReplyPos(Id npcId, Id msgId, Id nPos);
    // Forgets the latest position and returns the letter's last topic, or 0.
    static Id ClearLetterNpcReplyPos(Id npcId);

    static void AddLetterAwardFlag(Id npcId, Id msgId, Id selectId);
    static Id GetLetterAwardFlag(Id npcId, Id msgId);

    static void GetAllBBSInfo(std::vector<Post>& infos);
    // Records the player's reaction. Returns the post only if this call has created it.
    static Post AddBBSReplyInfo(Id msgId, Id selectId);
    // Returns -1 if there is no such post.
    static int GetBBSReplyInfo(Id msgId);

    DESCRIBE_CLASS(PhoneMsgMgr, ());

  private:
    Letter FindOrAddLetter(Id npcId);

    SimpleDictionary<Id, Letter> letterInfoList; // by character
    SimpleDictionary<Id, Post> BBSInfoList;      // by topic
};
} // namespace Game
