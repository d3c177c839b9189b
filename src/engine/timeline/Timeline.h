#pragma once
#include "engine/Asset.h"
#include <functional>
#include <memory>
#include <vector>

namespace Engine {
class Director;
class SceneObject;
class TimelineClip;

// What a clip does while a director plays it. It is made for one run and discarded with it. Times are in seconds.
class TimelineBehaviour {
  public:
    virtual ~TimelineBehaviour() = default;

    virtual void OnGraphStart() {} // for every clip, before any of them plays

    virtual void OnPlay() {} // the play head enters the clip, or playback goes on within it

    virtual void OnPrepare() {} // these two in every frame of the clip, and for the last time at its very end

    virtual void OnProcess() {}

    virtual void OnPause() {} // the play head leaves the clip, or playback pauses

    virtual void OnGraphStop() {}

    virtual void OnDestroy() {}

    double LocalTime() const { return localTime; } // since the clip's start

    double Length() const { return length; }

    const Ref<TimelineClip>& Clip() const { return clip; }

    const Ref<Engine::Director>& Director() const { return director; }

    const Ref<SceneObject>& Owner() const { return owner; } // the director's object

    const Ref<SceneObject>& Bound() const { return bound; } // to the clip's track, or null

  private:
    friend class Engine::Director;
    double localTime = 0, length = 0;
    Ref<TimelineClip> clip;
    Ref<Engine::Director> director;
    Ref<SceneObject> owner, bound;
};

// A kind of clip: a described class, whose fields the timeline's data sets.
class TimelineClip : public Object {
  public:
    double start = 0, length = 1;

    // For each run; takes over the values of this moment. Null does nothing.
    virtual std::shared_ptr<TimelineBehaviour> Make() { return nullptr; }
    DESCRIBE(TimelineClip, (Object), start, length)
};

// A derived kind of track may make the behaviours of its clips itself.
class TimelineTrack : public Object {
  public:
    std::string name, object; // the path of the object that it is bound to, below the director's
    std::vector<Ref<TimelineClip>> clips;

    virtual std::shared_ptr<TimelineBehaviour> Make(TimelineClip& clip) { return clip.Make(); }
    DESCRIBE(TimelineTrack, (Object), name, object)
};

// What a director plays. A mistake is logged with file, place and reason, and the rest still loads:
//
//     {
//       "length": 12,
//       "tracks": [
//         {"name": "Camera", "type": "TL_Track", "object": "Cameras/Main", "clips": [
//           {"type": "TL_CameraSizeClip", "start": 0.5, "length": 2, "From": 5, "To": 3}]},
//         {"clips": [{"type": "TL_PlayAudio", "start": 1, "audioId": "1201"}]}
//       ]
//     }
//
// Without a length it lasts until its last clip is over.
class Timeline final : public Asset {
  public:
    using FindAsset = std::function<Ref<Object>(std::string_view path, const Type& wanted)>;
    // Null when the text is no JSON at all.
    static Ref<Timeline> Read(std::string_view json, std::string_view file, const FindAsset& assets = {});
    ~Timeline() override;

    double length = 0;
    std::vector<Ref<TimelineTrack>> tracks;

    DESCRIBE(Timeline, (Asset), length)
};
} // namespace Engine
