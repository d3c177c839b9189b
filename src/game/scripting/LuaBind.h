#pragma once
#include "core/Logger.h"
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Engine {
class Sprite;
class Texture;
} // namespace Engine

namespace Game {
DEFINE_ENUM(LuaVarType, int, None, Image, RawImage, Button, Text, Item, Template)

// Names the widgets of a screen for its script. A method on a widget that isn't there is logged and does nothing.
class LuaBind : public Engine::Component {
  public:
    struct RefItem {
        LuaVarType type = LuaVarType::None; // for people; widgets are found by their class
        std::string name;
        Engine::Ref<Engine::SceneObject> target;
        DESCRIBE(RefItem, (), type, name, target)
    };

    std::vector<RefItem> items;
    Engine::OrderedMap<std::string, RefItem> dicRefItems; // of one name, the last

    template <class T>
    Engine::Ref<T> GetItemComponent(const std::string& name) const {
        const auto target = Target(name);
        Engine::Ref<T> found = target ? target->template Get<T>() : nullptr;
        if (target && !found)
            Logger::Error("can not get component {0}, name:{1}", Engine::TypeOf<T>().FullName(), name);
        return found;
    }

    void OnClick(const std::string& name, const Engine::Callback<void()>& action);
    void OnClearAndClick(const std::string& name, const Engine::Callback<void()>& action); // instead of earlier ones
    void SetSprite(const std::string& name, const std::string& path);
    void SetSprite(const std::string& name, const Engine::Ref<Engine::Sprite>& sprite);
    void SetRawImage(const std::string& name, const std::string& path);
    void SetRawImage(const std::string& name, const Engine::Ref<Engine::Texture>& texture);
    void SetText(const std::string& name, const std::string& text);
    void SetTextByKey(const std::string& name, const std::string& key); // in the player's language

    void Created() override;

    DESCRIBE_CLASS(LuaBind, (Engine::Component)) {
        using Text = const std::string&;
        MEMBERS(LuaBind, items, OnClick, OnClearAndClick, SetText, SetTextByKey)
        d.Member("dicRefItems", &LuaBind::dicRefItems, Engine::NotSaved);
        d.Member("SetSprite", Engine::Overload<void(Text, Text)>(&LuaBind::SetSprite));
        d.Member("SetSprite", Engine::Overload<void(Text, const Engine::Ref<Engine::Sprite>&)>(&LuaBind::SetSprite));
        d.Member("SetRawImage", Engine::Overload<void(Text, Text)>(&LuaBind::SetRawImage));
        d.Member("SetRawImage",
                 Engine::Overload<void(Text, const Engine::Ref<Engine::Texture>&)>(&LuaBind::SetRawImage));
    }

  private:
    Engine::Ref<Engine::SceneObject> Target(const std::string& name) const;
};

// Only its presence means something.
class LuaItemBind : public Engine::Component {
    DESCRIBE_CLASS(LuaItemBind, (Engine::Component)) {}
};

// Tells the scripts of clicks on an object of the world that has a collider.
class LuaColliderTrigger : public Engine::Component {
  public:
    std::string EventName;
    void OnMouseUpAsButton();
    DESCRIBE(LuaColliderTrigger, (Engine::Component), EventName, OnMouseUpAsButton)
};
} // namespace Game
