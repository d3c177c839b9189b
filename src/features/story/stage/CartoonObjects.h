#pragma once
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "features/story/script/Command.h"
#include <cstdint>

namespace Game::Cartoon {
// On the template of 3-D models: tells their holders from those of particles.
class CartoonModel : public Engine::Component {
    DESCRIBE(CartoonModel, (Engine::Component))
};

// Gets, places and gives back what a comic shows. Positions are rates: from -1 to 1 across a screen of 1280 by 720,
// with 0 in its middle and y upwards. Null objects and missing components are passed over.
class CartoonObjects {
  public:
    using Vec2 = Engine::Vec2;

    // Loading (CartoonObjectsLoading.cpp). Without a comic screen, all return null. An ending may be left out of a
    // path.
    static ObjectPtr LoadImage(std::string path);
    static ObjectPtr LoadTexture(std::string path); // an empty path gives no picture
    static ObjectPtr LoadText();
    static ObjectPtr LoadGameObject();
    static ObjectPtr LoadTitle();
    static ObjectPtr LoadMessage();
    static ObjectPtr LoadMessageText();
    static ObjectPtr LoadBlackboard();
    static ObjectPtr LoadWhiteboard();
    static ObjectPtr LoadBlackboardText();
    static ObjectPtr LoadMenu();
    static ObjectPtr LoadParticle(std::string path);
    static ObjectPtr LoadModel(std::string path);
    static ObjectPtr LoadLive2D(int girlId, int suitId);
    static ObjectPtr LoadSameNewLive2D(int girlId, int suitId); // a further copy of her
    static ObjectPtr LoadMultGirl(int girlId, int suitId);

    // Hides a girl or panel, and gives anything else back to its pool.
    static void Delete(const ObjectPtr& object);
    // Gives back the particles and models of this comic.
    static void Clear();

    // A sound id above 0, or an event's name.
    static void LoadMusic(const std::string& music);
    static std::uint32_t LoadSound(int soundId); // nothing while the player skips

    // Placing (CartoonObjects.cpp)
    static Vec2 RateToScreenPos(float x, float y);  // in canvas units
    static Vec2 RateToScreenPos2(float x, float y); // in pixels
    static Vec2 ScreenPosToRate(Vec2 pixel);
    // Correct a place or scale for screens of 4:3.
    static Vec2 ConvertPosition(const ObjectPtr& object, float x, float y);
    static float ConvertScale(const ObjectPtr& object, float scale);
    // Returns the factor by which particles are smaller on wide screens.
    static float CartoonPaticalScale();

    static void SetPosition(const ObjectPtr& object, float x, float y, float z);
    static void SetLocalPosition(const ObjectPtr& object, float x, float y);
    static void SetScale(const ObjectPtr& object, float scale);
    static void SetScaleX(const ObjectPtr& object, float factor);
    static void SetRotation(const ObjectPtr& object, float degrees);
    static void SetSize(const ObjectPtr& object, Vec2 size);
    static void SetFullscreenWithFixedScale(const ObjectPtr& object);
    static void SetFullscreenWithFixedScaleH(const ObjectPtr& object);
    // Shows only a part of an image. The edges are shares of it.
    static void SetRect(const ObjectPtr& object, float L, float R, float T, float B);
    static void SetRectEnd(const ObjectPtr& object);
    static void SetLayer(const ObjectPtr& object, const std::string& name);
    static void SetOrder(const ObjectPtr& object, int order);
    static void SetColor(const ObjectPtr& object, Engine::Color color);
    // The particles and meshes below it get this share of the alpha that they had before their first fade.
    static void SetFade(const ObjectPtr& object, float alpha);
    static void SetText(const ObjectPtr& object, const std::string& text);
    static void SetTxtAlign(const ObjectPtr& object, const std::string& alignment);
    static void SetTxtOutline(const ObjectPtr& object, bool isOn, Engine::Color color);
    static void SetUICameraBloom(bool show);

    // The dialogue (CartoonDialogue.cpp)
    static void SetTitle(const std::string& title);
    static void SetSpeaker(const std::string& speaker);
    static std::string GetName(const std::string& speaker);
    static std::string GetMsg(const std::string& key);
    static std::string PlayerName(std::string_view otherwise); // its marks are quoted
    static void ShowChoice(const std::string& text, const std::string& targetSection);
    static void HideChoice();
    static void SetHistory(const std::string& key, const std::string& girlId, const std::string& voice);
    static void SetSkipBtnShow(bool show);
};
} // namespace Game::Cartoon
