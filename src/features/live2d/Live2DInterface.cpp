#include "features/live2d/Live2DInterface.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Live2DInterface)

namespace Game {
int Live2DInterface::girl() const { return NOT_BUILT("returns the model's girl"); }

int Live2DInterface::suit() const { return NOT_BUILT("returns the model's outfit"); }

Engine::Vec3 Live2DInterface::offsetCamera() const { return NOT_BUILT("returns the model's offset"); }

void Live2DInterface::SetOffsetCamera(Engine::Vec3) { NOT_BUILT("moves the model"); }

void Live2DInterface::SetOpacity(float) { NOT_BUILT("fades the model"); }

void Live2DInterface::PlayAction(const std::string&, bool) { NOT_BUILT("plays one of the model's actions"); }

void Live2DInterface::ClearNext() { NOT_BUILT("queues the stand motion"); }

void Live2DInterface::SetIdelType(bool, const std::string&) { NOT_BUILT("restarts the idle loop"); }
} // namespace Game
