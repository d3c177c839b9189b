/*
 * Sends eight threads through one lock, 50 rounds each, and checks that no two were inside
 * together and that the lock file is gone afterwards.
 */
#include "engine/io/File.h"
#include "engine/io/FileLock.h"
#include <atomic>
#include <gtest/gtest.h>
#include <thread>

using namespace Engine;

TEST(FileLock, LetsOneInAtATimeAndLeavesNothingBehind) {
    const std::string path = Path::DataFolder() + "/package.lock";
    std::atomic<int> inside = 0;
    std::atomic<int> most = 0;
    std::vector<std::jthread> packers;
    for (int i = 0; i < 8; ++i)
        packers.emplace_back([&] {
            for (int round = 0; round < 50; ++round) {
                const File::Lock lock(path);
                // A second holder would make this 2.
                most = std::max<int>(most, ++inside);
                std::this_thread::yield();
                --inside;
            }
        });
    // Destroying a jthread joins it, so the checks see finished rounds.
    packers.clear();
    EXPECT_EQ(most, 1);
    EXPECT_FALSE(File::Exists(path));
}
