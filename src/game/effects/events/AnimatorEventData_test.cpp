/*
 * Checks how event data is read, written back and edited. Tests put small files in place under
 * "Setting/AnimatorEvent", read them through Load, and compare the event names in order, since a
 * list's order is part of its meaning. One test sends the JSON sample through the binary form and
 * back, and others build lists in memory to try the removal of duplicates and the merge.
 */
#include "engine/animation/Animator.h"
#include "game/assets/AssetCache.h"
#include "game/effects/events/AnimatorEventData.h"
#include "game/effects/events/AnimatorEvents.h"
#include "testing/GameTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
using Data = AnimatorEventData;

// A has a time beyond 1 and no layer, B has a long authoring path with a doubled slash, and C is
// on another layer, so one load shows clamping, path trimming and layer filtering.
constexpr std::string_view Sample = R"({"Base Layer.attack": [
  {"type": "Msg", "time": 1.5, "name": "A", "msgFunction": "CameraShake", "msgParams": "1"},
  {"type": "Effect", "time": 0.25, "name": "B", "layer": 2, "bornSlotName": "FX_hand",
   "prefabFilePath": "Assets/Content/ArtWork/Particle/prefab/player//spark.prefab"},
  {"type": "CameraShake", "name": "C", "layer": 0}]})";

class AnimatorEventDataTest : public Testing::GameTest {
  protected:
    void SetUp() override {
        AddFile("Setting/AnimatorEvent/Sample.json", Sample);
        StartServices();
        Game::AssetCache::Init();
    }

    // The list must exist: GetEventList gives null for a state without one, and this dereferences
    // it.
    static std::vector<std::string> Names(const Data::ListPtr& events) {
        std::vector<std::string> names;
        for (const auto& event : *events) names.push_back(event->name);
        return names;
    }

    // Returns data whose state 1 has an event for each letter.
    static Data::Ptr WithEvents(std::string_view letters) {
        const auto data = std::make_shared<Data>();
        for (const char letter : letters) {
            // The letter is the one field set here, so events with the same letter are equal to
            // RemoveSameEvents and Combine.
            const auto event = std::make_shared<AnimatorEffectEvent>();
            event->name = letter;
            data->AddEvent(1, event);
        }
        return data;
    }

    const int attack = Animation::Hash("Base Layer.attack");
};

// A names no layer and is still returned for layer 2, while C, bound to layer 0, is left out. The
// time 1.5 becomes 1, and the path loses its leading folders, its "prefab" folder and the doubled
// slash.
TEST_F(AnimatorEventDataTest, ReadsAndPreparesTheJsonForm) {
    const auto data = Data::Load("Sample", /*isReuseData=*/true);
    EXPECT_THAT(Names(data->GetEventList(attack, /*layerIndex=*/2)), ElementsAre("A", "B"));

    const auto& events = *data->GetEventList(attack);
    const auto& effect = dynamic_cast<const AnimatorEffectEvent&>(*events.at(1));
    EXPECT_EQ(events[0]->normalizedTime(), 1);
    EXPECT_EQ(effect.prefabFilePath, "Particle/player/spark.prefab");
    EXPECT_EQ(effect.duration, 20);

    // Pointers are compared here, so the first line proves that the object is shared and the
    // second that a new one was read.
    EXPECT_EQ(Data::Load("Sample", /*isReuseData=*/true), data);
    EXPECT_NE(Data::Load("Sample", /*isReuseData=*/false), data);
}

TEST_F(AnimatorEventDataTest, TheBinaryFormHasTheToolsNamesAndReadsBack) {
    const auto data = Data::Load("Sample", /*isReuseData=*/true);
    const Bytes bytes = Data::SerializeToBinary(*data);
    for (const char* name : {"m_stateEventDir", "KeyValuePairs", "AnimatorEffectEvent", "AnimatorEventBase+EventType",
                             "AnimatorEventBase+m_normalizedTime", "AnimatorEventBase+triBCS"})
        EXPECT_THAT(std::string(bytes.begin(), bytes.end()), HasSubstr(name));

    // Base64 text under a new name makes Load take the binary reader, not the JSON one that
    // produced the data.
    AddFile("Setting/AnimatorEvent/Binary.bytes", Text::Base64(bytes));
    const auto read = Data::Load("Binary", /*isReuseData=*/true)->GetEventList(attack);
    ASSERT_THAT(Names(read), ElementsAre("A", "B", "C"));
    for (std::size_t i = 0; i < read->size(); ++i)
        EXPECT_TRUE(read->at(i)->IsEquals(data->GetEventList(attack)->at(i).get()));
}

TEST_F(AnimatorEventDataTest, ADamagedFileIsLoggedAndCountsAsMissing) {
    // The cut text is still Base64 but holds half a graph, so it fails later than "Noise", which
    // cannot even be decoded. "Open" fails in the JSON parser.
    Bytes half = Data::SerializeToBinary(*WithEvents("AB"));
    half.resize(half.size() / 2);
    AddFile("Setting/AnimatorEvent/Cut.bytes", Text::Base64(half));
    AddFile("Setting/AnimatorEvent/Noise.bytes", "not Base64!");
    AddFile("Setting/AnimatorEvent/Open.json", "{");

    for (const char* name : {"Cut", "Noise", "Open"}) {
        EXPECT_FALSE(Data::Load(name, /*isReuseData=*/true)) << name;
        EXPECT_THAT(Testing::TakeErrors(), testing::SizeIs(1)) << name;
    }
}

TEST_F(AnimatorEventDataTest, AMistakeInJsonCostsOnlyItsEvent) {
    // The first entry has an unknown type and the second an unknown field. Each is dropped with
    // its own message, and the third survives.
    AddFile("Setting/AnimatorEvent/Typo.json", R"({"Base Layer.attack": [
      {"type": "Efect"}, {"type": "Effect", "slot": "FX_hand"}, {"type": "Effect", "name": "sound"}]})");

    EXPECT_THAT(Names(Data::Load("Typo", /*isReuseData=*/true)->GetEventList(attack)), ElementsAre("sound"));
    EXPECT_THAT(Testing::TakeErrors(), ElementsAre(HasSubstr("Efect"), HasSubstr("slot")));
}

TEST_F(AnimatorEventDataTest, EqualEventsAreKeptOnce) {
    const auto data = WithEvents("ABACA");
    EXPECT_TRUE(data->RemoveSameEvents());
    EXPECT_THAT(Names(data->GetEventList(1)), ElementsAre("A", "B", "C"));

    // B is known already, so it leaves the incoming list; D is added and stays there too.
    const auto incoming = WithEvents("BD");
    data->Combine(incoming.get());
    EXPECT_THAT(Names(data->GetEventList(1)), ElementsAre("A", "B", "C", "D"));
    EXPECT_THAT(Names(incoming->GetEventList(1)), ElementsAre("D"));
}

TEST_F(AnimatorEventDataTest, SavesNothingOutsideItsFolder) {
    Testing::AllowError("");
    EXPECT_FALSE(Data::Save("../../../../../escaped", *WithEvents("A"), /*isRefreshAsset=*/false));
}

TEST_F(AnimatorEventDataTest, ScriptsEditTheLists) {
    RunLua(Text::Format("data = AnimatorEventData.Load('Sample', true)  attack = {0}", attack));
    EXPECT_FALSE(Eval<bool>("data:SwitchStateEvents(attack, 7)"));

    // State 7 now has an empty list, which is enough for the swap. The last check loads from the
    // cache and so sees the script's edit in the same object.
    RunLua("data:MakeSureEventList(7)");
    EXPECT_TRUE(Eval<bool>("data:SwitchStateEvents(attack, 7)"));
    EXPECT_THAT(Names(Data::Load("Sample", /*isReuseData=*/true)->GetEventList(7)), ElementsAre("A", "B", "C"));
}
} // namespace
