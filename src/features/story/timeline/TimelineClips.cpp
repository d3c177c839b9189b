/*
 * Gives each kind of timeline clip its effect at play time. A clip's Make creates a behaviour,
 * which reads its settings from that clip through Values() and is then driven by callbacks:
 * OnGraphStart finds objects and loads what the clip shows, OnPlay and OnPause mark its beginning
 * and end, OnProcess writes values that change with time, and OnGraphStop undoes changes. Sounds,
 * girls and effects come from the pool of TimelineMgr, whose Reset ends them with the timeline, so
 * the behaviours here don't free them. Objects are looked up once, and a missing one is logged and
 * then skipped.
 */
#include "features/story/timeline/TimelineClips.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/timeline/Director.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/timeline/TimelineMgr.h"
#include "game/config/tables/ContentNames.h"
#include "game/ui/widgets/OwnedAsset.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::Timeline::TL_Track, Game::Timeline::Trans, Game::Timeline::TL_TransClip,
         Game::Timeline::TL_CameraSizeClip, Game::Timeline::TL_LayerClip, Game::Timeline::TL_ChangeLayer,
         Game::Timeline::TL_Move, Game::Timeline::TL_PlayAudio, Game::Timeline::PlayLive2DAnimationBehaviour,
         Game::Timeline::TL_PlayLive2DAnimation, Game::Timeline::TL_PlayLive2DEffect, Game::Timeline::TL_ShowLive2D,
         Game::Timeline::TL_ShowTexture, Game::Timeline::TL_TimeScale)

// What the clips name.
namespace {
using Game::ContentNames, Game::Names;

// The form of the id decides what it names: "12" is a sound and "a12" a voice, while "1a" or an
// empty id matches neither pattern.
const ContentNames sounds("Game.Timeline.TL_PlayAudio",
                          {{"audioId", Names::Sound, R"(^(\d+)$)"}, {"audioId", Names::Voice, R"(^(\D.*)$)"}});
const ContentNames pictures("Game.Timeline.TL_ShowTexture", {{"path", Names::File("{0}")}});
const ContentNames effects("Game.Timeline.TL_PlayLive2DEffect", {{"effectPath", Names::Prefab}});
// The dotted key reaches into the clip's nested ClipTemp struct.
const ContentNames motions("Game.Timeline.TL_PlayLive2DAnimation",
                           {{"ClipTemp.animationName", Names::State("Resources/Live2D/*.controller")}});
} // namespace

namespace Game::Timeline {
namespace {
using ObjectPtr = Ref<SceneObject>;

// What a clip of one kind does.
template <class Kind>
class ClipBehaviour : public TimelineBehaviour {
  protected:
    // The cast is unchecked, so a behaviour may only be made by the Make of its own Kind.
    const Kind& Values() const { return static_cast<const Kind&>(*Clip()); }

    // Runs from 0 to 1: 0.5 seconds into a clip of 2 seconds gives 0.25. A clip without length
    // counts as finished, which avoids a division by zero and applies its end values.
    float Share() const { return Length() > 0 ? static_cast<float>(LocalTime() / Length()) : 1; }

    // Returns null, and logs it, if there is no such object.
    ObjectPtr Find(const std::string& path, std::string_view message = "can not find parent: {0}") const {
        const ObjectPtr found = Owner()->Child(path);
        if (!found) Logger::Error(message, path);
        return found;
    }

    static TimelinePool& Pool() { return *TimelineMgr::Ins()->pool; }
};

// Writes only the values whose bUse is set, so the others stay free for the prefab or for other
// clips. With the constant curve, From 0 and To 10 give 2.5 at a share of 0.25.
class TransBehaviour final : public ClipBehaviour<TL_TransClip> {
    void OnProcess() override {
        const ObjectPtr object = Bound();
        if (!object) return;
        const TL_TransClip& clip = Values();
        if (clip.Position.bUse) object->SetLocalPosition(clip.Position.At(Share()));
        if (clip.Rotation.bUse) object->SetLocalAngles(clip.Rotation.At(Share()));
        if (clip.Scale.bUse) object->SetLocalScale(clip.Scale.At(Share()));
    }
};

class CameraSizeBehaviour final : public ClipBehaviour<TL_CameraSizeClip> {
    Ref<Camera> camera;

    // The camera is fetched once, before the clip begins; an object without one is logged here,
    // and the later steps then do nothing.
    void OnGraphStart() override {
        if (!Bound()) return;
        camera = Bound()->Get<Camera>();
        if (!camera) Logger::Error("{0} 没有摄像机", Bound()->Name());
    }

    void OnPlay() override {
        if (camera && Values().bSetCullingMask) camera->layers = Values().CullingMask;
    }

    void OnProcess() override {
        const TL_CameraSizeClip& clip = Values();
        // From 5 to 3 with the constant curve gives 5 + (3 - 5) * 0.5 * 1 = 4 halfway through. The
        // curve scales the share and doesn't replace it, so a curve that ends at 0 leads back to
        // From.
        if (camera) camera->halfHeight = clip.From + (clip.To - clip.From) * Share() * clip.curve.At(Share());
    }
};

class LayerBehaviour final : public ClipBehaviour<TL_LayerClip> {
    // The enum's values are the layer numbers themselves, counted up from Distortion = 25, so that
    // MP4 is 29.
    void OnPlay() override { Utils::setLayer(Bound(), static_cast<int>(Values().layer)); }
};

// Differs from LayerBehaviour in that it finds its object by path, and so needs no bound track.
class ChangeLayerBehaviour final : public ClipBehaviour<TL_ChangeLayer> {
    ObjectPtr object;

    void OnGraphStart() override { object = Find(Values().gameobjctName, "can not find gameobject: {0}"); }

    void OnPlay() override { Utils::setLayer(object, static_cast<int>(Values().layer)); }
};

class MoveBehaviour final : public ClipBehaviour<TL_Move> {
    ObjectPtr target;

    void OnGraphStart() override { target = Find(Values().objectName); }

    void OnPrepare() override {
        if (!target) return;
        const TL_Move& clip = Values();
        // Here the curves alone set the progress, without a factor for the share: from x = 2 to x
        // = 6, a curveX of 0.5 gives 4. The z of the start is kept throughout.
        const Vec3 way = clip.destPosition - clip.startPosition;
        target->SetPosition(clip.startPosition +
                            Vec3{way.x * clip.curveX.At(Share()), way.y * clip.curveY.At(Share()), 0});
    }

    // Goes back to the clip's authored start, not to wherever the object stood before the
    // timeline.
    void OnGraphStop() override {
        if (target) target->SetPosition(Values().startPosition);
    }
};

class AudioBehaviour final : public ClipBehaviour<TL_PlayAudio> {
    ObjectPtr parent;

    void OnGraphStart() override {
        // The parent matters only for a moving mouth, so an empty name is allowed and must not be
        // logged as missing.
        if (!Values().live2dParentName.empty()) parent = Find(Values().live2dParentName);
    }

    void OnPlay() override {
        const std::string& id = Values().audioId;
        if (Values().audioType == AudioType::Music) Pool().PlayMusic(id, Owner());
        if (Values().audioType == AudioType::GirlVoice) Speak(id);
        // An id that isn't a number becomes 0, and only ids above 0 are played. Music needs no
        // such check here, since the pool takes both numbers and names.
        if (const int sound = Text::Try<int>(id).value_or(0); Values().audioType == AudioType::Sound && sound > 0)
            Pool().PlaySound(sound);
    }

    // The voice starts before the girl is looked for, so it is heard even when there is nobody to
    // move her mouth.
    void Speak(const std::string& id) const {
        const std::uint32_t voice = Pool().PlayVoice(id);
        // Looked up now and not in OnGraphStart, because a TL_ShowLive2D clip attaches its girl to
        // the parent only during that step.
        const auto model = parent ? parent->Below<Live2DModel>() : nullptr;
        const auto girl = model ? model->Interface.lock() : nullptr;
        // Without a voice id there is nothing for the mouth to follow, and a model that has
        // automatic mouth movement disabled keeps it so.
        if (voice == 0 || !girl || model->IsDisableAutoMouth()) return;
        girl->SetEnabledAutoMouthInput(id.find("Tone") == std::string::npos); // tones have no words
        girl->SetCurrentVoiceId(voice);
    }
};

class Live2DAnimationBehaviour final : public ClipBehaviour<TL_PlayLive2DAnimation> {
    ObjectPtr parent;

    void OnGraphStart() override { parent = Find(Values().ClipTemp.live2dParentName); }

    void OnPlay() override {
        constexpr float fade = 0.3f; // seconds
        const auto model = parent ? parent->Below<Live2DModel>() : nullptr;
        if (!model) return;
        const PlayLive2DAnimationBehaviour& motion = Values().ClipTemp;
        // A start above 0 selects the part from startTime to endTime. With startTime 0 the endTime
        // is ignored, and the whole motion is faded in.
        if (motion.startTime > 0)
            model->PlayWithStop(motion.animationName, motion.startTime, motion.endTime);
        else
            model->Play(motion.animationName, fade);
    }
};

// Loads the effect hidden at the start of the timeline, then shows it at a bone while its clip
// runs. The pool owns the effect; this class only has to give its renderers their old order back.
class Live2DEffectBehaviour final : public ClipBehaviour<TL_PlayLive2DEffect> {
    ObjectPtr parent;
    ObjectPtr effect;
    Ref<Live2DModel> model;
    std::vector<std::pair<Ref<Renderer>, int>> orders; // that the pooled effect gets back

    void OnGraphStart() override {
        parent = Find(Values().live2dParentName);
        effect = parent ? Pool().LoadEffect(Values().effectPath) : nullptr;
        if (!effect) return;
        // On the parent's layer, the effect is seen by the same cameras as the parent.
        Utils::setLayer(effect, parent->Layer());
        for (const auto& renderer : effect->AllBelow<Renderer>()) {
            orders.emplace_back(renderer, renderer->sortingOrder);
            // Added and not assigned, to keep the effect's own stacking: orders 1 and 3 with a
            // clip order of 10 become 11 and 13.
            renderer->sortingOrder += Values().order;
        }
        effect->SetActive(false); // until its clip begins
    }

    void OnPlay() override {
        model = parent ? parent->Below<Live2DModel>() : nullptr;
        if (!model || !effect) return;
        // Placed before it is switched on, so that it doesn't appear for a moment where it was
        // last.
        Follow();
        effect->SetActive(true);
    }

    void OnProcess() override {
        if (model && effect) Follow();
    }

    void OnPause() override {
        if (effect) effect->SetActive(false);
    }

    // The cached instance may be used again, and without this its orders would grow with each use:
    // 1, 11, 21. A renderer may be gone by now, hence the check.
    void OnGraphStop() override {
        for (const auto& [renderer, order] : orders)
            if (renderer) renderer->sortingOrder = order;
    }

    // Needs both model and effect; the callers check them.
    void Follow() const { effect->SetPosition(model->GetSocketPosition(Values().live2dBoneName) + Values().offset); }
};

// Hangs a girl below the parent for the length of the clip. Her layer, her parent and the switch
// for her position updates are put back by TimelinePool::Reset.
class ShowLive2DBehaviour final : public ClipBehaviour<TL_ShowLive2D> {
    TimelinePool::Girl girl;

    void OnGraphStart() override {
        const ObjectPtr parent = Find(Values().parentName);
        girl = parent ? Pool().LoadLive2D(Values().girlId, Values().modelId) : nullptr;
        if (!girl || !girl->Model()) return;
        girl->layer = parent->Layer();
        // Otherwise her own position updates could move her away from the parent.
        girl->SetIsDisableUpdatePosition(true);
        const ObjectPtr object = girl->Model()->Object();
        object->SetParent(parent, Keep::Local);
        object->SetLocalPosition({});
        object->SetLocalScale(Vec3::One * Values().scale);
        girl->SetOrderInLayer(Values().order);
        girl->SetActiveSelf(false); // until her clip begins
    }

    void OnPlay() override {
        if (girl) girl->SetActiveSelf(true);
    }

    void OnPause() override {
        if (girl) girl->SetActiveSelf(false);
    }
};

class ShowTextureBehaviour final : public ClipBehaviour<TL_ShowTexture> {
    ObjectPtr parent;
    // The renderer is only handed this sprite; the behaviour owns it and must live as long as it
    // is shown.
    OwnedAsset<Sprite> sprite;

    void OnGraphStart() override {
        parent = Find(Values().parentName);
        const auto texture = parent ? Pool().LoadTexture(Values().path) : nullptr;
        // If the texture can't be loaded, the parent keeps its looks and isn't hidden in advance.
        if (!texture) return;
        const auto renderer = parent->GetOrAdd<SpriteRenderer>();
        const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
        renderer->sprite = sprite.Reset(new Sprite(texture, whole));
        renderer->sortingOrder = Values().order;
        parent->SetLocalScale({Values().scale.x, Values().scale.y, 1});
        // Hides the parent itself, and with it whatever else hangs below it.
        parent->SetActive(false); // until its clip begins
    }

    void OnPlay() override {
        if (parent) parent->SetActive(true);
    }

    void OnPause() override {
        if (parent) parent->SetActive(false);
    }
};

class TimeScaleBehaviour final : public ClipBehaviour<TL_TimeScale> {
    void OnProcess() override {
        // Lower values are raised to this, so that a From or To left at 0 doesn't bring time to a
        // halt.
        constexpr float slowest = 0.01f;
        const float from = std::max(Values().From, slowest);
        const float to = std::max(Values().To, slowest);
        // The curve alone blends the two speeds: with From 1 and To 0.2, a curve value of 0.5
        // gives 0.6, and the constant curve gives 0.2 from the first frame on.
        Time::SetScale(from + (to - from) * Values().curve.At(Share()));
    }
};
} // namespace

// Accepts just the kinds that act on Bound(), and returns null for others, which find their
// objects by path.
Behaviour TL_Track::Make(TimelineClip& clip) {
    const bool isBound = dynamic_cast<TL_TransClip*>(&clip) || dynamic_cast<TL_CameraSizeClip*>(&clip) ||
                         dynamic_cast<TL_LayerClip*>(&clip);
    return isBound ? clip.Make() : nullptr;
}

Behaviour TL_TransClip::Make() { return std::make_shared<TransBehaviour>(); }

Behaviour TL_CameraSizeClip::Make() { return std::make_shared<CameraSizeBehaviour>(); }

Behaviour TL_LayerClip::Make() { return std::make_shared<LayerBehaviour>(); }

Behaviour TL_ChangeLayer::Make() { return std::make_shared<ChangeLayerBehaviour>(); }

Behaviour TL_Move::Make() { return std::make_shared<MoveBehaviour>(); }

Behaviour TL_PlayAudio::Make() { return std::make_shared<AudioBehaviour>(); }

Behaviour TL_PlayLive2DAnimation::Make() { return std::make_shared<Live2DAnimationBehaviour>(); }

Behaviour TL_PlayLive2DEffect::Make() { return std::make_shared<Live2DEffectBehaviour>(); }

Behaviour TL_ShowLive2D::Make() { return std::make_shared<ShowLive2DBehaviour>(); }

Behaviour TL_ShowTexture::Make() { return std::make_shared<ShowTextureBehaviour>(); }

Behaviour TL_TimeScale::Make() { return std::make_shared<TimeScaleBehaviour>(); }
} // namespace Game::Timeline
