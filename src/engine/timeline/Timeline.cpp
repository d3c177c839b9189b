/*
 * Builds a Timeline from JSON text and registers that reader for assets ending in ".timeline".
 * Read parses the root, then ReadTrack and ReadClip make each object and set its members by name.
 * Every step runs within a guard that knows its place in the data, so one bad member or clip
 * doesn't keep the others from loading. The timeline owns its tracks and clips and destroys them
 * with itself.
 */
#include "engine/timeline/Timeline.h"
#include "engine/bundle/AssetKind.h"
#include "engine/bundle/Bundle.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/JsonFile.h"
#include "engine/text/Text.h"

namespace Engine {
REGISTER(TimelineClip, TimelineTrack, Timeline)

using Json::Node;

static Ref<TimelineClip> ReadClip(const Json::JsonFile& file, const Node& node, const std::string& place) {
    auto clip = Json::MakeObject(node, TypeOf<TimelineClip>()).As<TimelineClip>();
    for (const auto& [name, value] : node.Fields())
        if (name != "type")
            file.Within(place + "." + name, [&, &n = name, &v = value] { Json::ReadMember(v, *clip, n); });
    // Checked once all members are read, because they come in whatever order the data has them.
    if (clip->start >= 0 && clip->length >= 0) return clip;
    // Fail doesn't return, so the clip has to be destroyed before it. The caller's push_back is
    // then never reached, and the track goes without this clip.
    Scene::DestroyNow(clip);
    file.Fail("a clip can't begin or last less than 0 seconds");
}

static Ref<TimelineTrack> ReadTrack(const Json::JsonFile& file, const Node& node, const std::string& place) {
    Ref<TimelineTrack> track = new TimelineTrack;
    // Without a type it stays a plain TimelineTrack, whose Make leaves the behaviour to the clip.
    if (node["type"]) track = Json::MakeObject(node, TypeOf<TimelineTrack>()).As<TimelineTrack>();
    for (const auto& [name, value] : node.Fields())
        if (name != "type" && name != "clips")
            file.Within(place + "." + name, [&, &n = name, &v = value] { Json::ReadMember(v, *track, n); });
    file.Each(node["clips"], place + ".clips",
              [&](const Node& clip, const std::string& here) { track->clips.push_back(ReadClip(file, clip, here)); });
    return track;
}

Ref<Timeline> Timeline::Read(std::string_view json, std::string_view fileName, const FindAsset& assets) {
    const Json::JsonFile file(fileName);
    // Turns the asset paths in members into objects. With no finder given, each path counts as not
    // found.
    const Json::References references([&](std::string_view path, const Type& wanted) {
        if (auto asset = assets ? assets(path, wanted) : nullptr) return asset;
        file.Fail("there is no asset \"" + std::string(path) + "\"");
    });
    Node root;
    if (!file.Within("", [&] {
            root = Json::Parse(json);
            file.Known(root, "", {"length", "tracks"});
        }))
        return {};
    Ref<Timeline> timeline = new Timeline;
    timeline->SetName(Path::StemOf(fileName));
    file.Each(root["tracks"], "tracks", [&](const Node& node, const std::string& place) {
        timeline->tracks.push_back(ReadTrack(file, node, place));
        // The length grows to the latest end of a clip: with one from 0.5 for 2 seconds and one
        // from 1 for 1 second, the ends are 2.5 and 2, and it becomes 2.5.
        for (const auto& clip : timeline->tracks.back()->clips)
            timeline->length = std::max(timeline->length, clip->start + clip->length);
    });
    // Read after the tracks, so that a length in the data replaces the computed one, even with a
    // shorter one. When there is none, the computed length is the fallback.
    file.Within("length", [&] { timeline->length = file.Get(root, "length", timeline->length); });
    return timeline;
}

Timeline::~Timeline() {
    for (const auto& track : tracks) {
        for (const auto& clip : track->clips) Scene::DestroyNow(clip);
        Scene::DestroyNow(track);
    }
}

static const AssetKind timelines({".timeline"}, &TypeOf<Timeline>, [](AssetFile& file) -> Ref<Object> {
    return Timeline::Read(Text::FromBytes(file.bytes), file.path,
                          [&](std::string_view path, const Type& wanted) { return file.Find(path, wanted); });
});
} // namespace Engine
