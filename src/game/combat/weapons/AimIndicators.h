#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <array>
#include <optional>
#include <vector>

// What the ground shows while the player aims a skill. Each indicator builds flat meshes from a few numbers and
// rewrites them when one changes. They lie in its own horizontal plane and point along z; lengths are in metres.
namespace Engine {
class Material;
class Mesh;
} // namespace Engine

class AimEffTools {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // Returns a segment of a ring that is centred on forward, with `vecNum` points on each edge. The caller destroys
    // it.
    static Engine::Ref<Engine::Mesh> CreatSectorMesh(float outRadius, float inRadius, float angle, int vecNum);
    // Rewrites the vertices of such a segment: pairs of an outer and an inner point, from left to right.
    static void RefreshSectorVectors(float outRadius, float inRadius, float angle, int vecNum,
                                     std::vector<Engine::Vec3>& meshVectors);
    // Returns a square of side 1 that starts at the origin and runs forward. The caller destroys it.
    static Engine::Ref<Engine::Mesh> CreatLineMesh();
    // Returns a new child that shows the mesh.
    static ObjectRef AddChild(const ObjectRef& parent, std::string_view childName,
                              const Engine::Ref<Engine::Material>& mt, const Engine::Ref<Engine::Mesh>& mesh);
    static ObjectRef CreatChild(const ObjectRef& root, std::string_view name);
};

// A sector with its two edge lines.
class SectorAimEff : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> SectorMt;  // the rim
    Engine::Ref<Engine::Material> FadeOutMt; // the filling
    Engine::Ref<Engine::Material> LineMt;
    float OutRadius = 1;
    float SectorWidth = 0.5f; // of the rim
    float Angle = 45;         // degrees
    float LineWidth = 0.02f;
    float MtTilingLength = 4; // of the arc that one repetition of the rim's texture covers

    // Builds the meshes, unless they stand.
    void Init();
    // Follows the numbers now, instead of in the next frame.
    void Update();
    // False shows the red of an invalid aim.
    void SetShowColor(bool isShowNormal);

    void Frame() override { Update(); }

    void Destroyed() override;

  private:
    void RefreshSectorMt();
    void RefreshOutLine();
    std::vector<Engine::Vec3> FanVertices() const;

    std::array<float, 5> Numbers() const { return {OutRadius, SectorWidth, Angle, LineWidth, MtTilingLength}; }

    Engine::Ref<Engine::Mesh> SectorMesh;
    Engine::Ref<Engine::Mesh> SectorFadeOutMesh;
    Engine::Ref<Engine::Mesh> LineMesh;
    AimEffTools::ObjectRef Sector;
    AimEffTools::ObjectRef FadeOut;
    AimEffTools::ObjectRef LeftLine;
    AimEffTools::ObjectRef RightLine;
    std::optional<std::array<float, 5>> shownNumbers;

    DESCRIBE(SectorAimEff, (Engine::Component), SectorMt, FadeOutMt, LineMt, OutRadius, SectorWidth, Angle, LineWidth,
             MtTilingLength, Init, Update, SetShowColor)
};

// A lane with arrows between two side lines. It hides itself when the level is over.
class LineAimEff : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> ArrowMt;
    Engine::Ref<Engine::Material> LineMt;
    float Length = 3;
    float Width = 1;
    float LineWidth = 0.02f;

    // The arrows grow with the lane: from their least size at `minWidth` to their greatest at `maxWidth`.
    float ArrowWidth = 0.2f;
    float ArrowTillingLength = 2;
    float minWidth = 1;
    float minArrowWidth = 1;
    float minTillingLength = 1.3f;
    float maxWidth = 8;
    float maxArrowWidth = 9.5f;
    float maxTillingLength = 9.5f;

    void Init();
    void Update();
    void SetShowColor(bool isShowNormal);

    void Frame() override { Update(); }

    void Destroyed() override;

  private:
    void Refresh();
    void AutoSetArmScale();

    Engine::Ref<Engine::Mesh> LineMesh;
    AimEffTools::ObjectRef LeftLine;
    AimEffTools::ObjectRef ArrowLine;
    AimEffTools::ObjectRef RightLine;
    float lastLength = -1;
    float lastWidth = -1;

    DESCRIBE(LineAimEff, (Engine::Component), ArrowMt, LineMt, Length, Width, LineWidth, ArrowWidth, ArrowTillingLength,
             minWidth, minArrowWidth, minTillingLength, maxWidth, maxArrowWidth, maxTillingLength, Init, Update,
             SetShowColor)
};

// A ring or a disc: a skill's range, or where it will land. It hides itself when the level is over.
class RangeAimEff : public Engine::Component {
  public:
    Engine::Ref<Engine::Material> RangeMt;
    float Radius = 1;
    float CustomWidth = -1; // of the ring; 0 or less makes a disc

    float Width() const { return CustomWidth > 0 ? CustomWidth : Radius; }

    void Init();
    void Update();
    void SetShowColor(bool isShowNormal);
    // The same for the material of the landing circle.
    void SetTargetShowColor(bool isShowNormal);

    void Frame() override { Update(); }

    void Destroyed() override;

  private:
    Engine::Ref<Engine::Mesh> RangeMesh;
    AimEffTools::ObjectRef Range;
    float lastRadius = -1;
    float lastWidth = -1;

    DESCRIBE_CLASS(RangeAimEff, (Engine::Component)) {
        MEMBERS(RangeAimEff, RangeMt, Radius, CustomWidth, Init, Update, SetShowColor, SetTargetShowColor)
        d.Property("Width", &RangeAimEff::Width);
    }
};
