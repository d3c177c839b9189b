/*
 * Turns the text of a model file into Live2DModelData. The asset keeps the stored bytes and reads
 * them when the model is first asked for, with the scramble hook called before and after. The
 * reader takes the parameters first, because drawables, look, eyes, mouth and physics refer to
 * them by name and are linked to their indices. An entry that fails its check throws, is logged
 * and left out, while an error outside the entries costs the whole model.
 */
#include "engine/live2d/Live2DData.h"
#include "engine/bundle/AssetKind.h"
#include "engine/io/Log.h"
#include "engine/live2d/Live2DHooks.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/text/JsonParts.h"
#include <algorithm>

namespace Engine {
using Model = Live2DModelData;
REGISTER(Live2DData, Live2DMaskSize, Model::Parameter, Model::Link, Model::Move, Model::Drawable, Model::Look,
         Model::Mouth, Model::Input, Model::Swing)

int Model::Find(std::string_view parameter) const {
    const auto found = std::ranges::find(parameters, parameter, &Parameter::id);
    return found == parameters.end() ? -1 : static_cast<int>(found - parameters.begin());
}

namespace {
[[noreturn]] void Fail(const std::string& reason) { throw Json::Error(reason); }

// Lives for one read and holds references, so the name and the model must outlast it.
struct Reader {
    const std::string& file;
    Model& model;

    // Logs what an entry of a list lacks. It is then left out.
    template <class Work>
    void Try(std::string_view list, std::size_t index, Work work) const {
        try {
            work();
        } catch (const std::exception& error) {
            Log::Error(file + ": " + std::string(list) + "[" + std::to_string(index) + "]: " + error.what());
        }
    }

    template <class Entry>
    static Entry ReadEntry(const Json::Node& node) {
        Entry entry;
        Json::ReadInto(node, TypeOf<Entry>(), &entry);
        return entry;
    }

    template <class Entry, class Check>
    void Each(const Json::Node& root, std::string_view name, std::vector<Entry>& into, Check check) const {
        const Json::Node& list = root[name];
        for (std::size_t i = 0; i < list.Items().size(); ++i)
            Try(name, i, [&] {
                auto entry = ReadEntry<Entry>(list[i]);
                check(entry);
                // Added after the check, so CheckId compares with earlier entries alone: of two
                // with the same id, the first stays.
                into.push_back(std::move(entry));
            });
    }

    void Link(Model::Link& link) const {
        link.index = model.Find(link.parameter);
        if (link.index < 0) Fail("there is no parameter \"" + link.parameter + "\"");
    }

    template <class Entry>
    static void CheckId(const Entry& entry, const std::vector<Entry>& others) {
        if (entry.id.empty() || entry.id.find('/') != std::string::npos) Fail("an id has letters, and no \"/\"");
        if (std::ranges::find(others, entry.id, &Entry::id) != others.end()) Fail("the id is taken");
    }

    // A fault in a single move throws out of here too, and so costs the whole drawable.
    void CheckDrawable(Model::Drawable& drawable) const {
        CheckId(drawable, model.drawables);
        const std::size_t count = drawable.vertices.size();
        if (!drawable.uv.empty() && drawable.uv.size() != count) Fail("each vertex has one \"uv\"");
        if (drawable.triangles.size() % 3) Fail("a triangle has three corners");
        for (const int corner : drawable.triangles)
            if (corner < 0 || std::size_t(corner) >= count) Fail("there is no vertex " + std::to_string(corner));
        for (Model::Move& move : drawable.moves) {
            Link(move);
            // Such a move would have no way along which to grow. The default is compared as Read
            // has clamped it, not as the file gives it.
            if (move.at == model.parameters[std::size_t(move.index)].normal) Fail("a move leads away from the default");
            if (move.shifts.size() > 1 && move.shifts.size() != count) Fail("a move has one shift, or one a vertex");
        }
    }

    void Read(std::string_view text) {
        // The drawables wait here because the parameters that their moves name are read further
        // down. The index goes along so that a later message names the entry's place in the file,
        // even when entries before it were dropped.
        std::vector<std::pair<std::size_t, Model::Drawable>> drawables; // by index; nearly all of the file
        const Json::Node root = Json::ParseInParts(text, "drawables", [&](std::size_t i, const Json::Node& node) {
            Try("drawables", i, [&] { drawables.emplace_back(i, ReadEntry<Model::Drawable>(node)); });
        });
        if (!root.Is(Json::Kind::Object)) Fail("a model is an object");
        for (const Json::Node& texture : root["textures"].Items())
            model.textures.push_back(texture.Or<std::string>("")); // by index, so none is left out
        Each(root, "parameters", model.parameters, [&](Model::Parameter& parameter) {
            CheckId(parameter, model.parameters);
            // Written as a negation so that a NaN on either side fails as well.
            if (!(parameter.min < parameter.max)) Fail("\"min\" lies below \"max\"");
            // A default outside the range is moved to its nearer end: 5 in a range of 0 to 1
            // becomes 1.
            parameter.normal = Clamp(parameter.normal, parameter.min, parameter.max);
        });
        for (auto& [i, drawable] : drawables)
            Try("drawables", i, [&, &drawable = drawable] {
                CheckDrawable(drawable);
                model.drawables.push_back(std::move(drawable));
            });
        const auto link = [&](Model::Link& entry) { Link(entry); };
        Each(root, "look", model.look, link);
        Each(root, "eyes", model.eyes, link);
        Each(root, "mouth", model.mouth, link);
        // An input with an unknown parameter costs the whole swing. With steps of 1/60 second, the
        // highest drag takes 50 / 60 = 0.83 of the speed in a step, so it slows a weight without
        // turning it round.
        Each(root, "physics", model.physics, [&](Model::Swing& swing) {
            Link(swing);
            for (Model::Input& input : swing.inputs) Link(input);
            // Beyond this the steps of the simulation would no longer follow it.
            if (!(swing.stiffness > 0 && swing.stiffness <= 1000 && swing.drag >= 0 && swing.drag <= 50))
                Fail("\"stiffness\" is at most 1000, \"drag\" at most 50");
        });
    }
};

// Loading just copies the bytes; parsing waits for Model.
const AssetKind models({".live2d"}, &TypeOf<Live2DData>, [](AssetFile& file) -> Ref<Object> {
    return new Live2DData(file.name, {file.bytes.begin(), file.bytes.end()});
});

constexpr std::string_view mark = "scrambled\n";
} // namespace

Live2DData::Live2DData(std::string name, Bytes file) : Asset(std::move(name)), bytes(std::move(file)) {
    scrambled = bytes.size() >= mark.size() && std::equal(mark.begin(), mark.end(), bytes.begin());
    // The mark goes, line break included, so the hook gets the bytes after it.
    if (scrambled) bytes.erase(bytes.begin(), bytes.begin() + mark.size());
}

std::shared_ptr<const Model> Live2DData::Model() {
    // A failed read leaves null here, so the next call tries again.
    if (model) return model;
    const auto scramble = [&] {
        if (scrambled) Log::Guard("Live2D data", [&] { Live2DHooks::scramble(bytes); });
    };
    auto read = std::make_shared<Live2DModelData>();
    scramble();
    const bool isRead = Log::Guard("Live2D model " + Name(), [&] {
        const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        Reader{Name(), *read}.Read(text);
    });
    // Runs after a failed read too, since the guard has caught the error. The bytes are then back
    // in their stored form, ready for another read after Forget. The text view above must not be
    // used from here on.
    scramble();
    return model = isRead ? std::move(read) : nullptr;
}
} // namespace Engine
