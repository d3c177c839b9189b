/*
 * Gathers samples as packed bytes in one shared recorder and turns them over at the end of a
 * frame. Add appends to the current frame; EndFrame adds its own figures, makes these bytes the
 * last frame and writes them to the log if one is open; LastFrame decodes them again. The
 * recorder's fields are guarded by its lock, while `enabled` and `areas` are atomic, so Add can
 * turn a sample away without locking. MemoryOf stands apart: it walks an object's type description
 * and sums up sizes.
 */
#include "engine/io/Profiler.h"
#include "engine/Asset.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/text/TypedValue.h"
#include <algorithm>
#include <atomic>
#include <mutex>
#include <unistd.h>

namespace Engine::Profiler {
namespace {
using Clock = std::chrono::steady_clock;

std::atomic<bool> enabled = false;
std::atomic<unsigned> areas = ~0u; // a bit for each

struct Recorder {
    std::mutex lock;
    std::size_t memoryLimit = std::size_t(64) << 20;
    std::string name; // of the log, without its ending
    bool binaryLog = false;
    File::Stream log;
    std::string samples; // of this frame, as the log has them
    std::string lastFrame;
    std::uint32_t count = 0;
    Clock::time_point frameStart = Clock::now();

    // Opens or closes the log as the switches say. The caller holds the lock.
    void Update() {
        // Depends on three switches, so the functions that change one of them call this
        // afterwards.
        const bool wanted = enabled && binaryLog && !name.empty();
        if (wanted && !log) log = File::Stream(name + ".raw", File::Mode::Create);
        if (!wanted && log) log.Close();
    }
};

// Never destroyed: threads may add samples to the very end.
Recorder& Shared() {
    static Recorder& recorder = *new Recorder;
    return recorder;
}

template <class Number>
void AppendNumber(std::string& bytes, Number number) {
    // Puts the lowest byte first whatever the machine's own order. A four-byte 258 becomes 2, 1,
    // 0, 0.
    for (std::size_t i = 0; i < sizeof number; ++i) bytes += char(number >> (8 * i));
}

std::uint64_t ResidentMemory() {
    const std::string pages = File::ReadText("/proc/self/statm"); // all pages, then those in memory
    // The second number counts pages: 250 pages of 4096 bytes are 1,024,000 bytes.
    return std::strtoull(pages.c_str() + pages.find(' ') + 1, nullptr, 10) * std::uint64_t(sysconf(_SC_PAGESIZE));
}
} // namespace

bool Available() { return true; }

bool Enabled() { return enabled; }

bool AreaEnabled(Area area) { return areas >> int(area) & 1; }

void SetArea(Area area, bool on) {
    if (on)
        areas |= 1u << int(area);
    else
        areas &= ~(1u << int(area));
}

void SetEnabled(bool on) {
    std::lock_guard guard(Shared().lock);
    enabled = on;
    // Starts afresh, so that the first frame doesn't include the time or the samples from before
    // the switch.
    Shared().frameStart = Clock::now();
    Shared().samples.clear();
    Shared().count = 0;
    Shared().lastFrame.clear();
    Shared().Update();
}

void SetMemoryLimit(std::size_t bytes) {
    std::lock_guard guard(Shared().lock);
    Shared().memoryLimit = bytes;
}

void SetLogFile(const std::string& name) {
    std::lock_guard guard(Shared().lock);
    if (name == Shared().name) return;
    Shared().name = name;
    // Update opens a log only if none is open, so the one under the old name has to close first.
    if (Shared().log) Shared().log.Close();
    Shared().Update();
}

void SetBinaryLog(bool on) {
    std::lock_guard guard(Shared().lock);
    Shared().binaryLog = on;
    Shared().Update();
}

void Add(Area area, std::string_view name, std::uint64_t value) {
    if (!enabled || !AreaEnabled(area)) return;
    // The log keeps the length of a name in one byte.
    name = name.substr(0, 255);
    Recorder& recorder = Shared();
    std::lock_guard guard(recorder.lock);
    // Beside its name a sample takes 10 bytes: area 1, length 1, value 8. So "frame" needs 15. A
    // sample is dropped whole, and `count` keeps matching the bytes.
    if (recorder.samples.size() + name.size() + 10 > recorder.memoryLimit) return;
    recorder.samples.append({char(area), char(name.size())}).append(name);
    AppendNumber(recorder.samples, value);
    ++recorder.count;
}

void EndFrame() {
    if (!enabled) return;
    Recorder& recorder = Shared();
    const auto now = Clock::now();
    // Add takes the lock itself, and the mutex can't be locked twice by one thread, so both calls
    // come before the guard.
    Add(Area::Cpu, "frame", std::uint64_t((now - recorder.frameStart) / std::chrono::microseconds(1)));
    if (AreaEnabled(Area::Memory)) Add(Area::Memory, "resident", ResidentMemory());

    std::lock_guard guard(recorder.lock);
    recorder.frameStart = now;
    std::string count;
    AppendNumber(count, std::exchange(recorder.count, 0));
    // Swapping lets the two buffers trade places, so their memory is used again instead of
    // allocated for the next frame.
    recorder.lastFrame.swap(recorder.samples);
    recorder.samples.clear();
    if (!recorder.log) return;
    // A full disk ends the log, not the game.
    if (!Log::Guard("profiler log", [&] { recorder.log.Write(count + recorder.lastFrame); }))
        recorder.binaryLog = false;
}

std::vector<Figure> LastFrame() {
    std::lock_guard guard(Shared().lock);
    std::vector<Figure> figures;
    for (std::string_view rest = Shared().lastFrame; !rest.empty();) {
        // A plain char may be negative: a length of 200 would be read as -56.
        const auto length = static_cast<unsigned char>(rest[1]);
        Figure& figure = figures.emplace_back(Figure{Area(rest[0]), std::string(rest.substr(2, length)), 0});
        // The highest byte is stored last, so reading goes backwards and shifts the earlier ones
        // up.
        for (int i = 7; i >= 0; --i)
            figure.value = figure.value << 8 | static_cast<unsigned char>(rest[2u + length + std::size_t(i)]);
        rest.remove_prefix(2u + length + 8);
    }
    return figures;
}

// What a value holds beside itself. Things in shared pointers don't count: others hold them, too.
static std::size_t HeldBy(const Type& type, const void* value) {
    void* at = const_cast<void*>(value);
    std::size_t sum = 0;
    if (type.kind == Kind::Text) {
        const std::size_t length = static_cast<const std::string*>(value)->size();
        // A short text lies inside the string object, whose size is counted already. With strings
        // of 32 bytes, 15 characters add nothing and 16 add 17, with the closing zero.
        return length < sizeof(std::string) / 2 ? 0 : length + 1;
    }
    // The fields lie within the record, so only what they hold elsewhere is added, not their own
    // size.
    if (type.kind == Kind::Record)
        for (const Field* field : type.AllFields())
            if (!field->shared) sum += HeldBy(field->type(), field->At(type.As(at, *field->owner)));
    if (type.list) {
        const Type& element = type.list->element();
        const std::size_t size = type.list->size(value);
        // Elements of a fixed list are part of the owner's size. Otherwise ten elements of 4 bytes
        // add 40.
        if (type.kind == Kind::List && !type.list->fixed) sum += size * element.size;
        if (element.trivial) return sum;
        for (std::size_t i = 0; i < size; ++i) sum += HeldBy(element, type.list->at(at, i));
    }
    if (type.map)
        ForEachEntry(*type.map, value, [&](const void* key, const void* entry) {
            const Type &keys = type.map->key(), &values = type.map->value();
            // Counts keys and values with what they hold, but not what the map spends on keeping
            // them in order or finding them.
            sum += keys.size + values.size + HeldBy(keys, key) + HeldBy(values, entry);
        });
    return sum;
}

std::size_t MemoryOf(const Ref<Object>& object) {
    if (!object) return 0;
    const Type& type = object->DynamicType();
    const auto asset = object.As<Asset>();
    // The object's own size, what its fields hold elsewhere, and for an asset the payload that it
    // reports itself.
    return type.size + HeldBy(type, type.fromObject(object.Get())) + (asset ? asset->PayloadSize() : 0);
}
} // namespace Engine::Profiler
