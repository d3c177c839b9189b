/*
 * Registers SchoolChain2 and defines its methods so that each one only passes its own name to
 * NOT_BUILT.
 */
#include "combat/units/SchoolChain2.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolChain2)

auto SchoolChain2::Created() -> void { NOT_BUILT("Created"); }

auto SchoolChain2::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolChain2::ObjCount() const -> int {
    NOT_BUILT("ObjCount");
    // The int result needs a value here, and empty braces give 0.
    return {};
}

auto SchoolChain2::Clear() -> void { NOT_BUILT("Clear"); }

auto SchoolChain2::Init() -> void { NOT_BUILT("Init"); }

auto SchoolChain2::CallBackLine() -> void { NOT_BUILT("CallBackLine"); }

auto SchoolChain2::PlacePieces(float) -> void { NOT_BUILT("PlacePieces"); }
