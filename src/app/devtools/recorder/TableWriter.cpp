/*
 * Queues files under a lock and writes them on a worker thread, which the first Write() starts and
 * the destructor joins.
 */
#include "app/devtools/recorder/TableWriter.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"

namespace Morvane::test::autotest {
TableWriter::~TableWriter() {
    {
        std::lock_guard guard(lock);
        isClosed = true;
    }
    changed.Set();
    thread.Join();
}

void TableWriter::Write(std::string path, std::string text) {
    {
        std::lock_guard guard(lock);
        files.push_back({std::move(path), std::move(text)});
    }
    changed.Set();
    if (!thread) thread = Engine::Worker("recorder's tables", [this] { Run(); });
}

void TableWriter::Run() {
    for (bool goesOn = true; goesOn;) {
        goesOn = changed.Wait(); // not so when the program ends
        // The reset must come before the swap. After it, it could wipe out the signal of a file
        // added in between.
        changed.Reset();
        std::vector<File> due;
        {
            std::lock_guard guard(lock);
            due.swap(files);
            // Even the last round writes what it has taken.
            goesOn = goesOn && !isClosed;
        }
        for (const File& file : due)
            Engine::Log::Guard("writing " + file.path, [&] { Engine::File::Write(file.path, file.text); });
    }
}
} // namespace Morvane::test::autotest
