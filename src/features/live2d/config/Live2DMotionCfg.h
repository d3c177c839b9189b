#pragma once
#include "features/live2d/config/Live2DRecords.h"
#include <optional>

namespace Live2D {
// One sound of a motion: an id, or else the path of a sound event.
struct SoundCfg {
    float startTime = 0; // share of the motion
    int audio = 0;
    std::string path;
    DESCRIBE(SoundCfg, (), startTime, audio, path)
};

// Live2D/motions.txt: a motion of a girl, and what happens while it plays. Several rows may share a name, one for each
// list of suits.
struct MotionCfg {
    std::string name;            // what tables and scripts call it
    std::vector<int> arrSuitIds; // empty for every suit
    std::string motion;          // the animator's state and clip

    std::vector<int> effectIds, closeEffectIds, textsIds, replaceIds, fakeIds, blurIds, shaderEffectIds;
    std::vector<float> ignorePhysic;             // physics are off between these two times of the table
    std::string sound;                           // "0.15,1201;1.00,voice/hello"
    float totalFrame = 1;                        // the length, in seconds and frames
    bool dontBreak = false;                      // plays to its end, whatever is asked for
    std::vector<std::vector<float>> customMouth; // shares of the motion in which it moves the mouth itself
    std::string SubMotion;                       // what a concert model plays meanwhile

    std::vector<std::shared_ptr<Effets>> lstEffs, lstCloseEffs;
    std::vector<std::shared_ptr<TextTexure>> lstTexs;
    std::vector<std::shared_ptr<Replace>> lstReplace;
    std::vector<std::shared_ptr<CameraFake>> lstFakes;
    std::vector<std::shared_ptr<CameraBlur>> lstBlurs;
    std::vector<std::shared_ptr<ShaderEffect>> lstShaderEffect;
    std::vector<SoundCfg> lstSound;

    MotionCfg() = default;

    explicit MotionCfg(std::string clip) : name(clip), motion(std::move(clip)) {}

    // Finds the rows of the effects, and turns times into shares of the length. Throws when a cell can't be read.
    void Init();

    // Returns the frames of a time that is written as seconds with the frames in the decimals: 1.15 is 45 frames.
    static int FloatToFrame(float value);

    bool HasSuit(int id) const;     // is made for it
    bool ContainSuit(int id) const; // … or for every suit

    bool IsStand() const { return motion.find("stand") != std::string::npos; }

    // Returns a time of the table as a share of the motion; 0 for a motion without length.
    float Share(float time) const;

    DESCRIBE_CLASS(MotionCfg, ()) {
        MEMBERS(MotionCfg, name, arrSuitIds, motion, effectIds, closeEffectIds, textsIds, replaceIds, fakeIds, blurIds,
                shaderEffectIds, ignorePhysic, sound, totalFrame, dontBreak, customMouth, SubMotion)
        MEMBERS(MotionCfg, lstEffs, lstCloseEffs, lstTexs, lstReplace, lstFakes, lstBlurs, lstShaderEffect, lstSound,
                Init, FloatToFrame, HasSuit, ContainSuit, IsStand)
        d.Constructor(Engine::Takes<>{});
        d.Constructor(Engine::Takes<std::string>{});
    }
};

DEFINE_ENUM(NextMotionType, int, None, Normal, Loop)

// A motion that waits for its turn.
struct NextMotionCfg {
    NextMotionType type = NextMotionType::None;
    std::shared_ptr<MotionCfg> motion;
    float fadeTime = 0.3f; // seconds

    static NextMotionCfg GetDefault() { return {}; }

    DESCRIBE(NextMotionCfg, (), type, motion, fadeTime, GetDefault)
};

// One entry of an idle list: some motions, of which one is drawn each time.
struct RandomMotion {
    Engine::OrderedMap<std::string, int> name; // weights
    int weight = 100;                          // of the entry within its list

    std::string GetName() const; // empty when nothing can be drawn

    DESCRIBE(RandomMotion, (), name, weight, GetName)
};

using RandomMotions = std::vector<std::shared_ptr<RandomMotion>>;

// Live2D/sequence.txt by key
struct SequenceInfo {
    int totalWeight = 0; // of the entries that name their weight
    RandomMotions motions;

    std::string GetMotion() const; // empty when nothing can be drawn

    // Reads "wave,30;nod;50": motions with their weights, and that of the entry. Throws when one stands there twice.
    void Add(std::string_view cell);

    DESCRIBE(SequenceInfo, (), totalWeight, motions, GetMotion)
};
} // namespace Live2D
