#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <memory>
#include <string>
#include <unordered_map>

namespace Game {
// What the UI test has done on one screen.
class AutoTestUIInfo {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    void SetRoot(const ObjectPtr& root);
    // Draws one of the widgets that were touched least. Returns null when all have had their share.
    ObjectPtr Get() const;
    // Counts a touch.
    void Check(const ObjectPtr& element);
    int GetCheckCount(const std::string& path) const;

    bool IsComplete() const { return rootObj && !Get(); }

    static std::string GetPath(const ObjectPtr& object);

    ObjectPtr rootObj;
    std::string uiName;

  private:
    std::unordered_map<std::string, int> checkList; // touches by scene path

    DESCRIBE(AutoTestUIInfo, (), rootObj, uiName, SetRoot, Get, Check, GetCheckCount, IsComplete, GetPath)
};

// Touches the buttons, pictures and toggles of a screen until each has had its share, fifteen times faster than a
// person.
//
//     Game.AutoTestUI.Ins:SetCall(function(screen) … end) -- it is done
//     Game.AutoTestUI.Ins:OnEnterScene(60, function() … end)
//     Game.AutoTestUI.Ins:Begin(UI.GetWindowGameObject('UI_Shop'))
class AutoTestUI : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static constexpr int MaxCheckCount = 15;

    // Returns the component, which is made when missing; null in a package without tools.
    static Engine::Ref<AutoTestUI> Ins();

    // Forgets what was touched.
    void Init(int mapId);
    // A routine that begins after this time, in seconds of real time from now, calls `pSwitchScene` and does nothing.
    void OnEnterScene(float maxTime, const Engine::Callback<void()>& pSwitchScene);
    void SetCall(const Engine::Callback<void(const std::string&)>& pClose);
    void Begin(const ObjectPtr& root);
    void Stop();

    std::shared_ptr<AutoTestUIInfo> GetUIInfo(const std::string& name);

    bool IsComplete(const std::string& name) { return GetUIInfo(name)->IsComplete(); }

    // Returns false for what must not be touched.
    static bool CheckPath(std::string_view path);

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    Engine::Routine Act(std::shared_ptr<AutoTestUIInfo> info);

    std::string lastPath;
    int mapId = 0;
    Engine::OrderedMap<std::string, std::shared_ptr<AutoTestUIInfo>> infos; // by the root's name
    float checkSceneTime = 0;
    Engine::Callback<void()> pSwitchScene;
    Engine::Callback<void(const std::string&)> pCloseUI;

    DESCRIBE_CLASS(AutoTestUI, (Engine::Component)) {
        MEMBERS(AutoTestUI, Init, OnEnterScene, SetCall, Begin, Stop, GetUIInfo, IsComplete, CheckPath)
        d.Property("Ins", &AutoTestUI::Ins);
        d.Constant("MaxCheckCount", MaxCheckCount);
    }
};
} // namespace Game
