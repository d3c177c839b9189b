/*
 * Registers three aim-effect classes and defines their methods, along with the mesh and
 * child-object helpers in AimEffTools, so that each call goes to NOT_BUILT. The string passed
 * holds the method name without its class, so "Init" is the same text for SectorAimEff, LineAimEff
 * and RangeAimEff. The effect classes do not call the helpers here.
 */
#include "combat/weapons/AimIndicators.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"

// AimEffTools has no REGISTER line, unlike the three effect classes.
REGISTER(SectorAimEff)
REGISTER(LineAimEff)
REGISTER(RangeAimEff)

auto AimEffTools::CreatSectorMesh(float, float, float, int) -> Engine::Ref<Engine::Mesh> {
    NOT_BUILT("CreatSectorMesh");
    return {};
}

auto AimEffTools::RefreshSectorVectors(float, float, float, int, std::vector<Engine::Vec3>&) -> void {
    // With a void result, the vector is the way for points to reach the caller; it keeps whatever
    // it held on entry.
    NOT_BUILT("RefreshSectorVectors");
}

auto AimEffTools::CreatLineMesh() -> Engine::Ref<Engine::Mesh> {
    NOT_BUILT("CreatLineMesh");
    return {};
}

auto AimEffTools::AddChild(const Engine::Ref<Engine::SceneObject>&, std::basic_string_view<char>,
                           const Engine::Ref<Engine::Material>&, const Engine::Ref<Engine::Mesh>&)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("AddChild");
    // Yields a default-constructed Ref, and this body attaches nothing to the parent passed in.
    return {};
}

auto AimEffTools::CreatChild(const Engine::Ref<Engine::SceneObject>&, std::basic_string_view<char>)
    -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("CreatChild");
    return {};
}

auto SectorAimEff::Init() -> void { NOT_BUILT("Init"); }

auto SectorAimEff::Update() -> void { NOT_BUILT("Update"); }

auto SectorAimEff::SetShowColor(bool) -> void { NOT_BUILT("SetShowColor"); }

auto SectorAimEff::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto SectorAimEff::RefreshMeshes() -> void { NOT_BUILT("RefreshMeshes"); }

auto SectorAimEff::RefreshSectorMt() -> void { NOT_BUILT("RefreshSectorMt"); }

auto SectorAimEff::RefreshOutLine() -> void { NOT_BUILT("RefreshOutLine"); }

auto SectorAimEff::FanVertices() const -> std::vector<Engine::Vec3> {
    NOT_BUILT("FanVertices");
    // The vector is empty, so a loop over it runs zero times, while front() or indexing would be
    // undefined behaviour.
    return {};
}

auto LineAimEff::Init() -> void { NOT_BUILT("Init"); }

auto LineAimEff::Update() -> void { NOT_BUILT("Update"); }

auto LineAimEff::SetShowColor(bool) -> void { NOT_BUILT("SetShowColor"); }

auto LineAimEff::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto LineAimEff::Refresh() -> void { NOT_BUILT("Refresh"); }

auto LineAimEff::AutoSetArmScale() -> void { NOT_BUILT("AutoSetArmScale"); }

auto RangeAimEff::Init() -> void { NOT_BUILT("Init"); }

auto RangeAimEff::Update() -> void { NOT_BUILT("Update"); }

auto RangeAimEff::SetShowColor(bool) -> void { NOT_BUILT("SetShowColor"); }

auto RangeAimEff::SetTargetShowColor(bool) -> void { NOT_BUILT("SetTargetShowColor"); }

auto RangeAimEff::Destroyed() -> void { NOT_BUILT("Destroyed"); }
