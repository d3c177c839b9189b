#pragma once
#include "engine/sound/Banks.h"
#include <string>

// Where the sound banks lie, packed and unpacked. Both paths are below the data folder.
class BundleWwise {
  public:
    static std::string GetTwoLayerPlatformFolder() {
        return "AutoAudio/" + std::string(Engine::Sound::PlatformName) + "/";
    }

    // The bundle that carries the record of the sound files.
    static std::string GetRecordPathBundleName() { return "wwisedata/recordpath_json_bytes.u"; }
};
