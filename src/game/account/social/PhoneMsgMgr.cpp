/*
 * Holds the letters and board posts of the in-game phone, which arrive together in PhoneMsgData
 * and are then read and changed by the static methods. A letter is a set of parallel lists: one
 * slot index stands for the same topic in TopicId, AwardFlag, MsgId and NpcMsgPos. Lookups go
 * through SlotsOf and additions through Append, which keep the used slots in a row from the first
 * on. Letters and posts are handed out as shared pointers, so a change made through one shows here
 * as well.
 */
#include "game/account/social/PhoneMsgMgr.h"
#include "engine/reflect/Register.h"
#include "game/config/records/Texts.h"
#include "game/net/ServerStatus.h"
#include "protocol/ProtoLists.h"
#include "protocol/gsproto/Social.h"

// A letter's slots are used from the first on, and 0 marks an empty one. Scripts may replace its lists, so every index
// is checked.
namespace Game {
using Id = PhoneMsgMgr::Id;
using Letter = PhoneMsgMgr::Letter;
using Numbers = LetterInfo::Numbers;
using Proto::NonNull;

namespace {
constexpr Id RepliesPerPosition = 10; // a reply's number is the position it answers, and one more digit

// Counts the entries before the first 0. In a list without a 0, the search stops at the end and
// the count is the list's size.
int UsedCount(const Numbers& slots) { return static_cast<int>(std::ranges::find(slots, 0u) - slots.begin()); }

// Returns the slots of a topic, which has several once its replies overflow. `letter` may be null.
std::vector<int> SlotsOf(const Letter& letter, Id topic) {
    std::vector<int> slots;
    const int used = letter ? UsedCount(letter->TopicId) : 0;
    // Only used slots are looked at, so topic 0, the mark of an empty slot, matches nothing.
    for (int slot = 0; slot < used; ++slot)
        if (letter->TopicId[slot] == topic) slots.push_back(slot);
    return slots;
}

// Puts a value into the first free entry of a topic in `lists`, opening a slot if need be. Returns false when the
// letter is full.
bool Append(LetterInfo& letter, std::vector<Numbers>& lists, Id topic, Id value) {
    // With the slots 100, 300, 0 and the list of slot 0 full, a new value for topic 100 passes
    // slot 0 for want of room and slot 1 as another topic's, then claims slot 2 for topic 100.
    for (std::size_t slot = 0; slot < letter.TopicId.size(); ++slot) {
        if (letter.TopicId[slot] == 0) letter.TopicId[slot] = topic;
        if (letter.TopicId[slot] != topic) continue;

        Numbers& list = lists.at(slot);
        const auto free = std::ranges::find(list, 0u);
        if (free == list.end()) continue;

        *free = value;
        letter.CreateTime = ServerStatus::Timestamp();
        return true;
    }
    return false;
}

// Moves the entries behind a slot one place forward, and puts `empty` at the end.
template <class T>
void CloseGap(std::vector<T>& slots, int slot, T empty) {
    // A script may have put in a shorter list that does not reach the slot, and then there is no
    // gap to close. Otherwise one entry goes and one comes, so the list keeps its length.
    if (slot >= std::ssize(slots)) return;
    slots.erase(slots.begin() + slot);
    slots.push_back(std::move(empty));
}

// Values beyond the letter's own length are dropped: of 60 replies, a list with 50 entries takes
// the first 50.
void CopyWhatFits(const NumberList<std::uint32_t>& from, Numbers& to) {
    std::copy_n(from.begin(), std::min(from.size(), to.size()), to.begin());
}

Letter ReadLetter(const gsproto::LetterInfo& record) {
    auto letter = std::make_shared<LetterInfo>();
    letter->Initiator = record.initiator();
    letter->ReplyPos = record.replypos();
    letter->CreateTime = record.createtime();
    if (record.has_msgtitle()) letter->MsgTitle = record.msgtitle();

    int slot = 0;
    for (const auto& topic : NonNull(record.msginfo())) {
        // The letter has a fixed number of slots, so further topics of the record are left out.
        if (slot == LetterInfo::Topics) break;

        letter->TopicId[slot] = topic->topicid();
        letter->AwardFlag[slot] = topic->awardflag();
        CopyWhatFits(topic->msgid(), letter->MsgId[slot]);
        CopyWhatFits(topic->npcmsgpos(), letter->NpcMsgPos[slot]);
        ++slot;
    }
    return letter;
}
} // namespace

// This stands here because the constants below need the whole LetterInfo, which the header only
// declares.
template <class Reader>
void PhoneMsgMgr::DescribeMembers(Reader& d) {
    MEMBERS(PhoneMsgMgr, PhoneMsgData, NewLetterList, NewBBSList, GetAllLetterInfo, GetLetterInfo, CheckLetterInfo,
            CheckLetterUnRead, ModefyLetterTitle, RemoveLetterMsg, AddLetterReplyInfo, GetLetterNpcReplyInfo,
            GetLetterReplyPos, AddLetterNpcReplyPos, ClearLetterNpcReplyPos, AddLetterAwardFlag, GetLetterAwardFlag,
            GetAllBBSInfo, AddBBSReplyInfo, GetBBSReplyInfo)
    d.Property("Instance", &PhoneMsgMgr::Instance);
    d.Constant("LETTER_TOPICID_NUM", LetterInfo::Topics);
    d.Constant("LETTER_REPLY_NUM", LetterInfo::Replies);
}

REGISTER(PhoneMsgMgr, BBSInfo)

PhoneMsgMgr& PhoneMsgMgr::Instance() {
    static PhoneMsgMgr instance;
    return instance;
}

void PhoneMsgMgr::PhoneMsgData(const gsproto::PhoneMsgNtf& message) {
    // Letters that a script still holds live on through their shared pointers, but they no longer
    // belong to the phone, and changes to them are not seen here.
    letterInfoList.Clear();
    for (const auto& letter : NonNull(message.letterlist()))
        if (!letterInfoList.ContainsKey(letter->initiator()))
            letterInfoList.Add(letter->initiator(), ReadLetter(*letter));

    BBSInfoList.Clear();
    for (const auto& record : NonNull(message.bbsinfolist())) {
        // A topic seen for the first time gets a null pointer here, which is how a repeated record
        // is told apart and ignored.
        Post& post = BBSInfoList.GetOrAdd(record->topicid());
        if (!post)
            post = std::make_shared<BBSInfo>(BBSInfo{record->topicid(), record->createtime(), record->replyinfo()});
    }
}

void PhoneMsgMgr::GetAllLetterInfo(std::vector<Letter>& infos) { infos = Instance().letterInfoList.Values(); }

Letter PhoneMsgMgr::GetLetterInfo(Id npcId) {
    const Letter* letter = Instance().letterInfoList.Find(npcId);
    return letter ? *letter : nullptr;
}

Letter PhoneMsgMgr::FindOrAddLetter(Id npcId) {
    Letter& letter = letterInfoList.GetOrAdd(npcId);
    if (!letter) letter = std::make_shared<LetterInfo>(LetterInfo{.Initiator = npcId});
    return letter;
}

bool PhoneMsgMgr::CheckLetterInfo(Id npcId, Id msgId) { return !SlotsOf(GetLetterInfo(npcId), msgId).empty(); }

bool PhoneMsgMgr::CheckLetterUnRead() {
    for (const auto& [npcId, letter] : Instance().letterInfoList) {
        const int used = UsedCount(letter->TopicId);
        for (int slot = 0; slot < used; ++slot)
            if (letter->AwardFlag.at(slot) == 0 && UsedCount(letter->MsgId.at(slot)) == 0) return true;
    }
    return false;
}

void PhoneMsgMgr::ModefyLetterTitle(Id npcId, const std::string& strTitle) {
    if (const Letter letter = GetLetterInfo(npcId))
        letter->MsgTitle = strTitle.empty() ? std::nullopt : std::optional(strTitle);
}

void PhoneMsgMgr::RemoveLetterMsg(Id npcId, Id msgId) {
    const Letter letter = GetLetterInfo(npcId);
    const std::vector<int> slots = SlotsOf(letter, msgId);
    // A missing letter also ends here, since SlotsOf gives no slots for null. The lines below may
    // therefore use the letter.
    if (slots.empty()) return;

    // The four lists must lose the same slot together, or the topics behind it would get the
    // replies, positions and flags of their neighbours.
    CloseGap(letter->TopicId, slots.front(), 0u);
    CloseGap(letter->AwardFlag, slots.front(), 0u);
    CloseGap(letter->MsgId, slots.front(), Numbers(LetterInfo::Replies));
    CloseGap(letter->NpcMsgPos, slots.front(), Numbers(LetterInfo::Replies));
    if (UsedCount(letter->TopicId) == 0) Instance().letterInfoList.Remove(npcId);
}

Letter PhoneMsgMgr::AddLetterReplyInfo(Id npcId, Id msgId, Id selectId) {
    // This has to be asked before FindOrAddLetter, which creates the letter.
    const bool isNew = !GetLetterInfo(npcId);
    const Letter letter = Instance().FindOrAddLetter(npcId);
    Append(*letter, letter->MsgId, msgId, selectId);
    return isNew ? letter : nullptr;
}

Id PhoneMsgMgr::GetLetterNpcReplyInfo(Id npcId, Id msgId, Id nPos) {
    const Letter letter = GetLetterInfo(npcId);
    for (const int slot : SlotsOf(letter, msgId))
        for (const Id reply : letter->MsgId.at(slot))
            if (reply / RepliesPerPosition == nPos) return reply;
    return 0;
}

void PhoneMsgMgr::GetLetterReplyPos(Id npcId, Id msgId, int& slot, int& replies) {
    const Letter letter = GetLetterInfo(npcId);
    const std::vector<int> slots = SlotsOf(letter, msgId);
    slot = slots.empty() ? -1 : slots.front();
    replies = slots.empty() ? -1 : UsedCount(letter->MsgId.at(slot));
}

Letter PhoneMsgMgr::AddLetterNpcReplyPos(Id npcId, Id msgId, Id nPos) {
    Letter letter = Instance().FindOrAddLetter(npcId);
    // In a full letter the position is not recorded and ReplyPos keeps its value, but the caller
    // still gets the letter.
    if (Append(*letter, letter->NpcMsgPos, msgId, nPos)) letter->ReplyPos = nPos;
    return letter;
}

Id PhoneMsgMgr::ClearLetterNpcReplyPos(Id npcId) {
    const Letter letter = GetLetterInfo(npcId);
    if (!letter) return 0;

    // Only the latest position is reset; the positions recorded in NpcMsgPos stay.
    letter->ReplyPos = 0;
    const int used = UsedCount(letter->TopicId);
    return used == 0 ? 0 : letter->TopicId[used - 1];
}

void PhoneMsgMgr::AddLetterAwardFlag(Id npcId, Id msgId, Id selectId) {
    const Letter letter = GetLetterInfo(npcId);
    // A topic that has overflowed gets the flag in each of its slots, because CheckLetterUnRead
    // judges slot by slot. Without such a topic nothing happens.
    for (const int slot : SlotsOf(letter, msgId)) letter->AwardFlag.at(slot) = selectId;
}

Id PhoneMsgMgr::GetLetterAwardFlag(Id npcId, Id msgId) {
    const Letter letter = GetLetterInfo(npcId);
    const std::vector<int> slots = SlotsOf(letter, msgId);
    return slots.empty() ? 0 : letter->AwardFlag.at(slots.front());
}

void PhoneMsgMgr::GetAllBBSInfo(std::vector<Post>& infos) { infos = Instance().BBSInfoList.Values(); }

PhoneMsgMgr::Post PhoneMsgMgr::AddBBSReplyInfo(Id msgId, Id selectId) {
    // This refers to the entry inside the dictionary, so the assignment below is what stores the
    // new post.
    Post& post = Instance().BBSInfoList.GetOrAdd(msgId);
    if (post) {
        post->ReplyInfo = selectId;
        return nullptr;
    }

    post = std::make_shared<BBSInfo>(BBSInfo{msgId, ServerStatus::Timestamp(), selectId});
    return post;
}

int PhoneMsgMgr::GetBBSReplyInfo(Id msgId) {
    const Post* post = Instance().BBSInfoList.Find(msgId);
    // The -1 keeps an unknown post apart from one whose reaction is 0.
    return post ? static_cast<int>((*post)->ReplyInfo) : -1;
}
} // namespace Game
