#pragma once
#include "core/text/TableText.h"
#include "engine/io/LogListener.h"
#include <gmock/gmock.h>
#include <map>

// For tests: tables by path, in place of the files, and what is logged.
struct TestTables : testing::Test {
    static inline std::map<std::string, std::string, std::less<>> tables;
    static inline std::vector<std::string> loads; // the paths asked for
    std::vector<std::string> log;
    Engine::Log::Listener listener{[this](std::string_view text, auto, auto) { log.emplace_back(text); }};

    TestTables() {
        Game::TableText::SetSource([](std::string_view path) -> std::string {
            loads.emplace_back(path);
            constexpr std::string_view root = "Assets/_Game/Setting/";
            if (path.starts_with(root)) path.remove_prefix(root.size());
            const auto table = tables.find(path);
            return table == tables.end() ? "" : table->second;
        });
    }

    // What was logged since the last call.
    std::vector<std::string> Logged() { return std::exchange(log, {}); }
};
