/*
 * Holds coroutines of BundleWwise that pass their name to NOT_BUILT and end without awaiting
 * anything.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "startup/voice/BundleWwise.h"

auto BundleWwise::EnumDownloadAndPersistenceWwiseByBundle(BundleWwise::UnpackOptions) -> Engine::Routine {
    NOT_BUILT("EnumDownloadAndPersistenceWwiseByBundle");
    co_return;
}

auto BundleWwise::EnumUnpackFailInfoTip() -> Engine::Routine {
    NOT_BUILT("EnumUnpackFailInfoTip");
    co_return;
}

// The three strings come by value so that the coroutine keeps its own copies. They share one type,
// so a wrong order would compile. The callback isn't called.
auto BundleWwise::EnumGetRecordJsonNameFromManifest(std::string, std::string, std::string,
                                                    Engine::Callback<void(std::string)>) -> Engine::Routine {
    NOT_BUILT("EnumGetRecordJsonNameFromManifest");
    co_return;
}

auto BundleWwise::EnumUpdateManifestAssetBundles(std::string, std::string, std::string) -> Engine::Routine {
    NOT_BUILT("EnumUpdateManifestAssetBundles");
    co_return;
}
