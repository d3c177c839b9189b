#pragma once
#include "engine/scene/Component.h"
#include <string>

class AnimatorEventHandler;
class EvadeController;
class RoleCanYing;
class SchoolAICharacter;
class SchoolAIController;
class SchoolBaseController;
class SchoolCharacterBase;
class SchoolPlayerCharacter;
class SchoolPlayerController;
class SchoolWeaponBase;
class VehicleMech;

namespace Game {
class AnimatedFigure;
}

// Receives the message events of one AnimatorEventHandler. Most go on to the method of their name on the nearest
// component of the right class, at the model or above it; without such a component they do nothing. The source file
// lists them by class.
class AnimatorMsgRegister {
  public:
    explicit AnimatorMsgRegister(AnimatorEventHandler& eHandler);

    // Forgets the components that it has found.
    void Clear() { targets = {}; }

    DESCRIBE_CLASS(AnimatorMsgRegister, ());

  private:
    template <class T>
    struct Nearest {
        Engine::Ref<T> component;
    };

    struct Targets : Nearest<SchoolWeaponBase>,
                     Nearest<SchoolCharacterBase>,
                     Nearest<SchoolBaseController>,
                     Nearest<SchoolPlayerCharacter>,
                     Nearest<SchoolPlayerController>,
                     Nearest<EvadeController>,
                     Nearest<SchoolAICharacter>,
                     Nearest<SchoolAIController>,
                     Nearest<VehicleMech>,
                     Nearest<RoleCanYing>,
                     Nearest<Game::AnimatedFigure> {};

    // Returns null without such a component. It is searched for once, and again after it has died.
    template <class T>
    Engine::Ref<T> Find();

    // Calls `method` on the nearest Target.
    template <auto method, class Target, class... A>
    void PassOn(A... arguments);

    // Returns the PassOn of a method.
    template <auto method, class Target, class... A>
    static constexpr auto PassesOn(void (Target::*)(A...)) {
        return &AnimatorMsgRegister::PassOn<method, Target, A...>;
    }

    void Event_NotifyHideLightingBySkillID(const std::string& skillID);
    void Event_NotifyChangeLightingWidthBySkillID(const std::string& sParam);
    void Event_NotifeActiveChildNode(bool bShow);
    void Event_MonsterEmissiveBlink(const std::string& param);
    void ReportBadNumbers(std::string_view message, std::string_view argument) const;

    void Ignore() {}

    Engine::Ref<AnimatorEventHandler> eventHandler;
    Targets targets;
};
