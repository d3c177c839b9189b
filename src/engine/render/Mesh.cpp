/*
 * Keeps a mesh's triangles in one list of corner numbers, cut into parts by the running end
 * positions in ends. Changes to vertices or parts go through methods that keep those ends and
 * corner numbers valid and then report the change. Bounds, for the whole and for each bone, are
 * worked out when first asked for and kept until ComputeBounds drops them. Combine builds a new
 * mesh from single parts of others and renumbers their vertices and bones.
 */
#include "engine/render/Mesh.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include <algorithm>

namespace Engine {
REGISTER(Mesh, Mesh::Data, Mesh::BoneWeights, Mesh::BlendShape)

Ref<Mesh> Mesh::Copy() const {
    auto* copy = new Mesh(Name());
    copy->data = data;
    copy->isReadable = isReadable;
    copy->vertices = vertices;
    copy->triangles = triangles;
    copy->ends = ends;
    copy->bounds = bounds;
    copy->boundsKnown = boundsKnown;
    return copy;
}

// Triangles with a corner beyond the new end are dropped whole, part by part. Going from four
// vertices to three removes {1, 3, 2} but keeps {0, 1, 2}. The arrays in data keep their old
// lengths.
void Mesh::SetVertices(std::vector<Vec3> value) {
    bool shrinks = value.size() < vertices.size();
    vertices = std::move(value);
    ComputeBounds();
    TrianglesChanged();
    if (!shrinks || std::ranges::all_of(triangles, [&](int i) { return std::size_t(i) < vertices.size(); })) return;
    for (int part = 0; part < PartCount(); ++part) {
        // The survivors are gathered in a list of their own because old is a view into triangles,
        // which SetTriangles rewrites.
        std::vector<int> kept;
        auto old = Triangles(part);
        for (std::size_t i = 0; i + 2 < old.size(); i += 3)
            if (std::size_t(std::max({old[i], old[i + 1], old[i + 2]})) < vertices.size())
                kept.insert(kept.end(), &old[i], &old[i] + 3);
        SetTriangles(std::move(kept), part);
    }
}

std::span<const int> Mesh::Triangles(int part) const {
    if (part < 0 || part >= PartCount()) throw Error(Describe() + " has no part " + std::to_string(part) + ".");
    // Each part begins where the one before it ends. With ends {6, 9}, part 1 begins at 6 and has
    // 3 numbers. The returned view is good only until the triangles change.
    std::size_t begin = part == 0 ? 0 : ends[std::size_t(part) - 1];
    return {triangles.data() + begin, ends[std::size_t(part)] - begin};
}

// Everything is checked before anything is changed, so a throw leaves the mesh as it was. The
// vertices must therefore be set before the triangles that use them.
void Mesh::SetTriangles(std::vector<int> value, int part) {
    if (value.size() % 3 != 0) throw Error(Describe() + ": each triangle needs three corners.");
    for (int corner : value)
        if (corner < 0 || std::size_t(corner) >= vertices.size())
            throw Error(Describe() + " has no vertex " + std::to_string(corner) + ".");
    auto old = Triangles(part);
    auto at = triangles.begin() + (old.data() - triangles.data());
    std::ptrdiff_t growth = std::ptrdiff_t(value.size()) - std::ptrdiff_t(old.size());
    at = triangles.erase(at, at + std::ptrdiff_t(old.size()));
    triangles.insert(at, value.begin(), value.end());
    // This part and all later ones end further on by the growth: with ends {3, 6}, giving part 0
    // six numbers instead of three makes {6, 9}. A negative growth wraps around as an unsigned
    // number, and the addition wraps it back to the right sum.
    for (std::size_t i = std::size_t(part); i < ends.size(); ++i) ends[i] += std::size_t(growth);
    TrianglesChanged();
}

void Mesh::SetPartCount(int count) {
    constexpr int MaxParts = 0xffff;
    if (count > MaxParts) throw Error("A mesh can't have " + std::to_string(count) + " parts.");
    // New parts are empty and begin at the end of the list; parts taken away lose their triangles.
    // From ends {6, 9}, a count of 3 gives {6, 9, 9}, and a count of 1 gives {6} and cuts the list
    // to six numbers. At least one part remains.
    ends.resize(std::size_t(std::max(count, 1)), triangles.size());
    triangles.resize(ends.back());
    TrianglesChanged();
}

void Mesh::Clear() {
    data = {};
    vertices.clear();
    triangles.clear();
    ends.assign(1, 0);
    ComputeBounds();
    TrianglesChanged();
}

void Mesh::ComputeNormals() {
    data.normals.assign(vertices.size(), {});
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        std::size_t a = std::size_t(triangles[i]), b = std::size_t(triangles[i + 1]), c = std::size_t(triangles[i + 2]);
        Vec3 normal = Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]); // large triangles count more
        // Triangles that share a vertex add to the same normal and so look smooth there; vertices
        // that merely lie at the same place keep separate normals.
        for (std::size_t corner : {a, b, c}) data.normals[corner] += normal;
    }
    for (Vec3& normal : data.normals) normal = normal.Normalized();
}

Box Mesh::Bounds() const {
    // This may be a box given to SetBounds, which holds until ComputeBounds is called.
    if (boundsKnown) return bounds;
    boundsKnown = true;
    if (vertices.empty()) return bounds = {};
    Vec3 min = vertices.front(), max = min;
    for (Vec3 v : vertices) {
        min = {std::min(min.x, v.x), std::min(min.y, v.y), std::min(min.z, v.z)};
        max = {std::max(max.x, v.x), std::max(max.y, v.y), std::max(max.z, v.z)};
    }
    return bounds = Box::Between(min, max);
}

const std::vector<std::optional<Box>>& Mesh::BoneBounds() const {
    // The lengths tell whether the boxes are up to date. Code that changes weights or bind poses
    // but not their count must call ComputeBounds to have them made anew.
    if (boneBounds.size() == data.bindPoses.size()) return boneBounds;
    boneBounds.assign(data.bindPoses.size(), {});
    for (std::size_t i = 0; i < std::min(vertices.size(), data.boneWeights.size()); ++i)
        for (std::size_t k = 0; k < 4; ++k) {
            const auto bone = static_cast<std::size_t>(data.boneWeights[i].bones[k]);
            // Unused entries name bone 0 with weight 0, so without this check they would stretch
            // that bone's box. A negative bone number has become a huge one in the cast and is
            // left out as well.
            if (data.boneWeights[i].weights[k] <= 0 || bone >= boneBounds.size()) continue;
            const Box point{data.bindPoses[bone].Point(vertices[i]), {}};
            boneBounds[bone] = boneBounds[bone] ? boneBounds[bone]->Including(point) : point;
        }
    return boneBounds;
}

// Appends a mesh's values for some of its vertices. If only some of the joined meshes have them, the others get
// `missing`.
template <class T>
static void Append(std::vector<T>& all, const std::vector<T>& more, std::size_t before, const std::vector<int>& used,
                   T missing) {
    // As long as no mesh has brought values, the array stays empty, which means not set.
    if (more.empty() && all.empty()) return;
    // Fills up for earlier meshes that had none: if three vertices came without uv and 24 follow
    // with uv, the first three get the missing value and the array ends at 27.
    all.resize(before, missing);
    for (const int vertex : used)
        all.push_back(static_cast<std::size_t>(vertex) < more.size() ? more[static_cast<std::size_t>(vertex)]
                                                                     : missing);
}

Ref<Mesh> Mesh::Combine(std::span<const Entry> entries) {
    Ref<Mesh> whole = new Mesh("Combined");
    whole->SetPartCount(static_cast<int>(entries.size()));
    Data& to = whole->data;
    std::vector<std::vector<int>> parts;
    for (const Entry& entry : entries) {
        const Data& from = entry.mesh->data;
        const std::vector<Vec3>& vertices = entry.mesh->vertices;
        const std::size_t before = whole->vertices.size();
        // Taken before this entry's bones are added, as its bone numbers move up by this much. An
        // entry's bones are added even if an earlier entry brought the same mesh.
        const int firstBone = static_cast<int>(to.bindPoses.size());

        // A part takes along only the vertices that it uses: most meshes have several parts.
        const auto triangles = entry.mesh->Triangles(entry.part);
        std::vector<int> used(triangles.begin(), triangles.end());
        std::ranges::sort(used);
        used.erase(std::unique(used.begin(), used.end()), used.end());

        for (const int vertex : used) whole->vertices.push_back(vertices[static_cast<std::size_t>(vertex)]);
        Append(to.normals, from.normals, before, used, {});
        Append(to.tangents, from.tangents, before, used, {});
        Append(to.colors, from.colors, before, used, Color32(255, 255, 255));
        Append(to.uv, from.uv, before, used, {});
        Append(to.uv2, from.uv2, before, used, {});
        Append(to.boneWeights, from.boneWeights, before, used, {});
        for (std::size_t i = before; i < to.boneWeights.size(); ++i)
            for (int& bone : to.boneWeights[i].bones) bone += firstBone;
        to.bindPoses.insert(to.bindPoses.end(), from.bindPoses.begin(), from.bindPoses.end());

        std::vector<int>& corners = parts.emplace_back();
        for (const int vertex : triangles)
            corners.push_back(static_cast<int>(before + (std::ranges::lower_bound(used, vertex) - used.begin())));
    }
    for (std::size_t i = 0; i < parts.size(); ++i) whole->SetTriangles(std::move(parts[i]), static_cast<int>(i));
    return whole;
}
} // namespace Engine
