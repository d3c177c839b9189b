/*
 * Gives the comic's commands one way to read and change an object, be it a girl or a UI element.
 * The constructor decides which it is, and the other methods branch on that, with the girl going
 * first.
 */
#include "features/story/stage/StageObject.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/stage/CartoonObjects.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game::Cartoon {
StageObject::StageObject(const ObjectPtr& target) : object(target) {
    if (!object) return;
    // The lock gives null once her interface has gone; the object is then treated as a UI element.
    if (const auto model = object->Get<Live2DModel>()) girl = model->Interface.lock();
    if (girl) return;
    rect = object->Get<UiRect>();
    graphic = object->Get<Graphic>();
}

Vec3 StageObject::Place() const {
    if (girl) return girl->offsetCamera();
    return rect ? rect->AnchoredPosition3D() : Vec3();
}

void StageObject::SetPlace(Vec3 place) const {
    if (girl)
        girl->SetOffsetCamera(place);
    else if (rect)
        rect->SetAnchoredPosition(place.XY());
}

// Gives the rate in the unit that Place uses, so that the two can be added.
Vec3 StageObject::Way(float x, float y) const {
    if (girl) return {x, y, 0};
    const Vec2 way = CartoonObjects::RateToScreenPos(x, y);
    return {way.x, way.y, 0};
}

float StageObject::Height(float y, const std::string& screen) const {
    if (!girl || y != 0) return y;
    // The table's offset is divided by half the screen's height to make it a rate: on a height of
    // 720, an offset of 90 gives 90 / 360 = 0.25.
    const float halfHeight = Utils::CartoonStandardScreen().y / 2;
    return Live2DConfig::GetUIPos(girl->girl(), girl->suit(), screen)->offset.y / halfHeight;
}

float StageObject::Scale() const {
    if (girl) return girl->scale();
    // SetScale writes the same value to all axes, so x stands for them.
    return object ? object->LocalScale().x : 1;
}

void StageObject::SetScale(float scale) const {
    if (girl)
        girl->SetScale(scale);
    else if (object)
        object->SetLocalScale(Vec3::One * scale);
}

Engine::Color StageObject::Color() const {
    if (girl) return girl->color();
    return graphic ? graphic->Color() : Engine::Color::White;
}

void StageObject::SetColor(Engine::Color color) const {
    if (girl)
        girl->SetColor(color);
    else if (graphic)
        graphic->SetColor(color);
}

float StageObject::Alpha() const { return girl ? girl->opacity() : Color().a; }

void StageObject::SetAlpha(float alpha) const {
    if (girl)
        girl->SetOpacity(alpha);
    else if (graphic)
        graphic->SetColor(graphic->Color().WithAlpha(alpha));
}
} // namespace Game::Cartoon
