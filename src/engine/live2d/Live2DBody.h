#pragma once
#include "engine/live2d/Live2DData.h"
#include "engine/render/InstanceList.h"
#include "engine/render/MeshRenderer.h"
#include <optional>

// Live2D models: a body with parameters and drawables, and controllers beside it, each of which may be missing. Nothing
// moves by itself; the game calls the steps:
//   each frame   Live2DMouthController::Step (unless there is a voice input), Live2DBody::Step; the animator then
//   writes
//                its motion into the parameters
//   late         LateStep of the blink, look and physics controllers, of the voice input with the mouth controller's
//                Step after it, of the harmonic controller, of every parameter, the masks and the render controller
//   at the end   Live2DMaskBuffer::LateStep, once for all models
namespace Engine {
DEFINE_ENUM(Live2DMix, int, Override, Add, Multiply)

class Live2DParameter final : public Component {
  public:
    std::optional<float> delayedValue;  // lies over the animation until it is cleared
    std::optional<float> smoothedValue; // glides from there to the animation
    bool ignoresPhysics = false;

    const std::string& Id() const { return id; }

    float Default() const { return normal; }

    float Min() const { return min; }

    float Max() const { return max; }

    float Value() const { return value; }

    void SetValue(float number); // what the animation says
    // Over the animation, for this frame only. Always within the range.
    void Mix(Live2DMix how, float number);

    void SetDelayed(float number) { delayedValue = Clamp(number, min, max); }

    void LateStep();

    void Set(const Live2DModelData::Parameter& data);

  private:
    std::string id;
    float min = 0, max = 1, normal = 0;
    float value = 0, animated = 0; // with and without what was mixed in
    bool isMixed = false, isDone = true;

    DESCRIBE_CLASS(Live2DParameter, (Component)) {
        MEMBERS(Live2DParameter, delayedValue, smoothedValue, ignoresPhysics, SetDelayed)
        d.Property("id", &Live2DParameter::Id);
        d.Property("default", &Live2DParameter::Default);
        d.Property("min", &Live2DParameter::Min);
        d.Property("max", &Live2DParameter::Max);
        d.Property("value", &Live2DParameter::Value, &Live2DParameter::SetValue);
    }
};

// A part that is drawn. Its object also has a mesh, whose bounds follow the motion, and a Live2DRenderer.
class Live2DDrawable final : public Component {
  public:
    int currentTexture = -1; // index of the texture that it shows; none

    const std::string& Id() const { return id; }

    int Texture() const { return texture; } // as the data says

    float Opacity() const { return opacity; }

    const std::vector<std::string>& Masks() const { return masks; }

    Ref<Mesh> ShownMesh() const;

  private:
    friend class Live2DBody;
    std::string id;
    int texture = 0;
    float opacity = 1;
    std::vector<std::string> masks;

    DESCRIBE_CLASS(Live2DDrawable, (Component)) {
        MEMBERS(Live2DDrawable, currentTexture, ShownMesh)
        d.Property("id", &Live2DDrawable::Id);
        d.Property("texture", &Live2DDrawable::Texture);
        d.Property("opacity", &Live2DDrawable::Opacity);
    }
};

class Live2DBody final : public Component, public InstanceList<Live2DBody> {
  public:
    Ref<Live2DData> data;
    std::string dataPath; // where the game's hook finds the data when there is none

    // In the data's order. Each has an object of its own, below "Parameters" and "Drawables".
    const std::vector<Ref<Live2DParameter>>& Parameters() const { return parameters; }

    const std::vector<Ref<Live2DDrawable>>& Drawables() const { return drawables; }

    Ref<Live2DParameter> Parameter(std::string_view id) const; // null when there is none
    Ref<Live2DParameter> Parameter(int index) const;
    Ref<Live2DDrawable> Drawable(std::string_view id) const;

    const std::shared_ptr<const Live2DModelData>& Model() const { return model; } // null for an empty model

    void EnableStep();
    void Step();
    void RenderStep();
    void BeforeDestroy(); // leaves an empty model
    void UpdateMeshes();  // where parameters have changed

    // Frees everything that the models hold. Steps that run later find empty models and do nothing.
    static void FreeAll();

    void Created() override { Build(); }

    void Destroyed() override { BeforeDestroy(); }

  private:
    void Build();
    void BuildDrawable(const Live2DModelData::Drawable& drawable, const Ref<SceneObject>& parent);
    void UpdateMesh(std::size_t index);
    std::vector<Ref<Live2DParameter>> parameters;
    std::vector<Ref<Live2DDrawable>> drawables;
    std::vector<Ref<Mesh>> meshes;
    std::shared_ptr<const Live2DModelData> model;
    std::vector<float> shown, values; // what the meshes show of the parameters, and what they are to show
    bool isOver = false;

    DESCRIBE_CLASS(Live2DBody, (Component)) {
        MEMBERS(Live2DBody, data, dataPath, Parameters, Drawables, Drawable, UpdateMeshes)
        d.Member("Parameter", Overload<Ref<Live2DParameter>(std::string_view) const>(&Live2DBody::Parameter));
    }
};

// A component beside the body that works on it.
class Live2DController : public Component {
  public:
    Ref<Live2DBody> Body() const;

  protected:
    // The data of a model that isn't empty, or null.
    const Live2DModelData* Model() const;
    void Mix(int parameter, Live2DMix how, float number) const;

  private:
    mutable Ref<Live2DBody> body;
    DESCRIBE(Live2DController, (Component), Body)
};
} // namespace Engine
