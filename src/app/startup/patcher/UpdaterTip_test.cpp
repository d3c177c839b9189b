/*
 * Checks the dialog without any download: the order in which questions are answered, the texts and
 * buttons that go with a state, and the size that the voice switch changes. The tests ask through
 * the static methods, act as the player through the buttons and the switch, and then read the
 * dialog's own controls. One more test sets the server's key from a script.
 */
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/UpdaterDB.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"
#include "game/utils/Utils.h"
#include "testing/PatchTest.h"

namespace {
using namespace Game;
using namespace Game::Update;
using testing::HasSubstr;
using enum UpdaterErrorCode;

class UpdaterTipTest : public Testing::PatchTest {
  protected:
    UpdaterTipTest() { Connect("http://127.0.0.1:1/", UpdaterKind::Threaded); }

    static bool IsShown(const auto& part) { return part->Object()->IsActive(); }
};

TEST_F(UpdaterTipTest, QuestionsWaitTheirTurn) {
    std::string answered;
    UpdaterTip::Show(RestartUpdateCompleted, [&] { answered += "restart "; });
    // Started as a routine of its own, since it stays suspended until its question is gone.
    const auto waiting = Engine::Start(UpdaterTip::WaitShow(NetworkNotStable, [&] { answered += "mobile "; }));
    UpdaterTip::Show(UnpackError, [&] { answered += "unpack "; });
    UpdaterTip::Show(NetworkNotAvailable, [&] { answered += "network "; });
    Testing::StepFrames(2);
    EXPECT_EQ(UpdaterTip::Ins->State(), RestartUpdateCompleted);
    EXPECT_FALSE(waiting.Done());

    // Takes a question from the middle of the queue: its routine ends, but its action doesn't run
    // and the open question stays.
    UpdaterTip::Withdraw(NetworkNotStable);
    Testing::StepFrames();
    EXPECT_TRUE(waiting.Done());
    EXPECT_EQ(answered, "");

    // OK runs the first action and opens the damage question, which is then dropped without its
    // action. The next call runs the network's, and the last finds an empty queue and does
    // nothing.
    UpdaterTip::Ins->btnOK->Click();
    UpdaterTip::Hide(/*excuteEndCall=*/false);
    UpdaterTip::Hide(/*excuteEndCall=*/true);
    UpdaterTip::Hide(/*excuteEndCall=*/true);
    EXPECT_EQ(answered, "restart network ");
    EXPECT_FALSE(IsShown(UpdaterTip::Ins));
}

TEST_F(UpdaterTipTest, EachStateHasItsTextsAndButtons) {
    const struct {
        UpdaterErrorCode state;
        const char* message;
        bool canCancel;
        bool showsSize;
    } cases[] = {
        {NetworkNotAvailable, "Tip7", true, false}, {NetworkNotStable, "Tip10", true, true},
        {GotoDownloadApk, "Tip13", false, false},   {RestartUpdateCompleted, "Tip42", false, false},
        {DownloadFailed, "Tip19", true, false},     {ApkurlError, "Tip19", true, false},
    };

    // ApkurlError has no row in the table, so it gets the text of a failed download.
    Testing::ExpectError("invalid update state: ApkurlError");
    Testing::ExpectError("invalid update state: DownloadFailed");

    // The second round is an update during play, where no state may offer to quit.
    for (const bool isDuringPlay : {false, true}) {
        BaseNode::IsCheckUpdateOnEntryScene = isDuringPlay;
        for (const auto& one : cases) {
            SCOPED_TRACE(one.message);
            UpdaterTip::Show(one.state, {});
            EXPECT_NE(UpdaterTip::Ins->error->Text(), "");
            EXPECT_EQ(UpdaterTip::Ins->error->Text(), TipLoad::Get(one.message));
            EXPECT_EQ(IsShown(UpdaterTip::Ins->btnCancel), one.canCancel && !isDuringPlay);
            EXPECT_EQ(IsShown(UpdaterTip::Ins->internetReachable), one.showsSize);
            UpdaterTip::Hide(/*excuteEndCall=*/false);
        }
    }
}

TEST_F(UpdaterTipTest, TheVoiceSwitchChangesTheSize) {
    constexpr std::int64_t MiB = 1024 * 1024;
    Updater::packVoice().Clear();
    Updater::packVoice().Size = MiB;
    Updater::downloadProgress().NeedDownload = 5 * MiB;
    Updater::downloadProgress().AlreadyDownload = 2 * MiB;
    UpdaterTip::Show(NetworkNotStable, {});
    const UpdaterTip& tip = *UpdaterTip::Ins;
    // The question names what is left: 5 - 2 = 3 MiB.
    EXPECT_THAT(tip.internetReachable->Text(), HasSubstr("3.00MB"));
    EXPECT_TRUE(IsShown(tip.toggleVoice));

    // Setting the switch runs its handler, just as a tap would.
    tip.toggleVoice->SetIsOn(false);
    EXPECT_THAT(tip.internetReachable->Text(), HasSubstr("4.00MB"));
    EXPECT_EQ(UpdaterDB::GetPackVoice(), 0);
    tip.toggleVoice->SetIsOn(true);
    EXPECT_THAT(tip.internetReachable->Text(), HasSubstr("5.00MB"));

    tip.btnCancel->Click();
    EXPECT_TRUE(Utils::IsApplyExitGame);
}

TEST_F(UpdaterTipTest, ScriptsPinTheServersKey) {
    RunLua("Game.Updater.publicKey = 'MIIB'");
    EXPECT_EQ(Updater::publicKey, "MIIB");
}
} // namespace
