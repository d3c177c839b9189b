#pragma once
#include "engine/math/Curve.h"
#include "game/fight/cutscenes/ZvEvent.h"

namespace Engine {
class Material;
class Renderer;
} // namespace Engine

// Puts a girl into the scene, made of these parts. She stays there.
class ZvCreatePlayObject : public ZvEvent {
  public:
    int girlId = 1;
    std::string headPath = "Character/Player/girl01_dress01/player_head_mesh.prefab";
    std::string bodyPath = "Character/Player/girl01_dress01/girl01_dress01.prefab";
    std::string hairPath = "Character/Player/girl01_dress01/girl01_hair01.prefab";
    std::string weaponPath1 = "Character/Weapon/wp_sdq_001/wp_sdq_001_prefab.prefab";
    std::string weaponPath2;
    std::string animPath;
    std::string animHair;
    bool addAnimatorEventHander = false;
    bool isIgnoreDynamicBone = true;
    ObjectPtr parentRoot;
    Engine::Vec3 localPosition;
    Engine::Vec3 localRotate; // angles
    Engine::Vec3 localScale = Engine::Vec3::One;

    void OnFire() override;

    DESCRIBE(ZvCreatePlayObject, (ZvEvent), girlId, headPath, bodyPath, hairPath, weaponPath1, weaponPath2, animPath,
             animHair, addAnimatorEventHander, isIgnoreDynamicBone, parentRoot, localPosition, localRotate, localScale)
};

// Lets the timeline's later events act on an object that only the running game has: one of CG_ObjectMap, or of the
// scene.
class ZvAffectedObject : public ZvEvent {
  public:
    std::string ident;
    bool hideGuide = false; // only kept

    ZvAffectedObject() : ZvEvent(Reverts::AtFinish) {}

    void OnFire() override;

  private:
    void Revert() override;

    ObjectPtr rawAffectedObject;

    DESCRIBE(ZvAffectedObject, (ZvEvent), ident, hideGuide)
};

// Shows or hides objects.
class ZvShowing : public ZvEvent {
  protected:
    using ZvEvent::ZvEvent;

    void Show(const ObjectPtr& object, bool show);
    void Revert() override;

  private:
    std::vector<std::pair<ObjectPtr, bool>> before;

    DESCRIBE(ZvShowing, (ZvEvent))
};

class ZvActiveObject : public ZvShowing {
  public:
    ObjectPtr target; // else the affected object
    bool active = true;
    bool useParentNode = false; // the parent instead

    void OnFire() override;

    DESCRIBE(ZvActiveObject, (ZvShowing), target, active, useParentNode)
};

// Objects by name or path, which are found when the event fires.
class ZvActiveObjectByPath : public ZvShowing {
  public:
    std::vector<bool> actives;
    std::vector<std::string> objectPaths;
    bool isReset = true;

    ZvActiveObjectByPath() : ZvShowing(Reverts::AtEnd) {}

    void OnFire() override;

  private:
    ObjectPtr Find(const std::string& path) const;
    void Revert() override;

    DESCRIBE(ZvActiveObjectByPath, (ZvShowing), actives, objectPaths, isReset)
};

class ZvActiveObjectByTag : public ZvShowing {
  public:
    std::vector<ObjectPtr> targets; // where there is no tag
    bool active = true;
    bool useParentNode = false; // only kept
    std::string targetsTagName;
    bool isReset = true;

    ZvActiveObjectByTag() : ZvShowing(Reverts::AtEnd) {}

    void OnFire() override;

  private:
    void Revert() override;

    DESCRIBE(ZvActiveObjectByTag, (ZvShowing), targets, active, useParentNode, targetsTagName, isReset)
};

// Moves an object onto another one, which it then follows.
class ZvFollowToObjectEvent : public ZvEvent {
  public:
    ObjectPtr destObject;
    ObjectPtr sourObject;       // else the affected object
    bool useParentNode = false; // moves the parent instead
    bool reset = false;
    float speed = 10;     // shares of the way in a second
    float followTime = 1; // only kept

    ZvFollowToObjectEvent() : ZvEvent(Reverts::AtFinish) {}

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    void Revert() override;

    ObjectPtr mover;
    Engine::Vec3 rawPosition;
    Engine::Rotation rawRotation;

    DESCRIBE(ZvFollowToObjectEvent, (ZvEvent), destObject, sourObject, useParentNode, reset, speed, followTime)
};

// Turns the affected object towards another one.
class ZvLookAtObject : public ZvEvent {
  public:
    ObjectPtr faceObject;
    bool onlyYaw = true;

    void OnFire() override;

    DESCRIBE(ZvLookAtObject, (ZvEvent), faceObject, onlyYaw)
};

class ZvScaleEvent : public ZvEvent {
  public:
    float scale = 1;
    float time = 0; // seconds
    ObjectPtr targetTransform;

    void OnFire() override;

    DESCRIBE(ZvScaleEvent, (ZvEvent), scale, time, targetTransform)
};

// Scales an object over the seconds since the event fired.
class ZvScaleObject : public ZvEvent {
  public:
    ObjectPtr scaleObject; // else the affected object
    Engine::Curve scaleCurve{{{0, 1}}};

    void OnFire() override;
    void OnProcess(float sinceFire) override;

    DESCRIBE(ZvScaleObject, (ZvEvent), scaleObject, scaleCurve)
};

// Only removes its object; the rest of the fields is kept for the authored scenes.
class ZvSpawnObject : public ZvEvent {
  public:
    ObjectPtr parent;
    ObjectPtr spawnPoint;
    ObjectPtr destPoint;
    std::string sId;
    int objectId = -1;
    int objectLevel = 1;
    std::string groupId = "ZvSpawnObject";
    bool autoDestroy = true;
    ObjectPtr self;

    void OnFire() override { SetPending(); }

  private:
    void Revert() override;

    DESCRIBE(ZvSpawnObject, (ZvEvent), parent, spawnPoint, destPoint, sId, objectId, objectLevel, groupId, autoDestroy,
             self)
};

// Places an effect.
class ZvSpawnPrefabEvent : public ZvEvent {
  public:
    DEFINE_NESTED_ENUM(EAssetType, int, EAT_SkeletalMesh, EAT_Prefab, EAT_Character, EAT_MAX)

    std::string assetPath;
    ObjectPtr spawnTransform;
    bool asChildren = false; // else it becomes the affected object, beside the place
    EAssetType assetType = EAssetType::EAT_Prefab;
    std::string name;
    ObjectPtr self; // the one that was placed last

    void OnFire() override;
    void OnEnd() override;

    DESCRIBE(ZvSpawnPrefabEvent, (ZvEvent), assetPath, spawnTransform, asChildren, assetType, name, self)
};

// Calls a method of the target's components, which they must describe.
class ZvObjectSendMessage : public ZvEvent {
  public:
    DEFINE_NESTED_ENUM(ParamType, int, Float, Int, String)

    std::string FuncName;
    ParamType eParamType{};
    float floatParam = 0;
    int intParam = 0;
    std::string stringParam;
    ObjectPtr target; // else the affected object

    void OnFire() override;

    DESCRIBE(ZvObjectSendMessage, (ZvEvent), FuncName, eParamType, floatParam, intParam, stringParam, target)
};

// Changes a float of a shared material, on every renderer that has it.
class ZvMaterialParam : public ZvEvent {
  public:
    Engine::Ref<Engine::Renderer> mesh;
    Engine::Curve startCurve{{{0, 10}}}; // over the share of `fullTime`
    std::string matname;                 // of the value
    float fullTime = 3.5f;               // seconds
    bool bReset = true;

    ZvMaterialParam() : ZvEvent(Reverts::AtBoth) {}

    void OnFire() override;
    void OnProcess(float sinceFire) override;

  private:
    void Revert() override;

    Engine::Ref<Engine::Material> mat;
    float matValue = 0;

    DESCRIBE(ZvMaterialParam, (ZvEvent), mesh, startCurve, matname, fullTime, bReset)
};
