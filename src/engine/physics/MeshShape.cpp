/*
 * Builds a Bullet triangle tree from a TriangleSource and casts rays against it. The corners are
 * copied with the scale already applied, so only position and turn lie between mesh space and the
 * world. A ray goes into mesh space by the inverse turn and its normal comes back by the turn,
 * while lengths stay the same. Input that can't make a shape gives null.
 */
#include "engine/physics/MeshShape.h"
#include "engine/io/Log.h"
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <algorithm>

namespace Engine {
std::unique_ptr<MeshShape> MeshShape::Of(const TriangleSource& source, Vec3 scale) {
    auto given = source.Triangles();
    auto count = source.Corners().size();
    if (given.size() % 3 != 0 || std::ranges::any_of(given, [&](int i) { return i < 0 || std::size_t(i) >= count; })) {
        Log::Warning("A mesh collider's triangles don't fit its corners; it has no shape.");
        return nullptr;
    }
    if (given.empty()) return nullptr;
    std::unique_ptr<MeshShape> made(new MeshShape);
    for (Vec3 corner : source.Corners()) made->corners.push_back(corner * scale);
    made->triangles.assign(given.begin(), given.end());
    // An odd number of negative factors reverses the winding, and with it the side a triangle
    // faces; swapping two corners undoes that.
    if (scale.x * scale.y * scale.z < 0) // mirrored
        for (std::size_t i = 0; i < given.size(); i += 3) std::swap(made->triangles[i], made->triangles[i + 1]);
    Vec3 min = made->corners[std::size_t(given[0])], max = min;
    for (int i : given) {
        Vec3 at = made->corners[std::size_t(i)];
        min = {std::min(min.x, at.x), std::min(min.y, at.y), std::min(min.z, at.z)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y), std::max(max.z, at.z)};
    }
    // Written as a negation so that an extent that is NaN fails as well. The limit is a diagonal
    // of 1e9.
    if (!((max - min).SquaredLength() < 1e18f)) {
        Log::Warning("A mesh collider's corners lie out of range; it has no shape.");
        return nullptr;
    }
    made->localBounds = Box::Between(min, max);
    // Bullet keeps pointers into these vectors and copies nothing, so they must neither change nor
    // go before the shape does.
    made->list = std::make_unique<btTriangleIndexVertexArray>(
        static_cast<int>(given.size() / 3), made->triangles.data(), static_cast<int>(3 * sizeof(int)),
        static_cast<int>(count), &made->corners[0].x, static_cast<int>(sizeof(Vec3)));
    made->shape.reset(new btBvhTriangleMeshShape(made->list.get(), true));
    return made;
}

Box MeshShape::Bounds() const {
    return Solid{Solid::Block, position + turn * localBounds.center, turn, localBounds.size * 0.5f}.Bounds();
}

Box MeshShape::ToLocal(const Box& box) const {
    Rotation back = turn.Inverse();
    return Solid{Solid::Block, back * (box.center - position), back, box.size * 0.5f}.Bounds();
}

bool MeshShape::Ray(Vec3 from, Vec3 direction, float length, Impact& impact) const {
    struct Callback : btTriangleRaycastCallback {
        using btTriangleRaycastCallback::btTriangleRaycastCallback;
        btVector3 normal;

        float reportHit(const btVector3& hitNormal, float fraction, int, int) override {
            normal = hitNormal;
            // Bullet takes this as the new limit, so a later call can only come from a nearer
            // triangle, and the last normal is the one to keep.
            return fraction;
        }
    };

    Vec3 start = turn.Inverse() * (from - position), way = turn.Inverse() * direction;
    // Only the stretch that can meet the mesh: short rays keep their precision, and a ray may be endless.
    float reach = localBounds.size.Length() * 0.5f + 0.01f, middle = Dot(localBounds.center - start, way);
    // With a reach of 5 and the mesh's middle 3000 away, Bullet gets only 2995 to 3005 of the ray.
    // A mesh behind the start or beyond the length leaves first above last.
    float first = std::max(0.0f, middle - reach), last = std::min(length, middle + reach);
    if (!(first <= last)) return false;
    Vec3 a = start + way * first, b = start + way * last;
    Callback callback({a.x, a.y, a.z}, {b.x, b.y, b.z}, btTriangleRaycastCallback::kF_FilterBackfaces);
    shape->performRaycast(&callback, callback.m_from, callback.m_to);
    if (callback.m_hitFraction >= 1) return false;
    // The fraction counts along the shortened stretch, so it is mapped back to the whole ray.
    impact.distance = first + (last - first) * callback.m_hitFraction;
    impact.normal = turn * Vec3{callback.normal.x(), callback.normal.y(), callback.normal.z()}.Normalized();
    impact.point = from + direction * impact.distance;
    impact.inside = false;
    return true;
}
} // namespace Engine
