#pragma once
#include "engine/Asset.h"
#include "engine/io/Bytes.h"
#include "engine/math/Box.h"
#include "engine/math/Rotation.h"
#include <memory>
#include <vector>

namespace Engine {
class NavigationField;

// For whom a mesh is made, in metres and degrees.
struct NavigationSettings {
    float cell = 0.2f;                                         // how fine it is
    float radius = 0.4f, height = 2, climb = 0.4f, slope = 45; // of who walks on it
    int tile = 64; // cells on each side of the pieces that are made anew when an obstacle cuts them; links reach as far
    DESCRIBE(NavigationSettings, (), cell, radius, height, climb, slope, tile)
};

// What one can walk on, and what stands in the way.
struct NavigationSource {
    static constexpr int Blocked = -1; // an area where nobody walks

    struct Block { // solid
        Vec3 center, size;
        Rotation turn = Rotation::Identity;
        int area = 0;
        bool operator==(const Block&) const = default;
    };

    struct Triangle { // faces the side from which its corners run clockwise
        Vec3 a, b, c;
        int area = 0;
    };

    struct AreaName {
        std::string name;
        int area;
    };

    NavigationSettings settings;
    std::vector<Block> blocks;
    std::vector<Triangle> triangles;
    std::vector<AreaName> names; // besides the usual ones, see Navigation::AreaOf
};

// Where one can walk. It does nothing until it is placed with Navigation::AddMesh, or by a NavigationSurface.
class NavigationMesh final : public Asset {
  public:
    explicit NavigationMesh(std::string name = {}) : Asset(std::move(name)) {}

    ~NavigationMesh() override;

    const NavigationSource& Source() const { return source; }

    void SetSource(NavigationSource value); // throws when it is too large or has impossible measures

    // As people write it (".navigation"). Everything may be left out; an area is a name or a number, and "Blocked" is
    // solid only:
    //     {
    //       "settings": {"cell": 0.2, "radius": 0.4, "height": 2, "climb": 0.4, "slope": 45},
    //       "areas": {"Cafe": 7},
    //       "boxes": [{"center": [0, -0.5, 0], "size": [20, 1, 20], "angles": [0, 45, 0], "area": "Cafe"}],
    //       "triangles": [{"corners": [[0, 0, 0], [0, 0, 5], [5, 0, 5]], "area": "Walkable"}]
    //     }
    // A mistake is logged with its file and place, and the rest still loads.
    static Ref<NavigationMesh> Read(std::string_view text, std::string_view file);
    Bytes Save() const;
    static Ref<NavigationMesh> Load(BytesView bytes); // throws for anything that Save didn't write

    static Ref<NavigationMesh> Make(std::string name, NavigationSource source); // throws as SetSource does

    const std::shared_ptr<NavigationField>& Field() const { return field; } // null while it is empty

  private:
    NavigationSource source;
    std::shared_ptr<NavigationField> field;
    DESCRIBE(NavigationMesh, (Asset), Save)
};
} // namespace Engine
