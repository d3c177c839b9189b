/*
 * Gathers facts about the Linux machine on first use and keeps them in one shared object that the
 * command line and Set change by field name. It also keeps the app's clipboard text and opens web
 * addresses, which a listener may take before xdg-open is started.
 */
#include "engine/device/Device.h"
#include "engine/Error.h"
#include "engine/device/Settable.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/io/Worker.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <cstring>
#include <spawn.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Engine {
REGISTER(Device, DeviceFacts, Platform, NetworkKind, ScreenOrientation)

static DeviceFacts ThisMachine() {
    DeviceFacts facts;
    std::string machine;
    Log::Guard("device id", [&] {
        if (File::Exists("/etc/machine-id")) machine = File::ReadText("/etc/machine-id");
    });
    utsname system{};
    if (uname(&system) == 0) {
        facts.model = system.machine;
        facts.system = std::string(system.sysname) + " " + system.release;
        // Without a machine id the host's name serves, so the device id still stays the same
        // between runs.
        if (machine.empty()) machine = system.nodename;
    }
    facts.id = Text::HexLower(Md5({reinterpret_cast<const std::uint8_t*>(machine.data()), machine.size()}));
    // hardware_concurrency may return 0 when it can't tell.
    facts.processors = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));

    struct sysinfo memory {};

    // totalram counts units of mem_unit bytes: 8589934592 units of one byte give 8192 MB.
    if (sysinfo(&memory) == 0) facts.memory = Cut(double(memory.totalram) * memory.mem_unit / (1 << 20));

    // Comes last, so the command line overrides what the machine says.
    SetFromArguments(TypeOf<DeviceFacts>(), &facts, "device");
    return facts;
}

DeviceFacts& Device::Facts() {
    // Made on the first call; arguments that are set later don't reach it.
    static DeviceFacts facts = ThisMachine();
    return facts;
}

void Device::Set(std::string_view fact, std::string_view value) {
    SetFromText(TypeOf<DeviceFacts>(), &Facts(), fact, value);
}

static std::string clipboard;

void Device::Vibrate() {} // no machine here can

const std::string& Device::Clipboard() { return clipboard; }

void Device::SetClipboard(std::string text) { clipboard = std::move(text); }

Event<bool(std::string)>& Device::WhenAddressOpens() {
    static Event<bool(std::string)> opens;
    return opens;
}

Event<void()>& Device::WhenMemoryIsLow() {
    static Event<void()> low;
    return low;
}

void Device::OpenAddress(const std::string& address) {
    // Checked before listeners are asked, so options such as "--help" and file addresses reach
    // neither them nor xdg-open.
    if (!address.starts_with("https://") && !address.starts_with("http://"))
        throw Error("this is no web address: \"" + address + "\"");
    if (WhenAddressOpens()(address)) return;
    std::string program = "xdg-open", copy = address;
    char* arguments[] = {program.data(), copy.data(), nullptr};
    pid_t browser = 0;
    // posix_spawnp returns the error number instead of setting errno.
    if (const int error = posix_spawnp(&browser, program.c_str(), nullptr, nullptr, arguments, environ))
        throw Error("can't open \"" + address + "\": " + std::strerror(error));
    // Collects the child when it ends, or it would remain as a zombie.
    Worker::Run([browser] { waitpid(browser, nullptr, 0); });
}
} // namespace Engine
