/*
 * Loads, fires, compares and copies the events that animations carry. OnLoad has to come before
 * OnFire: it brings an effect's path into the game's form, and it looks up a message's method and
 * reads the arguments once, so that firing only has to make the call. A fired effect restarts a
 * live one or goes to AnimatorEffect::CreateNew; a fired message goes to the handler's register or
 * to components around the model. The comparisons and copies build on those of AnimatorEventBase.
 */
#include "game/effects/events/AnimatorEvents.h"
#include "core/ConverUtils.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/effects/events/AnimatorEffect.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorMsgRegister.h"

using namespace Engine;
REGISTER(AnimatorEventBase, AnimatorEffectEvent, AnimatorMsgEvent, AnimatorCameraShakeEvent)

constexpr float DefaultEffectSeconds = 20;
constexpr std::string_view AuthoringFolder = "Assets/Content/ArtWork/Particle/prefab/";
constexpr std::string_view MessagePrefix = "Event_";

static bool AreSame(float a, float b) { return std::abs(a - b) <= SmallestFloat; }

bool AnimatorEventBase::IsEquals(const AnimatorEventBase* obj) const {
    return obj && layer == obj->layer && type == obj->type && name == obj->name &&
           AreSame(m_normalizedTime, obj->m_normalizedTime);
}

void AnimatorEventBase::CloneBase(const AnimatorEventBase& other) {
    name = other.name;
    SetNormalizedTime(other.m_normalizedTime);
}

// Effects

void AnimatorEffectEvent::OnLoad() {
    if (duration < 0) duration = DefaultEffectSeconds;
    // Called for its side effect: the path is rewritten in place, so PreLoadPathList gives the
    // game's path from here on.
    GetEffectPath();
}

const std::string& AnimatorEffectEvent::GetEffectPath() {
    // The folder is replaced first, since that can leave a double slash:
    // "Assets/Content/ArtWork/Particle/prefab//a.prefab" becomes "Particle//a.prefab" and then
    // "Particle/a.prefab". A path in the game's form comes out unchanged, so repeated calls do no
    // harm.
    prefabFilePath = Text::Replace(Text::Replace(prefabFilePath, AuthoringFolder, "Particle/"), "//", "/");
    return prefabFilePath;
}

void AnimatorEffectEvent::OnFire(AnimatorEventHandler& handler, int layerIndex, int stateNameHash, float fireTime) {
    if (handler.IsDisableAnimatorEffects() && !isSeparateFromHandle) return;

    if (isNotAllowRepeat) {
        // Entries whose handler or effect has gone must leave first, as own->effect is used
        // unchecked below.
        std::erase_if(listEffects, [](const LiveEffect& live) { return !live.handle || !live.effect; });
        const auto own = std::ranges::find(listEffects, Ref(handler), &LiveEffect::handle);
        if (own != listEffects.end()) {
            // If the restart fails, the entry goes and a new effect is spawned and recorded, so a
            // handler doesn't gather several entries.
            if (own->effect->ResetCreateTime(own->index, fireTime)) return;
            listEffects.erase(own);
        }
    }

    // The event must be owned by a shared_ptr, or shared_from_this throws.
    const auto self = std::static_pointer_cast<AnimatorEffectEvent>(shared_from_this());
    const auto effect = AnimatorEffect::CreateNew(self, handler, layerIndex, stateNameHash, fireTime);
    if (effect && isNotAllowRepeat) listEffects.push_back({handler, effect, effect->GetEffectIndex()});
}

bool AnimatorEffectEvent::IsEquals(const AnimatorEventBase* obj) const {
    // The cast gives null for a null obj as well as for another kind of event, so both count as
    // different.
    const auto* other = dynamic_cast<const AnimatorEffectEvent*>(obj);
    return other && AnimatorEventBase::IsEquals(obj) && prefabFilePath == other->prefabFilePath &&
           bornSlotName == other->bornSlotName && AreSame(effectScale, other->effectScale);
}

void AnimatorEffectEvent::Clone(const AnimatorEffectEvent& other) {
    CloneBase(other);
    prefabFilePath = other.prefabFilePath;
    bornSlotName = other.bornSlotName;
    effectScale = other.effectScale;
    isFollowPosition = other.isFollowPosition;
    isFollowRotation = other.isFollowRotation;
    duration = other.duration;
}

// Messages

void AnimatorMsgEvent::OnLoad() {
    const Type& receiver = TypeOf<AnimatorMsgRegister>();
    animMethod = receiver.FindMethod(std::string(MessagePrefix) + msgFunction);
    useInvoke = animMethod != nullptr;
    if (useInvoke)
        ReadArguments();
    else if (!msgFunction.empty())
        Game::Logger::Error("{0} has no funcation called {1} !!!", receiver.FullName(), msgFunction);
}

// A missing argument is 0, false or empty.
void AnimatorMsgEvent::ReadArguments() {
    const std::vector<std::string> parts = Text::Split(msgParams, "|");
    args.clear();
    // The method decides the number of arguments, not the text: with two int parameters, "5" gives
    // 5 and 0, and a third piece would be ignored.
    for (const Parameter& parameter : animMethod->parameters) {
        const std::size_t index = args.size();
        const bool isGiven = index < parts.size() && !parts[index].empty();
        const Value given = isGiven ? ConverUtils::As(parameter.type(), parts[index]) : Value();
        args.push_back(given ? given : Value::New(parameter.type()));
    }
}

void AnimatorMsgEvent::OnFire(AnimatorEventHandler& handler, int, int, float) {
    if (useInvoke) {
        const auto receiver = handler.msgRegister; // the message may replace it
        // useInvoke is a public, described member, so it doesn't prove that animMethod is set.
        // Without a register the message is dropped, not sent to components.
        if (animMethod && receiver) Invoke(*animMethod, receiver.get(), args);
        return;
    }

    const std::string method = std::string(MessagePrefix) + msgFunction;
    if (msgBroadcast)
        handler.Object()->SendBelow(method, msgParams);
    else
        handler.Object()->SendAbove(method, msgParams);
}

bool AnimatorMsgEvent::IsEquals(const AnimatorEventBase* obj) const {
    const auto* other = dynamic_cast<const AnimatorMsgEvent*>(obj);
    return other && AnimatorEventBase::IsEquals(obj) && msgFunction == other->msgFunction &&
           msgParams == other->msgParams && msgBroadcast == other->msgBroadcast;
}

void AnimatorMsgEvent::Clone(const AnimatorMsgEvent& other) {
    // The method and arguments that were looked up aren't copied; they match the new text only
    // once OnLoad has run on this event.
    CloneBase(other);
    msgFunction = other.msgFunction;
    msgParams = other.msgParams;
    msgBroadcast = other.msgBroadcast;
}

void AnimatorCameraShakeEvent::Clone(const AnimatorCameraShakeEvent& other) {
    CloneBase(other);
    shakeMaxTime = other.shakeMaxTime;
    shakeAmplitude = other.shakeAmplitude;
}
