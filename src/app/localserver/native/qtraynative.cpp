// Stands in for the recorder's native library: libqtraynative.so, which the game loads on Android. Its report is the
// file "qtraynative.log" with a line for each call. Frames that switch on basic or memory figures tell the memory.
#include <cstdio>
#include <string>
#include <unistd.h>

extern "C" void AddNativeEntry(const char* name, void* function); // the game's

namespace {
constexpr int BasicAndMemory = 256 | 512;

std::FILE* report = nullptr;
int mode = 0;

void OnStart() {}

void OnUpdate(int frame) {}

void OnLevelWasLoaded(int level, const char* name) {
    if (report) std::fprintf(report, "level %d %s\n", level, name);
}

long ResidentPages() {
    long all = 0;
    long resident = 0;
    if (std::FILE* const file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%ld %ld", &all, &resident) != 2) resident = 0;
        std::fclose(file);
    }
    return resident;
}

void OnFrameEnd(int frame) {
    if (report && mode & BasicAndMemory) std::fprintf(report, "frame %d %ld KB\n", frame, ResidentPages() * 4);
}

void Stop() {
    if (report) std::fclose(report);
    report = nullptr;
}

void Start(int wanted, const char* folder) {
    Stop();
    mode = wanted;
    report = std::fopen((std::string(folder) + "qtraynative.log").c_str(), "w");
    if (report) std::fprintf(report, "start %d\n", mode);
}

void Add(const std::string& name, auto* function) {
    const std::string owner = "Morvane.test.autotest.QtrayNativeAndroidInternal::INTERNAL_";
    AddNativeEntry((owner + name).c_str(), reinterpret_cast<void*>(function));
}
} // namespace

extern "C" int start_entry_block(const char* config) {
    Add("OnStart()", &OnStart);
    Add("OnUpdate(System.Int32)", &OnUpdate);
    Add("OnLevelWasLoaded(System.Int32,System.String)", &OnLevelWasLoaded);
    Add("OnFrameEnd(System.Int32)", &OnFrameEnd);
    Add("StartMiniPref(System.Int32,System.String)", &Start);
    Add("StopMiniPref()", &Stop);
    return 0;
}
