/*
 * Watches the entry flow from outside by comparing its current node with the one seen at the last
 * call. A change gives lines about the stage left and the stage entered; an unchanged Update node
 * gives download lines. All lines pass through Tell, which notes the time, so Silence both spaces
 * the download lines and measures their speed.
 */
#include "app/sample/StartNarrator.h"
#include "app/startup/App.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/patcher/Progress.h"
#include "game/account/Player.h"
#include "game/config/settings/Configure.h"

namespace Sample {
using namespace Game;
using Engine::Text::Format;
using Update::Entry, Update::EntryMgr, Update::ENodeType;

namespace {
constexpr std::chrono::seconds DownloadLinePause{1};

double InSeconds(StartNarrator::Clock::duration time) { return std::chrono::duration<double>(time).count(); }
} // namespace

void StartNarrator::Listen() {
    const ENodeType before = std::exchange(node, EntryMgr::curType());
    if (node != before)
        TellStage(before);
    else if (node == ENodeType::Update && Silence() >= DownloadLinePause)
        TellDownload();
}

// Nodes that end within the frame that enters them are never seen here.
void StartNarrator::TellStage(ENodeType before) {
    // The stage that has ended is told first, so that its line stands above that of the new stage.
    if (before == ENodeType::Update) Tell(Format("Done in {0:0.0} s.", InSeconds(Clock::now() - patchBegin)));
    if (before == ENodeType::Login && Player::me) Tell(Format("Logged in as {0}.", Player::me->name));

    if (node == ENodeType::Notice) {
        Tell(Game::App::UseBundle ? "Starting, and looking for a patch." : "Starting from the content's folder.");
    } else if (node == ENodeType::Update) {
        patchBegin = Clock::now();
        toldBytes = 0;
        const std::int64_t bytes = EntryMgr::Ins->downloadProgress->NeedDownload;
        Tell(bytes > 0 ? Format("Patching: {0} to download.", Entry::FormatFileSize(bytes)) : "Checking all files.");
    } else if (node == ENodeType::Login) {
        // Login right after Notice means that no Update stage was seen between them. Without
        // bundles no patch was looked for, so nothing is said.
        if (before == ENodeType::Notice && Game::App::UseBundle) Tell("There is nothing to patch.");
        Tell(Format("Logging in at {0}:{1}.", Configure::Get("Login", "address"), Configure::Get("Login", "port")));
    }
}

void StartNarrator::TellDownload() {
    const std::int64_t done = Entry::CurrentDownloadSize();
    // Counts the bytes since the last call and makes `done` the base for the next one.
    const std::int64_t fetched = done - std::exchange(toldBytes, done);
    const std::int64_t left = Entry::NeedDownloadSize() - done;
    if (fetched <= 0 || left <= 0) return;

    // With 3,000,000 bytes in 1.5 seconds this gives 2,000,000 a second. Listen calls only after a
    // silence of at least a second, so the divisor isn't 0. The silence has to be read before Tell
    // resets it.
    const auto bytesPerSecond = static_cast<std::int64_t>(static_cast<double>(fetched) / InSeconds(Silence()));
    Tell(Format("  {0} left, at {1}/s", Entry::FormatFileSize(left), Entry::FormatFileSize(bytesPerSecond)));
}

void StartNarrator::Tell(const std::string& line) {
    toldAt = Clock::now();
    say(line);
}
} // namespace Sample
