// The program: runs a scene of the content folder and tells what happens there.
#include "engine/Error.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "sample/Commentary.h"
#include <CLI/CLI.hpp>
#include <cstdlib>

using namespace Engine;

static std::string DataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/squad";
    const char* home = std::getenv("HOME");
    return std::string(home && *home ? home : ".") + "/.local/share/squad";
}

int main(int count, char** values) {
    std::string scene = "Arena", content = "content", picture;
    float seconds = 12;
    CLI::App options{"Runs the sample game without a display and tells what happens."};
    options.add_option("--scene", scene, "the scene to open")->capture_default_str();
    options.add_option("--seconds", seconds, "how long it runs, in game time")
        ->capture_default_str()
        ->check(CLI::Range(0.0f, 86400.0f));
    options.add_option("--picture", picture, "saves the last frame as this PNG file");
    options.add_option("--content", content, "the folder with the game's content")->capture_default_str();
    CLI11_PARSE(options, count, values);

    try {
        App::SetArguments(count, values);
        if (!Folder::Exists(content)) throw Engine::Error("There is no folder \"" + content + "\".");
        Path::SetFolders({.data = DataFolder(), .app = content, .package = content});
        Ref<Scene> open = Scene::LoadNow(scene);
        if (!open) return 1; // the log has said why
        App::WriteLine(
            Text::Format("The scene \"{0}\" opens with {1} objects.", open->Name(), open->Roots().size()));
        Commentary commentary;
        constexpr double frame = 1.0 / 30;
        for (double now = 0; now < seconds && !App::IsQuitting(); now += frame) {
            App::Step(frame);
            commentary.Listen();
        }
        if (!picture.empty()) {
            File::Write(picture, RenderTexture::Screen().ToPng());
            App::WriteLine("The last frame is in " + picture + ".");
        }
        return 0;
    } catch (const std::exception& error) {
        App::WriteLine(error.what());
        return 1;
    }
}
