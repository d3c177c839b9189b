#pragma once
#include "engine/routine/Routine.h"
#include "game/combat/machinery/VehicleMagazine.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/combat/units/SchoolCharacterBase.h"

struct VehicleTemplateInfo;

DEFINE_ENUM(emVehicleType, int, Humanoid, Tank, Jeep, Fixed, Bus, Amount)

// The body of a vehicle.
class VehicleCharacter : public SchoolCharacterBase {
  public:
    void BuildCharacterMaterials() override;
    // Puts the skinned meshes on the layer of units, and lists their materials anew.
    void SetSkinnedMeshRendererLayer();

    DESCRIBE(VehicleCharacter, (SchoolCharacterBase), SetSkinnedMeshRendererLayer)
};

// A unit that a level's author places and that a girl can board. It waits, neutral, until she steps on its boarding
// point and the player presses the button; from then on she forwards her input to it. It fires its template's weapon
// skills while its model's animator is in the state "attack".
//
// That animator has the triggers "tGetOn", "tGetOff" and "tDie", the bools "bFiring" and "haveBullet", and a state
// "stand" that follows the boarding.
class VehicleBase : public SchoolBaseController {
  public:
    using Arguments = std::vector<Engine::Value>;

    // ---- Authored

    int _level = 0;                                                       // below 1, the level's monster level
    std::string vehiclePath;                                              // the model
    std::string playerAnimPath;                                           // the animator controller of the rider
    std::string ridePath = "Particle/Environment/E_scene_zhiying.prefab"; // marks the boarding point
    std::string seatSocketName = "zuowei";
    std::string getOnSeatSocketName = "riderpoint_q"; // the boarding point
    std::vector<std::string> fireSocketNames;         // the bullet spawn points, by index
    std::vector<std::string> DeathHideObjName;        // parts that are hidden when it dies
    Engine::Ref<Engine::NavigationObstacle> navMeshObstacle;
    ObjectRef cameraPos;             // the fight camera takes its pose during a ride
    float cameraMoveTime = 1;        // seconds
    bool notUpdateCameraPos = false; // the camera stops following the squad during a ride
    bool bBrothGravity = true;       // it falls until it first stands on the ground
    float AutoAttackAngle = 60;      // degrees
    float AutoAttackRadius = 8;      // metres
    Vec3 GetOnBtnOffsetPos{0, 2, 0}; // where the HUD shows its button and its bar
    Vec3 HpOffsetPos{0, 2, 0};

    // ---- State

    emVehicleType vehicleType = emVehicleType::Humanoid;
    ObjectRef seatTrans;
    ObjectRef getOffSeatTrans;                            // the boarding point
    Engine::Ref<SchoolPlayerController> playerController; // the girl at the boarding point, then the rider
    bool isOnVehicling = false; // occupied: from the request to get on until the get-off animation has played
    bool isOnVehicle = false;   // ridden: from the end of the boarding animation until the request to get off
    bool isFiring = false;      // it fired at the last chance
    bool isUpdateHp = false;    // the HUD clears it when it has redrawn the bar

    // Levels switch vehicles off and on, and they must still be able to fight afterwards.
    VehicleBase() { isDestroyDamageComInDisable = false; }

    // Returns the template's row; null, with a logged error, if there is none.
    const std::shared_ptr<VehicleTemplateInfo>& vehicleBaseInfo();
    int Level() const;
    // Makes the vehicle a unit and loads its model, once.
    void Init();

    // ---- Riding. Both return false if they were refused.

    bool GetOnVehicle();
    bool GetOffVehicle();
    // Ends the ride whatever stands in the way, also while she is boarding.
    void PutRiderOff();
    // Returns true if nothing stands between the seat and the boarding point.
    virtual bool CheckCanGetOffPoint() const;

    // ---- The rider's input

    virtual void SetMoveDirection(Vec3 dir);
    // Returns false unless the vehicle is ridden.
    virtual bool SetAttackStart(Vec3 dir);
    virtual void SetAttackEnd(Vec3 dir);

    // Handles a skill button; the arguments are skill id, level and screen direction.
    virtual void NotifyApplyUseVehicleSkill(const Arguments& arguments) {}

    // An animation event.
    virtual void NotifyAnimatorCastSkill(const std::string& skillId) {}

    // ---- Ammunition

    bool HaveBullet() const { return magazine.Count() > 0; }

    float AmmoPre() const { return magazine.Share(); }

    int currAmmo() const { return magazine.Count(); }

    virtual bool CheckNormalAttackCanFire() const;
    void AmmoReduce();
    void ResetCurrAmmo();

    // Tells whether the fire button is released, which lets the magazine recover.
    void SetReduceAmmo(bool canReduce) { magazine.SetResting(canReduce); }

    // ---- As a unit

    void OnTakeDamage(OnTakeDamageInfo& info) override;
    void OnDeath(const OnTakeDamageInfo& info) override;

    bool Frozen() override { return false; }

    bool Paralysis() override { return false; }

    bool Stun() override { return false; }

    bool Chaos() override { return false; }

    void Enabled() override;
    void Started() override;
    void Frame() override;
    void Disabled() override;

    void ContactBegan(Engine::Collider& other) override { OnBoardingPointEnter(other); }

    void ContactLasts(Engine::Collider& other) override { OnBoardingPointStay(other); }

    void ContactEnded(Engine::Collider& other) override { OnBoardingPointExit(other); }

  protected:
    // Finds the bones of the model.
    virtual void InitSocket();
    // Aims at the target, which may be null, or else along `dir`.
    virtual void StartAttackUpdateTarget(const ObjectRef& target, Vec3 dir);

    // The magazine has just been emptied.
    virtual void AmmoOver() {}

    virtual void OnShotFired() {}

    // Turns the aim, and a standing body, to the target or along `dir`. Returns false if that gives no direction.
    bool AimAt(const ObjectRef& target, Vec3 dir);
    bool IsInState(std::string_view state) const;
    void SetAnimatorTrigger(std::string_view name) const;
    ObjectRef FindBone(std::string_view name) const;

    static constexpr float MinInputSquared = 0.0001f; // shorter input counts as none

    int defoutTemplateID = 0; // for a TemplateId below 1
    bool isInited = false;
    Engine::Ref<Engine::Animator> animator;
    Rotation moveRotateToDirection;   // where the body turns to
    Rotation attackRotateToDirection; // where the weapon turns to

  private:
    void NotifyGameStart(const Arguments&) { Init(); }

    void NotifyGameEnd(const Arguments&) { isGameEnd = true; }

    void BindEvents(bool bind);
    void LoadModel();
    void InitBoardingPoint();
    void OnBoardingPointEnter(const Engine::Ref<Engine::Collider>& other);
    void OnBoardingPointStay(const Engine::Ref<Engine::Collider>& other);
    void OnBoardingPointExit(const Engine::Ref<Engine::Collider>& other);
    void SetRiderDown();
    void EndRide();
    void MoveCamera(bool toVehicle) const;
    void Gravity();
    void CastAll(const std::vector<int>& skills);
    void SetAnimatorBool(std::string_view name, bool value) const;
    Engine::Routine WaitForBoarding();
    Engine::Routine WaitForLeaving();
    Engine::Routine FireLoop();

    std::shared_ptr<VehicleTemplateInfo> _vehicleBaseInfo;
    VehicleMagazine magazine;
    Vec3 cameraPoint; // the authored local position of cameraPos
    float PassiveSkillElapesTime = 0;
    bool isGameEnd = false;

    DESCRIBE_CLASS(VehicleBase, (SchoolBaseController)) {
        MEMBERS(VehicleBase, _level, vehiclePath, playerAnimPath, ridePath, seatSocketName, getOnSeatSocketName,
                fireSocketNames, DeathHideObjName, navMeshObstacle, cameraPos, cameraMoveTime, notUpdateCameraPos,
                bBrothGravity, AutoAttackAngle, AutoAttackRadius, GetOnBtnOffsetPos, HpOffsetPos)
        MEMBERS(VehicleBase, vehicleType, playerController, isOnVehicling, isOnVehicle, isFiring, isUpdateHp,
                GetOnVehicle, GetOffVehicle, SetMoveDirection, SetAttackStart, SetAttackEnd, NotifyAnimatorCastSkill,
                HaveBullet, CheckNormalAttackCanFire, AmmoReduce, ResetCurrAmmo, SetReduceAmmo)
        d.Property("vehicleBaseInfo", &VehicleBase::vehicleBaseInfo);
        d.Property("Level", &VehicleBase::Level);
        d.Property("AmmoPre", &VehicleBase::AmmoPre);
        d.Property("currAmmo", &VehicleBase::currAmmo);
    }
};
