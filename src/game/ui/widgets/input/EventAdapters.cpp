#include "game/ui/widgets/input/EventAdapters.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/device/Device.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "game/config/settings/Localization.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Game::BlockMouseInput, Game::IgnoreMouseInput, Game::ColliderImage, Game::ColliderTrigger,
         Game::VisibleTrigger, Game::OnDisableEvent, Game::ToggleUtils, Game::ToggleUtils::Cell, ClickLinkEvent,
         OpenURL, OpenURL::LinkInfo)

using namespace Engine;

namespace Game {
// A point is inside if a ray from it to the right crosses the outline an odd number of times.
bool ColliderImage::IsHit(Vec2 screenPoint, const Ref<Camera>& eventCamera) {
    Vec2 point;
    if (!Rect().ScreenToLocal(screenPoint, currentCamera ? currentCamera : eventCamera, point)) return false;

    bool isInside = false;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vec2 a = points[i];
        const Vec2 b = points[(i + 1) % points.size()];
        if ((a.y > point.y) == (b.y > point.y)) continue;
        if (point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y)) isInside = !isInside;
    }
    return isInside;
}

void ColliderTrigger::ContactBegan(Collider& other) { onEnter(other); }

void ColliderTrigger::ContactLasts(Collider& other) { onStay(other); }

void ColliderTrigger::ContactEnded(Collider& other) { onExit(other); }

void OnDisableEvent::Play(const Callback<void()>& pEnd) {
    const Callback<void()> close(this, [this, pEnd] {
        OnEnd();
        pEnd();
    });
    if (_tweens.empty()) {
        close();
        return;
    }

    const Tween closing = Tween::Sequence().For(this).OnComplete(close);
    for (const Ref<TweenAnimation>& authored : _tweens) {
        if (!authored) continue;
        authored->Rebuild(); // the last closing has used its tween up
        closing.Join(authored->Built());
    }
}

void OnDisableEvent::OnEnd() { Object()->SetActive(false); }

void ToggleUtils::Changed(bool value) {
    for (const Cell& cell : cells) Control(cell, value);
}

void ToggleUtils::Control(const Cell& cell, bool value) {
    if (cell.funType == FunType::SetActive) Panels::Show(cell.obj, value);
    if (cell.funType == FunType::SetHide) Panels::Show(cell.obj, !value);
}

// Returns the host of a web address: what stands before its path, and behind a user's name.
static std::string HostOf(const std::string& address) {
    const std::string behindScheme = address.substr(address.find("://") + 3);
    const std::string host = behindScheme.substr(0, behindScheme.find_first_of("/?#\\"));
    return host.substr(host.find_last_of('@') + 1);
}

// Links in texts may come from other players, so only web addresses are opened, and only when the player agrees. The
// host comes first, since a long address may try to hide it.
static void AskAndOpen(const std::string& address) {
    const bool isWebAddress = address.starts_with("https://") || address.starts_with("http://");
    if (!isWebAddress || address.find_first_of("<> \t\r\n") != address.npos) {
        Logger::Warn("The link \"{0}\" is no web address.", address);
        return;
    }

    const auto text = [](const std::string& key) { return Localization::Get("ui.UI_MessageBox." + key); };
    MessageBox::Dialog(
        text("openlink"), HostOf(address) + "\n\n" + address, text("cancel"), [] {}, text("ok"),
        [address] { Device::OpenAddress(address); });
}
} // namespace Game

void ClickLinkEvent::OnClickHyperText(const std::string& name, const std::string& className) {
    if (className.empty() || className == "URL")
        Game::AskAndOpen(name);
    else
        Game::Lua::Call("ChatCommon.ClickHyperText", className, name);
}

void OpenURL::Open(const std::string& name) {
    const auto link = std::ranges::find(links, name, &LinkInfo::Key);
    if (link != links.end()) Device::OpenAddress(link->URL);
}

void OpenURL::OpenInfoURL(const std::string& name) { Game::AskAndOpen(name); }
