// The program: runs a scene of the game and tells what happens there, or packs the game's content.
#include "core/Logger.h"
#include "devtools/build/Packer.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "sample/Commentary.h"
#include "sample/Content.h"
#include <CLI/CLI.hpp>
#include <cstdlib>

using namespace Engine;

static std::string HomeFolder(const char* variable, std::string_view usual) {
    if (const char* set = std::getenv(variable); set && *set) return std::string(set) + "/squad";
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".").append(usual) + "/squad";
}
static std::string DataFolder() { return HomeFolder("XDG_DATA_HOME", "/.local/share"); }
// Not the data folder, whose files scripts may read.
static std::string KeyFile() { return HomeFolder("XDG_CONFIG_HOME", "/.config") + "/signing.key"; }

struct Options {
    std::string scene = "Arena", picture, content;
    float seconds = 12;
    bool unpacked = false;
    Game::Packer::Job job;
};

static int Play(const Options& options) {
    if (options.unpacked || !options.content.empty())
        Content::UseFolder(options.content.empty() ? "content" : options.content, DataFolder());
    else
        Content::UsePackage(options.job.package, DataFolder());
    if (!Content::ChangeScene(options.scene)) return 1; // the log has said why
    Ref<Scene> open = Scene::Active();
    App::WriteLine(Text::Format("The scene \"{0}\" opens with {1} objects.", open->Name(), open->Roots().size()));
    Commentary commentary;
    constexpr double frame = 1.0 / 30;
    for (double now = 0; now < options.seconds && !App::IsQuitting(); now += frame) {
        App::Step(frame);
        commentary.Listen();
    }
    if (!options.picture.empty()) {
        File::Write(options.picture, RenderTexture::Screen().ToPng());
        App::WriteLine("The last frame is in " + options.picture + ".");
    }
    return 0;
}

int main(int count, char** values) {
    Options options;
    CLI::App line{"Runs the sample game without a display and tells what happens."};
    line.add_option("--scene", options.scene, "the scene to open")->capture_default_str();
    line.add_option("--seconds", options.seconds, "how long it runs, in game time")
        ->capture_default_str()
        ->check(CLI::Range(0.0f, 86400.0f));
    line.add_option("--picture", options.picture, "saves the last frame as this PNG file");
    line.add_flag("--unpacked", options.unpacked, "reads content/ as it stands, in place of the packed bundles");
    line.add_option("--content", options.content, "the same with another folder");
    line.add_option("--package", options.job.package, "the folder with the packed game")->capture_default_str();

    auto* pack = line.add_subcommand("pack", "Packs the content into bundles, unless nothing has changed.");
    options.job.key = KeyFile();
    pack->add_option("--content", options.job.content, "the folder to pack")->capture_default_str();
    pack->add_option("--package", options.job.package, "the folder that it goes to")->capture_default_str();
    pack->add_option("--key", options.job.key, "the file of the signing key, which is made when there is none")
        ->envname("SQUAD_SIGNING_KEY")
        ->capture_default_str();
    pack->add_flag("--anew", options.job.anew, "packs in any case");
    CLI11_PARSE(line, count, values);

    try {
        App::SetArguments(count, values);
        Game::Logger::SetLevel(static_cast<int>(Game::Logger::Level::Error));
        if (!*pack) return Play(options);
        Game::Packer::Run(options.job);
        return 0;
    } catch (const std::exception& error) {
        App::WriteLine(error.what());
        return 1;
    }
}
