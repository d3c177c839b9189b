#pragma once
#include "engine/containers/OrderedSet.h"
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// Lists the assets that a comic's script refers to. It knows only the commands that name one.
class AssetCartoon {
  public:
    struct CartoonAssets {
        std::vector<std::string> assets; // paths
        std::vector<std::string> audios; // sound events
    };

    // Returns nothing for a missing file.
    static CartoonAssets RunAnalysisAsset(const std::string& file);

  private:
    void CheckAsset(const std::vector<std::string>& tokens);
    void GetL2d(std::string_view token, std::string_view parameter);
    void AddSound(int id);

    Engine::OrderedSet<std::string> AssetRecord;
    Engine::OrderedSet<std::string> SoundAsset;
};
} // namespace Game
