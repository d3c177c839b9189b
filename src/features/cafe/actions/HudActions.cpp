// What actors show above their heads.
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "features/cafe/actions/NCafeFSMS_Base.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/pets/NCafePet.h"
#include "features/cafe/pets/NCafePetInfo.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/view/NCafeHUDController.h"
#include "game/config/records/Cafe.h"

using namespace Engine;
using namespace Game;

namespace {
// Runs a step after a delay, or at once without one. Once the scene has ended, it no longer comes.
void InCafeAfter(float delay, const Ref<NCafeAiChar>& actor, const Callback<void()>& step) {
    // Without a delay the step runs here, before the caller goes on.
    if (delay <= 0) {
        step();
        return;
    }
    // The step is copied into the timer, since the reference may be gone when it fires. The scene
    // is tested then, not now, because it can end during the delay.
    Timer::Add(delay, {actor, [step] {
                           if (NCafeManager::InScene) step();
                       }});
}

// Shows a widget of that type, and takes it off again after `seconds`, if they are above 0.
void ShowFor(float seconds, const Ref<NCafeAiChar>& actor, const std::string& type,
             const Callback<void(std::uint32_t)>& attach) {
    attach(actor->Guid);
    // At 0 or less nothing here takes the widget off. The guid and the type are copied, since the
    // removal comes after this call has returned.
    if (seconds > 0)
        InCafeAfter(seconds, actor, [guid = actor->Guid, type] { NCafeManager::Hud->Deattach(guid, type); });
}
} // namespace

// The base of those that show a widget for a while.
class NCafeFSMS_AddHUD : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> Type;  // a row of NCafe/NCafeHUDs.txt
    Bindable<float> Time2Remove; // seconds; without them it stays
    // Seconds before the widget appears. Time2Remove counts from that moment: a delay of 2 and a
    // time of 3 show it from second 2 to second 5.
    Bindable<float> DelayTime = 0.0f;

    DESCRIBE(NCafeFSMS_AddHUD, (NCafeFSMS_Instant), Type, Time2Remove, DelayTime)

  protected:
    virtual void Attach(std::uint32_t guid, const std::string& type) = 0;

  private:
    void Run() final {
        if (!NCafeManager::InScene) return;
        // With a delay, this runs after the action has finished, so Type and Time2Remove are read
        // then and not on entry. The lambda uses the action, which is why the callback below is
        // made with `this`.
        const auto show = [this] {
            ShowFor(Time2Remove.Get(), Character, Type.Get(), [this](std::uint32_t guid) { Attach(guid, Type.Get()); });
        };
        InCafeAfter(DelayTime.Get(), Character, {this, show});
    }
};

class NCafeFSMS_AddHUDIcon final : public NCafeFSMS_AddHUD {
    void Attach(std::uint32_t guid, const std::string& type) override { NCafeManager::Hud->AttachIcon(guid, type); }

    DESCRIBE_CLASS(NCafeFSMS_AddHUDIcon, (NCafeFSMS_AddHUD)) {}
};

class NCafeFSMS_AddHUDText final : public NCafeFSMS_AddHUD {
    void Attach(std::uint32_t guid, const std::string& type) override { NCafeManager::Hud->AttachText(guid, type, {}); }

    DESCRIBE_CLASS(NCafeFSMS_AddHUDText, (NCafeFSMS_AddHUD)) {}
};

class NCafeFSMS_AddHUDVigor final : public NCafeFSMS_AddHUD {
    void Attach(std::uint32_t guid, const std::string& type) override { NCafeManager::Hud->AttachVigor(guid, type); }

    DESCRIBE_CLASS(NCafeFSMS_AddHUDVigor, (NCafeFSMS_AddHUD)) {}
};

// Lets the scripts say what a pet shows. Its state lasts until an event ends it.
class NCafeFSMS_ShowPetHUDText final : public NCafeFSMS_Base {
  public:
    Bindable<std::string> HUDState;

    DESCRIBE(NCafeFSMS_ShowPetHUDText, (NCafeFSMS_Base), HUDState)

  private:
    void Enter() override {
        const auto pet = As<NCafePet_New>();
        // Here the action ends itself, as there is nothing to show. Past this point nothing calls
        // Finish.
        if (!pet || !pet->Info || !NCafeManager::InScene) {
            Finish();
            return;
        }

        std::vector<int> girls;
        for (const auto& girl : NCafeManager::Ai->GetAICharacters(pet->RealArea(), NCafeAIType::CafeGirl))
            girls.push_back(girl->Id);
        // Holds the pet and not the action, so an answer may come after the state has ended. The
        // scripts give the content, how long it shows and the delay before it: 3 and 1 mean that
        // it appears after 1 second and goes 3 seconds later.
        const auto show = [pet = Character](const std::string& content, float seconds, float delay) {
            InCafeAfter(delay, pet, {pet, [=] { Show(pet, content, seconds); }});
        };
        const Callback<void(std::string, float, float)> answer(Character, show);
        Game::Lua::Call("NCafePetLogic.GetPetHudText", HUDState.Get(), static_cast<int>(pet->Info->tmpId),
                        static_cast<int>(pet->Area()), girls, answer);
        pet->HUDState = HUDState.Get();
    }

    static void Show(const Ref<NCafeAiChar>& pet, const std::string& content, float seconds) {
        const auto row = NCafeManager::Settings->HUDItem(content);
        // Content without a row in the settings is shown as an icon.
        const bool isText = row && row->ResType == NCafeHUDController::TextType;
        ShowFor(seconds, pet, content, [&](std::uint32_t guid) {
            if (isText)
                NCafeManager::Hud->AttachText(guid, content, {});
            else
                NCafeManager::Hud->AttachIcon(guid, content);
        });
    }
};

// Shows how far a girl's training has got.
class NCafeFSMS_AddHUDTrain final : public NCafeFSMS_Instant {
  public:
    Bindable<bool> StartEffect;

    DESCRIBE(NCafeFSMS_AddHUDTrain, (NCafeFSMS_Instant), StartEffect)

  private:
    void Run() override {
        const std::string type = "GirlTrain";
        const auto& hud = NCafeManager::Hud;
        // A bar that is already there is kept, so entering the state again neither adds a second
        // one nor repeats the effect.
        if (!NCafeManager::InScene || hud->HasHudType(Character->Guid, type)) return;
        const auto bar = hud->Attach<NCafeHUDProgress>(Character->Guid, type, {});
        if (bar && StartEffect.Get()) bar->ShowEffect();
    }
};

// Shows what a customer wants.
class NCafeFSMS_GuestOrderHUD final : public NCafeFSMS_Instant {
  public:
    Bindable<float> Time; // seconds

    DESCRIBE(NCafeFSMS_GuestOrderHUD, (NCafeFSMS_Instant), Time)

  private:
    void Run() override {
        // The customer's id picks the template. Without a scene or a row nothing is shown, and the
        // action finishes.
        const auto row = NCafeManager::InScene
                             ? NCafeManager::Settings->GuestTemplate(static_cast<std::uint32_t>(Character->Id))
                             : nullptr;
        if (!row) return;
        // Prefer is both the icon to attach and the type by which ShowFor removes it. The lambda
        // can hold `row` by reference, as ShowFor calls it before it returns.
        ShowFor(Time.Get(), Character, row->Prefer,
                [&](std::uint32_t guid) { NCafeManager::Hud->AttachIcon(guid, row->Prefer); });
    }
};

REGISTER(NCafeFSMS_AddHUD, NCafeFSMS_AddHUDIcon, NCafeFSMS_AddHUDText, NCafeFSMS_AddHUDVigor, NCafeFSMS_ShowPetHUDText,
         NCafeFSMS_AddHUDTrain, NCafeFSMS_GuestOrderHUD)
