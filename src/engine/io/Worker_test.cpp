/*
 * Exercises workers, signals, the task pool and posting to the main thread, with real threads. The
 * tests order the threads by signals instead of pauses, and their long waits are only upper limits
 * that a passing run doesn't reach. The end of the program needs a child process, whose exit code
 * and error output are checked.
 */
#include "engine/io/Log.h"
#include "engine/io/Post.h"
#include "engine/io/Worker.h"
#include "testing/Log.h"
#include <atomic>
#include <gtest/gtest.h>
#include <stdexcept>
#include <sys/resource.h>
#include <thread>

using namespace Engine;
using namespace std::chrono_literals;

static auto Now() { return std::chrono::steady_clock::now(); }

TEST(Worker, StopEndsEveryWaitAtOnce) {
    // The plus turns each lambda into a plain function pointer, so that the list has a single
    // type.
    for (auto wait : {+[] { Worker::Sleep(1min); }, +[] { Signal().Wait(); }, +[] { Signal().Wait(1min); }}) {
        Signal started;
        bool stopping = false;
        const auto begin = Now();
        {
            Worker worker("waits", [&] {
                started.Set();
                wait();
                stopping = Worker::Stopping();
            });
            EXPECT_TRUE(started.Wait());
            EXPECT_TRUE(worker.Running());
        }
        // The worker's destructor has joined the thread by now, so this plain bool can be read
        // without a lock.
        EXPECT_TRUE(stopping);
        EXPECT_LT(Now() - begin, 30s);
    }
    // The main thread is never asked to stop: the sleep runs its full time and returns true, while
    // the unset signal gives false.
    EXPECT_TRUE(Worker::Sleep(1ms));
    EXPECT_FALSE(Signal().Wait(1ms));
}

TEST(Worker, AnErrorEndsOnlyItsThread) {
    Testing::ExpectError("expected");
    Worker worker("fails", [] { throw std::runtime_error("expected"); });
    worker.Join();
    EXPECT_FALSE(worker.Running());
}

TEST(Worker, PriorityIsSetFromAnyThread) {
    Signal started;
    int id = 0;
    Worker worker("runs", [&] {
        id = App::ThreadId();
        started.Set();
        Worker::Sleep(1min);
    });
    // The id is written before Set and read after this wait, which makes it visible here.
    started.Wait();
    worker.SetPriority(Worker::Priority::Lowest);
    EXPECT_EQ(getpriority(PRIO_PROCESS, id_t(id)), 19);
}

TEST(Worker, MayDropItself) {
    Signal dropped;
    auto worker = std::make_shared<Worker>();
    Signal assigned;
    *worker = Worker("drops itself", [&, &owner = worker] {
        assigned.Wait();
        // Destroys the Worker on its own thread. Its Join has to notice that, or the thread would
        // wait for itself forever. The signal before it makes sure that the assignment is over.
        owner.reset();
        dropped.Set();
    });
    assigned.Set();
    EXPECT_TRUE(dropped.Wait(1min));
}

TEST(Worker, PoolRunsBlockedTasksSideBySide) {
    Testing::AllowError("expected");
    constexpr int count = 20;
    std::atomic<int> arrived = 0;
    Signal all, done;
    for (int i = 0; i < count; ++i)
        Worker::Run([&] {
            // The last of the 20 to arrive frees the others, so a pool that made tasks wait for
            // blocked ones would hang here.
            if (++arrived == count) all.Set();
            all.Wait(); // ends only when all tasks run at the same time
            if (--arrived == 0) done.Set();
        });
    Worker::Run([] { throw std::runtime_error("expected"); });
    // The tasks refer to local variables, so the test must not return before they are through.
    EXPECT_TRUE(done.Wait(1min));
}

// The program ends although one worker sleeps and another never listens.
TEST(Worker, KeepsNoProgramAlive) {
    // This style starts the test program anew for the child instead of going on in a bare fork.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(
        {
            static std::atomic<bool> busy = true;
            Worker("sleeps", [] { Worker::Sleep(1h); }).Release();
            Worker("never listens", [] {
                while (busy) std::this_thread::sleep_for(1ms);
            }).Release();
            std::exit(7);
        },
        testing::ExitedWithCode(7), "\"never listens\" didn't stop");
}

TEST(Post, RunsOnTheMainThreadInOrder) {
    std::string order;
    App::Post([&] {
        order += "a";
        App::Post([&] { order += "c"; });
    });
    // The join makes sure that "b" is posted before the queue runs, and after "a". "c" is posted
    // only while it runs.
    Worker("posts", [&] {
        EXPECT_FALSE(App::IsMainThread());
        App::Post([&] { order += App::IsMainThread() ? "b" : "?"; });
    }).Join();
    App::RunPosted();
    EXPECT_EQ(order, "ab"); // what is posted meanwhile waits for the frame after
    App::RunPosted();
    EXPECT_EQ(order, "abc");
}
