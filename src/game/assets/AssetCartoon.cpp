/*
 * Finds the prefabs, textures, Live2D folders and sounds that a comic script uses by reading it as
 * text, without running it. RunAnalysisAsset cuts each line into words for CheckAsset, which pairs
 * a command with the word after it and passes Live2D calls to GetL2d and sound numbers to
 * AddSound. The results gather in two ordered sets of a temporary object and leave as lists
 * without duplicates.
 */
#include "game/assets/AssetCartoon.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/tables/CsvFile.h"
#include <algorithm>

namespace Game {
using namespace Engine;

namespace {
struct CartoonAudio {
    int Id = 0;
    std::string path;

    DESCRIBE(CartoonAudio, (), Id, path)
};
REGISTER(CartoonAudio)

constexpr std::string_view Commands[] = {"particle", "rawimage", "call", "sound", "music"};

// The girls by the names in "load_l2d_NAME".
constexpr std::pair<int, std::string_view> Girls[] = {
    {1, "alba"},  {2, "bella"}, {3, "clara"},  {4, "nora"}, {5, "daria"},  {6, "elena"},   {7, "fiona"}, {8, "greta"},
    {9, "hanna"}, {10, "iris"}, {11, "julia"}, {12, "ex"},  {101, "kira"}, {102, "petra"}, {103, "lora"}};

std::string WithEnding(std::string path, std::string_view ending) {
    return path.ends_with(ending) ? path : path.append(ending);
}
} // namespace

AssetCartoon::CartoonAssets AssetCartoon::RunAnalysisAsset(const std::string& file) {
    if (!File::Exists(file)) return {};

    AssetCartoon analysis;
    for (const std::string& line : File::ReadLines(file)) {
        // Whatever follows "--" is a comment of the script, so a command behind it names no asset.
        const auto code = Text::Pieces(line, "--").front();
        analysis.CheckAsset(Text::SplitAtAny(code, " \t\r\v\f", Text::Empty::Drop));
    }
    return {{analysis.AssetRecord.begin(), analysis.AssetRecord.end()},
            {analysis.SoundAsset.begin(), analysis.SoundAsset.end()}};
}

void AssetCartoon::CheckAsset(const std::vector<std::string>& tokens) {
    // It starts empty with each line, so a command at the end of a line doesn't take a word from
    // the next.
    std::string_view command; // whose argument comes next
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::string& token = tokens[i];
        // A command straight after another replaces it: in "call particle x" the x is a particle.
        if (const auto known = std::ranges::find(Commands, token); known != std::end(Commands)) {
            command = *known;
            continue;
        }

        if (command == "particle") {
            AssetRecord.Add("Assets/_Game/AssetBundle/Prefabs/" + WithEnding(token, ".prefab"));
        } else if (command == "rawimage") {
            AssetRecord.Add("Assets/_Game/AssetBundle/Textures/" + WithEnding(token, ".png"));
        } else if (command == "call" && token.starts_with("load_l2d")) {
            if (i + 1 == tokens.size()) throw Error(token + " has no parameter");
            GetL2d(token, tokens[i + 1]);
        } else if (command == "sound" || command == "music") {
            if (const auto id = Text::Try<int>(token)) AddSound(*id);
        }
        command = {};
    }
}

// Takes a call such as "load_l2d_alba (3, …", whose parameter begins with the suit.
void AssetCartoon::GetL2d(std::string_view token, std::string_view parameter) {
    const auto girl = std::ranges::find_if(Girls, [&](auto& known) { return token.find(known.second) != token.npos; });
    // An unknown name gives girl 0, and the path then names girl00.
    const int girlId = girl == std::end(Girls) ? 0 : girl->first;
    const int suit = Text::To<int>(Text::Replace(Text::Replace(parameter, "(", ""), ",", ""));
    // With girl 4 and the parameter "(3," this adds girl04/l2d03; numbers of three digits stay
    // whole, as in girl101.
    AssetRecord.Add(Text::Format("Assets/_Game/AssetBundle/Live2D/girl{0:D2}/l2d{1:D2}", girlId, suit));
}

void AssetCartoon::AddSound(int id) {
    // The table outlives this object: the first sound loads it, and later scripts find it filled.
    static OrderedMap<int, std::shared_ptr<CartoonAudio>> sounds;
    if (sounds.empty())
        sounds = CsvFile::Load<int, CartoonAudio>("Assets/_Game/Setting/Audio/audio.txt", "Id", /*header=*/2);

    if (const auto* sound = sounds.Find(id))
        SoundAsset.Add((*sound)->path);
    else
        Logger::Error("这个音效不存在？ " + std::to_string(id));
}
} // namespace Game
