#pragma once
#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Object;
template <class T>
class Ref;
} // namespace Engine

// Records what each frame costs, as a binary log:
//     Profiler::Sample sample(Profiler::Area::Physics, "contacts"); // measures to the end of the block
// The log is a row of frames: number of samples (4 bytes), then for each its area (1), the length of its name (1), the
// name, and its value (8): microseconds, or bytes for memory. Numbers are little-endian.
namespace Engine::Profiler {
enum class Area { Cpu, Rendering, Memory, Physics, Gpu };

bool Available();
void SetEnabled(bool enabled);
bool Enabled();
void SetArea(Area area, bool enabled); // all are on at first
bool AreaEnabled(Area area);
void SetMemoryLimit(std::size_t bytes); // for one frame's samples; more of them are dropped
// ".raw" is added to the name. It may change while recording; "" closes the log.
void SetLogFile(const std::string& name);
void SetBinaryLog(bool enabled);

void Add(Area area, std::string_view name, std::uint64_t value); // from any thread
void EndFrame();                                                 // the frame loop's last step

struct Figure {
    Area area;
    std::string name;
    std::uint64_t value; // microseconds, or bytes for memory
};

// The samples of the last whole frame; empty while the profiler is off.
std::vector<Figure> LastFrame();

// Costs next to nothing while the profiler is off.
class Sample {
  public:
    Sample(Area where, std::string_view what) : area(where), name(what) {
        if (Enabled()) start = Clock::now();
    }

    Sample(const Sample&) = delete;

    ~Sample() {
        if (start != Clock::time_point())
            Add(area, name, std::uint64_t((Clock::now() - start) / std::chrono::microseconds(1)));
    }

  private:
    using Clock = std::chrono::steady_clock;
    Area area;
    std::string_view name;
    Clock::time_point start;
};

// The bytes of one object with its texts, lists and other payload; 0 when it is gone.
std::size_t MemoryOf(const Ref<Object>& object);
} // namespace Engine::Profiler
