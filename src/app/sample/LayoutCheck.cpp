#include "app/sample/LayoutCheck.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include <algorithm>
#include <cmath>

namespace Sample {
using namespace Engine;

namespace {
constexpr float DesignHeight = 720;
constexpr float Margin = 4;          // that a text keeps from the left and right edge of its plate
constexpr float MinPlateSize = 8;    // what is thinner is a line or a mark
constexpr float Tolerance = 3;       // by which things may overlap
constexpr float VisibleAlpha = 0.2f; // less is hardly seen
constexpr float OpaqueAlpha = 0.7f;  // more hides what lies behind

// What passes by, follows something in the world, or belongs to the developers' tools may lie over anything.
constexpr std::string_view Passing[] = {"PanelScreenEffect", "PanelSimple",     "PanelAchieve", "UI_HUD",
                                        "UI_CafeHud",        "UI_Live2DEffect", "MiniMap",      "UI_GM"};

// A graphic as it is seen. Lengths are those of a screen 720 high.
struct Piece {
    Graphic* graphic;
    UiText* text; // null for a picture
    Rect whole;
    Rect seen; // without what a mask cuts off
    float alpha;

    const Ref<SceneObject>& Object() const { return graphic->Object(); }
};

Rect Intersection(const Rect& a, const Rect& b) {
    const float left = std::max(a.xMin, b.xMin);
    const float bottom = std::max(a.yMin, b.yMin);
    const float right = std::min(a.XMax(), b.XMax());
    const float top = std::min(a.YMax(), b.YMax());
    return {left, bottom, std::max(right - left, 0.0f), std::max(top - bottom, 0.0f)};
}

bool Overlap(const Rect& a, const Rect& b) {
    const Rect common = Intersection(a, b);
    return common.width > Tolerance && common.height > Tolerance;
}

// Returns by how much a part sticks out of something, or comes nearer to its sides than the margin; else 0.
float Excess(const Rect& part, const Rect& whole, float margin = 0) {
    return std::max({0.0f, whole.xMin + margin - part.xMin, part.XMax() + margin - whole.XMax(), whole.yMin - part.yMin,
                     part.YMax() - whole.YMax()});
}

bool IsPassing(const SceneObject& object) {
    if (std::ranges::count(Passing, object.Name())) return true;
    const auto above = object.Parent();
    return above && IsPassing(*above);
}

std::string PathOf(const SceneObject& object) {
    const auto above = object.Parent();
    const bool isWindow = !above || above->Name() == "UI";
    return isWindow ? object.Name() : PathOf(*above) + "/" + object.Name();
}

// Returns the rectangle of a picture, or that of a text's letters.
Rect PlaceOf(Graphic& graphic, const UiText* text, const Camera* camera, float scale) {
    std::vector<Vec3> corners;
    if (text)
        for (const UiVertex& vertex : graphic.Mesh().vertices)
            corners.push_back(graphic.Object()->ToWorld(vertex.position));
    else
        std::ranges::copy(graphic.Rect().WorldCorners(), std::back_inserter(corners));
    if (corners.empty()) return {};

    Vec2 min{INFINITY, INFINITY};
    Vec2 max{-INFINITY, -INFINITY};
    for (const Vec3& corner : corners) {
        const Vec2 point = (camera ? camera->WorldToScreen(corner) : corner).XY() * scale;
        min = {std::min(min.x, point.x), std::min(min.y, point.y)};
        max = {std::max(max.x, point.x), std::max(max.y, point.y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

void AddPieces(const Camera* camera, std::vector<Piece>& pieces) {
    const float scale = DesignHeight / static_cast<float>(Screen::Height());
    for (const Ref<Canvas>& canvas : Canvas::ShownBy(camera)) {
        if (canvas->Outermost()->Mode() == CanvasMode::World) continue;
        for (const auto& [graphic, scope] : canvas->Graphics(camera)) {
            const float alpha = scope.alpha * graphic->Color().a;
            if (alpha < VisibleAlpha || dynamic_cast<HitArea*>(graphic) || IsPassing(*graphic->Object())) continue;

            auto* text = dynamic_cast<UiText*>(graphic);
            const Rect whole = PlaceOf(*graphic, text, camera, scale);
            Rect seen = whole;
            if (scope.clip) {
                const Rect& clip = scope.clip->Bounds();
                seen = Intersection(whole,
                                    {clip.xMin * scale, clip.yMin * scale, clip.width * scale, clip.height * scale});
            }
            if (seen.width > 0 && seen.height > 0) pieces.push_back({graphic, text, whole, seen, alpha});
        }
    }
}

// From the back to the front.
std::vector<Piece> VisiblePieces() {
    std::vector<Piece> pieces;
    std::vector<Ref<Camera>> cameras;
    Camera::All(cameras);
    for (const Ref<Camera>& camera : cameras)
        if (!camera->target) AddPieces(camera.Get(), pieces);
    AddPieces(nullptr, pieces);
    return pieces;
}

// A text may lie over the end of a bar, or over a mark.
bool CanBePlate(const Piece& piece) {
    const auto* image = dynamic_cast<const Image*>(piece.graphic);
    const bool isBar = image && image->Kind() == ImageKind::Filled;
    return !piece.text && !isBar && std::min(piece.whole.width, piece.whole.height) >= MinPlateSize;
}

// Looks at one text or control, and at what lies in front of it or holds it.
class Look {
  public:
    Look(const std::vector<Piece>& all, std::size_t index, const Rect& window, std::vector<std::string>& faults)
        : all(all), index(index), piece(all[index]), window(window), faults(faults) {}

    void Run() {
        std::vector<std::string> covers;
        for (std::size_t front = index + 1; front < all.size(); ++front) {
            if (Hides(all[front])) return; // a dialog or a list lies over it
            if (Covers(all[front])) covers.push_back("is partly covered by " + PathOf(*all[front].Object()));
        }
        for (const std::string& cover : covers) Report(cover);

        if (const float excess = Excess(piece.seen, window); excess > Tolerance) Report("leaves the window", excess);
        if (piece.text && piece.seen == piece.whole) CheckPlate();
    }

  private:
    // A dialog's shade hides what lies behind it, too. It takes the touches, unlike an effect over the whole screen.
    bool Hides(const Piece& front) const {
        if (front.text || Excess(piece.seen, front.seen) > Tolerance || piece.Object()->IsOrIsAbove(front.Object()))
            return false;
        const bool isOverAll = Excess(window, front.seen) <= Tolerance;
        return isOverAll ? front.graphic->takesHits : front.alpha >= OpaqueAlpha;
    }

    // A control may carry anything, and a shade over the whole of a text is meant.
    bool Covers(const Piece& front) const {
        if (!Overlap(piece.seen, front.seen)) return false;
        if (!piece.text)
            return !front.text && !piece.Object()->IsOrIsAbove(front.Object()) &&
                   Excess(piece.seen, front.seen) > Tolerance;
        return front.text || Excess(piece.seen, front.seen) > Tolerance;
    }

    // The plate of a text is the nearest picture behind it on an object above it or beside one of those.
    void CheckPlate() {
        for (std::size_t i = index; i-- > 0;) {
            const Piece& plate = all[i];
            const auto holder = plate.Object()->Parent();
            const bool isPlate = CanBePlate(plate) && holder && holder->IsOrIsAbove(piece.Object()) &&
                                 plate.whole.Contains(piece.whole.Center());
            if (!isPlate) continue;
            if (const float excess = Excess(piece.whole, plate.whole, std::min(Margin, plate.whole.width / 10));
                excess > 1)
                Report("is too large for " + PathOf(*plate.Object()), excess);
            return;
        }
    }

    void Report(const std::string& what, float length = 0) {
        std::string fault = PathOf(*piece.Object()) + " " + what;
        if (length > 0) fault += " by " + std::to_string(std::lround(length));
        faults.push_back(fault);
    }

    const std::vector<Piece>& all;
    std::size_t index;
    const Piece& piece;
    const Rect& window;
    std::vector<std::string>& faults;
};
} // namespace

std::vector<std::string> FindLayoutFaults() {
    const Vec2 screen = Screen::Size();
    const Rect window{0, 0, DesignHeight * screen.x / screen.y, DesignHeight};
    const std::vector<Piece> pieces = VisiblePieces();

    std::vector<std::string> faults;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const Piece& piece = pieces[i];
        const auto control = piece.Object()->Get<Control>();
        const bool isBackdrop = Excess(window, piece.seen) <= Tolerance;
        const bool matters = piece.text || (control && control->Works() && !isBackdrop);
        if (matters && Overlap(piece.seen, window)) Look(pieces, i, window, faults).Run();
    }
    return faults;
}
} // namespace Sample
