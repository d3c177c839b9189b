/*
 * Drives a native library that measures the running game on Android. Start() notes the order and
 * either begins at once or has a worker load the library. Load() posts the outcome back to the
 * main thread, which then begins the order if one still stands. The calls for start, frame and
 * level do nothing until the library is ready, so callers needn't ask.
 */
#include "app/devtools/recorder/QtrayNative.h"
#include "app/devtools/recorder/RecordFolder.h"
#include "engine/device/Device.h"
#include "engine/device/Phone.h"
#include "engine/io/Log.h"
#include "engine/io/Post.h"
#include "engine/io/Worker.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include <optional>

REGISTER(Morvane::test::autotest::QtrayNativeInterface)

namespace Morvane::test::autotest {
using namespace Engine;

namespace {
// All of this belongs to the main thread.
enum class Library { Absent, Loading, Ready };
Library library = Library::Absent;

struct Order {
    int mode;
    std::string path;
};

std::optional<Order> wanted; // what to measure, from the start to the stop

bool IsReady() { return library == Library::Ready; }

// A function that the library has registered, looked up when it is first called. One that is missing is logged once.
template <class... A>
class Entry {
  public:
    explicit Entry(const char* signature) : signature(signature) {}

    void operator()(A... arguments) {
        if (!isSought) {
            // Set before the search, so that a missing function is looked for just once.
            isSought = true;
            const std::string owner = "Morvane.test.autotest.QtrayNativeAndroidInternal::INTERNAL_";
            Log::Guard("recorder's library", [&] { function = NativeLibrary::Named<void(A...)>(owner + signature); });
        }
        if (function) function(arguments...);
    }

  private:
    const char* signature;
    bool isSought = false;
    void (*function)(A...) = nullptr;
};

Entry<> onStart("OnStart()");
Entry<int> onUpdate("OnUpdate(System.Int32)");
Entry<int, const char*> onLevelWasLoaded("OnLevelWasLoaded(System.Int32,System.String)");
Entry<int> onFrameEnd("OnFrameEnd(System.Int32)");
Entry<int, const char*> startMeasuring("StartMiniPref(System.Int32,System.String)");
Entry<> stopMeasuring("StopMiniPref()");

// Runs on the worker, so the result is posted instead of being set here. A failed load goes back
// to Absent, and the next Start() tries again. If Stop() came meanwhile, the order is empty and
// nothing begins.
void Load(const std::string& config) {
    const bool isLoaded = Log::Guard("recorder's library", [&] {
        NativeLibrary("qtraynative").Entry<int(const char*)>("start_entry_block")(config.c_str());
    });
    App::Post([isLoaded] {
        library = isLoaded ? Library::Ready : Library::Absent;
        if (isLoaded && wanted) startMeasuring(wanted->mode, wanted->path.c_str());
    });
}
} // namespace

void QtrayNativeInterface::Start(const std::string& report_output_path, bool resource, bool basic, bool memory,
                                 bool wwise, bool stack) {
    // Each switch is a bool times its bit: resource and basic alone give 128 | 256 = 384, and all
    // five give 3968, the value of PERFORMANCE_CQTRAY_ALL.
    const int mode = resource * PERFORMANCE_CQTRAY_HOOK | basic * PERFORMANCE_CQTRAY_BASIC |
                     memory * PERFORMANCE_CQTRAY_MEMORY | wwise * PERFORMANCE_CQTRAY_WWISE |
                     stack * PERFORMANCE_CQTRAY_STACK;
    if (mode == 0 || Device::Facts().platform != Platform::Android) return;

    RecordFolder::Check(report_output_path);
    // While the library is loading, a further start just replaces the order, and the step that
    // Load() posts takes the latest.
    wanted = {mode, report_output_path + "/"};
    if (IsReady()) {
        Log::Info("call start()");
        startMeasuring(mode, wanted->path.c_str());
    } else if (library == Library::Absent) {
        Log::Info("start thread to init");
        library = Library::Loading;
        // One load serves later starts with other channels too, so the configuration names them
        // all. The channels of this order go to startMeasuring().
        Worker::Run([config = Text::Format("MODE={0},MONOSOPATH=/data/data/{1}/lib/,SNAPSHOT_PATH={2}",
                                           static_cast<int>(PERFORMANCE_CQTRAY_ALL), GetAppPackageName(),
                                           wanted->path)] { Load(config); });
    }
}

void QtrayNativeInterface::Stop() {
    if (wanted && IsReady()) stopMeasuring();
    wanted.reset();
}

void QtrayNativeInterface::OnStart() {
    if (IsReady()) onStart();
}

void QtrayNativeInterface::OnUpdate(int frameIndex) {
    if (!IsReady()) return;
    onUpdate(frameIndex);
    onFrameEnd(frameIndex);
}

void QtrayNativeInterface::OnLevelWasLoaded(int level) {
    if (IsReady()) onLevelWasLoaded(level, GetCurrentLevelName().c_str());
}

std::string QtrayNativeInterface::GetAppPackageName() { return Device::Facts().package; }

std::string QtrayNativeInterface::GetCurrentLevelName() {
    const auto scene = Scene::Active();
    return scene ? scene->Name() : "";
}
} // namespace Morvane::test::autotest
