/*
 * Gathers network messages in memory under a lock and turns each batch into one numbered table
 * file. Add() touches just the locked part, while the path, the file number and the writer belong
 * to the main thread. SetOutputPath() has to come before the first Output(), since a batch that
 * finds no path is dropped.
 */
#include "app/devtools/recorder/NetworkDetail.h"
#include "app/devtools/recorder/RecordFolder.h"
#include "app/devtools/recorder/TableWriter.h"
#include "app/devtools/recorder/qTray.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"

using Morvane::test::autotest::NetworkDetail;
REGISTER(NetworkDetail, NetworkDetail::NetMessage)

namespace Morvane::test::autotest {
namespace {
struct Details {
    std::mutex lock; // guards the messages and the flag
    std::vector<NetworkDetail::NetMessage> waiting;
    bool enabled = false;

    // For the main thread.
    std::string path;
    int fileCount = 1; // the next file's number
    std::unique_ptr<TableWriter> writer;
};

Details& Shared() {
    static auto& details = *new Details; // threads may add to the very end
    return details;
}
} // namespace

bool NetworkDetail::Enabled() {
    const std::lock_guard guard(Shared().lock);
    return Shared().enabled;
}

void NetworkDetail::Add(NetMessage message) {
    const std::lock_guard guard(Shared().lock);
    if (Shared().enabled) Shared().waiting.push_back(std::move(message));
}

void NetworkDetail::SetOutputPath(const std::string& outputPath) {
    RecordFolder::Check(outputPath);
    Shared().path = outputPath;
}

// The flag falls first, so nothing more is added once Output() takes the rest. Resetting the
// writer then waits for its thread, and the path may go only after Output() has used it.
void NetworkDetail::SetState(bool state) {
    {
        const std::lock_guard guard(Shared().lock);
        Shared().enabled = state;
    }
    if (state) return;

    Output();
    Shared().writer = nullptr;
    Shared().fileCount = 1;
    Shared().path.clear();
}

void NetworkDetail::Output() {
    Details& details = Shared();
    std::vector<NetMessage> messages;
    {
        const std::lock_guard guard(details.lock);
        // Swapping keeps the lock short: formatting happens outside it, and threads that add
        // meanwhile fill a fresh list.
        messages.swap(details.waiting);
    }
    if (messages.empty() || details.path.empty()) return;

    std::string lines;
    // Each line bears the frame of the writing, not that in which the message was added.
    for (const NetMessage& message : messages)
        lines += Engine::Text::Format("{0}@@{1}@@{2}@@{3}\n", qTray::GetCurrentFrame(), message.Tag, message.Cmd,
                                      message.Size);
    if (!details.writer) details.writer = std::make_unique<TableWriter>();
    details.writer->Write(details.path + "/NetworkDetail_" + std::to_string(details.fileCount++), std::move(lines));
}

void NetworkDetail::OutputIfDue() {
    bool isDue;
    {
        const std::lock_guard guard(Shared().lock);
        // A limit of 0 or less counts as 1.
        isDue = Shared().enabled && static_cast<int>(Shared().waiting.size()) >= std::max(MaxMsgSize, 1);
    }
    if (isDue) Output();
}
} // namespace Morvane::test::autotest
