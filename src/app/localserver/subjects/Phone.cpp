/*
 * Keeps a player's letters in the same stored message as her draws, sends that message whole, and
 * records her answers. A letter belongs to one girl and holds her topics; a topic counts as
 * answered once it has a message id. SendLetter adds topics and AnswerLetter fills them in, and
 * both look first with FindTopic, so that neither a topic nor an answer is stored twice.
 */
#include "app/localserver/subjects/Phone.h"
#include "app/localserver/LocalSubject.h"
#include "engine/Error.h"
#include "engine/time/Date.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
using namespace gsproto;

namespace {
constexpr std::uint32_t FirstAnswer = 11, LastAnswer = 12;

// Expects a list of shared pointers and a getter to compare with the id. Without a match the
// result is an empty pointer, which callers have to check.
auto Find(auto& list, auto member, std::uint32_t id) {
    const auto found = std::ranges::find_if(list, [&](const auto& entry) { return ((*entry).*member)() == id; });
    return found == list.end() ? nullptr : *found;
}

std::shared_ptr<TopicInfo> FindTopic(LocalPlayer& player, std::uint32_t girl, std::uint32_t topic) {
    const auto letter = Find(PhoneOf(player).letterlist(), &LetterInfo::initiator, girl);
    return letter ? Find(letter->msginfo(), &TopicInfo::topicid, topic) : nullptr;
}

// The client forgets what it had.
void SendPhone(LocalPlayer& player) {
    const PhoneMsgNtf& phone = PhoneOf(player);
    if (phone.letterlist_size() + phone.cardgacha_size() + phone.weapongacha_size() > 0)
        player.Send(CMD_PHONEMSG_NTF, phone);
}

// {"girl": 1, "topic": 1, "answer": 12}
void AnswerLetter(LocalPlayer& player, const Engine::Json::Node& json) {
    const auto topic = FindTopic(player, json["girl"].As<std::uint32_t>(), json["topic"].As<std::uint32_t>());
    const auto answer = json["answer"].As<std::uint32_t>();
    // The same answer again, 12 after 12, ends quietly, while 11 after 12 goes on to the error
    // below.
    const bool isRepeated = topic && topic->msgid_size() > 0 && topic->msgid(0) == answer;
    if (isRepeated) return;
    if (!topic || topic->msgid_size() > 0) throw Engine::Error("There is nothing to answer.");
    if (answer < FirstAnswer || answer > LastAnswer) throw Engine::Error("There is no such answer.");
    topic->add_msgid(answer);
}

const bool isPhoneAdded = LocalSubject::Add({.calls = {{"AnswerLetter", &AnswerLetter}}, .greet = &SendPhone});
} // namespace

// The draws were there first.
PhoneMsgNtf& PhoneOf(LocalPlayer& player) { return player.Kept<PhoneMsgNtf>("draws"); }

void SendLetter(LocalPlayer& player, std::uint32_t girl, std::uint32_t topic) {
    if (FindTopic(player, girl, topic)) return;

    auto& letters = PhoneOf(player).letterlist();
    auto letter = Find(letters, &LetterInfo::initiator, girl);
    // A girl has one letter: a further topic joins it and renews its time.
    if (!letter) {
        letter = letters.emplace_back(std::make_shared<LetterInfo>());
        letter->set_initiator(girl);
    }
    letter->set_createtime(static_cast<std::uint64_t>(Engine::Date::UnixNow()));
    AddTo(letter->msginfo()).set_topicid(topic);
    SendPhone(player);
}
} // namespace Game
