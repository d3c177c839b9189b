#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Type.h" // for arguments of any type
#include "features/cafe/frame/NCafeController.h"
#include "features/cafe/view/NCafeHUD.h"
#include <vector>

namespace Game {
struct NCafeHUDTemplate;

// Hangs widgets over actors: bubbles, icons and progress bars, by their type in NCafe/NCafeHUDs.txt. An actor shows one
// type at a time, and a less important one never replaces it.
class NCafeHUDController : public NCafeController {
  public:
    using Guid = std::uint32_t;
    using Arguments = std::vector<Engine::Value>;

    // Kinds of widgets, with their importance. Each has a prefab, which scripts register.
    DEFINE_NESTED_ENUM(ResType, int, Other, Text = 1, Name = 1, Icon = 1, Vigor = 1, EventIcon = 11, GirlEvent = 12,
                       Train = 13, TaskText = 14)

    static constexpr std::string_view Prifix = "ncafeTalk."; // of the texts' keys
    static constexpr std::string_view TextType = "Text";

    void OnEnter() override;
    void OnLeave() override;

    void AddHUDType(const std::string& type, const Engine::Ref<Engine::SceneObject>& obj);

    // All return null if nothing is attached.
    template <class Widget>
    Engine::Ref<Widget> Attach(Guid guid, const std::string& type, const Arguments& args) {
        return Attach(guid, type, args, Engine::TypeOf<Widget>()).template As<Widget>();
    }

    Engine::Ref<NCafeHUDBase> AttachIcon(Guid guid, const std::string& type);
    Engine::Ref<NCafeHUDBase> AttachEventIcon(Guid guid, const std::string& type);
    Engine::Ref<NCafeHUDBase> AttachGirlEvent(Guid guid, const std::string& type);
    Engine::Ref<NCafeHUDBase> AttachVigor(Guid guid, const std::string& type);
    Engine::Ref<NCafeHUDBase> AttachText(Guid guid, const std::string& type, const Arguments& args);
    Engine::Ref<NCafeHUDBase> AttachProgress(Guid guid, const std::string& type);
    void Deattach(Guid guid, const std::string& type);

    void OnCharacterRemoved(Guid guid);
    void OnCharacterVisibleChanged(Guid guid);
    void SetGlobalShow(bool show);

    bool GetIsObjShowHud(Guid guid) const;
    bool HasHudType(Guid guid, const std::string& type) const;
    bool CanShow(Guid guid) const; // a visitor sees only the boss's widgets, and those of his own girls

    DESCRIBE_CLASS(NCafeHUDController, (NCafeController)); // in the source

  private:
    using Widget = Engine::Ref<NCafeHUDBase>;

    struct ItemInfo {
        std::string type;
        Widget widget;
    };

    Widget Attach(Guid guid, const std::string& type, const Arguments& args, const Engine::Type& widgetClass);
    static int PriorityOf(const NCafeHUDTemplate& row);
    static std::string ContentOf(const NCafeHUDTemplate& row, const Arguments& args);
    bool IsOutranked(Guid guid, const std::string& type, const NCafeHUDTemplate& row) const;
    static void Release(const Widget& widget, const std::string& resType);
    void UpdateShown(Guid guid) const;

    bool bGlobalShow = true;
    Engine::OrderedMap<Guid, std::vector<ItemInfo>> huds;
    Engine::OrderedMap<Guid, std::string> guidResType; // the type that each shows
};
} // namespace Game
