#pragma once
#include "features/live2d/views/GyroscopeControl.h"

namespace Game {
class Live2DCardViewer;

// Tilts the layers of a card with the device, as l2dGyroscope.txt says.
class Live2DCardGyroscope : public GyroscopeControl {
  public:
    // Something that moves: its way for each degree, and where it rests.
    struct Group {
        ObjectPtr obj;
        float scale = 0;
        Engine::Vec3 initOffset;
        DESCRIBE(Group, (), obj, scale, initOffset)
    };

    void Init(const std::string& name, const Engine::Ref<Live2DCardViewer>& viewer);
    void AddGroup(const std::string& path, float value); // an empty path is the girl

    void ClearGroup() { groups.clear(); }

    void DoLayerMove(Engine::Vec3 offset) override;

    void FindLive2DInvoke() override {}

    void FindLive2DCancel() override {}

  private:
    std::vector<Group> groups;
    Engine::Ref<Live2DCardViewer> cardViewer;

    DESCRIBE(Live2DCardGyroscope, (GyroscopeControl), Init, AddGroup, ClearGroup)
};
} // namespace Game
