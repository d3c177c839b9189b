/*
 * Gives script commands a way to change objects that are already on the stage. The table at the
 * end ties each command word to its argument letters and a handler. Most handlers come from Set or
 * SetWord, which look up the objects by the first argument, read the rest and call one setter per
 * object. Handlers that take optional words or several names read the Execution themselves. The
 * handlers keep no state of their own: what they change lives in the objects, or in the effect
 * list of CartoonAnimation.
 */
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/effects/CartoonParticle.h"
#include "features/story/script/Cartoon.h"
#include "features/story/stage/CartoonObjects.h"
#include "features/story/stage/StageObject.h"
#include "game/ui/animation/UIMultipleAnimation.h"
#include "game/utils/Utils.h"

// What is set at once on named objects. As a property of a load command, a word is followed by the same arguments
// without the name.
namespace Game::Cartoon {
namespace {
using Vec2 = Engine::Vec2;
constexpr int HidingStep = 1; // of a panel's authored animation

// Calls a setter with each object and the numbers that follow its name.
template <auto set, class... Numbers, std::size_t... i>
void SetWith(Execution& run, std::index_sequence<i...>) {
    // The second argument is passed only for its type, which picks the reader: an int is read with
    // Int, anything else with Float.
    const auto number = [&]<class T>(int index, T) {
        if constexpr (std::is_same_v<T, int>)
            return run.Int(index);
        else
            return run.Float(index);
    };
    // Numbers start at word 1, because word 0 is the name. For two floats the call becomes
    // set(object, run.Float(1), run.Float(2)); without numbers it is just set(object). A name that
    // finds no objects does nothing.
    for (const ObjectPtr& object : run.Named(0)) set(object, number(static_cast<int>(i) + 1, Numbers())...);
}

// Turns a setter into the plain function that the table needs. The types listed here have to agree
// with the setter's parameters and with the letters in the table.
template <auto set, class... Numbers>
void Set(Execution& run) {
    SetWith<set, Numbers...>(run, std::index_sequence_for<Numbers...>());
}

// The same for setters that take one word of text instead of numbers.
template <auto set>
void SetWord(Execution& run) {
    for (const ObjectPtr& object : run.Named(0)) set(object, run.Text(1));
}

// The word may stand anywhere in the name, but its capital matters: "RainParticle" counts,
// "particle1" doesn't.
bool IsParticle(const ObjectPtr& object) { return object->Name().find("Particle") != std::string::npos; }

void SetPosition(const ObjectPtr& object, float x, float y) {
    // Particles are drawn at another scale, so their position is divided by the same factor that
    // SetScale multiplies by. The two have to change together.
    const Vec2 rate = CartoonObjects::ConvertPosition(object, x, y) /
                      (IsParticle(object) ? CartoonObjects::CartoonPaticalScale() : 1);
    CartoonObjects::SetPosition(object, rate.x, rate.y, 0);
}

void SetPositionZ(const ObjectPtr& object, float x, float y, float z) {
    const Vec2 rate = CartoonObjects::ConvertPosition(object, x, y);
    CartoonObjects::SetPosition(object, rate.x, rate.y, z);
}

void SetFixedPosition(const ObjectPtr& object, float x, float y) {
    const Vec2 rate = CartoonObjects::ConvertPosition(object, x, y);
    // Only an object with a rect can be placed this way; others are left where they are.
    if (const StageObject view(object); view.rect)
        view.rect->SetAnchoredPosition(CartoonObjects::RateToScreenPos(rate.x, rate.y));
}

void SetLocalPosition(const ObjectPtr& object, float x, float y) {
    const Vec2 rate = CartoonObjects::ConvertPosition(object, x, y);
    CartoonObjects::SetLocalPosition(object, rate.x, rate.y);
}

void SetScale(const ObjectPtr& object, float scale) {
    const float factor = IsParticle(object) ? CartoonObjects::CartoonPaticalScale() : 1;
    CartoonObjects::SetScale(object, CartoonObjects::ConvertScale(object, scale) * factor);
}

// Undoes the scales of everything above. The number is only kept for existing scripts.
void SetGlobalScale(const ObjectPtr& object, float) {
    // Starting from one leaves an object without parents at scale 1. Parents scaled 2 and 4
    // multiply to 8, so the object gets 0.125 and appears at its natural size.
    Engine::Vec3 above = Engine::Vec3::One;
    for (ObjectPtr parent = object->Parent(); parent; parent = parent->Parent()) above = above * parent->LocalScale();
    // The lower bound prevents a division by zero under a parent that is scaled to nothing; the
    // result is then about 10000.
    const auto undone = [](float scale) { return 1 / std::max(scale, 0.0001f); };
    object->SetLocalScale({undone(above.x), undone(above.y), undone(above.z)});
}

void SetSize(const ObjectPtr& object, float width, float height) { CartoonObjects::SetSize(object, {width, height}); }

void SetFullscreen(const ObjectPtr& object) { CartoonObjects::SetSize(object, Utils::CartoonStandardScreen()); }

void SetColor(const ObjectPtr& object, float r, float g, float b, float a) {
    // Scripts write colours and alpha from 0 to 255, while the setter takes shares: 51 becomes 0.2
    // and 255 becomes 1.
    CartoonObjects::SetColor(object, {r / 255, g / 255, b / 255, a / 255});
}

// The script holds a message key, not the text itself; GetMsg turns it into what is shown.
void SetText(const ObjectPtr& object, const std::string& key) {
    CartoonObjects::SetText(object, CartoonObjects::GetMsg(key));
}

void SetParticleOrder(const ObjectPtr& object, int order) {
    // The order goes to the direct children and not to the object itself. A child without the
    // component gets one on first use, so repeating the command only changes the number.
    for (const ObjectPtr& child : object->Children()) child->GetOrAdd<CartoonParticleOrder>()->SetOrder(order);
}

// "set outline NAME true R G B A"
void SetOutline(Execution& run) {
    // Colour shares start at word 2, after the name and the switch. Any switch word other than
    // "true" turns the outline off.
    const auto share = [&](int index) { return static_cast<float>(run.Int(index)) / 255; };
    for (const ObjectPtr& object : run.Named(0))
        CartoonObjects::SetTxtOutline(object, run.Text(1) == "true", {share(2), share(3), share(4), share(5)});
}

// Turns a size in pixels into canvas units.
void SetImgModify(Execution& run) {
    const Vec2 screen = Engine::Screen::Size();
    for (int i = 0; i < run.Count(); ++i) {
        // Each word is a name of its own, and only the first object found under it is converted.
        const Objects objects = run.Named(i);
        const auto scaler = objects.empty() ? nullptr : objects[0]->Above<Engine::CanvasScaler>();
        const auto rect = scaler ? objects[0]->Get<Engine::UiRect>() : nullptr;
        // No object, no canvas scaler above it or no rect: the name is skipped and the next one is
        // still handled.
        if (!rect) continue;
        // Canvas units per pixel: a reference width of 1280 on a screen 2560 pixels wide gives
        // 0.5.
        const Vec2 unit{scaler->Reference().x / screen.x, scaler->Reference().y / screen.y};
        rect->SetSize({rect->Size().x * unit.x, rect->Size().y});
        rect->SetAnchoredPosition(rect->AnchoredPosition() * unit);
    }
}

// "set parent CHILD PARENT X Y": the place is a rate of the parent's size, and may be left out.
void SetParent(Execution& run) {
    if (run.Count() < 2) return;
    const Objects children = run.Named(0);
    const Objects parents = run.Named(1);
    // Both names must find something before anything is moved. Only the first object of each is
    // used.
    if (children.empty() || parents.empty()) return;
    // Keeping the world place means that the child doesn't jump when X and Y are left out.
    children[0]->SetParent(parents[0], Engine::Keep::World);
    const auto rect = children[0]->Get<Engine::UiRect>();
    const auto outer = parents[0]->Get<Engine::UiRect>();
    // X and Y count only together: with three words the child changes its parent and stays in
    // place.
    if (run.Count() < 4 || !rect || !outer) return;
    // A rate of 1 is half the parent's size: X 0.5 in a parent 800 wide gives 0.5 * 800 * 0.5 =
    // 200.
    rect->SetAnchoredPosition(Vec2{run.Float(2), run.Float(3)} * outer->LaidOutSize() * 0.5f);
}

// A panel may play its way out first. Showing it meanwhile ends that.
void Show(const ObjectPtr& object, bool show) {
    const auto animation = object->Get<UIMultipleAnimation>();
    // A girl is switched through her own component, without any panel animation.
    if (const StageObject view(object); view.girl) {
        view.girl->SetActiveSelf(show);
    } else if (!show && animation && object->IsActive()) {
        // The object stays active until the animation completes, and only then does the callback
        // switch it off. One that is already inactive skips this and takes the plain branch below.
        animation->Restart(HidingStep, {object, [object] { object->SetActive(false); }},
                           /*isCompleteIsPlayingFromOthers=*/false, /*isRemoveAllEvents=*/true);
    } else {
        // Completing with callbacks runs a pending switch-off now. It has to come before
        // SetActive(true), or the late callback would hide the panel that has just been shown.
        if (show && animation) animation->Complete(HidingStep, /*withCallbacks=*/true);
        object->SetActive(show);
    }
}

// One body serves both "show" and "hide", and every argument is a name.
template <bool show>
void ShowAll(Execution& run) {
    for (int i = 0; i < run.Count(); ++i)
        for (const ObjectPtr& object : run.Named(i)) Show(object, show);
}

void SetEffect(Execution& run) {
    if (run.cartoon.effectType != EffectType::None) CartoonAnimation::AddEffectObjs(run.Named(0));
}

using Stage = CartoonObjects;

// Command words are joined: "set parent" is found as "setparent". The letters describe the
// arguments in order, "o" for an object, "f" for a float, "i" for an int, so "offf" belongs to a
// Set with three floats.
constexpr CommandKind propertyCommands[] = {
    {"setposition", "off", &Set<&SetPosition, float, float>},
    {"setpositionZ", "offf", &Set<&SetPositionZ, float, float, float>},
    {"setfixedposition", "off", &Set<&SetFixedPosition, float, float>},
    {"setlocalposition", "off", &Set<&SetLocalPosition, float, float>},
    {"setscale", "of", &Set<&SetScale, float>},
    {"setscalex", "of", &Set<&Stage::SetScaleX, float>},
    {"setglobalscale", "of", &Set<&SetGlobalScale, float>},
    {"setrotation", "of", &Set<&Stage::SetRotation, float>},
    {"setsize", "off", &Set<&SetSize, float, float>},
    {"setfullscreen", "o", &Set<&SetFullscreen>},
    {"setfixedfullscreen", "o", &Set<&Stage::SetFullscreenWithFixedScale>},
    {"setfixedfullscreenh", "o", &Set<&Stage::SetFullscreenWithFixedScaleH>},
    {"setimagerect", "offff", &Set<&Stage::SetRect, float, float, float, float>},
    {"setimagerectend", "o", &Set<&Stage::SetRectEnd>},
    {"setcolor", "offff", &Set<&SetColor, float, float, float, float>},
    {"setfade", "of", &Set<&Stage::SetFade, float>},
    {"setorder", "oi", &Set<&Stage::SetOrder, int>},
    {"setparticleorder", "oi", &Set<&SetParticleOrder, int>},
    {"setlayer", "os", &SetWord<&Stage::SetLayer>},
    {"settext", "ot", &SetWord<&SetText>},
    {"settextalign", "os", &SetWord<&Stage::SetTxtAlign>},
    {"setoutline", "osiiii", &SetOutline},
    {"setImgModify", "*", &SetImgModify},
    {"setparent", "*oos", &SetParent},
    {"setshow", "+o", &ShowAll<true>},
    {"sethide", "+o", &ShowAll<false>},
    {"seteffect", "o", &SetEffect},
};
} // namespace

// The span only points at the table, which lives as long as the program.
std::span<const CommandKind> PropertyCommands() { return propertyCommands; }
} // namespace Game::Cartoon
