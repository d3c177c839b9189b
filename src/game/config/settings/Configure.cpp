#include "game/config/settings/Configure.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"

REGISTER(Game::Configure)

namespace Game {
[[maybe_unused]] static const auto logLevelReader =
    Logger::readConfiguredLevel = [] { return Configure::Get("Game", "MaxLogLevel", 0); };

namespace {
using Engine::Text::TrimmedPart;
constexpr std::string_view File = "config.txt";

// "[name]" with nothing behind it; empty when the line is anything else.
std::string_view SectionOf(std::string_view line) {
    return line.find(']') == line.size() - 1 ? TrimmedPart(line.substr(1, line.size() - 2)) : std::string_view();
}
} // namespace

SimpleDictionary<std::string, Configure::Section> Configure::content;
SimpleDictionary<std::string, Configure::Section> Configure::overrides;

void Configure::ReadValue(std::string_view line, int number, std::string_view section) {
    const std::size_t comment = line.find(';'), equal = line.substr(0, comment).find('=');
    if (equal == std::string_view::npos) {
        Logger::Error("Bad key-value format in {0} at line {1}", File, number);
        return;
    }
    const std::string_view key = TrimmedPart(line.substr(0, equal));
    const std::string_view value = TrimmedPart(line.substr(0, comment).substr(equal + 1));
    if (!key.empty() && !value.empty()) content.GetOrAdd(section).Add(key, std::string(value));
}

void Configure::Initialize() {
    content = {};
    std::string text = TableText::Load(File);
    if (text.empty()) {
        Logger::Error("Missing configuration file {0}!!!", File);
        return;
    }
    text = Engine::Text::Replace(Engine::Text::Replace(text, "\r\n", "\n"), "\r", "\n");
    std::string_view section = "Global";
    int number = 0;
    for (std::string_view line : Engine::Text::Pieces(text, "\n")) {
        ++number;
        line = TrimmedPart(line);
        if (line.empty() || line[0] == ';') continue;
        if (line[0] != '[') {
            ReadValue(line, number, section);
            continue;
        }
        section = SectionOf(line);
        if (section.empty()) {
            Logger::Error("Bad session format in {0} at line {1}", File, number);
            return;
        }
    }
}

void Configure::Override(std::string_view session, std::string_view key, std::string value) {
    overrides.GetOrAdd(session).GetOrAdd(key) = std::move(value);
}

const std::string* Configure::Find(std::string_view session, std::string_view key) {
    for (const auto* sections : {&overrides, &content}) {
        const Section* section = sections->Find(session);
        if (const std::string* value = section ? section->Find(key) : nullptr) return value;
    }
    return nullptr;
}

std::string Configure::Get(std::string_view session, std::string_view key, std::string_view otherwise) {
    const std::string* value = Find(session, key);
    return value ? *value : std::string(otherwise);
}
} // namespace Game
