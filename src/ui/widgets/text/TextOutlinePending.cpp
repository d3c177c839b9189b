/*
 * Registers TextOutline and MeshModifyTextGlow for reflection and defines their methods, which
 * pass their names to NOT_BUILT.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/widgets/text/TextOutline.h"

REGISTER(Game::TextOutline)
REGISTER(MeshModifyTextGlow)

auto Game::TextOutline::ModifyMesh(Engine::UiMesh&) -> void { NOT_BUILT("ModifyMesh"); }

auto Game::TextOutline::AddShaderChannels() -> void { NOT_BUILT("AddShaderChannels"); }

// Takes the mesh by non-const reference, as TextOutline's method does, but leaves it unchanged.
auto MeshModifyTextGlow::ModifyMesh(Engine::UiMesh&) -> void { NOT_BUILT("ModifyMesh"); }
