/*
 * Compares the root objects of the loaded scenes with what was remembered a frame ago and prints
 * the differences. Listen marks all known objects as missing, Watch clears the mark for those it
 * meets, and what stays marked is reported and forgotten. Read does the same for texts, by widget.
 */
#include "sample/Commentary.h"
#include "engine/io/Console.h"
#include "engine/machine/StateMachine.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"

using namespace Engine;

static std::string Place(Vec3 point) { return Text::Format("({0:0.0}, {1:0.0}, {2:0.0})", point.x, point.y, point.z); }

void Commentary::Say(const std::string& what) {
    // The time is padded to five places to keep the lines aligned: 3.4 becomes two spaces and
    // "3.4".
    App::WriteLine(Text::Format("{0} s  {1}", Text::PadLeft(Text::Format("{0:0.0}", Time::SinceLevelLoad()), 5), what));
}

void Commentary::Listen() {
    for (auto& [id, seen] : known) seen.there = false;
    for (auto& scene : Scene::AllLoaded())
        for (auto& root : scene->Roots()) {
            Watch(root);
            Read(root);
        }
    // The name comes from the record, since the object itself may no longer exist.
    std::erase_if(known, [](auto& entry) {
        if (!entry.second.there) Say(entry.second.name + " is gone.");
        return !entry.second.there;
    });
    // Set last, so objects found in the first pass aren't announced as appearing.
    begun = true;
}

void Commentary::Watch(const Ref<SceneObject>& object) {
    // Seconds without a movement before an object counts as standing.
    constexpr float pause = 0.3f;
    Vec3 position = object->Position();
    // An object already known keeps its record, and with it the name it had at first sight.
    auto [entry, isNew] = known.try_emplace(object.Id(), Seen{object->Name(), position});
    Seen& seen = entry->second;
    seen.there = true;
    if (isNew) {
        seen.active = object->IsActive();
        if (begun) Say(seen.name + " appears at " + Place(position) + ".");
        return;
    }
    if (seen.active != object->IsActive()) {
        seen.active = !seen.active;
        Say(seen.name + (seen.active ? " is switched on." : " is switched off."));
    }
    if (auto machine = object->Get<StateMachine>(); machine && machine->ActiveName() != seen.state) {
        // The first state is stored silently, as there is nothing it changed from.
        if (!seen.state.empty()) Say(seen.name + " changes from " + seen.state + " to " + machine->ActiveName() + ".");
        seen.state = machine->ActiveName();
    }
    bool moved = Distance(position, seen.position) > 0.001f;
    // With frames of 0.125 s, the third still frame brings this to 0.375, above the pause, and the
    // stop is told. Shorter halts go unmentioned.
    seen.sinceMove = moved ? 0 : seen.sinceMove + Time::Delta();
    seen.position = position;
    if (moved && !seen.moves)
        Say(seen.name + " sets off from " + Place(position) + ".");
    else if (seen.moves && seen.sinceMove > pause)
        Say(seen.name + " stops at " + Place(position) + ".");
    // Stays true through a short halt, and turns false in the frame that reports the stop, so that
    // is said once.
    seen.moves = moved || (seen.moves && seen.sinceMove <= pause);
}

void Commentary::Read(const Ref<SceneObject>& object) {
    for (auto& widget : object->AllBelow<UiText>())
        if (std::string& shown = texts[widget.Id()]; shown != widget->Text()) {
            shown = widget->Text();
            Say(Text::Format("{0} shows \"{1}\".", object->Name(), shown));
        }
}
