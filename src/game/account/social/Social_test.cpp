/*
 * Tests mail, the phone's letters and board, comment threads and the word filter through Lua, the
 * way scripts use them. A test plays the server by calling the message handlers with messages
 * built in Lua, then compares what the scripts read back as text. The steps inside one test build
 * on each other: the box, the letters and the clock carry over from one line to the next, so their
 * order matters.
 */
#include "testing/AccountTest.h"

using namespace Testing;

namespace {
class SocialTest : public AccountTest {
  protected:
    // The words are picked for their edges: ab is the start of abc, xyz can be met half finished,
    // and カブ takes several bytes per character. The constructor adds the file, so it is there
    // before SetUp runs.
    SocialTest() { AddFile("Setting/Language/ignore/textfilter.txt", "ab\nabc\nxyz\nカブ\n"); }

    void SetUp() override {
        AccountTest::SetUp();
        StepFrames();
        // The clock is set to second 1000, from which the expected times are counted. The helpers
        // are Lua globals, so the later snippets of a test can call them.
        RunLua(R"(Game.ServerStatus.SetTime(0, 1000, 0)
                  function gift(g, d, count) return new.CMailItem{g = g, d = d, p = 1, l = 1, count = count} end
                  function mail(id, read, ...) return new.CMailInfo{id = id, readflag = read, itemlist = {...}} end
                  function page(flag, ...) Mail.LoadMailInfo(0, new.GetMailListRsp{flag = flag, mail = new.CMailList{maillist = {...}}}) end
                  function box(field) local mails = Mail.NewMailList() Mail.GetAllEmail(mails) return join(mails, field or 'id') end)");
    }
};

TEST_F(SocialTest, MailArrivesInPagesAndShowsUnreadFirst) {
    RunLua("noteEvent('OnNotifyMailDataChange')");
    // The second first page drops mail 9, and no event comes before the last page. The box then
    // holds 1, 2, 3, 4: unread 3 and 1 come first, then 2 with its gift, then the empty 4. Marking
    // 1 and 2 as read gives only mail 1 an expiry time, 1000 + 86400 = 87400, because 2 still has
    // its gift. The refused deletion at the end shows a message and leaves mail 5 in place.
    Expect(
        {{"page(1, mail(9, 0)) page(1, mail(1, 0), mail(2, 1, gift(5, 1, 1))) return notes()", ""},
         {"page(2, mail(3, 0), mail(4, 1)) return notes(), box()", "OnNotifyMailDataChange 1 3 1 2 4"},
         {"Mail.AddMailInfo(0, new.AddMailNtf{}) Mail.AddMailInfo(0, new.AddMailNtf{mail = mail(5, 0)}) return notes()",
          "OnNotifyMailDataChange 2 false"},
         {"Mail.SetMailRead(0, new.SetReadFlagRsp{mailidlist = {1, 2, 8}}) return box(), box('expirytime')",
          "5 3 2 4 1 0 0 0 0 87400"},
         {"Mail.SetMailRead(0, new.SetReadFlagRsp{mailidlist = {3}, autodel = 1}) notes() return box()", "5 2 4 1"},
         {"Mail.DelMail(1, new.DelMailRsp{mailidlist = {5}}) return notes(), box()",
          "toast Something went wrong. Please try again. 5 2 4 1"}});
}

TEST_F(SocialTest, AttachmentsAreCheckedAndSummed) {
    // Flag 3 makes this page the first and the last, so the whole box comes in one message.
    RunLua(R"(page(3, mail(1, 0, gift(1, 1, 3), gift(14, 2, 900)), mail(2, 0, gift(1, 1, 3), gift(15, 27, 4294967295)),
                   mail(3, 0, gift(2, 1, 1), gift(14, 1, 10)))
              Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyMailDataChange, function(args) note(args[0], join(args[1], 'count')) end))");
    // Mails 1 and 2 hold 3 cards each, so a maximum of 5 fails with 1 (cards), while 6 just fits
    // and the gold then fails with 3. The id '2' is given as text on purpose. Unknown mail 7 adds
    // nothing. Taking both mails sums the cards to 6 and keeps the other two kinds apart.
    Expect({{"Mail.CheckMailItemType({1, '2'}, 5, 0, 0, 0), Mail.CheckMailItemType({1, 2}, 6, 0, 100, 0)", "1 3"},
            {"Mail.CheckMailItemType({3}, 0, 0, 0, 0), Mail.CheckMailItemType({3}, 0, 1, 0, 9)", "2 4"},
            {"Mail.CheckMailItemType({1, 3, 7}, 3, 1, 0, 10)", "0"},
            {"Mail.GetMailItem(0, new.GetMailItemsRsp{mailidlist = {1, 2}}) return notes(), box('expirytime')",
             "3 6 900 4294967295 0 87400 87400"},
            {"Mail.GetMailItem(0, new.GetMailItemsRsp{mailidlist = {3}, autodel = 1}) return box()", "2 1"}});

    RunLua("page(1, mail(4, 0, gift(1, 1, 1)), mail(4, 0, gift(1, 1, 2))) notes()"); // two mails of one id
    // Both mails of id 4 count, 1 + 2 = 3 cards against a maximum of 2, and taking them empties
    // and marks both.
    Expect({{"Mail.CheckMailItemType({4}, 2, 0, 0, 0)", "1"},
            {"Mail.GetMailItem(0, new.GetMailItemsRsp{mailidlist = {4}}) return notes(), box('readflag')", "3 3 1 1"}});
}

TEST_F(SocialTest, LettersKeepTheirTopicsInARow) {
    // Topic 100 brings 60 replies, more than one slot holds. The flag id // 300 gives 0 for topics
    // 100 and 200 and 1 for topic 300, so only 200 has neither reply nor reward. The second letter
    // of character 1 has to be ignored, title included.
    RunLua(R"(Phone = Game.PhoneMsgMgr
              local function topic(id, ...) return new.TopicInfo{topicid = id, msgid = {...}, awardflag = id // 300} end
              local many = {} for i = 1, 60 do many[i] = i end
              Login.PlayerPhoneMsg(0, new.PhoneMsgNtf{
                  letterlist = {new.LetterInfo{initiator = 1, msginfo = {topic(100, table.unpack(many)), topic(200), topic(300, 7)}},
                                new.LetterInfo{initiator = 1, msgtitle = 'second'}},
                  bbsinfolist = {new.BBSInfo{topicid = 4, replyinfo = 1}}}))");
    // Removing topic 200 moves 300 from slot 1 to slot 1's place in the row behind 100, and the
    // next reply to the full topic 100 opens slot 2. For character 5, the first reply returns the
    // new letter and the second returns nil. Once both its topics are removed, only letter 1 is
    // left.
    Expect({{"Phone.GetLetterInfo(1).MsgTitle, Phone.CheckLetterUnRead(), Phone.GetLetterReplyPos(1, 100)",
             "nil true 0 50"},
            {"Phone.RemoveLetterMsg(1, 200) return Phone.CheckLetterUnRead(), Phone.GetLetterAwardFlag(1, 300), "
             "Phone.GetLetterReplyPos(1, 300)",
             "false 1 1 1"},
            {"Phone.AddLetterReplyInfo(1, 100, 91), Phone.GetLetterInfo(1).TopicId[2], Phone.GetLetterNpcReplyInfo(1, "
             "100, 9)",
             "nil 100 91"},
            {"Phone.AddLetterReplyInfo(5, 100, 31).CreateTime, Phone.AddLetterReplyInfo(5, 100, 42), "
             "Phone.GetLetterReplyPos(5, 100)",
             "1000 nil 0 2"},
            {"Phone.GetLetterNpcReplyInfo(5, 100, 3), Phone.GetLetterNpcReplyInfo(5, 100, 5), "
             "Phone.GetLetterReplyPos(6, 100)",
             "31 0 -1 -1"},
            {"Phone.AddLetterNpcReplyPos(5, 300, 4).ReplyPos, Phone.ClearLetterNpcReplyPos(5), "
             "Phone.GetLetterInfo(5).ReplyPos",
             "4 300 0"},
            {"Phone.ModefyLetterTitle(5, 'hi') Phone.AddLetterAwardFlag(5, 300, 2) return "
             "Phone.GetLetterInfo(5).MsgTitle, Phone.GetLetterAwardFlag(5, 300)",
             "hi 2"},
            {R"(Phone.RemoveLetterMsg(5, 100) Phone.RemoveLetterMsg(5, 300)
                local letters = Phone.NewLetterList() Phone.GetAllLetterInfo(letters) return join(letters, 'Initiator'))",
             "1"},
            {"Phone.GetBBSReplyInfo(3), Phone.AddBBSReplyInfo(3, 1).TopicId, Phone.AddBBSReplyInfo(4, 2), "
             "Phone.GetBBSReplyInfo(4)",
             "-1 3 nil 2"}});
}

TEST_F(SocialTest, AThreadOfCommentsIsFreshForAMinuteOrUntilItIsChanged) {
    RunLua(R"(Comments = Game.CommentManager
              function answer(kind, list) Comments.LoadCommentDB(0, new.CommentRsp{commentid = 7, optiontype = kind, commentinfo = list}) end
              function isFreshAt(time) Game.ServerStatus.SetTime(0, time, 0) return Comments.CheckCommentTime(7) end)");
    // The list arrives at second 1000, so the thread is fresh up to and including 1060; the read
    // answered without a list changes neither. After operation 2 the thread is stale even with the
    // clock back at 1000, so it is the change that counts there, and the old list stays readable.
    Expect({{"Comments.CheckCommentTime(7), Comments.GetCommentList(7)", "false nil"},
            {"answer(0, new.CommentList{support = 3}) answer(0) return isFreshAt(1061), isFreshAt(1060)", "false true"},
            {"answer(2) return isFreshAt(1000), Comments.GetCommentList(7).support", "false 3"}});
}

TEST_F(SocialTest, ForbiddenWordsAreMaskedInAnyCase) {
    RunLua("filter = Game.TextFilter.Instance");
    // The longest word wins, so abcd becomes ***d and not **cd. There is one star for each
    // character, not for each byte, and the unfinished xy stays. ToDBC turns full-width letters,
    // digits, signs and the wide space into their ASCII forms.
    Expect({{"filter:Filter('xAByab'), filter:Filter('abcd'), filter:Filter('xy'), filter:Filter('🙂カブÄab')",
             "x**y** ***d xy 🙂**Ä**"},
            {"filter:IsValid('xAB'), filter:IsValid('xy'), filter:IsValid('')", "false true true"},
            {"Game.TextFilter.ToDBC('Ａ１！　b')", "A1! b"}});
}
} // namespace
