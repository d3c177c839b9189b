// The procedures that read what the screen shows, and write into text fields.
#include "app/devtools/SceneWalk.h"
#include "app/devtools/automation/TesselRuner.h"
#include "engine/reflect/Call.h"
#include "engine/render/Screen.h"
#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"

namespace TesselSDK {
using namespace Engine;

namespace {
// Tells whether the object has a T whose text contains the part. The search is case-sensitive, and
// an empty part matches each object that has a T.
template <class T>
bool ShowsPart(const Ref<SceneObject>& object, const std::string& part) {
    const auto shown = object->Get<T>();
    return shown && shown->Text().find(part) != std::string::npos;
}
} // namespace

std::string TesselRuner::findAllTextHandler(const Request& request) {
    // The size includes the name, so two further pieces are needed before the texts are added.
    // Their content is not looked at.
    const bool withValues = request.Size() > 2;
    std::vector<Record> records;
    Game::WalkScenes([&](const Game::SceneNode& node) {
        // Activity is not tested here, unlike in findAllObjectWhereTextContainsHandler.
        const auto text = node.object->Get<UiText>();
        if (!text) return;
        Record& record = records.emplace_back(Record{{"name", node.path}, {"id", IdOf(node.object)}});
        if (withValues) record["value"] = text->Text();
    });
    return Write(records);
}

std::string TesselRuner::findAllObjectWhereTextContainsHandler(const Request& request) {
    const std::string& part = request.Text(1);
    // Two lists keep the matches in labels ahead of those in input fields, whatever the order of
    // the walk. An object that matches in both ways is listed twice.
    std::vector<Record> texts, fields;
    Game::WalkScenes([&](const Game::SceneNode& node) {
        if (!node.object->IsActive()) return;
        const Record record{{"path", node.path}, {"id", IdOf(node.object)}};
        if (ShowsPart<UiText>(node.object, part)) texts.push_back(record);
        if (ShowsPart<InputField>(node.object, part)) fields.push_back(record);
    });
    texts.insert(texts.end(), fields.begin(), fields.end());
    return Write(texts);
}

std::string TesselRuner::findAllObjectInRangeWhereTextContainsHandler(const Request& request) {
    const std::string path = request.Path(1);
    const std::string& part = request.Text(2);
    std::vector<Record> records;
    // Only the root has to be active, else FindActive throws. Objects below it are listed either
    // way and carry their state in "enabled".
    Game::WalkBelow(FindActive(path), path, [&](const Game::SceneNode& node) {
        const auto rect = node.object->Get<UiRect>();
        // Without a UiRect there is no centre to report, so such an object is left out even if its
        // text matches.
        if (!rect || (!ShowsPart<UiText>(node.object, part) && !ShowsPart<InputField>(node.object, part))) return;
        records.push_back({{"name", node.path},
                           {"id", IdOf(node.object)},
                           {"center", ToText(Game::ScreenCenter(*rect))},
                           {"enabled", node.object->IsActive() ? "True" : "False"}});
    });
    return Write(records);
}

std::string TesselRuner::getTextHandler(const Request& request) {
    const auto object = FindActive(ReadRecord(request.Text(1)));
    // A label is preferred to an input field when the object has both. An empty text is a valid
    // reply, whereas an object with neither component ends in NotFound.
    if (const auto text = object->Get<UiText>()) return text->Text();
    if (const auto field = object->Get<InputField>()) return field->Text();
    throw NotFound();
}

std::string TesselRuner::setTextHandler(const Request& request) {
    const Record handle = ReadRecord(request.Text(1));
    const auto field = FindActive(handle)->Get<InputField>();
    if (!field) throw NotFound();
    // Rest takes the text as it was before splitting, so "a;b" is written whole instead of
    // stopping at the separator.
    field->SetText(request.Rest(2));
    return Write(handle);
}

std::string TesselRuner::getScreenHandler(const Request&) {
    return Write(Record{{"height", std::to_string(Screen::Height())}, {"width", std::to_string(Screen::Width())}});
}

std::string TesselRuner::getRectTransformPointsHandler(const Request& request) {
    const auto object = FindActive(request.Path(1));
    const auto rect = object->Get<UiRect>();
    // An object without a UiRect has no corners, so the reply holds nothing but its position.
    if (!rect) return Write(Record{{"Center", ToText(object->Position())}});

    // The corners run clockwise from the bottom left, and the indices below depend on that order.
    const auto corners = Game::ScreenCorners(*rect);
    return Write(Record{{"Center", ToText(Game::ScreenCenter(*rect))},
                        {"BottomLeft", ToText(corners[0])},
                        {"TopLeft", ToText(corners[1])},
                        {"TopRight", ToText(corners[2])},
                        {"BottomRight", ToText(corners[3])}});
}

// Reads one member of a component by reflection. The arguments are the object's path, the
// component's type and the member's name.
std::string TesselRuner::getValueOnComponentHandler(const Request& request) {
    const auto object = FindActive(request.Path(1));
    const std::string& typeName = request.Text(2);
    const std::string& name = request.Text(3);

    // "Game.Panel, Main" is looked up as "Game.Panel". Without a comma, find returns npos and
    // substr keeps the whole name.
    const Type* type = Type::Find(typeName.substr(0, typeName.find(','))); // a module's name may follow
    if (!type) throw Engine::Error("There is no type \"" + typeName + "\".");
    const auto component = object->Get(*type);
    if (!component) throw NotFound();

    // The members come from the component's actual class, so a driver may name a base type and
    // still read what a derived class adds.
    const auto members = component->DynamicType().AllMembers();
    const auto member = std::ranges::find(members, name, &MemberInfo::Name);
    // A member that cannot be read is answered like one that does not exist.
    if (member == members.end() || !member->Readable()) throw NotFound();
    const Value value = GetMember(*component, name);
    // Null gets an error of its own, so that a driver can tell it from an empty text.
    if (value.IsNone()) throw Engine::Error("\"" + name + "\" is null.");
    return value.Text();
}
} // namespace TesselSDK
