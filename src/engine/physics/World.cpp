/*
 * Keeps the colliders of two separate worlds in Bullet's bounding box trees, answers casts and
 * overlaps from them and tells components about trigger contacts. Add and Remove manage reusable
 * slots, and Place copies a collider's shape and pose into its slot and the tree. Casts, overlaps
 * between colliders and steps call Refresh first, which places again what has moved or changed
 * since. Place also sets a slot's `changed` flag, which stays until FindContacts has renewed the
 * contacts of that slot.
 */
#include "engine/physics/World.h"
#include "engine/io/Log.h"
#include "engine/physics/Bodies.h"
#include <algorithm>
#include <cmath>

namespace Engine {
// The worlds are never destroyed: colliders may leave them until the very end.
PhysicsWorld& PhysicsWorld::Space() {
    static PhysicsWorld& world = *new PhysicsWorld;
    return world;
}

PhysicsWorld& PhysicsWorld::Flat() {
    static PhysicsWorld& world = *new PhysicsWorld;
    return world;
}

PhysicsWorld& PhysicsWorld::Of(const Collider& collider) {
    return collider.Kind() == ColliderKind::Flat ? Flat() : Space();
}

BodySolver& PhysicsWorld::Bodies() {
    // Made on first use; elsewhere a null `bodies` means that there is nothing to tell the solver.
    if (!bodies) bodies = std::make_unique<BodySolver>(*this);
    return *bodies;
}

void PhysicsWorld::Add(Collider& collider) {
    // `unused`, the tree and the contacts hold plain pointers to slots, so `memory` must never
    // move its elements.
    if (unused.empty()) unused.push_back(&memory.emplace_back());
    PlacedCollider& placed = *unused.back();
    unused.pop_back();
    // New even for a reused slot. Casts and contacts sort by it, so their order doesn't depend on
    // the tree.
    placed.serial = ++lastSerial;
    placed.collider = &collider;
    placed.object = collider.Object().Get();
    placed.mobile = collider.Kind() == ColliderKind::Mover;
    placed.index = static_cast<int>(active.size());
    // A pose of 0 makes Place treat the collider as altered. The entry must exist before Place,
    // which looks it up by index.
    active.push_back({&placed, placed.object, 0});
    collider.placed = &placed;
    placed.moved = &moved;
    placed.object->Watch(placed);
    Place(placed, true);
}

void PhysicsWorld::Remove(Collider& collider) {
    PlacedCollider* placed = collider.placed;
    if (!placed) return;
    collider.placed = nullptr;
    placed->object->Unwatch(*placed);
    if (bodies) bodies->Forget(*placed);
    if (placed->leaf) tree.remove(placed->leaf);
    // The last entry fills the hole and learns its new index. If the removed one is itself the
    // last, this changes nothing.
    active[std::size_t(placed->index)] = active.back();
    active.back().placed->index = placed->index;
    active.pop_back();
    *placed = {};
    // The slot is emptied but not freed, since contacts may still point to it.
    unused.push_back(placed);
}

void PhysicsWorld::Refresh() {
    const std::uint32_t meshes = TriangleSource::AllChanges();
    // A pose of 0 marks meshes whose triangles have changed, for the loops below to place them.
    if (meshes != seenMeshes)
        for (Active& one : active)
            if (const TriangleSource* source = one.placed->collider->Triangles();
                source && source->TrianglesStamp() != one.placed->meshStamp)
                one.pose = 0;
    for (PoseWatch* watch : moved) {
        auto& placed = static_cast<PlacedCollider&>(*watch);
        placed.entered = false;
        // A slot emptied by Remove has no collider and is passed over.
        if (placed.collider && placed.object->PoseStamp() != active[std::size_t(placed.index)].pose) Place(placed);
    }
    moved.clear();
    // Usually the moved ones were all there was to do. The walk over everything is needed only
    // after a change of meshes or bodies.
    if (meshes == seenMeshes && !outdated) return;
    for (Active& one : active)
        if (one.object->PoseStamp() != one.pose) Place(*one.placed);
    seenMeshes = meshes;
    outdated = false;
}

// Only marks the work: the next Refresh places every collider again and looks up its body anew.
// Pointers to this body are cleared at once, so that none outlives it.
void PhysicsWorld::BodiesChanged(const Body& body) {
    outdated = true;
    for (Active& one : active) {
        one.pose = 0;
        if (one.placed->body == &body) one.placed->body = nullptr;
    }
}

static bool IsSomewhere(const Box& box) { // poses may come off the wire
    // The limits are squares, so they allow about 1e9 metres. Comparisons with NaN are false,
    // which turns such boxes away too.
    return box.size.SquaredLength() < 1e18f && box.center.SquaredLength() < 1e18f;
}

void PhysicsWorld::Place(PlacedCollider& placed, bool isNew) {
    Collider& collider = *placed.collider;
    std::uint32_t& pose = active[std::size_t(placed.index)].pose;
    bool altered = pose == 0;      // not just moved
    placed.object->LocalToWorld(); // so that the stamp tells the next change
    pose = placed.object->PoseStamp();
    placed.trigger = collider.trigger;
    Solid solid;
    if (collider.Kind() == ColliderKind::Mesh) {
        PlaceMesh(placed, collider.Triangles());
        // For a mesh this serves only to notice changes: position, turn and, in place of a half
        // size, the scale. Its triangles come from placed.mesh.
        solid = {Solid::Point, placed.object->ToWorld(collider.center), placed.object->Rotation(), placed.meshScale};
    } else {
        solid = collider.Outline();
    }

    Body* body = bodies ? bodies->Above(*placed.object) : nullptr;
    if (body != placed.body) {
        bodies->Forget(placed);
        placed.body = body;
        altered = true;
    }
    // A mere move doesn't alter the body's shape, but a new body, a changed mesh or a reset pose
    // does.
    if (body && altered) bodies->ShapeChanged(*body);
    if (!altered && solid == placed.solid) return; // written, but not changed

    // Has to compare before placed.solid is overwritten. The first placing is no movement, and
    // once set, `mobile` stays set until the slot is emptied.
    const bool moved = solid.center != placed.solid.center || solid.turn != placed.solid.turn;
    placed.mobile |= body || (moved && !isNew);
    placed.solid = solid;
    placed.bounds = placed.mesh ? placed.mesh->Bounds() : solid.Bounds();
    placed.changed = true;
    ++placed.placings;
    PutIntoTree(placed);
}

void PhysicsWorld::PlaceMesh(PlacedCollider& placed, const TriangleSource* source) {
    Vec3 scale = placed.object->Scale();
    std::uint32_t stamp = source ? source->TrianglesStamp() : 0;
    // Moving or turning keeps the shape, as both are stored beside the triangles; a new scale or
    // stamp asks for another.
    if (!placed.mesh || placed.meshScale != scale || placed.meshStamp != stamp)
        placed.mesh = source ? MeshShape::Of(*source, scale) : nullptr;
    placed.meshScale = scale;
    placed.meshStamp = stamp;
    if (!placed.mesh) return;
    placed.mesh->position = placed.object->ToWorld(placed.collider->center);
    placed.mesh->turn = placed.object->Rotation();
}

void PhysicsWorld::PutIntoTree(PlacedCollider& placed) {
    bool hasShape = IsSomewhere(placed.bounds) && (placed.mesh || placed.collider->Kind() != ColliderKind::Mesh);
    if (!hasShape) {
        if (placed.leaf) tree.remove(placed.leaf);
        placed.leaf = nullptr;
        return;
    }
    Vec3 min = placed.bounds.Min(), max = placed.bounds.Max();
    btDbvtVolume volume = btDbvtVolume::FromMM({min.x, min.y, min.z}, {max.x, max.y, max.z});
    if (placed.leaf) {
        tree.update(placed.leaf, volume, 0.3f); // some air around it, so that small moves don't change the tree
        return;
    }
    placed.leaf = tree.insert(volume, &placed);
    // With 1000 leaves, the 565th insertion since the last rebuild triggers the next. The leaves
    // themselves survive it, so placed.leaf stays valid.
    if (++insertions > tree.m_leaves / 2 + 64) { // the order of insertion can make it lopsided
        tree.optimizeTopDown();
        insertions = 0;
    }
}

void PhysicsWorld::Step(float seconds) {
    // Bodies need current shapes before they move; FindContacts then refreshes again to see where
    // they went.
    Refresh();
    if (bodies) bodies->Step(seconds);
    FindContacts();
}

static std::uint64_t PairOf(const Collider& a, const Collider& b) {
    std::uint64_t first = std::uint32_t(a.InstanceId()), second = std::uint32_t(b.InstanceId());
    // The smaller id goes into the upper half, so both orders give one key: 7 and 3 become 3 << 32
    // | 7.
    return std::min(first, second) << 32 | std::max(first, second);
}

bool PhysicsWorld::Touch(const PlacedCollider& a, const PlacedCollider& b) {
    if (IgnoresLayers(a.object->Layer() & 31, b.object->Layer() & 31)) return false;
    // Ignore marks both colliders, so if either is unmarked the pair can't be in the set and the
    // lookup is saved. Ending an ignored pair leaves the marks.
    if (!a.collider->ignoresSome || !b.collider->ignoresSome) return true;
    return !ignoredPairs.contains(PairOf(*a.collider, *b.collider));
}

void PhysicsWorld::Ignore(Collider& a, Collider& b, bool ignore) {
    if (&a == &b) return;
    if (ignore)
        ignoredPairs.insert(PairOf(a, b));
    else
        ignoredPairs.erase(PairOf(a, b));
    a.ignoresSome |= ignore;
    b.ignoresSome |= ignore;
    a.Changed();
    b.Changed();
}

void PhysicsWorld::Forget(const Collider& collider) {
    if (!collider.ignoresSome) return;
    std::uint32_t id = std::uint32_t(collider.InstanceId());
    std::erase_if(ignoredPairs, [&](std::uint64_t pair) { return pair >> 32 == id || std::uint32_t(pair) == id; });
}

void PhysicsWorld::IgnoreLayers(int a, int b, bool ignore) {
    if (IgnoresLayers(a, b) == ignore) return;
    // The state is known to differ here, so flipping the bit sets it right. The table is kept
    // symmetric; for a == b a second flip would undo the first. Both layers must be from 0 to 31.
    layers[a] ^= 1u << b;
    if (a != b) layers[b] ^= 1u << a;
    for (PhysicsWorld* world : {&Space(), &Flat()})
        world->ForEach([](PlacedCollider& placed) { placed.changed = true; });
}

// Casts

bool PhysicsWorld::Meet(const Probe& probe, const PlacedCollider& placed, float length, Impact& impact) {
    if (!placed.mesh)
        return probe.swept ? Sweep(*probe.swept, probe.direction, length, placed.solid, impact)
                           : Engine::Ray(placed.solid, probe.from, probe.direction, length, impact);
    if (!probe.swept) return placed.mesh->Ray(probe.from, probe.direction, length, impact);
    // The box around the way, no longer than it takes to pass the mesh.
    Box start = probe.swept->Bounds();
    // Keeps the box around the way small even for a very long cast, so that fewer triangles are
    // tried.
    length = std::min(length,
                      Distance(start.center, placed.bounds.center) + start.size.Length() + placed.bounds.size.Length());
    Box way = start.Including({start.center + probe.direction * length, start.size});
    bool any = false;
    placed.mesh->Near(way, [&](const Solid& triangle) {
        Impact one;
        // Triangles seen from behind or edge-on don't stop a sweep, and once one overlaps the
        // start no other can be nearer.
        if (Dot(MeshShape::Facing(triangle), probe.direction) >= 0 || (any && impact.inside)) return;
        if (!Sweep(*probe.swept, probe.direction, length, triangle, one)) return;
        if (any && !one.inside && one.distance >= impact.distance) return;
        impact = one;
        any = true;
    });
    return any;
}

// The path of a probe, for the tree's boxes.
struct ProbePath {
    explicit ProbePath(const PhysicsWorld::Probe& probe)
        : from{probe.from.x, probe.from.y, probe.from.z}, way{probe.direction.x, probe.direction.y, probe.direction.z} {
        // Growing each box by half the swept size lets the sweep be tested as a ray. This needs
        // probe.from to be the centre of the swept solid's bounds.
        const Vec3 half = probe.swept ? probe.swept->Bounds().size * 0.5f : Vec3{};
        extra = {half.x, half.y, half.z};
    }

    // Returns whether the probe meets a box on the first `length` metres.
    bool Reaches(const btDbvtAabbMm& box, float length) const {
        float enter = 0;
        float leave = length;
        for (int axis = 0; axis < 3; ++axis) {
            const float low = box.Mins()[axis] - extra[axis] - from[axis];
            const float high = box.Maxs()[axis] + extra[axis] - from[axis];
            if (way[axis] == 0) {
                if (low > 0 || high < 0) return false;
                continue;
            }
            const float a = low / way[axis];
            const float b = high / way[axis];
            enter = std::max(enter, std::min(a, b));
            leave = std::min(leave, std::max(a, b));
        }
        // The slack, about 1 cm at 1000 m, covers rounding. A box let through wrongly costs one
        // exact test, while one left out would lose a hit.
        return enter <= leave * 1.00001f + 1e-5f;
    }

    std::array<float, 3> from;
    std::array<float, 3> way;
    std::array<float, 3> extra; // half the size of what is swept
};

std::span<const PhysicsWorld::Found> PhysicsWorld::Cast(const Probe& probe, bool onlyNearest) {
    Refresh();
    // The result points into `found`, so it lasts only until the next cast in this world.
    found.clear();
    const ProbePath path(probe);
    float length = probe.length;
    const auto reaches = [&](const btDbvtNode& node) { return path.Reaches(node.volume, length); };
    Walk(reaches, [&](PlacedCollider& placed) {
        if (!(probe.mask >> (placed.object->Layer() & 31) & 1) || &placed == probe.except ||
            (placed.trigger && probe.triggers == Triggers::Skip))
            return;

        Found one;
        if (!Meet(probe, placed, length, one)) return;
        one.placed = &placed;
        if (onlyNearest) {
            if (one.inside) return;
            // `reaches` reads this same variable, so the walk leaves out boxes beyond the nearest
            // hit so far. Farther hits found earlier stay in the list, behind the nearest after
            // sorting.
            length = one.distance;
        }
        found.push_back(one);
    });
    std::ranges::sort(found, {}, [](const Found& one) { return std::pair(one.distance, one.placed->serial); });
    return found;
}

bool PhysicsWorld::Overlap(const PlacedCollider& a, const PlacedCollider& b) {
    // No leaf means no usable shape, or a collider that has left the world.
    if (!a.leaf || !b.leaf || !a.bounds.Overlaps(b.bounds)) return false;
    if (!a.mesh && !b.mesh) return Measure(a.solid, b.solid, false).distance < 0;
    // The one with a mesh goes first, so that a single loop over triangles serves both mixed pairs
    // and two meshes.
    const PlacedCollider &first = a.mesh ? a : b, &second = a.mesh ? b : a;
    bool any = false;
    first.mesh->Near(second.bounds, [&](const Solid& triangle) {
        auto meets = [&](const Solid& other) { any = any || Measure(triangle, other, false).distance < 0; };
        if (any) return;
        if (second.mesh)
            second.mesh->Near(triangle.Bounds(), meets);
        else
            meets(second.solid);
    });
    return any;
}

bool PhysicsWorld::Overlap(const Collider& a, const Collider& b) {
    if (!a.placed || !b.placed || &Of(a) != &Of(b)) return false;
    Of(a).Refresh();
    return Overlap(*a.placed, *b.placed);
}

// Contacts

void PhysicsWorld::FindContacts() {
    Refresh();
    changed.clear();
    for (const Active& one : active) {
        // A new layer doesn't show in the pose stamp, so it is compared here.
        if (int layer = one.object->Layer(); layer != one.placed->layer) {
            one.placed->layer = layer;
            one.placed->changed = true;
        }
        if (one.placed->changed) changed.push_back(one.placed);
    }
    std::swap(contacts, before);
    contacts.clear();
    // Contacts between two unchanged colliders carry over untested; those with a changed one are
    // searched again below.
    for (const Contact& contact : before)
        if (contact.Holds() && !contact.a->changed && !contact.b->changed) contacts.push_back(contact);
    for (PlacedCollider* one : changed)
        Near(one->bounds, [&](PlacedCollider& other) {
            // If both have changed, each would find the other; only the search from the lower
            // serial counts. The flags must therefore stay until all searches are done.
            if (other.object == one->object || (other.changed && other.serial < one->serial)) return;
            if (!(one->trigger || other.trigger) || !(one->mobile || other.mobile)) return;
            if (!Touch(*one, other) || !Overlap(*one, other)) return;
            PlacedCollider *a = one, *b = &other;
            if (a->serial > b->serial) std::swap(a, b);
            contacts.push_back({a->serial, b->serial, a, b});
        });
    for (PlacedCollider* one : changed) one->changed = false;
    std::ranges::sort(contacts, {}, &Contact::Key);

    // Handlers may do anything but run a step, so both lists stand still meanwhile.
    std::size_t old = 0;
    // Walks two sorted lists side by side. With keys 1 and 3 before and 1 and 2 now, 1 lasts, 2
    // begins and 3 ends.
    for (const Contact& contact : contacts) {
        for (; old < before.size() && before[old].Key() < contact.Key(); ++old)
            Tell(before[old], &Component::ContactEnded);
        bool lasts = old < before.size() && before[old].Key() == contact.Key();
        Tell(contact, lasts ? &Component::ContactLasts : &Component::ContactBegan);
        old += lasts;
    }
    for (; old < before.size(); ++old) Tell(before[old], &Component::ContactEnded);
}

void PhysicsWorld::Tell(const Contact& contact, void (Component::*hook)(Collider&)) {
    for (bool second : {false, true}) {
        // This holds for endings too: if the contact no longer holds, ContactEnded isn't called
        // either.
        if (!contact.Holds()) return; // switched off or destroyed meanwhile
        const PlacedCollider &self = second ? *contact.b : *contact.a, &other = second ? *contact.a : *contact.b;
        static std::vector<Ref<Component>>& listeners = *new std::vector<Ref<Component>>; // steps don't nest
        self.object->ComponentsWith(Component::ContactHooks, listeners);
        for (const Ref<Component>& component : listeners) {
            // An earlier handler may have destroyed this component, which is why the list holds
            // references that can turn null.
            if (!component || component->IsPendingDestroy()) continue;
            if (!contact.Holds()) return;
            Log::Guard("contact", [&] { ((*component).*hook)(*other.collider); });
        }
    }
}
} // namespace Engine
