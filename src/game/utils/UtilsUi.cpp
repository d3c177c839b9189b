/*
 * Answers what UI lies under a point, sends pointer events to objects, and changes what labels and
 * raw images show. The pointer tests share one list of hits: each cast clears and refills it, and
 * GetPointerUIObject hands it out by reference, so a caller must read or copy it before the next
 * test. Raw images have a separate cache, which tells whether a picture must be loaded again.
 */
#include "core/SimpleDictionary.h"
#include "engine/input/Input.h"
#include "engine/io/Settings.h"
#include "engine/physics/Collider.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/ScreenPointerEffect.h"
#include "game/ui/widgets/input/EventAdapters.h"
#include "game/ui/widgets/input/EventTriggerListener.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::EventSystem, Engine::Input, Engine::Ref, Engine::UiEventKind, Engine::Vec2;

namespace {
std::vector<Engine::UiHit> results; // of the last pointer test

// Without a current event system the list stays empty, just as for a point with nothing under it.
const std::vector<Engine::UiHit>& Cast(Vec2 point) {
    results.clear();
    if (EventSystem::Current()) EventSystem::Cast(point, results);
    return results;
}

void Send(const Utils::ObjectPtr& target, UiEventKind kind) {
    Engine::UiEvents::Send(target, kind, std::make_shared<Engine::PointerData>());
}

void ShowTouch(const Utils::ObjectPtr& target) {
    if (const auto camera = CanvasCamera::Camera(); camera && target) {
        const Engine::Vec3 point = camera->WorldToScreen(target->Position());
        ScreenPointerEffect::ShowEff({point.x, point.y});
    }
}

// What each raw image shows, by its object's id. Others may change the picture meanwhile.
struct Shown {
    std::string path;
    Ref<Engine::Texture> texture;
};

SimpleDictionary<int, Shown> rawImageCache;
} // namespace

bool Utils::IsPointerOverBlockObject() { return IsPointerOverBlockObject(Input::Pointer().x, Input::Pointer().y); }

bool Utils::IsPointerOverBlockObject(float x, float y) {
    return std::ranges::any_of(
        Cast({x, y}), [](const Engine::UiHit& hit) { return hit.object && hit.object->Above<BlockMouseInput>(); });
}

// An empty list gives true. A hit without an object doesn't count as UI, but a single object with
// no IgnoreMouseInput found above it makes the answer false.
bool Utils::IsNotPointerOverUIObject(float x, float y) {
    return std::ranges::all_of(
        Cast({x, y}), [](const Engine::UiHit& hit) { return !hit.object || hit.object->Above<IgnoreMouseInput>(); });
}

const std::vector<Engine::UiHit>& Utils::GetPointerUIObject() {
    results.clear();
    // The pointer is asked only when there are no touches, and one that merely hovers gives an
    // empty list.
    if (Input::Touches().empty())
        return Input::PointerHeld() || Input::PointerDown() || Input::PointerUp() ? Cast(Input::Pointer()) : results;

    // Cast reuses the shared list, so each finger's hits are copied here before the next cast
    // clears them. An object under two moving fingers is listed twice.
    std::vector<Engine::UiHit> all;
    for (const Engine::Touch& touch : Input::Touches()) {
        if (touch.phase == Engine::TouchPhase::Stationary) continue;
        const auto& hits = Cast(touch.position);
        all.insert(all.end(), hits.begin(), hits.end());
    }
    results = std::move(all);
    return results;
}

bool Utils::IsPointerOverUIObject() { return !GetPointerUIObject().empty(); }

void Utils::ExecuteClickEvents(const ObjectPtr& target) {
    Send(target, UiEventKind::Click);
    ShowTouch(target);
}

void Utils::ExecutePointerDownEvents(const ObjectPtr& target) { Send(target, UiEventKind::Down); }

void Utils::ExecutePointerUpEvents(const ObjectPtr& target) {
    Send(target, UiEventKind::Up);
    ShowTouch(target);
}

void Utils::RemoveUIEvents(const ObjectPtr& root) {
    for (const auto& button : root->AllBelow<Engine::Button>()) button->OnClick().Clear();
    for (const auto& listener : root->AllBelow<EventTriggerListener>()) listener->Clear();
    for (const auto& toggle : root->AllBelow<Engine::Toggle>()) toggle->onValueChanged.Clear();
}

void Utils::RemoveCollidersInUI(const ObjectPtr& ui) { RemoveChildsComponent<Engine::Collider>(ui); }

bool Utils::ScreenPointToLocalPointInRectangle(const Ref<Engine::UiRect>& rect, std::optional<Vec2> screenPoint,
                                               const CameraPtr& cam, Vec2& localPoint) {
    // Cleared first, so that without a screen point the caller gets zero along with false.
    localPoint = {};
    return screenPoint && rect->ScreenToLocal(*screenPoint, cam, localPoint);
}

void Utils::SetRawImage(const ObjectPtr& ins, const std::string& path) {
    const auto image = ins->Get<Engine::RawImage>();
    if (!image) return;
    const Shown* shown = rawImageCache.Find(ins->InstanceId());
    // The load is skipped only if the path is the same and the image still shows the texture noted
    // for it. A picture set by others, or a load that gave no texture, leads to a new load.
    if (shown && shown->path == path && image->Texture() && image->Texture() == shown->texture) return;
    image->SetTexture(path.empty() ? nullptr : LuaUtils::LoadTexture2D(path));
    rawImageCache.Add(ins->InstanceId(), {path, image->Texture()});
}

void Utils::ClearRawImageCache() { rawImageCache.Clear(); }

bool Utils::CheckTweenType(const Ref<Engine::TweenAnimation>& anim) { return anim && anim->IsComplete(); }

// An empty str_cfg means reading, so an empty text can't be stored. A system without an entry
// reads as "_nil".
std::string Utils::SaveOrGetSortConfig(const std::string& system, const std::string& str_cfg) {
    if (str_cfg.empty()) return Engine::Settings::GetText(system, "_nil");
    Engine::Settings::SetText(system, str_cfg);
    return "";
}

int Utils::GetTextWidth(const ObjectPtr& textObj, const std::string& text) {
    const auto label = textObj->Get<Engine::UiText>();
    return label ? label->AdvanceOf(text) : 0;
}

static constexpr std::size_t EllipsisRoom = 2; // characters that give way to the "…"

// Returns how much is left of a text of which `shown` characters fit. A coloured run that would lose its end goes as a
// whole, unless the text is short or begins with it.
static std::size_t LengthToKeep(std::u16string_view text, std::size_t shown) {
    constexpr std::u16string_view begin = u"<color=";
    constexpr std::u16string_view end = u"</color>";
    constexpr std::size_t minShown = 21;
    constexpr std::size_t minOpening = 3;
    // This also keeps the subtractions below from wrapping under zero, as both tags are far
    // shorter than 21.
    if (shown < minShown) return shown;

    // Finds the last tag that opens at or before shown - 6 and the first closing tag that ends at
    // or after shown. With 26 shown, a run opening at 10 and closing at 41 spans the cut, so 10
    // are kept.
    const std::size_t opening = text.rfind(begin, shown - begin.size() + 1);
    const std::size_t closing = text.find(end, shown - end.size());
    // A run opening at 0, 1 or 2 is not dropped, since nothing would be left once the ellipsis
    // takes its room.
    if (opening == text.npos || closing == text.npos || opening < minOpening) return shown;

    const bool isSplit = opening + EllipsisRoom < shown && closing + end.size() + EllipsisRoom > shown;
    return isSplit ? opening : shown;
}

void Utils::SetTextWithEllipsis(const Ref<Engine::UiText>& textComponent, const std::string& value) {
    const std::u16string text = Engine::Text::Units(value);
    // A negative count would become a huge one when made unsigned, and every text would pass as
    // fitting.
    const auto shown = static_cast<std::size_t>(std::max(textComponent->ShownCharacters(value), 0));
    if (text.size() <= shown) return textComponent->SetText(value);

    std::size_t length = LengthToKeep(text, shown);
    // With 25 of 30 characters shown, 23 stay. With fewer than two, min stops the count at zero.
    length -= std::min(length, EllipsisRoom);
    if (length > 0 && (text[length - 1] & 0xFC00) == 0xD800) --length; // the first half of a character
    std::string fitting = Engine::Text::FromUnits(std::u16string_view(text).substr(0, length)) + "…";
    if (value.ends_with("</color>")) fitting += "</color>";
    textComponent->SetText(fitting);
}

void Utils::FixImageMissing(const ObjectPtr& go) {
    for (const auto& image : go->AllBelow<Engine::RawImage>(Engine::Include::Inactive))
        image->SetTexture(image->Texture());
    for (const auto& image : go->AllBelow<Engine::Image>(Engine::Include::Inactive)) image->SetSprite(image->Sprite());
}
} // namespace Game
