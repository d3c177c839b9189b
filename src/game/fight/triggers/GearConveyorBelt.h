#pragma once
#include "engine/scene/Component.h"
#include <optional>
#include <vector>

class SchoolBaseController;
class SchoolPlayerController;

namespace Engine {
class Material;
class MeshRenderer;
} // namespace Engine

namespace Game {
class TeamFighting;

// A belt moves everything at one speed; a hair dryer pushes harder the deeper a passenger is inside it.
DEFINE_ENUM(EConveyorType, int, ECT_Horizontal, ECT_HairDryer)

// Marks an object that a conveyor has carried.
class GearConveyorBeltFlag : public Engine::Component {
  public:
    Engine::Ref<SchoolBaseController> controller; // null if the object is no unit

    bool IsDead() const;
    void Created() override;

    DESCRIBE(GearConveyorBeltFlag, (Engine::Component), controller, IsDead)
};

// A box-shaped trigger volume that carries whatever is in it along its forward direction, through walls, too.
class GearConveyorBelt : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    EConveyorType conveyorType = EConveyorType::ECT_Horizontal;
    float speed = 1;       // metres a second; a hair dryer only takes its sign
    float minSpeed = 1;    // of a hair dryer, at the box's front face
    float maxSpeed = 1;    // and at its back face
    bool bPostExit = true; // girls and monsters are told when they leave

    std::string sharderParameter = "speed"; // the materials' scroll speed, without its leading "_"
    std::vector<Engine::Ref<Engine::MeshRenderer>> meshRenderer;
    std::vector<ObjectRef> meshRendererObjects; // the renderers below these show the belt as well

    // Returns the hair dryer's speed at the object's position.
    float CalcSpeed(const ObjectRef& target) const;
    void SetShaderParameterValue(float value);
    bool IsExistPassenger(const ObjectRef& object) const;
    // Stops carrying the object.
    void PreLeaveConveyor(const ObjectRef& object);

    void Started() override;
    void Frame() override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

  protected:
    virtual void PostEnter(Engine::Collider& other);
    virtual void PostExit(Engine::Collider& other);

  private:
    void InitMeshMaterals();
    void Require(const Engine::Ref<SchoolPlayerController>& girl);
    // Tells the girls of the squad who are not on the belt to hold their places.
    void KeepFormation(const std::shared_ptr<TeamFighting>& team) const;

    std::vector<Engine::Ref<Engine::Material>> meshMaterals;
    std::optional<float> shownValue;                           // of the materials' scroll speed
    std::vector<Engine::Ref<GearConveyorBeltFlag>> passengers; // in order of arrival
    std::vector<Engine::Ref<SchoolPlayerController>> girls;    // those among them

    DESCRIBE(GearConveyorBelt, (Engine::Component), conveyorType, speed, minSpeed, maxSpeed, bPostExit,
             sharderParameter, meshRenderer, meshRendererObjects, CalcSpeed, SetShaderParameterValue, IsExistPassenger,
             PreLeaveConveyor)
};
} // namespace Game
