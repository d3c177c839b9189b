#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/SchoolTriggerECGrass.h"

auto Online::SchoolTriggerECGrass::ChangePlayerRender(SchoolPlayerController&, bool) -> void {
    NOT_BUILT("ChangePlayerRender");
}
