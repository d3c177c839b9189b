#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/Component.h"
#include "features/live2d/Live2DInterface.h"

namespace Engine {
class Canvas;
class Material;
class RawImage;
class UiRect;
} // namespace Engine

namespace Game {
class ScrollTexture;

// A character card whose art is alive. Its prefab has the backgrounds and the place of the girl. Both are drawn into
// her slot, whose texture a raw image of the screen shows. Live2DMgr::ShowCard makes cards.
class Live2DCardViewer : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using CardPtr = Engine::Ref<Live2DCardViewer>;
    using ImagePtr = Engine::Ref<Engine::RawImage>;

    // Those that are shown, by name.
    static inline SimpleDictionary<std::string, CardPtr> allCards;

    static void AddCard(const std::string& name, const CardPtr& card) { allCards.Add(name, card); }

    static CardPtr GetCard(const std::string& name);

    static void RemoveCard(const std::string& name) { allCards.Remove(name); }

    static void ClearAll() { allCards.Clear(); }

    // Returns the picture of a card, which is made when it isn't shown; null when that fails.
    static Engine::Ref<Engine::Texture> GetTexture(const std::string& name);
    static Engine::Ref<Engine::Material> GetBlendOffMaterial();

    // Authored
    int GirlId = 8;
    int SuitId = 17;
    float Scale = 9.5f; // of the girl
    int Layer = 5;      // her sorting order
    float Scale4_3 = 1; // times that, on a 4:3 screen
    Engine::Ref<Engine::UiRect> Live2DPosition;
    std::vector<Engine::Ref<Engine::UiRect>> bgList;
    bool isDev = false; // it stands in a scene for developers and stays there

    std::string Name;
    ImagePtr Texture, Texture2; // of the screen
    Live2DInterface::Ptr live2D;

    void Init();
    void UpdateImage();
    void Hide(); // gives it back; the girl stays as she is
    float GetScale() const;
    void BgAdapter(); // after the screen has been turned
    bool bRolling() const;
    void SetRolling(bool value);

    void Created() override;
    void Enabled() override;
    void LateFrame() override;

  private:
    void UpdateParams();
    void PlaceGirl(float factor);

    Engine::Ref<Engine::Canvas> canvas;  // of the root that holds it
    std::vector<Engine::Vec3> orgScales; // of the backgrounds
    Engine::Vec2 orgL2dPos;
    Engine::Ref<ScrollTexture> scrollTexture;

    DESCRIBE_CLASS(Live2DCardViewer, (Engine::Component)) {
        MEMBERS(Live2DCardViewer, allCards, AddCard, GetCard, RemoveCard, ClearAll, GetTexture, GetBlendOffMaterial,
                GirlId, SuitId, Scale, Layer, Scale4_3, Live2DPosition, bgList, isDev, Name, Texture, Texture2, Init,
                UpdateImage, Hide, GetScale, BgAdapter, SetRolling)
        d.Member("live2D", &Live2DCardViewer::live2D, Engine::NotSaved);
        d.Property("bRolling", &Live2DCardViewer::bRolling, &Live2DCardViewer::SetRolling);
    }
};
} // namespace Game
