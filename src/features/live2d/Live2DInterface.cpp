/*
 * Stands between callers and one girl model: calls look whether the model is still there, then
 * pass on to it or to one of its parts, or answer with a default. Showing and hiding meet in
 * SetActiveSelf, which either draws her through Live2DRTRenderer or gives back her slot, bubble
 * and card through Forget. Live2DMgr keeps the facades in its lists, while the model refers back
 * to its own weakly. Destroy undoes these ties in a fixed order and leaves an empty facade to
 * whoever still holds it.
 */
#include "features/live2d/Live2DInterface.h"
#include "core/Lua.h"
#include "engine/live2d/Live2DControllers.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/Live2DRTRenderer.h"
#include "features/live2d/model/L2DAnimator.h"
#include "features/live2d/model/Live2DAnimation.h"
#include "features/live2d/model/Live2DLookAt.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/live2d/touch/Live2DDebug.h"
#include "features/live2d/touch/Live2DEvent.h"
#include "features/live2d/touch/Live2DTransform.h"
#include "features/live2d/views/Live2D1520.h"
#include "features/live2d/views/Live2DCardViewer.h"
#include "features/live2d/views/ShowConcertModel.h"
#include "features/live2d/views/UI_VoiceBubble.h"

using namespace Engine;

namespace Game {
template <class Reader>
void Live2DInterface::DescribeMembers(Reader& d) {
    using Self = Live2DInterface;
// LIVE2D_SWITCHES is expanded in the header for the declarations, here for the properties and
// below for the bodies. A new switch needs one line in that list and a member of the same name in
// the model.
#define SWITCH(name, Set, otherwise) d.Property(#name, &Self::name, &Self::Set);
    LIVE2D_SWITCHES(SWITCH)
#undef SWITCH
    MEMBERS(Self, subModel, canShowPaopao, Mood, layer, HideBubbleWhenSoundPlayEnd, renderCamera, live2dCard,
            onTouchHead, onTouchHand, onPointerDown, onPointerUp, eventActionEnd, eventMotionEnd)
    MEMBERS(Self, UpdateMood, setColorNoRender, SetOffsetType, SetParent, Init, Play, PlayAction, ClearNext,
            SetAnimatorEnabled, ResetAnimatorController, LoadAnimatorController, Reset, Speek, DestroyAutoMouthInput,
            PlaySoundWithRelativePath, ResetParameters, ResetParameterValue, ForceUpdate, UpdateHXStatus,
            ModifyMaterial, ModifyMaterialValueFloat, SetOrderInLayer)
    MEMBERS(Self, GetHeadScreenPoint, IsTouchGift, Play1520, SetHitRegionShow, GetRenderTexture, HideL2dTexture,
            UpdateRenderTarget, VerticalRender, ReloadUIPos, ReloadSetting, ReloadTextures, UnLoadTextures, Destroy)
    d.Member("MoveTo", &Self::MoveTo, Defaults(nullptr));
    d.Member("SetIdelType", &Self::SetIdelType, Defaults(std::string()));
    // Both overloads share one script name. Overload picks the signature, since &Self::SetSequence
    // alone would be ambiguous.
    d.Member("SetSequence", Overload<void(const std::string&)>(&Self::SetSequence));
    d.Member("SetSequence", Overload<void(const std::vector<std::string>&)>(&Self::SetSequence));
    d.Member("ReloadTexturesAsync", &Self::ReloadTexturesAsync, Defaults(nullptr));
    d.Property("Model", &Self::Model);
    d.Property("model", &Self::Model); // scripts use either spelling
    d.Property("girl", &Self::girl, &Self::SetGirl);
    d.Property("suit", &Self::suit, &Self::SetSuit);
    d.Property("Level", &Self::Level);
    d.Property("activeSelf", &Self::activeSelf, &Self::SetActiveSelf);
    d.Property("color", &Self::color, &Self::SetColor);
    d.Property("opacity", &Self::opacity, &Self::SetOpacity);
    d.Property("orderInLayer", &Self::orderInLayer, &Self::SetOrderInLayer);
    d.Property("offsetCamera", &Self::offsetCamera, &Self::SetOffsetCamera);
    d.Property("scale", &Self::scale, &Self::SetScale);
    d.Property("isDisableUpdatePosition", &Self::isDisableUpdatePosition, &Self::SetIsDisableUpdatePosition);
    d.Property("localPosition", &Self::localPosition, &Self::SetLocalPosition);
    d.Property("localScale", &Self::localScale, &Self::SetLocalScale);
    d.Property("transformEnabled", &Self::transformEnabled, &Self::SetTransformEnabled);
    d.Property("loop", &Self::loop, &Self::SetLoop);
    d.Property("live2dAnimation", &Self::live2dAnimation);
    d.Property("lookAt", &Self::lookAt, &Self::SetLookAt);
    d.Property("lookTo", &Self::lookTo, &Self::SetLookTo);
    d.Property("enabledAutoMouthInput", &Self::enabledAutoMouthInput, &Self::SetEnabledAutoMouthInput);
    d.Property("currentVoiceId", &Self::currentVoiceId, &Self::SetCurrentVoiceId);
    d.Property("enableEvent", &Self::enableEvent, &Self::SetEnableEvent);
    d.Property("has1520", &Self::has1520);
    d.Property("enableDebug", &Self::enableDebug, &Self::SetEnableDebug);
    d.Property("IsHCard", &Self::IsHCard);
    d.Property("bRolling", &Self::bRolling, &Self::SetRolling);
}

REGISTER(Live2DInterface)

Live2DInterface::Ptr Live2DInterface::Of(const Ref<Live2DModel>& wrapped) {
    const auto facade = std::make_shared<Live2DInterface>();
    facade->model = wrapped;
    // The model holds its facade weakly, so the two don't keep each other alive. Somebody has to
    // keep the returned pointer, as the manager's lists do, or the facade is gone at once.
    wrapped->Interface = facade;
    facade->UpdateMood();
    return facade;
}

// Without a model the getter gives the default of the list, so isTouchable() is true and isDebug()
// false, and a value that is set is lost.
#define SWITCH(name, Set, otherwise)                                                                                   \
    bool Live2DInterface::name() const { return model ? model->name : otherwise; }                                     \
    void Live2DInterface::Set(bool value) {                                                                            \
        if (model) model->name = value;                                                                                \
    }
LIVE2D_SWITCHES(SWITCH)
#undef SWITCH

int Live2DInterface::girl() const { return model ? model->girl : 0; }

// Nothing here moves her to another key of the manager's list. After a change of girl or suit,
// Live2DMgr::GetGirl still finds her under the old numbers, while Hide and GetActiveGirl compare
// the new ones.
void Live2DInterface::SetGirl(int value) {
    if (model) model->girl = value;
}

int Live2DInterface::suit() const { return model ? model->suit : 0; }

void Live2DInterface::SetSuit(int value) {
    if (model) model->suit = value;
}

int Live2DInterface::Level() const { return model ? model->Level() : 0; }

int Live2DInterface::UpdateMood() { return Mood = Lua::Call<int>("GirlCommon.CsGetHappyMode", girl()); }

// Showing and hiding

bool Live2DInterface::activeSelf() const { return model && model->Object()->IsSwitchedOn(); }

// Setting true on a girl who is already shown draws her again and renews lastActiveTime, by which
// DestroyLive2dByActiveTime chooses whom to keep. Hiding leaves that time alone, so it tells when
// she was last shown.
void Live2DInterface::SetActiveSelf(bool value) {
    if (!model) return;
    model->SetActive(value);
    if (value) {
        Render();
        if (model) model->lastActiveTime = Time::Real();
        return;
    }
    // Hiding puts the flag back to its default, so a caller who turned it off must do so again
    // afterwards.
    HideBubbleWhenSoundPlayEnd = true;
    Forget();
}

// Runs on hiding and on destruction, so it may run twice for one girl. Destroy has to come here
// while model is still set, because the bubble is hidden by model. shared_from_this() needs a
// facade that a shared_ptr still holds, which rules out a call from a destructor.
void Live2DInterface::Forget() {
    renderCamera = nullptr;
    Live2DRTRenderer::Remove(shared_from_this());
    UI_VoiceBubble::Hide(model);
    HideCard();
}

// The member is emptied before the card is told, so a call that comes back here from Hide finds no
// card and ends.
void Live2DInterface::HideCard() {
    if (const auto card = std::exchange(live2dCard, nullptr)) card->Hide();
}

void Live2DInterface::Render() { Live2DRTRenderer::Render(shared_from_this()); }

Color Live2DInterface::color() const { return model ? model->color : Color::White; }

// The colour is stored first because SetOpacity draws, shows or hides her at once. An alpha of 0
// therefore hides her, and one of 0.5 brings a hidden girl back.
void Live2DInterface::SetColor(Color value) {
    if (!model) return;
    model->color = value;
    SetOpacity(value.a);
    Render();
}

// Stores the two values and asks for no drawing. An alpha of 0 leaves her switched on here.
void Live2DInterface::setColorNoRender(Color value) {
    if (!model) return;
    model->color = value;
    model->opacity = value.a;
}

float Live2DInterface::opacity() const { return model ? model->opacity : 1; }

// Whether she is shown follows the opacity. On a shown girl 0.5 just draws her again and 0 hides
// her; on a hidden one 0.5 goes through SetActiveSelf, which draws her itself. The value is stored
// before either, so that the drawing can use it.
void Live2DInterface::SetOpacity(float value) {
    if (!model) return;
    model->opacity = value;
    const bool isVisible = value >= SmallestFloat;
    if (isVisible == activeSelf())
        Render();
    else
        SetActiveSelf(isVisible);
}

int Live2DInterface::orderInLayer() const { return model ? model->layer() : 0; }

void Live2DInterface::SetOrderInLayer(int value) {
    if (!model) return;
    model->SetOrderInLayer(value);
    if (activeSelf()) Render();
}

// Place

Vec3 Live2DInterface::offsetCamera() const { return model ? model->offsetCamera : Vec3(); }

void Live2DInterface::SetOffsetCamera(Vec3 value) {
    if (!model) return;
    model->offsetCamera = value;
    model->UpdatePosition();
}

float Live2DInterface::scale() const { return model ? model->scale : 9.5f; }

bool Live2DInterface::isDisableUpdatePosition() const { return model && model->isDisableUpdatePosition; }

void Live2DInterface::SetIsDisableUpdatePosition(bool value) {
    if (model) model->isDisableUpdatePosition = value;
}

Vec3 Live2DInterface::localPosition() const { return model ? model->Object()->LocalPosition() : Vec3(); }

void Live2DInterface::SetLocalPosition(Vec3 value) {
    if (model) model->Object()->SetLocalPosition(value);
}

Vec3 Live2DInterface::localScale() const { return model ? model->Object()->LocalScale() : Vec3::One; }

void Live2DInterface::SetLocalScale(Vec3 value) {
    if (model) model->Object()->SetLocalScale(value);
}

void Live2DInterface::SetParent(const Ref<SceneObject>& parent) {
    if (model) model->Object()->SetParent(parent);
}

// Without a model the tween is empty and onFinished isn't called, so no caller may wait for it
// alone.
Tween Live2DInterface::MoveTo(Vec3 to, float duration, const Callback<void(Ptr)>& onFinished) {
    return model ? model->MoveTo(to, duration, onFinished) : Tween();
}

bool Live2DInterface::transformEnabled() const {
    return model && model->l2dTransform && model->l2dTransform->IsEnabled();
}

void Live2DInterface::SetTransformEnabled(bool value) {
    if (model && model->l2dTransform) model->l2dTransform->SetEnabled(value);
}

// What the model does itself
#define FORWARD(name, parameters, arguments)                                                                           \
    void Live2DInterface::name parameters {                                                                            \
        if (model) model->name arguments;                                                                              \
    }
// Each line makes a method that hands its arguments to the model's method of the same name.
// Methods whose name or arguments differ on the model are written out below. For SetSequence the
// type of the argument chooses the model's overload.
FORWARD(SetScale, (float value), (value))
FORWARD(SetOffsetType, (const std::string& name), (name))
FORWARD(ReloadUIPos, (), ())
FORWARD(ReloadSetting, (), ())
FORWARD(ReloadTextures, (), ())
FORWARD(Init, (), ())
FORWARD(Play, (const std::string& name, float fadeTime), (name, fadeTime))
FORWARD(PlayAction, (const std::string& actionName, bool force), (actionName, force))
FORWARD(SetSequence, (const std::string& key), (key))
FORWARD(SetSequence, (const std::vector<std::string>& motions), (motions))
FORWARD(ClearNext, (), ())
FORWARD(SetIdelType, (bool active, const std::string& type), (active, type))
FORWARD(SetAnimatorEnabled, (bool value), (value))
FORWARD(LoadAnimatorController, (), ())
FORWARD(Reset, (), ())
FORWARD(Speek, (const std::string& audio, const std::string& msg), (audio, msg))
FORWARD(ResetParameters, (), ())
FORWARD(ResetParameterValue, (), ())
FORWARD(UpdateHXStatus, (), ())
FORWARD(ModifyMaterial, (int id, int type, int slot), (id, type, slot))
#undef FORWARD

void Live2DInterface::ForceUpdate() { ResetParameters(); }

void Live2DInterface::ModifyMaterialValueFloat(int slot, const std::string& name, float value) {
    if (model) model->ModifyMaterialValue(slot, name, value);
}

void Live2DInterface::ReloadTexturesAsync(const Callback<void()>& pEnd) {
    if (model) model->ReloadTextures(pEnd);
}

void Live2DInterface::UnLoadTextures() {
    if (model) model->UnLoadTextures(/*needUpdateTexture=*/false);
}

void Live2DInterface::ResetAnimatorController() {
    if (model) model->animatorControllerLoaded = false;
}

// Only a model with 2D animation can give false. For others SetLoop(false) changes nothing and
// this stays true.
bool Live2DInterface::loop() const { return !model || !model->live2dAnimaton || model->live2dAnimaton->loop(); }

void Live2DInterface::SetLoop(bool value) {
    if (model && model->live2dAnimaton) model->live2dAnimaton->SetLoop(value);
}

Ref<Live2DAnimation> Live2DInterface::live2dAnimation() const { return model ? model->live2dAnimaton : nullptr; }

std::optional<Vec3> Live2DInterface::lookAt() const {
    return model && model->l2dLookAt ? model->l2dLookAt->lookPos : std::nullopt;
}

void Live2DInterface::SetLookAt(std::optional<Vec3> value) {
    if (model && model->l2dLookAt) model->l2dLookAt->SetLookPos(value);
}

std::optional<Vec3> Live2DInterface::lookTo() const {
    return model && model->l2dLookAt ? model->l2dLookAt->lookToPos : std::nullopt;
}

void Live2DInterface::SetLookTo(std::optional<Vec3> value) {
    if (model && model->l2dLookAt) model->l2dLookAt->SetLookToPos(value);
}

// Voice

Ref<Live2DVoiceInput> Live2DInterface::MouthInput() {
    // Models with 2D animation get no input, so callers must cope with null. For the others the
    // first call adds the part to her object, which means that even reading enabledAutoMouthInput
    // can change the scene.
    if (!model || model->live2dAnimaton) return nullptr;
    if (!model->mouthInput) {
        model->mouthInput = model->Object()->Add<Live2DVoiceInput>();
        // The new part starts with the id in audioInfo, as SetCurrentVoiceId couldn't reach it
        // before it existed.
        model->mouthInput->voice = static_cast<std::uint32_t>(model->audioInfo.id);
    }
    return model->mouthInput;
}

// With no input the answer is whether there is a model at all: true for one with 2D animation,
// false once the model is gone.
bool Live2DInterface::enabledAutoMouthInput() {
    const auto input = MouthInput();
    return input ? input->IsEnabled() : static_cast<bool>(model);
}

void Live2DInterface::SetEnabledAutoMouthInput(bool value) {
    const auto input = MouthInput();
    if (input && input->IsEnabled() != value) input->SetEnabled(value);
}

std::uint32_t Live2DInterface::currentVoiceId() const {
    return model && model->mouthInput ? model->mouthInput->voice : 0;
}

// Doesn't add a missing part, unlike SetEnabledAutoMouthInput. A voice set before the part exists
// is dropped.
void Live2DInterface::SetCurrentVoiceId(std::uint32_t value) {
    if (model && model->mouthInput) model->mouthInput->voice = value;
}

// The member is emptied before the part is destroyed, so nobody finds a dying input there. The
// next MouthInput adds a new one.
void Live2DInterface::DestroyAutoMouthInput() {
    if (model && model->mouthInput) Scene::Destroy(std::exchange(model->mouthInput, nullptr));
}

// Touch

bool Live2DInterface::enableEvent() const { return model && model->l2dEvent && model->l2dEvent->IsEnabled(); }

void Live2DInterface::SetEnableEvent(bool value) {
    if (model && model->l2dEvent) model->l2dEvent->SetEnabled(value);
}

std::optional<Vec2> Live2DInterface::GetHeadScreenPoint() { return model ? model->GetHeadScreenPoint() : std::nullopt; }

bool Live2DInterface::IsTouchGift() { return model && model->IsTouchGift(); }

bool Live2DInterface::has1520() const { return model && model->Object()->Get<Live2D1520>(); }

void Live2DInterface::Play1520(int idx, int playerNumber, int playerGuess) {
    if (const auto game = model ? model->Object()->Get<Live2D1520>() : nullptr)
        game->Play1520(idx, playerNumber, playerGuess);
}

bool Live2DInterface::enableDebug() const {
    const auto debug = model ? model->Object()->Get<Live2DDebug>() : nullptr;
    return debug && debug->IsEnabled();
}

void Live2DInterface::SetEnableDebug(bool value) {
    if (const auto debug = model ? model->Object()->Get<Live2DDebug>() : nullptr) debug->SetEnabled(value);
}

void Live2DInterface::SetHitRegionShow(bool show) {
    if (const auto debug = model ? model->Object()->Get<Live2DDebug>() : nullptr) debug->showHitRegion = show;
}

// Cards and slots

bool Live2DInterface::IsHCard() const {
    // Goes by the name of the card's object. Case matters and the place doesn't, so Card_H and
    // Card_Hat both count and Card_h doesn't.
    return live2dCard && live2dCard->Object()->Name().find("_H") != std::string::npos;
}

bool Live2DInterface::bRolling() const { return live2dCard && live2dCard->bRolling(); }

void Live2DInterface::SetRolling(bool value) {
    if (!live2dCard) return;
    live2dCard->SetRolling(value);
    // The manager hears of the rolling just for this girl in this suit and while UI_Main is open.
    // Other girls and screens leave its state as it was, also when value is false.
    constexpr int mainGirl = 3;
    constexpr int mainSuit = 8001;
    if (Lua::Call<bool>("UI.IsOpen", "UI_Main") && girl() == mainGirl && suit() == mainSuit)
        Live2DMgr::SetIsMain(value);
}

Ref<Texture> Live2DInterface::GetRenderTexture() { return Live2DRTRenderer::GetRenderTexture(shared_from_this()); }

void Live2DInterface::HideL2dTexture() { Live2DRTRenderer::HideL2dTexture(shared_from_this()); }

void Live2DInterface::UpdateRenderTarget() { Live2DRTRenderer::UpdateRenderTarget(shared_from_this()); }

void Live2DInterface::VerticalRender() { Live2DRTRenderer::VerticalRender(shared_from_this()); }

void Live2DInterface::Destroy() {
    if (!model) return;
    const Ptr self = shared_from_this(); // the manager may hold the last reference
    const Ref<Live2DModel> destroyed = model;
    // Comes before the steps below because the manager finds the facade through Interface and then
    // runs Forget, which still needs model. It also takes her off the list, so OtherCopies doesn't
    // meet her at the end.
    Live2DMgr::Forget(destroyed);
    UnLoadTextures();
    // From here a second Live2DMgr::Forget for this model finds no facade and returns at once.
    destroyed->Interface.reset();
    if (destroyed->body) destroyed->body->BeforeDestroy();
    // The animators let go of their controllers while their object still exists and before the
    // bundle may be unloaded.
    destroyed->ForeachAnimator([](const Ref<Animator>& animator) { animator->SetController(nullptr); }, {});
    model = nullptr;
    Scene::Destroy(destroyed->Object());
    // Copies of her need the bundle on.
    if (Live2DMgr::OtherCopies(*destroyed).empty()) Live2DMgr::UnloadLive2D(destroyed->girl, destroyed->suit);
}
} // namespace Game
