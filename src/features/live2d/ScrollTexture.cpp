/*
 * Rolls background strips or material offsets, at a speed that requests raise and lower. Started
 * prepares each part and restores the stored state; from then on Frame moves the parts by Multiple
 * as long as _bStart is set. SetStart is the way in for requests: it changes the speed through
 * SpeedUp and stops rolling once that reaches zero. At full speed SpeedUp may call Halt, whose
 * tween takes over Multiple and ends in SetStart again.
 */
#include "features/live2d/ScrollTexture.h"
#include "core/Lua.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DInterface.h"

REGISTER(Game::ScrollTexture, Game::ScrollTexture::Scroll)

using namespace Engine;

namespace Game {
constexpr float HaltSeconds = 5;
// A MoveSpeed of 5 shifts a material by 0.005 of its texture in a frame, at a Multiple of 1.
constexpr float TextureUnits = 1000;
constexpr float SpeedTolerance = 1e-4f; // what rounding leaves of fractional steps

void ScrollTexture::Scroll::Start() {
    if (Texture) {
        const Ref<SceneObject> strip = Texture->Object();
        // An existing clone is kept, so a second start doesn't add another.
        if (!cloneRect) cloneRect = Scene::Copy(Texture, {.parent = strip->Parent()});
        cloneRect->Object()->SetName(strip->Name() + "_Clone");
        cloneRect->Object()->SetIndex(strip->Index() + 1);
        return;
    }

    const Ref<Renderer> renderer = Material ? Material->Get<Renderer>() : nullptr;
    material = renderer ? renderer->OwnMaterial() : nullptr;
    if (material) material->SetOffset("_MainTex", {});
}

void ScrollTexture::Scroll::Roll(float multiple) const {
    constexpr Vec2 sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}}; // by type
    const auto type = static_cast<std::size_t>(Type);
    if (type >= std::size(sides)) return;
    const Vec2 side = sides[type];
    const Vec2 step = side * (MoveSpeed * multiple);

    if (material) material->SetOffset("_MainTex", material->GetOffset("_MainTex") + step / TextureUnits);
    if (!Texture || !cloneRect) return;

    // One strip length towards the clone. For Right, with a width of 1000 and a step of 4, a strip
    // at -1000 is out and its clone is at 0. The strip restarts at -4 and the clone at 996, and
    // since both show the same picture no jump is seen.
    const Vec2 toClone = side * Texture->LaidOutSize() * Texture->Object()->LocalScale().XY();
    const bool isOut = Dot(Texture->AnchoredPosition() + toClone, side) <= 0;
    const Vec2 place = (isOut ? Vec2{} : Texture->AnchoredPosition()) - step;
    Texture->SetAnchoredPosition(place);
    cloneRect->SetAnchoredPosition(place + toClone);
}

void ScrollTexture::Started() {
    for (Scroll& scroll : scrolls) scroll.Start();
    // The setting's key is made from the girl, so without her nothing is restored.
    if (live2d) SetStart(Settings::GetInt(SettingKey()) == 1);
    ChangeL2dIdel();
}

void ScrollTexture::Frame() {
    if (!_bStart) return;
    for (const Scroll& scroll : scrolls) scroll.Roll(Multiple);
}

void ScrollTexture::SetStart(bool value) {
    if (value && !std::exchange(_bStart, true)) ChangeL2dIdel();
    // Must come before the test below, which needs the lowered speed. With an AddSpeed of 1, two
    // requests for more give 2; the first for less leaves 1 and it rolls on, the second gives 0
    // and it stops.
    SpeedUp(value);
    if (!value && Multiple == 0) {
        _bStart = false;
        ChangeL2dIdel();
    }
    if (live2d) Settings::SetInt(SettingKey(), _bStart ? 1 : 0);
}

void ScrollTexture::SpeedUp(bool up) {
    if (bStoping) return;
    if (!up) {
        // Remainders within the tolerance become exactly 0, because SetStart compares with 0 and
        // would otherwise roll on unnoticeably slowly.
        Multiple = Multiple - AddSpeed > SpeedTolerance ? Multiple - AddSpeed : 0;
    } else if (Multiple < static_cast<float>(MaxSpeedMul)) {
        Multiple += AddSpeed;
    } else if (live2d && !Action.empty()) {
        // With a maximum of 3 and an AddSpeed of 1, the fourth request gets here. Without a girl
        // or an action the speed just stays at its height.
        live2d->PlayAction(Action, /*force=*/true);
        Halt();
    }
}

void ScrollTexture::Halt() {
    // Makes SpeedUp ignore requests while the tween writes Multiple, or the two would fight over
    // it.
    bStoping = true;
    const auto stop = [this] {
        bStoping = false;
        SetStart(false);
    };
    halt = Tween::Run(static_cast<float>(MaxSpeedMul), 0, HaltSeconds, [this](float value) { Multiple = value; })
               .Snap()
               .For(Ref(this))
               .OnComplete(stop);
}

void ScrollTexture::ChangeL2dIdel() const {
    if (!live2d) return;
    // Drops what she has queued even if none of the screens below is open; only idling depends on
    // them.
    live2d->ClearNext();

    constexpr const char* idleScreens[] = {"UI_Main", "UI_GirlClothes", "UI_Girl"};
    const auto isOpen = [](const char* screen) { return Lua::Call<bool>("UI.IsOpen", screen); };
    if (std::ranges::any_of(idleScreens, isOpen)) live2d->SetIdelType(/*active=*/true, "");
}

std::string ScrollTexture::SettingKey() const {
    // Girl 3 in suit 2 gives bRolling3-2. Callers must have checked live2d.
    return Text::Format("bRolling{0}-{1}", live2d->girl(), live2d->suit());
}
} // namespace Game
