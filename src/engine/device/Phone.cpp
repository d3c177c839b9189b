/*
 * Forwards the engine's calls to whichever PhoneSide is installed, and brings the phone's messages
 * back to scene objects. Each call takes its own reference to the side under the lock and uses it
 * after the lock is released, so another thread may replace the side meanwhile. Messages travel
 * the other way through App::Post. Native libraries are opened here too, and their table of named
 * entries shares the same lock.
 */
#include "engine/device/Phone.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Process.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include <dlfcn.h>
#include <map>
#include <mutex>

namespace Engine {
REGISTER(Phone, PhoneObject)

static std::mutex lock;
static std::shared_ptr<PhoneSide> present;

static std::shared_ptr<PhoneSide> Side() {
    std::lock_guard hold(lock);
    return present;
}

void Phone::SetSide(std::shared_ptr<PhoneSide> side) {
    std::lock_guard hold(lock);
    // The old side ends up in the parameter, which outlives the lock guard, so its destructor runs
    // without the lock and may itself call into Phone.
    present.swap(side);
}

Value Phone::Call(std::string_view className, std::string_view method, const PhoneArguments& arguments) {
    if (auto side = Side()) return side->Call(className, method, arguments);
    throw MissingOnPhone("there is no class \"" + std::string(className) + "\" on this device");
}

std::shared_ptr<PhoneObject> Phone::Activity() {
    auto side = Side();
    auto activity = side ? side->Activity() : nullptr;
    if (!activity) throw MissingOnPhone("this device has no activity");
    return activity;
}

bool Phone::HasClass(std::string_view className) {
    auto side = Side();
    return side && side->HasClass(className);
}

std::shared_ptr<PhoneMethod> Phone::Find(std::string_view className, std::string_view method,
                                         std::string_view signature) {
    auto side = Side();
    return side ? side->Find(className, method, signature) : nullptr;
}

std::int64_t Phone::Number(const std::shared_ptr<PhoneMethod>& method, const PhoneArguments& arguments) {
    // A null method is accepted, so callers can keep the result of Find without checking it.
    return method ? method->Call(arguments) : 0;
}

bool Phone::Holds(std::string_view permission) {
    auto side = Side();
    return !side || side->Holds(permission);
}

void Phone::Ask(std::string_view permission) {
    if (auto side = Side()) side->Ask(permission);
}

static void DeliverTo(SceneObject& object, const std::string& message, const std::string& text) {
    for (const Ref<Component>& component : object.Components()) {
        // The first component that is a PhoneReceiver ends the search; later receivers and
        // described methods don't get the message.
        if (auto* receiver = dynamic_cast<PhoneReceiver*>(&*component)) {
            Log::Guard("the phone's message " + message, [&] { receiver->Receive(message, text); });
            return;
        }
    }
    object.Send(message, text);
}

void Phone::Deliver(std::string object, std::string message, std::string text) {
    // The strings move into the closure because it runs after the caller has returned. The object
    // is looked up by name only then, so one that disappears in between leads to the warning.
    App::Post([object = std::move(object), message = std::move(message), text = std::move(text)] {
        if (auto receiver = Scene::Find(object))
            DeliverTo(*receiver, message, text);
        else
            Log::Warning("The phone's message \"" + message + "\" is for \"" + object + "\", which isn't there.");
    });
}

NativeLibrary::NativeLibrary(const std::string& plainName) : name(plainName) {
    const std::string file = "lib" + name + ".so", beside = Path::FolderOf(Process::OwnProgram()) + "/" + file;
    // A path with a slash opens exactly that file, while a bare name is searched for by the
    // system's loader. RTLD_NOW resolves the library's symbols here, so an unresolved one fails
    // the constructor and not some later call.
    library = dlopen(File::Exists(beside) ? beside.c_str() : file.c_str(), RTLD_NOW);
    if (!library) throw MissingOnPhone(dlerror());
}

void* NativeLibrary::Find(const std::string& entry) const {
    if (void* found = dlsym(library, entry.c_str())) return found;
    throw MissingOnPhone("the library \"" + name + "\" has no entry \"" + entry + "\"");
}

static std::map<std::string, void*, std::less<>> namedEntries; // under the lock

void* NativeLibrary::FindNamed(const std::string& name) {
    std::lock_guard hold(lock);
    if (const auto found = namedEntries.find(name); found != namedEntries.end()) return found->second;
    throw MissingOnPhone("no native library has an entry \"" + name + "\"");
}
} // namespace Engine

// A library may call this from its initialisers while dlopen runs: the constructor of
// NativeLibrary doesn't hold the lock then. A name that is added again replaces the earlier
// function.
void AddNativeEntry(const char* name, void* function) {
    std::lock_guard hold(Engine::lock);
    Engine::namedEntries[name] = function;
}
