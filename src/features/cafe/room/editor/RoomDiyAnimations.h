#pragma once
#include "engine/math/Plane.h"
#include "engine/render/Camera.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"

namespace Game {
class DiyObjData;

// The list of stored furniture: it slides in and out, and shows the piece that is dragged out of it.
class UI_RoomDiyObjsAnimation : public Engine::Component {
  public:
    using Id = std::uint32_t;
    using Done = Engine::Callback<void()>;
    DEFINE_NESTED_ENUM(ObjDragStatus, int, None, Selecting, Draging, Puting)

    static Engine::Ref<UI_RoomDiyObjsAnimation> Instance;

    void Init(const Engine::Ref<Engine::Camera>& camera, const Engine::Callback<void(int)>& onSelected);
    void SetSelectedObjId(Id objId);

    const Engine::Ref<Engine::Camera>& GetUICamera() const { return uiCamera; }

    Id GetCurrentSelectedObjId() const { return CurrentObjId; }

    std::shared_ptr<DiyObjData> GetSelectedObjData() const; // or null

    // The picture of the dragged piece.
    void OnBeginDragObj();
    void SetDragObjPosition(Engine::Vec2 position);
    void SetDragObjSprite(const Engine::Ref<Engine::Sprite>& sprite);
    void OnEndDragObj();

    // Puts the selected piece where a ray meets a grid. Returns false if it meets none.
    bool OnPutObj(const Engine::Ray& ray);

    bool IsOpened() const { return _isOpened; }

    // The speed is in units a second, so the time follows from the way that is left.
    void PlayOpenAnimation(float speed, float distance, const Done& onComplete) { Slide(true, speed, onComplete); }

    void PlayCloseAnimation(float speed, float distance, const Done& onComplete) { Slide(false, speed, onComplete); }

    void Created() override;
    void Destroyed() override;

  private:
    void Slide(bool opens, float speed, const Done& onComplete);

    Engine::Tween slide;
    Engine::Ref<Engine::UiRect> regionRect; // the list
    Engine::Ref<Engine::UiRect> dragRect;   // the picture
    float fReginWidth = 0;
    bool _isOpened = false;
    Engine::Ref<Engine::Camera> uiCamera;
    Id CurrentObjId = 0;
    Engine::Callback<void(int)> pOnObjSelected;

    DESCRIBE(UI_RoomDiyObjsAnimation, (Engine::Component), Instance, Init, SetSelectedObjId, GetUICamera,
             GetCurrentSelectedObjId, IsOpened, PlayOpenAnimation, PlayCloseAnimation)
};

// Slides an element of the user interface up or down. It fades out on the way down, and in on the way up.
class UI_RoomDiyAnimation : public Engine::Component {
  public:
    void DoAnimation(const Engine::Ref<Engine::UiRect>& obj, float startY, float endY, float time,
                     const Engine::Callback<void()>& onEnd);

    DESCRIBE(UI_RoomDiyAnimation, (Engine::Component), DoAnimation)

  private:
    Engine::Tween sequence;
};

// Moves scene objects at a constant speed.
class RoomDiyAnimation {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Call = Engine::Callback<void()>;

    static Engine::Tween DoMoveBySpeed(const ObjectPtr& object, Engine::Vec3 start, Engine::Vec3 end, float speed,
                                       const Call& onComplete, const Call& onUpdate);
    // The same, but ends the last move that this has started.
    static Engine::Tween DoUniqueMoveBySpeed(const ObjectPtr& object, Engine::Vec3 start, Engine::Vec3 end, float speed,
                                             const Call& onComplete, const Call& onUpdate);
    static void OnDestroy();

    DESCRIBE(RoomDiyAnimation, (), DoMoveBySpeed, DoUniqueMoveBySpeed)

  private:
    static inline Engine::Tween UniqueMoveTween;
};

// Drives an object round and round along a loop of points: it turns to the next one, and then goes there.
class DiyRunningAnimation : public Engine::Component {
  public:
    Engine::Ref<Engine::SceneObject> car;
    bool moveX = false, moveY = false, moveZ = false; // the axes that follow the points
    float delay = 0;                                  // seconds before it begins
    float moveSpeed = 1;                              // metres a second
    int startPos = 0;                                 // the first point
    float rotateSpeed = 90;                           // degrees a second
    std::vector<Engine::Ref<Engine::SceneObject>> points;

    void Created() override { currentPos = startPos - 1; }

    void Frame() override;
    void GotoNext();

    DESCRIBE(DiyRunningAnimation, (Engine::Component), car, moveX, moveY, moveZ, delay, moveSpeed, startPos,
             rotateSpeed, points)

  private:
    int currentPos = 0; // where the present stretch begins
    Engine::Vec3 startMovePos, endMovePos;
    Engine::Rotation startRotate, endRotate;
    float currentMoveTime = 0, maxMoveTime = 0;
    float currentRotateTime = 0, maxRotateTime = 0;
};

// Marks the room's effect that the camera hides when it is in the way.
class DiyParticle : public Engine::Component {
  public:
    static inline Engine::Ref<DiyParticle> Instance;

    void Created() override { Instance = this; }

    void Destroyed() override {
        if (Instance == this) Instance = nullptr;
    }

    DESCRIBE(DiyParticle, (Engine::Component), Instance)
};
} // namespace Game
