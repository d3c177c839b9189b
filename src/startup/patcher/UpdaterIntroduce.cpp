/*
 * Decides whether a package may update: its info must exist, have enableUpdate set and name one of
 * three languages.
 */
#include "startup/patcher/UpdaterIntroduce.h"
#include "startup/PackageInfo.h"

namespace Game::Update {
bool UpdaterIntroduce::IsOpen(const std::shared_ptr<PackageInfo>& info) {
    if (!info || !info->enableUpdate) return false;
    return info->langType == LangType::zh_CN || info->langType == LangType::en_US || info->langType == LangType::ko_KR;
}

// IsOpen accepts null, so this is false while no Instance is set.
bool UpdaterIntroduce::IsEnable() { return IsOpen(PackageInfo::Instance); }
} // namespace Game::Update
