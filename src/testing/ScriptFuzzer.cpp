#include "testing/ScriptFuzzer.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/reflect/Type.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Text.h"
#include "testing/Step.h"
#include <chrono>
#include <csignal>
#include <deque>
#include <fcntl.h>
#include <fstream>
#include <map>
#include <random>
#include <set>
#include <sys/mman.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace Testing {
using namespace Engine;

namespace {
constexpr std::size_t GroupSize = 40;
constexpr std::size_t StatementsBetweenFrames = 8;
constexpr int MaxSecondsForStatement = 10; // of the processor, so that a loaded machine makes no difference
constexpr unsigned MaxWaitSeconds = 100;
constexpr std::size_t MaxMegabytes = 1500; // that a group may take
constexpr int MaxPlacesOfClass = 4;
constexpr int MaxPathLength = 200;

constexpr int EndedWell = 42; // the exit code of a copy that has run all its statements
constexpr int TookTooMuchMemory = 43;

constexpr std::string_view Helpers = R"(
    function object(path) return Engine.Scene.Find(path, 1) end
    function new(class) return Engine.Scene.New('new'):Add(class) end
)";

// The class as scripts name it; empty if they can't, as for the classes of tests.
std::string NameOf(const Type& type) {
    std::string name = type.FullName();
    std::ranges::replace(name, '+', '.');
    return name.find_first_of("<'( ") == name.npos ? name : "";
}

std::string Quoted(std::string_view text) {
    std::string quoted = "\"";
    for (const char c : text) {
        if (c == '"' || c == '\\') quoted += '\\';
        quoted += c;
    }
    return quoted + "\"";
}

// Finds out how scripts reach objects of each class in the running game, as in "Game.Fight.Ins.room".
class Places {
  public:
    Places() {
        for (const auto& object : Scene::AllObjects(Include::Inactive)) AddSceneObject(*object);
        for (const Type* type : Type::All())
            for (const Field& field : type->fields)
                if (field.shared && IsShown(field) && !NameOf(*type).empty())
                    Visit(field.type(), field.shared, NameOf(*type) + "." + std::string(field.name));

        for (; !waiting.empty(); waiting.pop_front()) {
            const auto [type, at, path] = waiting.front();
            for (const Field* field : type->AllFields())
                if (!field->shared && IsShown(*field))
                    Visit(field->type(), field->At(type->As(at, *field->owner)), path + "." + std::string(field->name));
        }
    }

    // The paths to objects of this class and of those derived from it.
    const std::vector<std::string>& Of(const Type& type) const {
        static const std::vector<std::string> none;
        const auto found = paths.find(&type);
        return found == paths.end() ? none : found->second;
    }

  private:
    struct Place {
        const Type* type;
        void* at;
        std::string path;
    };

    static bool IsShown(const Field& field) { return field.flags.readable && !field.flags.hidden && !field.isPrivate; }

    void AddSceneObject(SceneObject& object) {
        std::string path;
        for (const SceneObject* part = &object; part; part = part->Parent().Get()) path = "/" + part->Name() + path;
        path = "object(" + Quoted(path) + ")";
        Add(TypeOf<SceneObject>(), &object, path);
        for (const auto& component : object.Components())
            if (const Type& type = component->DynamicType(); !NameOf(type).empty())
                Add(type, type.fromObject(component.Get()), path + ":Get(" + Quoted(NameOf(type)) + ")");
    }

    void Add(const Type& type, void* at, const std::string& path) {
        if (path.size() > MaxPathLength || !seen.emplace(&type, at).second) return;
        AddPath(type, path);
        waiting.push_back({&type, at, path});
    }

    void AddPath(const Type& type, const std::string& path) {
        auto& known = paths[&type];
        if (known.size() < MaxPlacesOfClass) known.push_back(path);
        for (const Base& base : type.bases) AddPath(base.type(), path);
    }

    void Visit(const Type& type, void* at, const std::string& path) {
        switch (type.kind) {
        case Kind::Reference:
            if (Object* object = static_cast<Ref<Object>*>(at)->Get())
                Add(object->DynamicType(), object->DynamicType().fromObject(object), path);
            break;
        case Kind::Shared:
            if (void* object = static_cast<std::shared_ptr<void>*>(at)->get())
                Visit(type.part().Actual(object), object, path);
            break;
        case Kind::Record:
            Add(type, at, path);
            break;
        case Kind::Optional:
            if (type.list->size(at)) Visit(type.part(), type.list->at(at, 0), path);
            break;
        case Kind::List:
            for (std::size_t i = 0; i < std::min<std::size_t>(type.list->size(at), 2); ++i)
                Visit(type.list->element(), type.list->at(at, i), path + "[" + std::to_string(i) + "]");
            break;
        case Kind::Map:
            VisitEntry(type, at, path);
            break;
        default:
            break;
        }
    }

    void VisitEntry(const Type& type, void* at, const std::string& path) {
        struct Entry {
            const Type& key;
            std::string name;
            void* value = nullptr;
        } entry{type.map->key()};

        const auto takeFirst = [](void* context, const void* key, void* value) {
            auto& first = *static_cast<Entry*>(context);
            if (first.key.kind == Kind::Text) first.name = Quoted(*static_cast<const std::string*>(key));
            if (first.key.kind == Kind::Integer) first.name = std::to_string(first.key.ReadInteger(key));
            first.value = value;
            return false;
        };
        type.map->walk(at, takeFirst, &entry);
        if (!entry.name.empty()) Visit(type.map->value(), entry.value, path + "[" + entry.name + "]");
    }

    std::map<const Type*, std::vector<std::string>> paths;
    std::set<std::pair<const Type*, void*>> seen;
    std::deque<Place> waiting;
};

// Writes Lua expressions and statements.
class Writer {
  public:
    explicit Writer(std::uint32_t seed) : random(seed) {}

    // One member of a class, or its constructors.
    struct Target {
        const Type* type;
        const Method* method = nullptr;
        const Field* field = nullptr;
        const Property* property = nullptr;
    };

    std::vector<Target> AllTargets() {
        std::vector<Target> targets;
        for (const Type* type : Type::All()) {
            if (type->kind != Kind::Record || NameOf(*type).empty()) continue;
            targets.push_back({type});
            for (const Method& constructor : type->constructors) targets.push_back({type, &constructor});
            for (const Method& method : type->methods)
                if (!method.hidden) targets.push_back({type, &method});
            for (const Field& field : type->fields)
                if (!field.flags.hidden) targets.push_back({type, nullptr, &field});
            for (const Property& property : type->properties)
                if (!property.hidden) targets.push_back({type, nullptr, nullptr, &property});
        }
        std::ranges::shuffle(targets, random);
        return targets;
    }

    // Returns "" if scripts can't get at an object of the class.
    std::string StatementFor(const Target& target) {
        const Type& type = *target.type;
        const bool isConstructor = target.method && target.method->name == "new";
        if (isConstructor) return NameOf(type) + Arguments(*target.method);
        if (!target.method && !target.field && !target.property) return Read(NewObject(type));

        const bool isStatic = target.method  ? target.method->isStatic
                              : target.field ? target.field->shared != nullptr
                                             : target.property->get->isStatic;
        const std::string owner = isStatic ? NameOf(type) : Instance(type);
        if (owner.empty()) return "";

        if (target.method)
            return owner + (isStatic ? "." : ":") + std::string(target.method->name) + Arguments(*target.method);
        const std::string member = owner + "." + std::string(target.field ? target.field->name : target.property->name);
        const Type& value = target.field ? target.field->type() : target.property->type();
        return OneIn(2) ? Read(member) : member + " = " + ValueOf(value);
    }

  private:
    bool OneIn(int count) { return random() % unsigned(count) == 0; }

    template <class T>
    const T& Any(const std::vector<T>& choices) {
        return choices[random() % choices.size()];
    }

    std::string AnyOf(std::initializer_list<const char*> choices) { return choices.begin()[random() % choices.size()]; }

    static std::string Read(const std::string& expression) {
        return expression.empty() ? "" : "local value = " + expression;
    }

    std::string Instance(const Type& type) {
        const std::vector<std::string>& known = places.Of(type);
        const std::string made = known.empty() || OneIn(4) ? NewObject(type) : "";
        return known.empty() || !made.empty() ? made : Any(known);
    }

    // Returns "" if only the game can make one.
    static std::string NewObject(const Type& type) {
        const std::string name = NameOf(type);
        if (name.empty() || ScriptLimits(*type.info).IsMadeByGame()) return "";
        if (type.make && type.Is(TypeOf<Component>())) return "new(" + Quoted(name) + ")";
        return type.makeShared ? name + "()" : "";
    }

    std::string Arguments(const Method& method) {
        std::string text;
        std::size_t count = method.parameters.size();
        if (OneIn(4)) count -= random() % (method.defaults.size() + 1);
        if (OneIn(30)) count = random() % (count + 2);
        for (std::size_t i = 0; i < count; ++i) {
            const bool isExtra = i >= method.parameters.size();
            text += (i ? ", " : "") + (isExtra ? "nil" : ValueOf(method.parameters[i].type()));
        }
        return "(" + text + ")";
    }

    std::string ValueOf(const Type& type, int depth = 0) {
        if (OneIn(8)) return "nil";
        if (OneIn(60)) return AnyOf({"{}", "''", "-1", "true", "1.5", "print", "Game", "{{}, {}}"});
        switch (type.kind) {
        case Kind::Bool:
            return AnyOf({"true", "false"});
        case Kind::Integer:
            return WholeNumber(type);
        case Kind::Enum:
            if (type.enumerators.empty() || OneIn(4)) return WholeNumber(type);
            return std::to_string(type.enumerators[random() % type.enumerators.size()].value);
        case Kind::Float:
            return AnyOf({"0", "1", "-1", "0.5", "100", "1e9", "-1e9", "1e38", "1/0", "-1/0", "0/0"});
        case Kind::Text:
            return AnyOf({"''", "'1'", "'x'", "'a,b;c'", "'{0}{9}%s%n'", "'../none'", "'\\0\\xff'", "'UI_Main'",
                          "'1;2;3'", "('x'):rep(70000)"});
        case Kind::Callback:
            return AnyOf({"function() end", "function(...) return ... end", "function() error('no') end"});
        case Kind::List:
            return ListOf(type.list->element(), depth);
        case Kind::Map:
            if (depth > 2 || OneIn(3)) return "{}";
            return "{[" + ValueOf(type.map->key(), depth + 1) + "] = " + ValueOf(type.map->value(), depth + 1) + "}";
        case Kind::Optional:
            return ValueOf(type.part(), depth);
        case Kind::Reference:
        case Kind::Shared:
        case Kind::Weak:
            return ValueOf(type.part(), depth);
        case Kind::Any:
            return AnyOf({"0", "-1", "1.5", "'x'", "''", "true", "{}", "function() end", "1 << 40"});
        default:
            if (&type == &TypeOf<Type>() || &type == &TypeOf<const Type*>()) return "Game.Timer";
            if (type.kind != Kind::Record) return "{}";
            const std::string object = Instance(type);
            return object.empty() ? "nil" : object;
        }
    }

    std::string WholeNumber(const Type& type) {
        const int bits = int(type.size) * 8 - (type.isSigned ? 1 : 0);
        const std::uint64_t largest = bits == 64 ? ~0ull : (1ull << bits) - 1;
        switch (random() % 8) {
        case 0:
            return std::to_string(std::int64_t(largest)); // as Lua has the unsigned ones
        case 1:
            return type.isSigned ? "-" + std::to_string(largest) + " - 1" : "0";
        case 2:
            return type.isSigned ? "-1" : "0";
        case 3:
            return "100";
        default:
            return std::to_string(random() % 5);
        }
    }

    std::string ListOf(const Type& element, int depth) {
        std::string text;
        const unsigned count = depth > 2 ? 0 : random() % 4;
        for (unsigned i = 0; i < count; ++i) text += (i ? ", " : "") + ValueOf(element, depth + 1);
        return "{" + text + "}";
    }

    std::mt19937 random;
    const Places places;
};

// ---- In the copy of the process

std::size_t UsedMegabytes() {
    std::size_t whole = 0;
    std::size_t resident = 0;
    std::ifstream("/proc/self/statm") >> whole >> resident;
    return resident * std::size_t(sysconf(_SC_PAGESIZE)) >> 20;
}

void WatchMemory() {
    std::thread([limit = UsedMegabytes() + MaxMegabytes] {
        while (UsedMegabytes() < limit) std::this_thread::sleep_for(std::chrono::milliseconds(20));
        _exit(TookTooMuchMemory);
    }).detach();
}

void RunStatement(const std::string& statement) {
    try {
        Game::Lua::lua->Run(statement, "fuzzer");
    } catch (const std::exception&) { // scripts may fail
    }
}

// A signal ends the process if the next step takes longer.
void LimitTime() {
    const itimerval limit{.it_interval = {}, .it_value = {.tv_sec = MaxSecondsForStatement, .tv_usec = 0}};
    setitimer(ITIMER_PROF, &limit, nullptr);
    alarm(MaxWaitSeconds);
}

[[noreturn]] void RunGroup(const std::vector<std::string>& statements, volatile std::size_t& running, int output) {
    dup2(output, STDOUT_FILENO);
    dup2(output, STDERR_FILENO);
    if (chdir(Path::DataFolder().c_str()) != 0) _exit(errno); // some write into the working folder
    signal(SIGALRM, SIG_DFL);
    WatchMemory();
    for (running = 0; running < statements.size(); running = running + 1) {
        LimitTime();
        RunStatement(statements[running]);
        if (running % StatementsBetweenFrames == 0) StepFrames(1, 0.05);
    }
    LimitTime();
    StepFrames(4, 0.05);
    _exit(EndedWell);
}

// ---- In the process itself

// The line that names the error, and the first calls that lie in our own code.
std::string PlaceIn(const std::string& output) {
    std::string place;
    int calls = 0;
    for (const std::string& line : Text::Split(output, "\n")) {
        const bool isHead = line.find("ERROR: ") != line.npos || line.find("runtime error:") != line.npos;
        const bool isCall = line.find("    #") != line.npos && line.find("/src/") != line.npos && ++calls <= 6;
        if (isHead || isCall) place += "\n    " + line;
    }
    return place;
}

// The sanitizers stop at numbers that don't fit. Players' builds wrap them (-fwrapv), so they do no harm.
bool IsHarmless(const std::string& output) {
    return output.find("runtime error: signed integer overflow") != output.npos ||
           output.find("is outside the range of representable values") != output.npos;
}

struct Outcome {
    std::string what; // empty if all went well
    std::size_t last; // the statement that ran last
};

Outcome RunCopy(const std::vector<std::string>& statements) {
    static auto* const running = static_cast<volatile std::size_t*>(
        mmap(nullptr, 4096, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    const std::string file = Path::DataFolder() + "/fuzzer.log";
    const int output = open(file.c_str(), O_RDWR | O_CREAT | O_TRUNC, 0644);
    std::fflush(nullptr);
    const pid_t copy = fork();
    if (copy == 0) RunGroup(statements, *running, output);
    close(output);

    int status = 0;
    waitpid(copy, &status, 0);
    if (WIFEXITED(status) && WEXITSTATUS(status) == EndedWell) return {"", statements.size()};

    const std::string text = File::ReadText(file);
    if (IsHarmless(text)) return {"", statements.size()};

    std::string what = "the program ended with " + std::to_string(WEXITSTATUS(status));
    if (WIFEXITED(status) && WEXITSTATUS(status) == TookTooMuchMemory) what = "took too much memory";
    if (WIFSIGNALED(status)) what = "signal " + std::to_string(WTERMSIG(status));
    if (WIFSIGNALED(status) && (WTERMSIG(status) == SIGPROF || WTERMSIG(status) == SIGALRM)) what = "took too long";
    return {what + PlaceIn(text), *running};
}

// Leaves out the statements that the failure doesn't need.
ScriptFuzzer::Finding Shortened(std::vector<std::string> statements, Outcome outcome) {
    statements.resize(std::min(outcome.last + 1, statements.size()));
    if (const Outcome alone = RunCopy({statements.back()}); !alone.what.empty()) {
        outcome = alone;
        statements = {statements.back()};
    }
    for (std::size_t i = 0; i < statements.size() && statements.size() > 1;) {
        std::vector<std::string> fewer = statements;
        fewer.erase(fewer.begin() + std::ptrdiff_t(i));
        if (const Outcome again = RunCopy(fewer); again.what.empty()) {
            ++i;
        } else {
            outcome = again;
            statements = std::move(fewer);
        }
    }
    return {Text::Join(statements, "\n"), outcome.what};
}
} // namespace

ScriptFuzzer::ScriptFuzzer(std::uint32_t seed) : seed(seed) {}

std::vector<ScriptFuzzer::Finding> ScriptFuzzer::Run(double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
    Game::Lua::lua->Run(Helpers, "fuzzer");

    Writer writer(seed);
    std::vector<Finding> findings;
    while (Clock::now() < end) {
        const auto targets = writer.AllTargets();
        for (std::size_t first = 0; first < targets.size() && Clock::now() < end; first += GroupSize) {
            std::vector<std::string> statements;
            for (std::size_t i = first; i < std::min(first + GroupSize, targets.size()); ++i)
                if (std::string statement = writer.StatementFor(targets[i]); !statement.empty())
                    statements.push_back(std::move(statement));
            if (const Outcome outcome = RunCopy(statements); !outcome.what.empty())
                findings.push_back(Shortened(std::move(statements), outcome));
        }
    }
    return findings;
}
} // namespace Testing
