#include "app/devtools/gm/GM.h"
#include "app/devtools/Gate.h"
#include "app/devtools/gm/DebugEditor.h"
#include "app/devtools/gm/LogPanel.h"
#include "app/devtools/recorder/qTrayInterface.h"
#include "core/Logger.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/render/SceneLight.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/assets/AssetCollector.h"
#include "game/assets/Assets.h"
#include "game/effects/GameQualityManager.h"
#include "game/fight/level/GameMode.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/layout/ScreenFit.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"
#include <thread>

REGISTER(Game::GM)

namespace Game {
using namespace Engine;

static int ThreadNumber() { return static_cast<int>(std::hash<std::thread::id>()(std::this_thread::get_id())); }

void GM::Initialize() {
    if (mainThreadId == 0) mainThreadId = ThreadNumber();

    // A listener costs each entry a stack trace. The room server has its own way to its players: MessageServerError.
    if (RunState::IsServer() || !DevTools::AreAllowed()) return;
    static const Log::Listener panel(&LogPanel::OnLogCallback);
}

bool GM::IsMainThread() { return ThreadNumber() == mainThreadId; }

void GM::Create() {
    if (Ins || !DevTools::Allow("The GM overlay")) return;
    Initialize();
    Logger::SetLevel(std::max(Logger::GetLevel(), static_cast<int>(Logger::Level::Info))); // for the log panel

    const ObjectPtr overlay = Panels::Instantiate("UI/UI_GM.prefab", CanvasCamera::Root());
    if (!overlay) return;
    LuaUtils::UIResNormalization(overlay);
    overlay->SetName("UI_GM");
    CanvasCamera::ShowPanel(overlay); // like the messages, which lie over it
    Ins = overlay->GetOrAdd<GM>();
    overlay->GetOrAdd<AspectFitter>();
}

void GM::SetActive(bool active) {
    if (Ins) Ins->Object()->SetActive(active);
}

GM::ObjectPtr GM::Get() { return Ins ? Ins->Object() : nullptr; }

void GM::DoDestroy() {
    if (!Ins) return;
    const ObjectPtr overlay = std::exchange(Ins, nullptr)->Object();
    Utils::RemoveUIEvents(overlay);
    Scene::Destroy(overlay);
}

Tween GM::DoTweenScale(const ObjectPtr& panel, float x, float y, float z, float time) {
    return Tween::Scale(panel, {x, y, z}, time);
}

void GM::SetQtrayUploadIp(const std::string& ip, int port) {
    if (DevTools::Allow("SetQtrayUploadIp")) Morvane::test::autotest::qTrayInterface::SetUploadIP(ip, port);
}

void GM::CreateUWA() {
    if (Utils::IsEnableGM()) Utils::IsOpenQtray();
}

void GM::Created() {
    Drawing::showsDebugLines = true;
    TxtFps = Panels::Part<UiText>(Object(), "PanelHints/TextFps");
    TxtRes = Panels::Part<UiText>(Object(), "PanelHints/Res/TextRes");
    objHint = Panels::Part(Object(), "PanelHints");
    TxtFps->SetText("");

    const ObjectPtr buttons = Object()->Child("Buttons");
    for (const ObjectPtr& button : buttons ? buttons->Children() : std::vector<ObjectPtr>())
        button->Get<Button>()->OnClick().Add({this, [this, name = button->Name()] { OnButton(name); }});
}

// Each button shows or hides the panel of its name; without one, it runs the command of its name.
void GM::OnButton(const std::string& name) {
    const ObjectPtr panels = Panels::Part(Object(), "Panels");
    const ObjectPtr chosen = panels->Child(name);
    const bool wasShown = chosen && chosen->IsSwitchedOn();
    for (const ObjectPtr& panel : panels->Children()) panel->SetActive(false);

    if (!chosen)
        DebugEditor::Run("CL " + name + "()");
    else
        chosen->SetActive(!wasShown);
}

void GM::RunStartCommand() {
    if (!startCommand.empty() && GameMode::IsBegin()) DebugEditor::Run(std::exchange(startCommand, {}));
}

void GM::Frame() {
    RunStartCommand();
    ++frames;
    const float now = Time::Real();
    if (!objHint->IsActive() || now < nextTime) return;

    TxtFps->SetText(std::to_string(std::exchange(frames, 0)));
    nextTime = now + 1;
    TxtRes->SetText(Text::Format("[Size]{0}*{1} [Frame]:{2} [Quality]:{3} [Ip]{4}:{5}", Screen::Width(),
                                 Screen::Height(), Quality::frameRate, GameQualityManager::_qualityLevel(),
                                 DebugEditor::szIp, DebugEditor::Port));
}

void GM::Destroyed() {
    if (!Ins || Ins == Ref(this)) Drawing::showsDebugLines = false; // else the next overlay is there already
    if (Ins == Ref(this)) Ins = nullptr;
    AssetCollector::SaveAssets();
}
} // namespace Game
