/*
 * Resizes and rescales interface objects to suit the phone's screen. Safe roots only register
 * under their screen's name when created; GetAndInitSclassSafePos fits them later, from device
 * data that all roots share and that CheckHasSafeArea loads on demand once the assets are ready.
 * Backgrounds and comic roots size themselves a single time, while the curve-driven components set
 * scales in every frame. CanvasSize turns the screen's shape into canvas units, and Centre applies
 * a size.
 */
#include "game/ui/widgets/layout/ScreenFit.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "game/assets/Assets.h"
#include "game/config/tables/CsvFile.h"
#include "game/utils/Utils.h"

REGISTER(Game::ModifyUISafePos, Game::ModifyUISafePos::UIOffsetInfo, Game::SafeAreaModifyBg, Game::AspectFitter,
         Game::SetScreenSleep, Game::UIResetScale, Game::UIRect, ScreenAdaptation, CartoonUIModify, BigWorldUI)

using namespace Engine;

namespace {
constexpr Vec2 Middle{0.5f, 0.5f};
constexpr Vec2 StandardSize{1280, 720};

// A match of 0 keeps the width and 1 keeps the height; a blend of 0.1 or more counts as keeping
// the height.
bool MatchesWidth(const CanvasScaler& scaler) { return scaler.Match() < 0.1f; }

// Returns the size of the whole screen on a canvas that keeps the width or the height of `reference`.
Vec2 CanvasSize(const CanvasScaler& scaler, Vec2 reference) {
    // On a 2400 by 1080 screen, a reference of 1280 by 720 gives 1280 by 576 if the width is kept
    // and 1600 by 720 if the height is.
    const Vec2 screen = Screen::Size();
    if (MatchesWidth(scaler)) return {reference.x, reference.x * screen.y / screen.x};
    return {reference.y * screen.x / screen.y, reference.y};
}

// Anchors that coincide make the size absolute, so the rectangle stops stretching with its parent.
void Centre(UiRect& rect, Vec2 size) {
    rect.SetAnchorMin(Middle);
    rect.SetAnchorMax(Middle);
    rect.SetSize(size);
}
} // namespace

namespace Game {
// Returns a size in pixels as a share of a device's screen.
static Vec2 ShareOfScreen(Vec2 size, const ModifyUISafePos::ScreenAndSafePos& device) {
    // A row without a screen size counts as a full share, which also avoids dividing by zero.
    if (device.fullScreenWidth == 0 || device.fullScreenHeight == 0) return {1, 1};
    return {size.x / static_cast<float>(device.fullScreenWidth), size.y / static_cast<float>(device.fullScreenHeight)};
}

void ModifyUISafePos::Created() {
    if (!canvasScaler) return;
    // A copy named "UI_Main(Clone)" is filed under "UI_Main", the name that callers and the offset
    // table use.
    auto& roots = modifyUISafePosList[Text::Replace(canvasScaler->Object()->Name(), "(Clone)", "")];
    std::erase(roots, nullptr);
    roots.push_back(this);
}

void ModifyUISafePos::InitInfo() {
    // Set before the lookup, so a device without a row doesn't cause the table to be read again.
    isTableRead = true;
    ServiceName = Device::Facts().model;
    SafePosInfo = CsvFile::Load<std::string, ScreenAndSafePos>("UISafeArea.txt", "deviceModel", /*header=*/2);
    SafeWidthRate = SafeHeightRate = 1;

    const auto device = SafePosInfo.Get(ServiceName);
    if (!device) return;
    const Vec2 rate =
        ShareOfScreen({static_cast<float>(device->safeAreaWidth), static_cast<float>(device->safeAreaHeight)}, *device);
    SafeWidthRate = rate.x;
    SafeHeightRate = rate.y;
    ReadScreenOffsets(*device);
}

// "UI_Main:2100,1080:20,0|UI_Shop:…". The first incomplete entry ends the list.
void ModifyUISafePos::ReadScreenOffsets(const ScreenAndSafePos& device) {
    for (const std::string& entry : Text::Split(device.UIOffset, "|")) {
        const std::vector<std::string> fields = Text::Split(entry, ":");
        if (fields.size() < 3) return;
        // On a 2400 by 1080 device, "2100,1080" becomes the rates 0.875 and 1. The third field is
        // kept as it is written.
        const Vec2 rate = ShareOfScreen(Parser::As<Vec2>(fields[1]), device);
        UIoffset[fields[0]] = {rate.x, rate.y, Parser::As<Vec2>(fields[2])};
    }
}

bool ModifyUISafePos::CheckHasSafeArea() {
    // Leaves isTableRead unset, so a later call can still load the table.
    if (!Assets::IsInit()) return false;
    if (!isTableRead) InitInfo();
    return SafePosInfo.contains(ServiceName);
}

void ModifyUISafePos::GetAndInitSclassSafePos(const std::string& name) {
    for (const Ref<ModifyUISafePos>& root : modifyUISafePosList.Get(name))
        if (root) root->Init(name);
}

void ModifyUISafePos::Init(const std::string& uiName) const {
    const Ref<UiRect> rect = Object()->Get<UiRect>();
    if (!CheckHasSafeArea() || !rect || !canvasScaler) return;

    // A screen's own rates replace the device's and aren't multiplied with them. A width rate of
    // 0.875 turns a canvas of 1600 by 720 into a root of 1400 by 720.
    const UIOffsetInfo* own = UIoffset.Find(uiName);
    const Vec2 rate = own ? Vec2{own->UISafeWidthRate, own->UISafeHeightRate} : Vec2{SafeWidthRate, SafeHeightRate};
    rect->SetPivot(Middle);
    Centre(*rect, CanvasSize(*canvasScaler, canvasScaler->Reference()) * rate);
    // Without an entry of its own, the root keeps its authored position.
    if (own) rect->SetAnchoredPosition(own->offset);
}

bool SafeAreaModifyBg::CheckNeedModify(const UiRect& rect) {
    return rect.AnchorMin() != Middle || rect.AnchorMax() != Middle;
}

void SafeAreaModifyBg::Created() {
    const Ref<UiRect> rect = Object()->Get<UiRect>();
    if (rect && canvasScaler && CheckNeedModify(*rect)) Centre(*rect, CanvasSize(*canvasScaler, StandardSize));
}

void AspectFitter::SetApply(bool value) {
    apply = value;
    ApplyMatch();
}

void AspectFitter::ApplyMatch() const {
    // The height is kept only if the fitter is on and the game isn't in width mode; the canvas
    // gets a scaler if it has none.
    Object()->GetOrAdd<CanvasScaler>()->SetMatch(apply && !Utils::IsWidthMatchMode() ? 1 : 0);
    Utils::ModifyBackground(Object());
}

void SetScreenSleep::Created() {
    constexpr int never = -1;
    // The count is shared by all instances: the first saves the timeout and the last one destroyed
    // puts it back, so one of two going away changes nothing.
    if (count++ == 0) orgTime = Device::Facts().screenSleep;
    Device::Facts().screenSleep = never;
}

void SetScreenSleep::Destroyed() {
    if (--count == 0) Device::Facts().screenSleep = orgTime;
}

void UIResetScale::Created() {
    if (!containAllChild) return;
    for (const Ref<SceneObject>& child : Object()->Children())
        if (!Utils::IsContains(scaleTrans, child)) scaleTrans.push_back(child); // a copy has them already
}

void UIResetScale::LateFrame() {
    elapesTime += Time::Delta();
    // All three curves share the longest duration, even that of an axis that is switched off. With
    // lengths of 1 and 2 seconds, both start again after 2.
    if (elapesTime > std::max({x.LastTime(), y.LastTime(), z.LastTime()})) elapesTime = 0;

    const Vec3 factor{changeScaleX ? x.At(elapesTime) : 1, changeScaleY ? y.At(elapesTime) : 1,
                      changeScaleZ ? z.At(elapesTime) : 1};
    // Multiplies the current scale, so something else must set it anew in each frame; otherwise a
    // factor of 1.1 would grow to 1.21 in the second.
    for (const Ref<SceneObject>& object : scaleTrans)
        if (object) object->SetLocalScale(object->LocalScale() * factor);
}
} // namespace Game

float ScreenAdaptation::GetScale() { return Screen::Size().x / Screen::Size().y; }

// Frame always starts from this authored scale, so the curve's factor doesn't pile up.
void ScreenAdaptation::Started() { oldScale = Object()->LocalScale(); }

void ScreenAdaptation::Frame() { Object()->SetLocalScale(oldScale * GetLocalScale(GetScale())); }

void CartoonUIModify::Started() {
    const Ref<UiRect> rect = Object()->Get<UiRect>();
    if (!rect || !scaler) return;
    // A 2400 by 1080 screen would give a width of 1600, which is cut to 1440. The limit applies
    // only where the canvas keeps the height.
    const float width = std::min(CanvasSize(*scaler, StandardSize).x, 2 * StandardSize.y);
    Centre(*rect, MatchesWidth(*scaler) ? scaler->Reference() : Vec2{width, StandardSize.y});
}
