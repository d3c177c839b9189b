// The two actions by which the player steers a girl himself.
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "features/cafe/actions/NCafeFSMS_Base.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/control/GirlJoystick.h"
#include "features/cafe/control/NCafeGirlCamera.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCamera.h"
#include "features/cafe/view/NCafeCameraController.h"

using namespace Engine;
using namespace Game;

// Who steers the girl.
DEFINE_ENUM(StateType, int, PlayerControl, SystemControl)

namespace {
// Both actions call this: the first as she is taken over, the second when she is handed back to
// the system.
void HideRoofs() {
    for (const NCafeAreaType area : {NCafeAreaType::Cafe, NCafeAreaType::Rest, NCafeAreaType::Dorm})
        NCafeManager::Scene->SetTopsShow(area, false);
}
} // namespace

// Prepares her, and gives her the camera.
class NCafeFSMS_PlayerControl final : public NCafeFSMS_Instant {
  public:
    // Multiplies her own Speed, and Run caps the product at 1.5 metres a second: a Speed of 0.8
    // gives 1.2, while 1.2 would give 1.8 and is cut to 1.5.
    float SpeedScale = 1.5f;
    // Empty skips the whole animator step in Run, the Controling flag included. Steer holds her
    // still while a state named ControlStar plays, so with this default she walks only once the
    // greeting is over.
    std::string ControlStarAnimation = "ControlStar";
    float CameraDistance = 4;   // metres
    float CameraDownAngle = 10; // degrees by which the new camera looks further up
    StateType stateType = StateType::PlayerControl;

    DESCRIBE(NCafeFSMS_PlayerControl, (NCafeFSMS_Instant), SpeedScale, ControlStarAnimation, CameraDistance,
             CameraDownAngle, stateType)

  private:
    void Run() override {
        constexpr float MaxSpeed = 1.5f; // metres a second
        constexpr float Fade = 0.05f;
        const auto girl = As<NCafeGirl>();
        Character->LeaveFurniture();
        if (const auto agent = Agent()) {
            agent->SetEnabled(true);
            agent->SetStopped(true);
            // Drops the walk that she was on, so that an old destination can't pull her along once
            // the player steers.
            agent->ClearPath();
            agent->SetSpeed(std::min(Character->Speed * SpeedScale, MaxSpeed));
        }
        if (girl) girl->SetNavmeshWalkArea();

        if (!ControlStarAnimation.empty())
            Character->AnimatorDo([this](Animator& animator) {
                animator.Fade(ControlStarAnimation, Fade);
                animator.SetBool("Controling", true);
                animator.SetBool("bMove", false);
                animator.SetFloat("Speed", 0);
                animator.SetFloat("WalkTurn", 0);
            });
        TakeCamera();
        HideRoofs();
    }

    // Without a follower nothing is touched, and the cafe's own camera stays enabled. Otherwise
    // target and SetInit come before SetEnabled, because the follower needs its girl and its
    // starting place when it is enabled.
    void TakeCamera() const {
        const auto& controller = NCafeManager::Camera;
        const auto& follower = controller->CafeGirlCamera;
        if (!follower) return;
        if (controller->CafeCamera) controller->CafeCamera->SetEnabled(false);
        const Vec3 angles = follower->Object()->Angles();
        follower->target = Object();
        // The yaw is kept and the pitch is reduced, as a larger pitch looks further down: angles
        // of 40 in pitch and 90 in yaw start the flight at 30 and 90.
        follower->SetInit(angles.y, angles.x - CameraDownAngle, CameraDistance);
        follower->SetEnabled(true);
    }
};

// Steers her in every frame, and tells the scripts what she stands in front of.
class NCafeFSMS_PlayerControling final : public NCafeFSMS_Base {
  public:
    float CameraChangeTime = 1; // seconds of the flight back
    StateType stateType = StateType::PlayerControl;

    NCafeAreaType Area() const { return area; }

    void SetArea(NCafeAreaType value);

    void OnUpdate() override;
    void OnExit() override;

    // Area is described by a getter alone; the value itself changes through SetArea, which also
    // informs the scripts, the camera and the scene.
    DESCRIBE_CLASS(NCafeFSMS_PlayerControling, (NCafeFSMS_Base)) {
        MEMBERS(NCafeFSMS_PlayerControling, CameraChangeTime, stateType)
        d.Property("Area", &NCafeFSMS_PlayerControling::Area);
    }

  private:
    void Enter() override;
    void Steer() const;
    void LookAhead();
    void Face(const std::string& name);
    void FaceNothing();
    void Outline(std::uint32_t guid);
    NCafeAreaType AreaBelow() const;

    // Fetched anew by each Enter. It outlives OnExit if she goes on in another controlled state.
    Ref<NavigationAgent> navAgent;
    std::string curHitObjName; // what she stands in front of; empty for nothing
    // The piece whose outline is on, so that Outline can switch it off again; 0 for none.
    std::uint32_t LastOutlineItemGuid = 0;
    NCafeAreaType area = NCafeAreaType::Player; // kept from one time to the next
};

REGISTER(NCafeFSMS_PlayerControl, NCafeFSMS_PlayerControling)

void NCafeFSMS_PlayerControling::Enter() {
    stateType = StateType::PlayerControl;
    navAgent = Agent();
    // Steer and AreaBelow use the agent and the follower without a check, so the action ends here
    // if either is missing.
    if (!navAgent || !NCafeManager::Camera->CafeGirlCamera) {
        Finish();
        return;
    }
    navAgent->turns = true;
}

// When Steer returns early for an animation, the other two steps still run, so the item in front
// of her and her area stay up to date.
void NCafeFSMS_PlayerControling::OnUpdate() {
    Steer();
    LookAhead();
    SetArea(AreaBelow());
}

void NCafeFSMS_PlayerControling::Steer() const {
    if (const auto& animator = Character->Anim()) {
        const StateInfo state = animator->Current();
        if (state.Is("Girl_zhanshi") || state.Is("ControlClickGirl") || state.Is("ControlStar")) return;
    }
    const Vec2 offset = GirlJoystick::GetMoveOffset();
    // A zero offset has no direction to normalise, hence the separate case. Any other push becomes
    // length 1, so (3, 4) turns into (0.6, 0.8) and she walks equally fast however far the stick
    // is moved.
    const Vec2 joystick = offset == Vec2() ? Vec2() : offset.Normalized();
    // Turns the stick's direction by the camera, so that up on the stick leads away from it. The
    // camera's pitch tilts the result too: at 30 degrees, straight ahead becomes about (0, -0.5,
    // 0.87), and the next line lifts the height to 0.5, so that the destination doesn't sink below
    // her.
    Vec3 direction = NCafeManager::Camera->CafeGirlCamera->GetCameraDir() * Vec3(joystick.x, 0, joystick.y);
    direction.y = std::abs(direction.y);
    // The destination is at most a metre away and set anew in every frame. With the stick at rest
    // it is her own position, which keeps her where she is.
    navAgent->SetDestination(Object()->Position() + direction);
    Character->AnimatorDo([&](Animator& animator) { animator.SetFloat("Speed", joystick.Length()); });
}

void NCafeFSMS_PlayerControling::LookAhead() {
    constexpr Vec3 Height{0, 0.3f, 0};
    constexpr float Reach = 1.2f; // metres
    const Hit hit = Physics::Ray(Object()->Position() + Height, Object()->Forward(), Reach);
    const std::string name = hit ? hit.collider->Object()->Name() : "";
    // Only a change of name is acted upon, so the scripts are called once on reaching an object
    // and not in every frame in front of it.
    if (name == curHitObjName) return;
    curHitObjName = name;
    if (name.empty())
        FaceNothing();
    else
        Face(name);
}

void NCafeFSMS_PlayerControling::Outline(std::uint32_t guid) {
    // The old outline goes off before the new one comes on, so this action keeps at most one piece
    // outlined. A guid of 0 only switches off.
    if (LastOutlineItemGuid != 0) NCafeManager::Scene->ShowItemOutLine(LastOutlineItemGuid, false);
    LastOutlineItemGuid = guid;
    if (guid != 0) NCafeManager::Scene->ShowItemOutLine(guid, true);
}

void NCafeFSMS_PlayerControling::FaceNothing() {
    Outline(0);
    Game::Lua::Call("UI.Call", "UI_NCafeGirlControl", "Face2InteractiveItem", nullptr);
}

void NCafeFSMS_PlayerControling::Face(const std::string& name) {
    constexpr std::string_view Prefix = "object_";
    // LookAhead calls this on a change of name only, so standing in front of it doesn't complete
    // the task again and again.
    if (name == "EntrustTask") {
        Game::Lua::Call("CafeLogic.CompleteEntrustTask", Character);
        GirlJoystick::StopMove();
        return;
    }
    if (!name.starts_with(Prefix)) return;
    // A name such as object_20001 gives guid 20001. If the rest isn't a number or no piece has it,
    // item is null, and CanInteractive has to refuse it because item is dereferenced below.
    const auto guid = Text::Try<std::uint32_t>(std::string_view(name).substr(Prefix.size()));
    const auto item = guid ? NCafeManager::Data->GetItem(*guid) : nullptr;
    if (!NCafeManager::Utils->CanInteractive(item)) return;
    Outline(item->Guid);
    Game::Lua::Call("UI.Call", "UI_NCafeGirlControl", "Face2InteractiveItem", item);
}

// Beside the mesh, she is still where she was.
NCafeAreaType NCafeFSMS_PlayerControling::AreaBelow() const {
    constexpr float Ahead = 0.1f; // metres
    const std::uint32_t mask = navAgent->AreaAhead(Ahead);
    if (mask == 0) return NCafeManager::Scene->Area();
    return NCafeManager::Utils->GetAreaByNavmeshAgentMask(static_cast<int>(mask));
}

void NCafeFSMS_PlayerControling::SetArea(NCafeAreaType value) {
    // The exchange stores the new area and yields the old one, so the event is sent on a change
    // only. The camera and the scene are told on each call, which means in every frame.
    if (std::exchange(area, value) != value)
        GlobalEvent::DispatchLuaEvent(eEventName::OnCafeGirlControlAreaChange, {value});
    NCafeManager::Camera->MainCameraReflection(value);
    NCafeManager::Scene->SetNCafeArea(value);
}

void NCafeFSMS_PlayerControling::OnExit() {
    // Forgotten even on the early returns below, so that the next control reacts to the first
    // object again, though it be the same one.
    curHitObjName.clear();
    if (!Character || !NCafeManager::Scene) return;
    Outline(0);
    const auto girl = As<NCafeGirl>();
    if (girl && girl->IsStateControling) return; // he goes on in another state

    stateType = StateType::SystemControl;
    if (navAgent) {
        navAgent->SetStopped(true);
        navAgent->ClearPath();
    }
    HideRoofs();
    // AreaBelow needs the agent, which is why navAgent is let go only at the very end.
    if (navAgent) NCafeManager::Scene->SetNCafeArea(AreaBelow());
    if (const auto& follower = NCafeManager::Camera->CafeGirlCamera) follower->GiveBack(area, CameraChangeTime);
    Character->AnimatorDo([](Animator& animator) { animator.SetBool("Controling", false); });
    navAgent = nullptr;
}
