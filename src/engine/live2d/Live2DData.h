#pragma once
#include "engine/Asset.h"
#include "engine/io/Bytes.h"
#include "engine/math/Vec.h"
#include <memory>
#include <vector>

namespace Engine {
DEFINE_ENUM(Live2DBlend, int, Normal, Additive, Multiply, NormalMasked, AdditiveMasked, MultiplyMasked)
DEFINE_ENUM(Live2DAxis, int, X, Y, Z)

// What a Live2D model is made of:
//
//     {
//       "textures": ["texture_00.png"],
//       "parameters": [{"id": "PARAM_ANGLE_X", "min": -30, "max": 30, "default": 0}],
//       "drawables": [
//         {"id": "D_FACE", "texture": 0, "blend": "NormalMasked", "masks": ["D_HEAD"], "opacity": 1,
//          "vertices": [[-1, 0], [0, 2], [1, 0]], "uv": [[0, 0], [0.5, 1], [1, 0]], "triangles": [0, 1, 2],
//          "moves": [{"parameter": "PARAM_ANGLE_X", "at": 30, "shifts": [[0.2, 0]], "opacity": -0.5}]}
//       ],
//       "look": [{"parameter": "PARAM_ANGLE_X", "axis": "X", "factor": 30}],
//       "eyes": [{"parameter": "PARAM_EYE_L_OPEN"}],
//       "mouth": [{"parameter": "PARAM_MOUTH_OPEN_Y", "closed": 0, "open": 1}],
//       "physics": [{"parameter": "PARAM_HAIR", "inputs": [{"parameter": "PARAM_ANGLE_X", "weight": 1}],
//                    "stiffness": 60, "drag": 4, "wind": [1, 0, 0]}]
//     }
//
// A move is complete when its parameter is at that value, and grows evenly on the way there from the default. Its
// shifts are one for each vertex, or one for all. Later drawables lie over earlier ones. A mistake is logged and costs
// the entry that it stands in.
struct Live2DModelData {
    struct Parameter {
        std::string id;
        float min = 0, max = 1, normal = 0;

        DESCRIBE_CLASS(Parameter, ()) {
            MEMBERS(Parameter, id, min, max)
            d.Member("default", &Parameter::normal);
        }
    };

    // Whatever names a parameter has its place in the list, too.
    struct Link {
        std::string parameter;
        int index = -1;
        DESCRIBE(Link, (), parameter)
    };

    struct Move : Link {
        float at = 1, opacity = 0;
        std::vector<Vec2> shifts;
        DESCRIBE(Move, (Link), at, opacity, shifts)
    };

    struct Drawable {
        std::string id, name; // the scene object's name; the id when it is empty
        int texture = 0;
        Live2DBlend blend = Live2DBlend::Normal;
        std::vector<std::string> masks;
        float opacity = 1;
        std::vector<Vec2> vertices, uv;
        std::vector<int> triangles;
        std::vector<Move> moves;
        DESCRIBE(Drawable, (), id, name, texture, blend, masks, opacity, vertices, uv, triangles, moves)
    };

    struct Look : Link {
        Live2DAxis axis = Live2DAxis::X;
        float factor = 1; // the parameter's change when the head is turned as far as it goes
        DESCRIBE(Look, (Link), axis, factor)
    };

    struct Mouth : Link {
        float closed = 0, open = 1;
        DESCRIBE(Mouth, (Link), closed, open)
    };

    struct Input : Link {
        float weight = 1;
        DESCRIBE(Input, (Link), weight)
    };

    struct Swing : Link { // a weight on a spring, which the inputs pull
        std::vector<Input> inputs;
        float stiffness = 60, drag = 4;
        Vec3 wind; // the directions in which wind pushes
        DESCRIBE(Swing, (Link), inputs, stiffness, drag, wind)
    };

    std::vector<std::string> textures;
    std::vector<Parameter> parameters;
    std::vector<Drawable> drawables;
    std::vector<Look> look;
    std::vector<Link> eyes;
    std::vector<Mouth> mouth;
    std::vector<Swing> physics;

    int Find(std::string_view parameter) const; // -1 when there is none
};

// The asset (".live2d"). A file whose first line is "scrambled" goes on with bytes that the game's hook makes readable.
// They are kept as they were stored.
class Live2DData final : public Asset {
  public:
    explicit Live2DData(std::string name = {}, Bytes file = {});

    bool IsScrambled() const { return scrambled; }

    std::shared_ptr<const Live2DModelData> Model(); // read when first asked for; null when nothing can be read

    void Forget() { model = nullptr; } // until it is asked for again

  private:
    Bytes bytes;
    bool scrambled = false;
    std::shared_ptr<const Live2DModelData> model;
    DESCRIBE(Live2DData, (Asset), IsScrambled)
};
} // namespace Engine
