// Components and calls for trying things in test scenes. Developers place them; nothing in the game uses them.
#pragma once
#include "engine/timeline/CutScene.h"
#include "engine/timeline/Director.h"
#include "engine/ui/Gui.h"
#include <vector>

namespace Engine {
class Mesh;
}

// Plays copies of the cut-scenes below its object: at the start, and anew with each press of the space key.
class TestPlaySequence : public Engine::Component {
  public:
    using SequencePtr = Engine::Ref<Engine::CutScene>;

    bool isAutoPlayInStart = true;
    std::vector<SequencePtr> sequences; // found at the first play if the scene names none
    std::vector<SequencePtr> cloneSeqs;

    void Play();
    void DeleteSequences();

    void Started() override;
    void Frame() override;

    DESCRIBE_CLASS(TestPlaySequence, (Engine::Component)) {
        MEMBERS(TestPlaySequence, isAutoPlayInStart, sequences, Play, DeleteSequences)
        d.Member("cloneSeqs", &TestPlaySequence::cloneSeqs, Engine::NotSaved);
    }
};

// Buttons that steer a timeline, which is also logged.
class GWPlayable : public Engine::GuiDrawer {
  public:
    using DirectorPtr = Engine::Ref<Engine::Director>;

    DirectorPtr pd; // that on the same object if the scene names none

    void Play();
    void CallPlay(const DirectorPtr& director);
    void CallStop(const DirectorPtr& director);
    void CallPause(const DirectorPtr& director);

    void Created() override;
    void DrawGui() override;

    DESCRIBE(GWPlayable, (Engine::GuiDrawer), pd, Play, CallPlay, CallStop, CallPause)
};

namespace Game {
// Loads a flat figure into the scene, and a table.
class Animation2DTest {
  public:
    static void Load();
    static void Show();
    static void Fun();

    DESCRIBE(Animation2DTest, (), Load, Show, Fun)
};
} // namespace Game

// Draws the vertices of its model with their directions, as debug lines.
class ModelUtils : public Engine::Component {
  public:
    float scale = 0.02f; // of the directions, in metres
    bool drawVetex = true;
    bool drawNormal = true;
    bool drawTangent = true;
    bool drawBinormal = true;
    Engine::Ref<Engine::Mesh> mesh; // that of its object's renderer, if it has one

    void DrawVertex() const;
    void DrawNormal() const;
    void DrawTangent() const;
    void DrawBinormal() const;

    void Started() override;
    void Frame() override;

    DESCRIBE(ModelUtils, (Engine::Component), scale, drawVetex, drawNormal, drawTangent, drawBinormal, mesh, DrawVertex,
             DrawNormal, DrawTangent, DrawBinormal)

  private:
    void DrawRays(const std::vector<Engine::Vec3>& directions, Engine::Color color) const;

    std::vector<Engine::Vec3> vertices;
    std::vector<Engine::Vec3> normals;
    std::vector<Engine::Vec4> tangents;
};
