#pragma once
#include "engine/math/Curve.h"
#include "engine/timeline/Timeline.h"

// The clips of story timelines. An object's name is a path below the prefab's root; only the first three kinds, on a
// TL_Track, act on the object that the track is bound to instead. In every shape over time, `curve` runs over the share
// of the clip.
namespace Game::Timeline {
DEFINE_ENUM(Layers, int, Distortion = 25, DiyWall, DiyFloor, DropGold, MP4, Live2DLayer2, Live2DLayer3)
DEFINE_ENUM(AudioType, int, Music, Sound, GirlVoice)

using Behaviour = std::shared_ptr<Engine::TimelineBehaviour>;

inline Engine::Curve Constant() { return {{{0, 1}, {1, 1}}}; }

// Holds clips of the first three kinds.
class TL_Track : public Engine::TimelineTrack {
  public:
    Behaviour Make(Engine::TimelineClip& clip) override;
    DESCRIBE(TL_Track, (Engine::TimelineTrack))
};

// One of an object's values: From + (To - From) · curve · share
struct Trans {
    bool bUse = false;
    Engine::Vec3 From;
    Engine::Vec3 To;
    Engine::Curve curve = Constant();

    Engine::Vec3 At(float share) const { return From + (To - From) * (curve.At(share) * share); }

    DESCRIBE(Trans, (), bUse, From, To, curve)
};

// Moves, turns and scales. All values are local.
struct TL_TransClip : Engine::TimelineClip {
    Trans Position;
    Trans Rotation;
    Trans Scale;

    Behaviour Make() override;
    DESCRIBE(TL_TransClip, (Engine::TimelineClip), Position, Rotation, Scale)
};

// Zooms a camera, and may choose its layers.
struct TL_CameraSizeClip : Engine::TimelineClip {
    float From = 0;
    float To = 0;
    Engine::Curve curve = Constant();
    bool bSetCullingMask = false;
    int CullingMask = 0;

    Behaviour Make() override;
    DESCRIBE(TL_CameraSizeClip, (Engine::TimelineClip), From, To, curve, bSetCullingMask, CullingMask)
};

struct TL_LayerClip : Engine::TimelineClip {
    Layers layer = Layers::Distortion;

    Behaviour Make() override;
    DESCRIBE(TL_LayerClip, (Engine::TimelineClip), layer)
};

struct TL_ChangeLayer : Engine::TimelineClip {
    std::string gameobjctName;
    Layers layer{};

    Behaviour Make() override;
    DESCRIBE(TL_ChangeLayer, (Engine::TimelineClip), gameobjctName, layer)
};

// Moves an object through the world, and puts it back at the end of the timeline.
struct TL_Move : Engine::TimelineClip {
    Engine::Vec3 startPosition;
    Engine::Vec3 destPosition;
    std::string objectName;
    Engine::Curve curveX = Engine::Curve::Ease();
    Engine::Curve curveY = Engine::Curve::Ease();

    Behaviour Make() override;
    DESCRIBE(TL_Move, (Engine::TimelineClip), startPosition, destPosition, objectName, curveX, curveY)
};

// With a girl's voice, the girl below `live2dParentName` moves her mouth.
struct TL_PlayAudio : Engine::TimelineClip {
    AudioType audioType = AudioType::Sound;
    std::string audioId;
    std::string live2dParentName;

    Behaviour Make() override;
    DESCRIBE(TL_PlayAudio, (Engine::TimelineClip), audioType, audioId, live2dParentName)
};

struct PlayLive2DAnimationBehaviour {
    std::string live2dParentName;
    std::string animationName;
    float startTime = 0; // seconds; above 0, only the part up to `endTime` plays
    float endTime = 0;
    DESCRIBE(PlayLive2DAnimationBehaviour, (), live2dParentName, animationName, startTime, endTime)
};

struct TL_PlayLive2DAnimation : Engine::TimelineClip {
    PlayLive2DAnimationBehaviour ClipTemp;

    Behaviour Make() override;
    DESCRIBE(TL_PlayLive2DAnimation, (Engine::TimelineClip), ClipTemp)
};

// An effect that follows a bone of a girl.
struct TL_PlayLive2DEffect : Engine::TimelineClip {
    std::string live2dParentName;
    std::string live2dBoneName;
    std::string effectPath;
    Engine::Vec3 offset;
    int order = 0;

    Behaviour Make() override;
    DESCRIBE(TL_PlayLive2DEffect, (Engine::TimelineClip), live2dParentName, live2dBoneName, effectPath, offset, order)
};

struct TL_ShowLive2D : Engine::TimelineClip {
    int girlId = 0;
    int modelId = 0;
    float scale = 1;
    std::string parentName;
    int order = 0;

    Behaviour Make() override;
    DESCRIBE(TL_ShowLive2D, (Engine::TimelineClip), girlId, modelId, scale, parentName, order)
};

struct TL_ShowTexture : Engine::TimelineClip {
    std::string path;
    Engine::Vec2 scale{1, 1};
    std::string parentName;
    int order = 0;

    Behaviour Make() override;
    DESCRIBE(TL_ShowTexture, (Engine::TimelineClip), path, scale, parentName, order)
};

// Changes the game's speed, which is 1 again at the end of the timeline.
struct TL_TimeScale : Engine::TimelineClip {
    float From = 0;
    float To = 0;
    Engine::Curve curve = Constant();

    Behaviour Make() override;
    DESCRIBE(TL_TimeScale, (Engine::TimelineClip), From, To, curve)
};
} // namespace Game::Timeline
