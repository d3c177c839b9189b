#pragma once
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"
#include "features/live2d/effects/UIRenderTextureStyle.h"
#include <memory>

namespace Game {
// Pictures of written texts. The script screen "UI_RenderTexture" lays a text out, this component on it takes a picture
// two frames later, and a file keeps that for all later requests.
class UIRenderTexture : public Engine::Component {
  public:
    using Style = std::shared_ptr<UIRenderTextureStyle>;
    using Got = Engine::Callback<void(Engine::Ref<Engine::Texture>)>;

    static inline Engine::Ref<UIRenderTexture> Ins;

    // Calls back with the picture of a text: at once when there is a file, else once it is taken. While another picture
    // is being taken, it only logs a warning.
    static void LoadRenderTexture(const Style& style, const Got& pGet);
    static std::string GetPath(const Style& style);
    static std::string GetRootPath();
    static std::string GetNowPath(); // of the last request
    static void DeleteAllLive2DTextTexture();

    Engine::Ref<Engine::Camera> camera; // authored
    Engine::Ref<Engine::RenderTexture> renderTexture;

    void SaveToFile(const Engine::Ref<Engine::RenderTexture>& source, const std::string& path) const;

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Destroyed() override;

  private:
    void Capture();

    static inline std::string nowTexpath;

    Style style;
    Got pOk;
    int sizeX = 0, sizeY = 0; // in pixels
    int nReady = -1;          // frames until the picture is taken; -1 for none

    DESCRIBE(UIRenderTexture, (Engine::Component), Ins, camera, renderTexture, LoadRenderTexture, GetPath, GetRootPath,
             GetNowPath, DeleteAllLive2DTextTexture, SaveToFile)
};
} // namespace Game
