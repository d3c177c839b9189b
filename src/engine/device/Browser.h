#pragma once
#include <string>

namespace Engine {
void OpenInBrowser(const std::string& address); // of the desktop; raises where there is none
}
