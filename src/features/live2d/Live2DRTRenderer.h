#pragma once
#include "engine/routine/Event.h"
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <memory>

namespace Engine {
class Camera;
class RawImage;
class RenderTexture;
class Texture;
class UiRect;
enum class TextureFormat : int;
} // namespace Engine

namespace Game {
class Live2DInterface;
class UIDepth;

// Draws Live2D models into textures, which images show. There is a slot for each of three models, with a layer, a
// camera and an image of its own. Models take slots while `Open` is set, or while they fade.
class Live2DRTRenderer : public Engine::Component {
  public:
    using Girl = std::shared_ptr<Live2DInterface>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using CameraPtr = Engine::Ref<Engine::Camera>;
    using TexturePtr = Engine::Ref<Engine::Texture>;
    using Action = Engine::Callback<void()>;

    struct SlotInfo {
        Girl Model; // null in a free slot
        ObjectPtr Root;
        CameraPtr Camera;
        Engine::Ref<Engine::RawImage> Image;
        Engine::Ref<Engine::RenderTexture> Texture;
        Engine::Ref<UIDepth> Depth;
        Engine::Ref<Engine::UiRect> ImageRT;
        int Layer = 0;
        Engine::Vec2 Size; // of the texture
        DESCRIBE(SlotInfo, (), Model, Root, Camera, Image, Texture, Depth, ImageRT, Layer, Size)
    };

    static inline Engine::Ref<Live2DRTRenderer> ins;
    static inline bool CartoonMode = false; // images have the fixed size of comics
    static inline bool Open = false;

    // Makes the one renderer, which outlives the scenes.
    static void Initialize();

    // Brings a model's slot up to date with her, or draws her directly while slots aren't in use.
    static void Render(const Girl& model);
    static void Remove(const Girl& model); // frees her slot
    static void UpdateRenderTarget(const Girl& model);
    static void VerticalRender(const Girl& model); // for a screen that is held upright

    static SlotInfo* GetSlot(const Girl& model); // null when she has none
    static TexturePtr GetRenderTexture(const Girl& model);
    static CameraPtr GetRenderCamera(const Girl& model);
    static void HideL2dTexture(const Girl& model);

    // Fades a model, in a slot for that time. `pBegin` is called at every step.
    static void SetL2dAlphaTween(const Girl& model, float time, float BeginValue, float EndValue, int ease,
                                 const Action& pEnd, const Action& pBegin);
    // Fades all raw images below an object.
    static void SetTransImgAlphaTween(const ObjectPtr& trans, float time, float BeginValue, float EndValue, int ease,
                                      const Action& pEnd, const Action& pBegin);
    static void ClearAlpha();
    static void ClearScanline(); // removes the scan lines of comics

    void UpdateSlot(const Girl& model);
    void FreeSlot(const Girl& model);
    SlotInfo* FindSlot(const Girl& model);
    void UpdateRenderTexture(SlotInfo& slot);
    static Engine::Vec2 FixCartoonSize(Engine::Vec2 size);

    void Created() override;

  private:
    static Engine::Vec2 TextureSize();
    static void SetLayer(const Girl& model, int layer);
    static void MakeTexture(SlotInfo& slot, Engine::Vec2 size, Engine::TextureFormat format);
    static void DropTexture(SlotInfo& slot);
    static void LayOut(Engine::UiRect& image);

    std::vector<ObjectPtr> Slots; // authored, with the name of each one's layer
    std::vector<std::string> SlotLayer;
    std::vector<SlotInfo> slotinfos;

    DESCRIBE_CLASS(Live2DRTRenderer, (Engine::Component)); // in the source
};
} // namespace Game
