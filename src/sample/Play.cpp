/*
 * Runs one scene from its start to a time limit. The content source is chosen first, because the
 * services read their tables from it as they start, and the scene is changed to only after that.
 * Each frame then steps the app, delivers events and lets the commentary listen. The picture is
 * taken after the loop but before the app ends, while there is still a screen to read.
 */
#include "sample/Play.h"
#include "config/settings/Localization.h"
#include "core/GameEvent.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "sample/Commentary.h"
#include "sample/Content.h"
#include "sample/Services.h"

using namespace Engine;
using Game::eEventName, Game::GlobalEvent;

bool Sample::Play(const Options& options) {
    // A content folder wins over the package if both are set.
    if (options.content.empty())
        Content::UsePackage(options.package, options.data);
    else
        Content::UseFolder(options.content, options.data);
    if (options.language != Game::LangType::None) Game::Localization::SetLang(options.language);
    if (!Services::Start() || !Content::ChangeScene(options.scene)) return false;

    const Ref<Scene> open = Scene::Active();
    App::WriteLine(Text::Format("The scene \"{0}\" opens with {1} objects.", open->Name(), open->Roots().size()));
    GlobalEvent::dispatch(eEventName::OnNotifyGameStart); // scripts listen; a fight will raise both itself
    Commentary commentary;
    constexpr double frame = 1.0 / 30;
    // Counts simulated time, not the clock: 2 seconds are about 60 steps, however long they take
    // to compute, and 0 seconds give none.
    for (double now = 0; now < options.seconds && !App::IsQuitting(); now += frame) {
        App::Step(frame);
        Services::Update();
        commentary.Listen();
    }
    GlobalEvent::dispatch(eEventName::OnNotifyGameEnd);

    if (!options.picture.empty()) {
        File::Write(options.picture, RenderTexture::Screen().ToPng());
        App::WriteLine("The last frame is in " + options.picture + ".");
    }
    App::End();
    return true;
}
