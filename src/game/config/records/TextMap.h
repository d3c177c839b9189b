#pragma once
#include "engine/containers/OrderedMap.h"
#include <string>
#include <vector>

// A cell such as "{Buff:{3,5};Name:x}".
using TextMap = Engine::OrderedMap<std::string, std::vector<std::string>>;
