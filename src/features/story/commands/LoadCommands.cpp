/*
 * Loads the objects of a comic and removes or hides them. A loader makes the object, then Take
 * registers it under the command's name, by which later commands find it, and applies the written
 * properties where the table asks for that. Girls are also noted while the script is read, so that
 * the pairs of girl and suit are known before the first command runs. Deleting ends with
 * CartoonObjects, while the hide commands leave things loaded.
 */
#include "core/Lua.h"
#include "engine/io/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundComponents.h"
#include "engine/text/Text.h"
#include "features/live2d/Live2DMgr.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/Cartoon.h"
#include "features/story/stage/CartoonObjects.h"

// What brings things onto the screen, and takes them away.
namespace Game::Cartoon {
namespace {
// Whether the properties written with a command reach the loaded object. Named values keep the
// table readable where a bare bool would not.
enum class Properties { Ignored, Applied };

// Makes an object known by the name that follows the arguments.
void Take(Execution& run, const ObjectPtr& object, Properties properties) {
    run.Register(object);
    if (properties == Properties::Applied) run.ApplyProperties(object);
}

template <ObjectPtr (*load)(), Properties properties>
void Load(Execution& run) {
    // The loader is a template argument because the table holds plain function pointers, which
    // can't carry a loader along.
    Take(run, load(), properties);
}

template <ObjectPtr (*load)(std::string)>
void LoadPath(Execution& run) {
    Take(run, load(run.Text(0)), Properties::Applied);
}

void LoadImage(Execution& run) {
    const std::string path = run.Text(0);
    // The word "null" asks for an image without a path, since the command still needs a word in
    // that place.
    Take(run, CartoonObjects::LoadImage(path == "null" ? "" : path), Properties::Applied);
}

// Girls are loaded before the comic begins.
void NoteGirl(Command& command, Cartoon& cartoon) {
    // Made only to read the words; nothing is run. A missing suit counts as 0.
    const Execution words(command, cartoon);
    const std::pair girl(words.Int(0), words.Int(1, 0));
    // Each pair is kept once: girl 5 with suit 0 written twice gives one entry, while suit 1 gives
    // another. The copy number plays no part.
    if (std::ranges::find(cartoon.Live2Ds, girl) == cartoon.Live2Ds.end()) cartoon.Live2Ds.push_back(girl);
}

void TakeGirl(Execution& run, const ObjectPtr& girl) {
    // A girl that can't be loaded is logged and never registered, and the script goes on without
    // her.
    if (girl)
        Take(run, girl, Properties::Applied);
    else
        Engine::Log::Error("加载的Live2d 为空,但是不影响后续流程~");
}

// "load live2d GIRL SUIT COPY": with a third number that isn't 0, a copy of her that isn't in use.
void LoadGirl(Execution& run) {
    const int girl = run.Int(0);
    // The default must stay the same as in NoteGirl, or the suit loaded here would differ from the
    // one noted beforehand.
    const int suit = run.Int(1, 0);
    TakeGirl(run,
             run.Int(2, 0) != 0 ? CartoonObjects::LoadMultGirl(girl, suit) : CartoonObjects::LoadLive2D(girl, suit));
}

// Engine-played sounds need somebody who hears them.
void LoadAudioListener(Execution&) {
    const auto camera = Engine::Camera::Main();
    // A listener on the main camera is enough, so a second one isn't added. Without such a camera
    // it goes onto the manager's object, and GetOrAdd keeps a repeated command from adding
    // another.
    if (!CartoonMgr::Ins || (camera && camera->Object()->Get<Engine::AudioListener>())) return;
    CartoonMgr::Ins->Object()->GetOrAdd<Engine::AudioListener>();
}

void Delete(Execution& run) {
    for (const ObjectPtr& object : run.Named(0)) {
        // The animations are told while the object still exists; only then is it deleted.
        CartoonAnimation::OnDestoryCartoonObj(object);
        CartoonObjects::Delete(object);
    }
}

// Pairs of a girl and her suit
void HideGirls(Execution& run) {
    // Words 0 and 1 are the first girl and her suit, 2 and 3 the second, so the number of words
    // must be even.
    for (int i = 0; i < run.Count(); i += 2) Live2DMgr::Hide(run.Int(i), run.Int(i + 1));
}

void HideGameObject(Execution& run) {
    // Looks through the scene rather than the names of the comic, so it reaches objects that no
    // command loaded. If none is found, nothing happens.
    if (const ObjectPtr object = Engine::Scene::Find(run.Text(0))) object->SetActive(false);
}

// Both commands that load girls also name NoteGirl. A new one has to do the same, or its girls
// won't be known before the comic begins.
constexpr CommandKind loadCommands[] = {
    {"loadimage", "p", &LoadImage},
    {"loadrawimage", "p", &LoadPath<&CartoonObjects::LoadTexture>},
    {.name = "loadlive2d", .arguments = "g?di", .run = &LoadGirl, .whenRead = &NoteGirl},
    {.name = "loadSameNewlive2d",
     .arguments = "g?d",
     .run = [](Execution& run) { TakeGirl(run, CartoonObjects::LoadSameNewLive2D(run.Int(0), run.Int(1, 0))); },
     .whenRead = &NoteGirl},
    {"loadparticle", "e", &LoadPath<&CartoonObjects::LoadParticle>},
    {"loadmodel", "e", &LoadPath<&CartoonObjects::LoadModel>},
    {"loadtext", "", &Load<&CartoonObjects::LoadText, Properties::Applied>},
    {"loadtitle", "", &Load<&CartoonObjects::LoadTitle, Properties::Ignored>},
    {"loadmessage", "", &Load<&CartoonObjects::LoadMessage, Properties::Ignored>},
    {"loadmessagetext", "", &Load<&CartoonObjects::LoadMessageText, Properties::Ignored>},
    {"loadblackboard", "", &Load<&CartoonObjects::LoadBlackboard, Properties::Applied>},
    {"loadwhiteboard", "", &Load<&CartoonObjects::LoadWhiteboard, Properties::Applied>},
    {"loadblackboardtext", "", &Load<&CartoonObjects::LoadBlackboardText, Properties::Ignored>},
    {"loadmenu", "", &Load<&CartoonObjects::LoadMenu, Properties::Ignored>},
    {"loadgameobject", "", &Load<&CartoonObjects::LoadGameObject, Properties::Ignored>},
    {"loadui", "s", [](Execution& run) { Game::Lua::Call("UI.Open", run.Text(0)); }},
    {"loadaudiolistener", "", &LoadAudioListener},
    {"delete", "o", &Delete},
    {"hidelive2ds", "+", &HideGirls},
    {"hidegameobject", "s", &HideGameObject},
};
} // namespace

std::span<const CommandKind> LoadCommands() { return loadCommands; }
} // namespace Game::Cartoon
