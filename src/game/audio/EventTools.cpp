/*
 * Auditions single events in a scene and collects the event names that the game's tables use. An
 * audition finds the event's bank, fades out the previous sound, loads the bank and posts the
 * event; the bank is released when the sound reports back, or at once if it didn't start. The name
 * tools are static and keep no state: one normalises a name, the others read table columns into
 * lists.
 */
#include "game/audio/EventTools.h"
#include "engine/physics/Body.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundComponents.h"
#include "engine/text/Text.h"
#include "game/audio/SoundManager.h"
#include "game/config/tables/CsvFile.h"

REGISTER(Game::AkPlayInNonRuntime)

using namespace Engine;

namespace Game {
constexpr float AuditionFadeSeconds = 1;

Ref<AkPlayInNonRuntime> AkPlayInNonRuntime::Get() {
    if (const auto tool = Scene::First<AkPlayInNonRuntime>()) return tool;
    const Ref<SceneObject> object = Scene::New("PlayWwiseTool");
    object->Add<Body>();
    return object->Add<AkPlayInNonRuntime>();
}

void AkPlayInNonRuntime::Created() {
    postObj = Scene::New("PostObject", Object());
    postObj->Add<Body>();
    postObj->SetMark(ToolMark::NotSaved);
}

void AkPlayInNonRuntime::Disabled() {
    Log::Info("OnDisable");
    StopPlay(AuditionFadeSeconds);
}

bool AkPlayInNonRuntime::EditorPlayEvent(const Ref<SceneObject>& obj, const std::string& name, bool failToRetry) {
    const std::string bank = obj ? SoundManager::GetBankNameFromEvent(name) : "";
    if (bank.empty()) return false;
    StopPlay(AuditionFadeSeconds);

    // An existing starter lends its position to the tool's own object, which is where a retry
    // plays. Without one, the starter is added to the object that is to sound.
    if (const auto starter = Scene::First<SoundStarter>())
        Object()->SetPosition(starter->Object()->Position());
    else
        obj->Add<SoundStarter>();

    Sound::LoadBank(bank);
    // The callback holds its own copy of the bank's name, so a sound that is still fading when the
    // next audition begins releases its own bank and not the newer one.
    PlayingID = Sound::Post(name, obj, [bank](std::uint32_t, const Value&) { Sound::ReleaseBank(bank); });
    if (PlayingID != 0) return true;

    Sound::ReleaseBank(bank);
    // The retry passes false, so there is at most one.
    return failToRetry && EditorPlayEvent(Object(), name, /*failToRetry=*/false);
}

void AkPlayInNonRuntime::StopPlay(float fadeOutTime) {
    Sound::Stop(std::exchange(PlayingID, 0), SoundManager::Milliseconds(fadeOutTime));
}

// Asks the engine, because PlayingID keeps its value when a sound ends by itself.
bool AkPlayInNonRuntime::IsPlaying() const { return Sound::EventOf(PlayingID) != 0; }

void AkPlayInNonRuntime::DestroySelfObject() { Scene::DestroyNow(Object()); }

std::string AkWwiseVerification::GenerateValidEventName(std::string_view eventName) {
    std::vector<std::string> words = Text::Split(eventName, "_", Text::Empty::Drop);
    // The first character is raised and the rest lowered: vo_GIRL01 becomes Vo_Girl01.
    for (std::string& word : words)
        if (word != "UI") word = Text::Upper(Text::Cut(word, 0, 1)) + Text::Lower(Text::Cut(word, 1));
    return Text::Join(words, "_");
}

AkWwiseVerification::EventNames
AkWwiseVerification::GetEventNamesFromConfig(const std::string& fileName, std::span<const std::string_view> columns) {
    const CsvFile table = CsvFile::Load(fileName + ".txt", /*header=*/2);
    Log::Info(fileName + " -> " + Text::Join(columns, " "));

    EventNames names;
    for (int row = 0; row < table.Count(); ++row)
        for (const std::string_view column : columns)
            if (const auto cell = table.Cell(row, column); cell && !cell->empty()) names.emplace_back(*cell);
    return names;
}

OrderedMap<std::string, AkWwiseVerification::EventNames> AkWwiseVerification::ParseGameWwiseConfig() {
    // A table or column that isn't listed here is left out of the result.
    const std::pair<std::string, std::vector<std::string_view>> tables[] = {
        {"Skill/FightSkill", {"CastSound"}},
        {"Skill/BulletEff", {"CreateSound", "SceneTriggerAudio", "Audio0", "Audio1", "Audio2"}},
        {"Audio/audio", {"path"}},
        {"Map/SceneTrigger", {"bulletaudio"}},
        {"Skill/RangeDamage", {"HitAudio"}}};

    OrderedMap<std::string, EventNames> events;
    for (const auto& [table, columns] : tables)
        events["Assets/_Game/Setting/" + table + ".txt"] = GetEventNamesFromConfig(table, columns);
    for (const auto& [path, names] : events) Log::Info("file " + path + " : " + Text::Join(names, ", "));
    return events;
}
} // namespace Game
