// The procedures that find objects and go from one to another.
#include "app/devtools/SceneWalk.h"
#include "app/devtools/automation/TesselRuner.h"
#include "engine/io/Log.h"
#include "engine/text/Text.h"
#include "engine/ui/UiRect.h"

namespace TesselSDK {
using namespace Engine;
using ObjectRef = Ref<SceneObject>;

namespace {
ObjectRef ById(int id) { return Scene::ById(id).As<SceneObject>(); }

// Throws the same NotFound for a missing object and an inactive one. The reference is returned as
// it came, which lets a caller store an object and check it in one expression.
const ObjectRef& Active(const ObjectRef& object) {
    if (!object || !object->IsActive()) throw NotFound();
    return object;
}

// Passes over inactive children, so of two with the same name the active one is found.
ObjectRef ActiveChild(const ObjectRef& parent, std::string_view name) {
    for (const ObjectRef& child : parent->Children())
        if (child->Name() == name && child->IsActive()) return child;
    throw NotFound();
}

// The active children whose names contain a text.
std::string Children(const ObjectRef& parent, std::string_view part) {
    std::vector<Record> records;
    for (const ObjectRef& child : parent->Children())
        if (child->IsActive() && child->Name().find(part) != std::string::npos)
            records.push_back({{"name", child->Name()}, {"id", IdOf(child)}});
    return Write(records);
}
} // namespace

// The target is set before the check: after NotFound it holds the inactive object or null, not the
// one before.
ObjectRef TesselRuner::FindActive(const std::string& path) { return Active(target = Scene::Find(path)); }

ObjectRef TesselRuner::FindActive(const Record& handle) {
    const auto id = Text::Try<int>(handle.at("id"));
    if (!id) throw Engine::Error("\"" + handle.at("id") + "\" is no id.");
    return Active(target = ById(*id));
}

std::string TesselRuner::findObjectHandler(const Request& request) {
    // Read before the first argument, which is a path or an id depending on it.
    const std::string& way = request.Text(2);
    if (way == "path") {
        const std::string path = request.Path(1);
        return Write(Record{{"name", path}, {"id", IdOf(FindActive(path))}});
    }
    if (way == "id") {
        target = ById(request.Integer(1));
        // Braces are evaluated from left to right, so Active has thrown for a missing object
        // before PathOf reads the target.
        return Write(Record{{"id", IdOf(Active(target))}, {"name", PathOf(target)}});
    }
    return Write(Record());
}

std::string TesselRuner::objectExistHandler(const Request& request) {
    // A missing object is an answer here and no failure; the target is then null.
    target = Scene::Find(request.Path(1));
    return target ? "1" : "0";
}

// Every name contains the empty text, so all active children are listed.
std::string TesselRuner::findChildHandler(const Request& request) { return Children(FindActive(request.Path(1)), ""); }

std::string TesselRuner::findObjectInRangeWhereNameContainsHandler(const Request& request) {
    return Children(FindActive(request.Path(2)), request.Text(1));
}

std::string TesselRuner::findObjectsWhereNameContainsHandler(const Request& request) {
    const std::string& part = request.Text(1);
    if (part.empty()) throw NotFound();

    std::vector<Record> records;
    for (const ObjectRef& object : Scene::AllObjects())
        if (object->Name().find(part) != std::string::npos)
            records.push_back({{"name", object->Name()}, {"id", IdOf(object)}});
    return Write(records);
}

// "//Canvas//Panel//Start": unlike a path, it reaches inactive children, and names that contain "/".
std::string TesselRuner::findObjectByLevelHandler(const Request& request) {
    // "//Canvas//Panel" splits into "", "Canvas" and "Panel", so the first level is at 1, and a
    // text without "//" has too few pieces.
    const std::vector<std::string> levels = Text::Split(request.Text(1), "//");
    if (levels.size() < 2) throw Engine::Error("The path has no level.");

    ObjectRef object = Scene::Find(levels[1]);
    for (std::size_t level = 2; level < levels.size(); ++level) {
        // Only the parents must be active; the last object may be inactive. A missing first object
        // ends here in NotFound, or after the loop if it is the only level.
        const auto children = Active(object)->Children();
        const auto child = std::ranges::find(children, levels[level], [](const auto& one) { return one->Name(); });
        if (child != children.end())
            object = *child;
        else if (levels[level].find('/') == std::string::npos)
            throw Engine::Error("There is no child \"" + levels[level] + "\".");
    }
    if (!object) throw Engine::Error("There is no object \"" + levels[1] + "\".");
    target = object;
    return Write(Record{{"name", request.Text(1)}, {"id", IdOf(object)}});
}

std::string TesselRuner::objectFindHandler(const Request& request) {
    const Record handle = ReadRecord(request.Text(1));
    ObjectRef object = ById(Value(handle.at("id")).As<int>());
    const std::string& way = request.Text(2);
    // Needed for each way, even an unknown one, because it is read before the way is looked at.
    std::string part = request.Path(3);
    if (!object) throw Engine::Error("The object no longer exists.");

    if (way == "name") {
        // The slash in front would give an empty first name: "/Panel/Buy" must split into "Panel"
        // and "Buy" only.
        if (part.starts_with('/')) part.erase(0, 1);
        for (const std::string& name : Text::Split(part, "/")) {
            Log::Info(name);
            object = ActiveChild(object, name);
            Log::Info("found");
        }
    } else if (way == "index") {
        const int index = request.Integer(3);
        // With four children, 0 to 3 are in range; an inactive one among them still ends in
        // NotFound.
        if (index < 0 || index >= object->ChildCount()) throw Engine::Error("Index Out Of Range");
        object = Active(object->Child(index));
    } else {
        return Write(Record());
    }
    // Set only after success, so a failed search leaves the former target.
    target = object;
    return Write(Record{{"id", IdOf(object)}, {"name", PathOf(object)}});
}

std::string TesselRuner::getParentHandler(const Request& request) {
    // The target becomes the child that was asked about, not the parent.
    const ObjectRef parent = FindActive(ReadRecord(request.Text(1)))->Parent();
    if (!parent) throw Engine::Error("The object has no parent.");
    return Write(Record{{"id", IdOf(parent)}, {"name", PathOf(parent)}});
}

std::string TesselRuner::findObjectAllChildrenHandler(const Request& request) {
    const std::string path = request.Path(1);
    std::vector<Record> records;
    Game::WalkBelow(FindActive(path), path, [&](const Game::SceneNode& node) {
        // Objects with a UiRect tell where their centre is on the screen; the others tell their
        // position, under another key.
        Record& record = records.emplace_back(Record{{"name", node.path}, {"id", IdOf(node.object)}});
        if (const auto rect = node.object->Get<UiRect>())
            record["center"] = ToText(Game::ScreenCenter(*rect));
        else
            record["position"] = ToText(node.object->Position());
        record["enabled"] = node.object->IsActive() ? "True" : "False";
    });
    return Write(records);
}
} // namespace TesselSDK
