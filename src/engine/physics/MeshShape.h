#pragma once
#include "engine/physics/Solid.h"
#include "engine/physics/TriangleSource.h"
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <memory>
#include <vector>

namespace Engine {
// The triangles of a mesh collider at one scale, sorted for quick search, and their place in the world.
class MeshShape {
  public:
    // Null when there are no triangles.
    static std::unique_ptr<MeshShape> Of(const TriangleSource& source, Vec3 scale);

    Vec3 position;
    Rotation turn = Rotation::Identity;
    Box Bounds() const;

    btBvhTriangleMeshShape& Bullet() { return *shape; }

    // Triangles are only met from the side that they face.
    bool Ray(Vec3 from, Vec3 direction, float length, Impact& impact) const;

    // Calls visit(triangle as a Solid) for those near a box, in the world.
    template <class Visit>
    void Near(const Box& box, Visit visit) const {
        struct Callback : btTriangleCallback {
            const MeshShape& mesh;
            Visit& visit;

            Callback(const MeshShape& m, Visit& v) : mesh(m), visit(v) {}

            void processTriangle(btVector3* corners, int, int) override {
                visit(Solid::OneTriangle(mesh.ToWorld(corners[0]), mesh.ToWorld(corners[1]), mesh.ToWorld(corners[2])));
            }
        } callback(*this, visit);

        Box local = ToLocal(box);
        Vec3 min = local.Min(), max = local.Max();
        shape->processAllTriangles(&callback, {min.x, min.y, min.z}, {max.x, max.y, max.z});
    }

    static Vec3 Facing(const Solid& triangle) {
        auto& [a, b, c] = triangle.corners;
        return Cross(b - a, c - a);
    }

  private:
    MeshShape() = default;

    Vec3 ToWorld(const btVector3& v) const { return position + turn * Vec3{v.x(), v.y(), v.z()}; }

    Box ToLocal(const Box& box) const;

    std::vector<Vec3> corners;
    std::vector<int> triangles;
    Box localBounds;
    std::unique_ptr<btTriangleIndexVertexArray> list;
    std::unique_ptr<btBvhTriangleMeshShape> shape;
};
} // namespace Engine
