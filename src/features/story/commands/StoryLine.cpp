/*
 * Rewrites one story line into the simpler commands that carry it out. Expand pads the words, then
 * has a Writer collect the lines in playing order: furniture, history, girls, speaker, sounds,
 * message, answers. Who stood on the stage before is kept in lastGirls, outside any cartoon, so
 * lines have to be expanded in script order. ForgetGirls clears it between scripts.
 */
#include "features/story/commands/StoryLine.h"
#include "engine/text/Text.h"
#include "features/story/script/Cartoon.h"
#include <array>

namespace Game::Cartoon {
namespace {
// A girl on a line
struct GirlInfo {
    // Two entries are equal only if both girl and suit agree.
    int girlId = 0;
    int suitId = 0;

    bool operator==(const GirlInfo&) const = default;
};

using Places = std::array<std::optional<GirlInfo>, 3>; // left, middle, right

// What a line before has shown.
Places lastGirls;

constexpr std::string_view Furniture[] = {
    "load title as __defaultTitleName",
    "load message as __defaultMessageName",
    "load messagetext as __defaultMessageTextName",
    "load blackboard as __defaultBlackboardName",
    "load blackboardtext as __defaultBlackboardTextName",
    "set show __defaultTitleName __defaultMessageName",
    "set hide __defaultBlackboardName",
};

std::optional<GirlInfo> ReadGirl(const std::string& word) {
    const Words parts = Engine::Text::Split(word, ",");
    // "3,1," splits into three parts, the last one blank, and is girl 3 in suit 1. "," has only
    // two parts and so means nobody.
    if (parts.size() != 3) return {};
    return GirlInfo{Engine::Text::To<int>(parts[0]), Engine::Text::To<int>(parts[1])};
}

// Writes the lines that a story line stands for.
class Writer {
  public:
    std::vector<GeneratedLine> lines;

    template <class... T>
    void Add(std::string_view pattern, const T&... values) {
        lines.push_back({0, Engine::Text::Format(pattern, values...)});
    }

    void AddGirls(const Places& girls);
    void AddMessage(const std::string& key);
    void AddChoices(std::span<const std::string> words);

  private:
    void Place(const GirlInfo& girl, std::size_t place, bool isMoving);
};

// Those who stay walk to their new places, and the line waits for them.
void Writer::AddGirls(const Places& girls) {
    // The new places are stored at once, and the rest of the method compares against the old ones.
    const Places before = std::exchange(lastGirls, girls);
    std::string leaving = "hide live2ds";
    for (const auto& girl : before)
        if (girl && std::ranges::find(girls, girl) == girls.end())
            leaving += Engine::Text::Format(" {0} {1}", girl->girlId, girl->suitId);
    Add("{0}", leaving);

    bool isAnyoneMoving = false;
    for (std::size_t place = 0; place < girls.size(); ++place) {
        if (!girls[place]) continue;
        const int id = girls[place]->girlId;
        // Here the id alone counts, so she is also moved when she has changed her suit or keeps
        // her place.
        const bool isMoving = std::ranges::any_of(before, [&](const auto& girl) { return girl && girl->girlId == id; });
        Place(*girls[place], place, isMoving);
        isAnyoneMoving |= isMoving;
    }
    // All moves share one animation name, so a single wait covers them.
    if (isAnyoneMoving) Add("wait play __defaultAnimationName");
}

void Writer::Place(const GirlInfo& girl, std::size_t place, bool isMoving) {
    const std::string name = Engine::Text::Format("l2d{0}_{1}", girl.girlId, girl.suitId);
    // Places 0, 1 and 2 become -0.5, 0 and 0.5.
    const float x = static_cast<float>(place) * 0.5f - 0.5f;
    Add("load live2d {0} {1} as {2}", girl.girlId, girl.suitId, name);
    Add("set order {0} 10", name);
    if (isMoving)
        Add("play moveto {0} {1} 0 0.5 as __defaultAnimationName", name, x);
    else
        Add("set position {0} {1} 0", name, x);
    Add("set scale {0} 9.5", name);
}

void Writer::AddMessage(const std::string& key) {
    if (key.empty()) {
        Add("play onebyone __defaultMessageTextName "); // the empty last word clears the text
        return;
    }
    // The text is played to its end before the player's input is awaited. An empty message returns
    // above and waits for neither.
    Add("play onebyone __defaultMessageTextName {0} as __defaultTextAnimationName", key);
    Add("wait play __defaultTextAnimationName");
    Add("wait input");
}

void Writer::AddChoices(std::span<const std::string> words) {
    bool hasAny = false;
    for (const std::string& word : words) {
        // "yes,agree" becomes "if choice yes goto section agree". Reading parts[0] relies on Split
        // returning at least one part for a blank word, since missing answers arrive here as empty
        // words.
        const Words parts = Engine::Text::Split(word, ",");
        if (parts[0].empty()) continue;
        Add("if choice {0} goto section {1}", parts[0], parts.size() > 1 ? parts[1] : "");
        hasAny = true;
    }
    // Without this condition a line that offers no answers would wait for one.
    if (hasAny) Add("wait choice");
}
} // namespace

// Otherwise the first line of the next script would send away or move girls from the last one.
void StoryLine::ForgetGirls() { lastGirls = {}; }

std::vector<GeneratedLine> StoryLine::Expand(const Command& command, Cartoon& cartoon) {
    Words words = command.words;
    // Guarantees words 0 to 9, so a short line reads blanks instead of running past the end. The
    // references below are taken only afterwards, because resizing may move the words.
    words.resize(std::max<std::size_t>(words.size(), 10));
    const std::string& speaker = words[3];
    const std::string& voice = words[4];
    const std::string& sound = words[5];
    const std::string& message = words[6];

    Writer writer;
    // The flag belongs to the cartoon, so only its first story line brings the furniture. The text
    // passes through "{0}" so that it isn't itself read as a pattern.
    if (!std::exchange(cartoon.isInitTalk, true))
        for (const std::string_view line : Furniture) writer.Add("{0}", line);
    if (!message.empty()) writer.Add("set history {0} {1} {2}", message, speaker, voice);
    writer.AddGirls({ReadGirl(words[0]), ReadGirl(words[1]), ReadGirl(words[2])});
    writer.Add("set speaker {0}", speaker);
    // Only a speaker that is a number above 0 is a girl with a voice; a word or a blank counts as
    // 0.
    if (Engine::Text::Try<int>(speaker).value_or(0) > 0) writer.Add("play live2dvoice {0} {1}", speaker, voice);
    if (!sound.empty()) writer.Add("play sound {0}", sound);
    writer.AddMessage(message);
    // Answers come after the message, so they are offered once its text has been read.
    writer.AddChoices(std::span(words).subspan(7, 3));
    return writer.lines;
}

static constexpr CommandKind storyCommands[] = {{.name = "story", .arguments = "+", .expand = &StoryLine::Expand}};

std::span<const CommandKind> StoryCommands() { return storyCommands; }
} // namespace Game::Cartoon
