#pragma once
#include "engine/containers/OrderedSet.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
class Live2DInterface;

// What the clips of a timeline load and start. All of it ends with the timeline. A load that fails returns null.
class TimelinePool {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using CameraPtr = Engine::Ref<Engine::Camera>;
    using Girl = std::shared_ptr<Live2DInterface>;

    ObjectPtr LoadSpine(const std::string& name);
    Girl LoadLive2D(int girlId, int suitId);
    Engine::Ref<Engine::Texture> LoadTexture(const std::string& path);
    ObjectPtr LoadEffect(const std::string& path);

    // Gives a camera a texture to draw into. Cameras that are switched off leave theirs to others.
    Engine::Ref<Engine::RenderTexture> LoadRenderTexture(const CameraPtr& camera);
    void FreeRendererTexture(const CameraPtr& camera);

    void PlaySound(int id);
    void PlayMusic(const std::string& audioId, const ObjectPtr& owner); // a number, or the name of an event
    std::uint32_t PlayVoice(const std::string& audioId);

    void Reset();

  private:
    struct RTData {
        Engine::Ref<Engine::RenderTexture> rt;
        bool used = false;
    };

    Engine::OrderedSet<ObjectPtr> instances; // of skeletons and effects
    Engine::OrderedSet<Girl> live2ds;
    Engine::OrderedSet<CameraPtr> cameras;
    std::vector<std::uint32_t> audios;
    std::vector<RTData> lstRT;

    DESCRIBE(TimelinePool, (), LoadSpine, LoadLive2D, LoadTexture, LoadEffect, LoadRenderTexture, FreeRendererTexture,
             PlaySound, PlayMusic, PlayVoice, Reset)
};
} // namespace Game
