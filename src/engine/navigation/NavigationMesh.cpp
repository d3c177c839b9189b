/*
 * Turns descriptions of walkable ground into mesh assets, from JSON text or from saved bytes, and
 * writes the bytes back. Both ways of loading fill a NavigationSource and end in Make, where
 * FieldOf checks the settings, areas and positions and builds the field. SetSource goes through
 * the same check, so a mesh's field belongs to a source that has passed it. Save and Load have to
 * agree on the order and width of every value.
 */
#include "engine/navigation/NavigationMesh.h"
#include "engine/bundle/AssetKind.h"
#include "engine/io/ByteStream.h"
#include "engine/io/File.h"
#include "engine/navigation/Field.h"
#include "engine/navigation/Navigation.h"
#include "engine/reflect/Register.h"
#include "engine/text/JsonFile.h"
#include "engine/text/Text.h"
#include <cmath>

namespace Engine {
REGISTER(NavigationMesh, NavigationSettings)
using Json::Node;

namespace {
constexpr std::uint32_t Mark = 0x3156414e, Longest = 100000; // "NAV1"; metres

// NaN and infinity fail too, since no comparison with them holds here.
bool Reasonable(Vec3 v) { return std::abs(v.x) < Longest && std::abs(v.y) < Longest && std::abs(v.z) < Longest; }

void CheckArea(int area) {
    // Blocked, which is -1, passes as well. The upper end comes from masks having 32 bits.
    if (area < NavigationSource::Blocked || area > 31) throw Error("areas go from 0 to 31");
}

class Reader : Json::JsonFile {
  public:
    Reader(std::string_view file, NavigationSource& s) : JsonFile(file), source(s) {}

    void Read(const Node& root) {
        Known(root, "", {"settings", "areas", "boxes", "triangles"});
        Within("settings", [&] {
            if (root["settings"]) Json::ReadInto(root["settings"], TypeOf<NavigationSettings>(), &source.settings);
        });
        // Areas have to be read before boxes and triangles, because Area looks their names up in
        // the source.
        for (const auto& [name, number] : root["areas"].Fields())
            Within("areas." + name, [&] {
                CheckArea(number.As<int>());
                source.names.push_back({name, number.As<int>()});
            });
        Each(root["boxes"], "boxes", [&](const Node& node, const std::string& place) {
            Known(node, place, {"center", "size", "angles", "area"});
            // All parts are read before the box is added, so one with a mistake leaves nothing
            // half filled behind.
            source.blocks.push_back({Point(node["center"]), Point(node["size"]),
                                     Rotation::FromAngles(node["angles"] ? Point(node["angles"]) : Vec3()),
                                     Area(node)});
        });
        Each(root["triangles"], "triangles", [&](const Node& node, const std::string& place) {
            Known(node, place, {"corners", "area"});
            const Node& corners = node["corners"];
            source.triangles.push_back({Point(corners[0]), Point(corners[1]), Point(corners[2]), Area(node)});
        });
    }

  private:
    static Vec3 Point(const Node& node) {
        Vec3 point;
        Json::ReadInto(node, TypeOf<Vec3>(), &point);
        if (!Reasonable(point)) throw Error("this lies out of range");
        return point;
    }

    int Area(const Node& node) const {
        const Node& area = node["area"];
        if (!area) return 0;
        int number = NavigationSource::Blocked;
        if (auto name = area.TryText()) {
            if (*name == "Blocked") return number;
            number = Navigation::AreaOf(*name);
            // The file's own names override what Navigation::AreaOf found, and the last one wins
            // if a name comes twice. With "Cafe" set to 9 in the file, a box there gets 9 and not
            // the usual 7. "Blocked" was settled before, so a name can't redefine it.
            for (const auto& own : source.names)
                if (own.name == *name) number = own.area;
            if (number < 0) throw Error("there is no area \"" + *name + "\"");
        } else
            number = area.As<int>();
        CheckArea(number);
        return number;
    }

    NavigationSource& source;
};

void Write(ByteStream& to, Vec3 v) {
    for (float part : {v.x, v.y, v.z}) to.Write<float>(part);
}

Vec3 ReadPoint(ByteReader& from) {
    Vec3 v;
    for (float* part : {&v.x, &v.y, &v.z}) *part = from.Read<float>();
    return v;
}

std::uint32_t ReadCount(ByteReader& from, std::size_t sizeOfOne) {
    auto count = from.Read<std::uint32_t>();
    // Checked before anything is resized, so a broken count can't ask for huge memory. With 100
    // bytes left and 41 for each box, at most 2 are accepted. Dividing avoids the overflow that
    // multiplying the count could bring.
    if (count > from.Left() / sizeOfOne) throw Error("a navigation mesh's data is cut short");
    return count;
}

std::shared_ptr<NavigationField> FieldOf(const NavigationSource& source) {
    const NavigationSettings& s = source.settings;
    // Written as the negation of what is allowed, so that NaN is refused too. The radius is
    // limited in cells: with a cell of 0.2 it may be 10 metres at most.
    if (!(s.cell >= 0.02f && s.cell <= 10 && s.radius >= 0 && s.radius <= 50 * s.cell && s.height >= 0.1f &&
          s.height <= 100 && s.climb >= 0 && s.climb < s.height && s.slope >= 0 && s.slope <= 90 && s.tile >= 16 &&
          s.tile <= 1024))
        throw Error("a navigation mesh has impossible settings");
    for (const auto& block : source.blocks) {
        CheckArea(block.area);
        // The turned size is checked as well, because a loaded rotation is four free numbers and
        // could hold NaN or throw the box far out.
        if (!Reasonable(block.center) || !Reasonable(block.size) || !Reasonable(block.turn * block.size))
            throw Error("a box lies out of range");
    }
    for (const auto& triangle : source.triangles) {
        CheckArea(triangle.area);
        for (Vec3 corner : {triangle.a, triangle.b, triangle.c})
            if (!Reasonable(corner)) throw Error("a triangle lies out of range");
    }
    return std::make_shared<NavigationField>(source);
}
} // namespace

NavigationMesh::~NavigationMesh() = default;

void NavigationMesh::SetSource(NavigationSource value) {
    // The field is built from the new value while the old source is still in place, so after a
    // throw the mesh is unchanged. The two moves below then replace source and field together.
    auto made = FieldOf(value); // may throw
    source = std::move(value);
    field = std::move(made);
}

// The asset is only made when nothing can fail any more: it would live on.
Ref<NavigationMesh> NavigationMesh::Make(std::string name, NavigationSource source) {
    // The field has to be made before the source is moved from.
    auto field = FieldOf(source);
    Ref<NavigationMesh> mesh = new NavigationMesh(std::move(name));
    mesh->source = std::move(source);
    mesh->field = std::move(field);
    return mesh;
}

Ref<NavigationMesh> NavigationMesh::Read(std::string_view text, std::string_view file) {
    NavigationSource source;
    Reader(file, source).Read(Json::Parse(text));
    return Make(Path::StemOf(file), std::move(source));
}

Bytes NavigationMesh::Save() const {
    // The order of these writes is the format, so a change here needs the same one in Load and in
    // its sizes for ReadCount. One signed byte is enough for an area, which goes from -1 to 31.
    ByteStream to;
    to.Write<std::uint32_t>(Mark);
    to.WriteText(Name());
    const NavigationSettings& s = source.settings;
    for (float part : {s.cell, s.radius, s.height, s.climb, s.slope}) to.Write<float>(part);
    to.Write<std::int32_t>(s.tile);
    to.Write<std::uint32_t>(source.names.size());
    for (const auto& name : source.names) {
        to.WriteText(name.name);
        to.Write<std::int8_t>(name.area);
    }
    to.Write<std::uint32_t>(source.blocks.size());
    for (const auto& block : source.blocks) {
        Write(to, block.center);
        Write(to, block.size);
        for (float part : {block.turn.x, block.turn.y, block.turn.z, block.turn.w}) to.Write<float>(part);
        to.Write<std::int8_t>(block.area);
    }
    to.Write<std::uint32_t>(source.triangles.size());
    for (const auto& triangle : source.triangles) {
        for (Vec3 corner : {triangle.a, triangle.b, triangle.c}) Write(to, corner);
        to.Write<std::int8_t>(triangle.area);
    }
    return to.Take();
}

Ref<NavigationMesh> NavigationMesh::Load(BytesView bytes) {
    ByteReader from(bytes);
    // The length is tested first, so data of under four bytes gets this message instead of a
    // failed read.
    if (from.Left() < 4 || from.Read<std::uint32_t>() != Mark) throw Error("this is no navigation mesh");
    std::string name = from.ReadText();
    NavigationSource source;
    NavigationSettings& s = source.settings;
    for (float* part : {&s.cell, &s.radius, &s.height, &s.climb, &s.slope}) *part = from.Read<float>();
    s.tile = from.Read<std::int32_t>();
    source.names.resize(ReadCount(from, 2));
    for (auto& area : source.names) {
        area.name = from.ReadText();
        area.area = from.Read<std::int8_t>();
        // Names are checked here because FieldOf only looks at the areas of boxes and triangles.
        CheckArea(area.area);
    }
    // A box takes 41 bytes: six floats for centre and size, four for the turn, and one byte for
    // the area.
    source.blocks.resize(ReadCount(from, 41));
    for (auto& block : source.blocks) {
        block.center = ReadPoint(from);
        block.size = ReadPoint(from);
        for (float* part : {&block.turn.x, &block.turn.y, &block.turn.z, &block.turn.w}) *part = from.Read<float>();
        block.area = from.Read<std::int8_t>();
    }
    // A triangle takes 37 bytes: nine floats and one byte.
    source.triangles.resize(ReadCount(from, 37));
    for (auto& triangle : source.triangles) {
        for (Vec3* corner : {&triangle.a, &triangle.b, &triangle.c}) *corner = ReadPoint(from);
        triangle.area = from.Read<std::int8_t>();
    }
    // Settings, positions and the areas of boxes and triangles are still unchecked at this point.
    // Make does that, and throws before an asset exists.
    return Make(std::move(name), std::move(source));
}

// As people write it, or as saved.
static const AssetKind meshes({".navigation"}, &TypeOf<NavigationMesh>, [](AssetFile& file) -> Ref<Object> {
    // The first byte is enough to tell: saved data begins with the "N" of the mark, which no JSON
    // text can start with. An empty file counts as saved data, and Load refuses it.
    const bool isText = !file.bytes.empty() && file.bytes[0] != (Mark & 0xff);
    if (isText) return NavigationMesh::Read(Text::FromBytes(file.bytes), file.path);
    const Ref<NavigationMesh> mesh = NavigationMesh::Load(file.bytes);
    // The file's name replaces the one that was saved inside.
    mesh->SetName(file.name);
    return mesh;
});
} // namespace Engine
