/*
 * Converts between cells and points of the world, and draws the cells as a mesh. Drawing gathers
 * four corners per cell in shared buffers, hands them to the mesh and returns a grid with the same
 * measures, so that positions worked out later match the picture. Positions in the world depend on
 * where the showing object is at the time of the call. The functions at the end work out which
 * cells a piece of furniture covers when it is put down or turned.
 */
#include "features/cafe/grid/CellGrid.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/grid/RoomDiyTools.h"
#include "game/assets/Assets.h"

namespace Game {
using Engine::Cut, Engine::Floor, Engine::Rect, Engine::Vec2, Engine::Vec3;

namespace {
constexpr std::size_t MaxCells = 1 << 16; // a table could ask for any number

Vec2 CellAt(int x, int y) { return {static_cast<float>(x), static_cast<float>(y)}; }

// What a draw collects. Meshes are built on the main thread only, one after the other.
std::vector<Vec3> vertices;
std::vector<int> triangles;
std::vector<Vec2> uv;

void ClearBuffers() {
    vertices.clear();
    triangles.clear();
    uv.clear();
}
} // namespace

// Mesh must still exist here and in GridWorldPos; SetActive alone checks for it.
float CellGrid::Yaw() const { return Mesh->Object()->Angles().y; }

Vec3 CellGrid::GridLocalPos(int x, int y) const {
    const float first = Cell.x * x + Cell.x * 0.5f, second = Cell.y * y + Cell.y * 0.5f;
    return Start + (isVertical ? Vec3{first, second, Height} : Vec3{first, Height, second});
}

Vec3 CellGrid::GridWorldPos() const { return Mesh->Object()->Position(); }

Vec3 CellGrid::GetGridPos(int x, int y) const {
    const Vec3 local = GridLocalPos(x, y);
    // The angle's sign must stay opposite to that in OnGround, which undoes this turn. The
    // object's scale isn't applied in either.
    const Vec2 turned = RoomDiyTools::GetRotatedPoint(Vec2{local.x, local.z}, {}, -Yaw());
    return Vec3{turned.x, local.y, turned.y} + GridWorldPos();
}

Vec2 CellGrid::OnGround(Vec3 position) const {
    const Vec3 way = position - GridWorldPos();
    return RoomDiyTools::GetRotatedPoint(Vec2{way.x, way.z}, {}, Yaw());
}

Vec2 CellGrid::GetGridIndex(Vec3 position) const {
    if (!isVertical) {
        const Vec2 point = OnGround(position);
        // Floor, unlike Cut, keeps points before the first cell apart from it: -0.2 gives -1, not
        // 0.
        return CellAt(Floor((point.x - Start.x) / Cell.x), Floor((point.y - Start.z) / Cell.y));
    }

    const Vec3 way = position - GridWorldPos();
    const int angle = Cut(Yaw() + 0.1f) % 360; // a hair below a whole degree is that degree
    // At 90 and 180 degrees the columns run against the world's axis, so they are counted from the
    // other end. With 4 columns of 1 m around the object, a point 0.1 m along x is in column 2 at
    // 0 degrees, but in 4 - 1 - 2 = 1 at 180. This needs cells that are centred on the object.
    const bool isAlongX = angle == 0 || angle == 180, isMirrored = angle == 90 || angle == 180;
    const int column = Floor(((isAlongX ? way.x : way.z) - Start.x) / Cell.x);
    const int row = Floor((way.y - Start.y) / Cell.y);
    return CellAt(isMirrored ? Cut(Size.x) - 1 - column : column, row);
}

Vec2 CellGrid::GetNearestGridIndex(Vec3 position) const {
    if (isVertical) {
        Logger::Error("GetNearestGridIndex cannot calc vertical directory");
        return {};
    }
    const Vec2 point = OnGround(position);
    return CellAt(Cut((point.x - Start.x) / Cell.x + 0.5f), Cut((point.y - Start.z) / Cell.y + 0.5f));
}

bool CellGrid::CheckOutOfRange(const Rect& cells) const {
    // The maximum is the last covered cell, not the edge behind it, hence >=. On a width of 3.7,
    // which counts as 3, a range from 0 to 2 fits and one from 1 to 3 doesn't.
    return cells.xMin < 0 || cells.yMin < 0 || Cut(cells.XMax()) >= Cut(Size.x) || Cut(cells.YMax()) >= Cut(Size.y);
}

Vec3 CellGrid::CenterOf(const Rect& cells) const {
    return (GridLocalPos(Cut(cells.xMin), Cut(cells.yMin)) + GridLocalPos(Cut(cells.XMax()), Cut(cells.YMax()))) / 2;
}

void CellGrid::SetActive(bool isShown) const {
    if (Mesh) Mesh->Object()->SetActive(isShown);
}

CellGrid CellMesh::Draw(const Holder& holder, const Layout& layout, std::span<const Block> blocks) {
    const int columns = std::max(Cut(layout.size.x), 0), rows = std::max(Cut(layout.size.y), 0);
    // Checked before anything is touched, so the surface keeps its former mesh if this throws.
    if (static_cast<std::size_t>(columns) * rows > MaxCells)
        throw Engine::Error(Engine::Text::Format("a grid of {0} by {1} cells is too large", columns, rows));
    const Vec2 cell = layout.cell;
    // Uses the whole cells, not the size asked for: 3.7 columns of 1 m begin 1.5 m before the
    // centre.
    const Vec2 corner{layout.center.x - cell.x * columns * 0.5f, layout.center.y - cell.y * rows * 0.5f};
    const auto isLeftOut = [&](int x, int y) {
        return std::ranges::any_of(
            blocks, [&](const Block& b) { return b.size() >= 4 && b[0] <= x && x <= b[2] && b[1] <= y && y <= b[3]; });
    };

    ClearBuffers();
    for (int x = 0; x < columns; ++x) {
        for (int y = 0; y < rows; ++y) {
            if (isLeftOut(x, y)) continue;
            const float first = corner.x + cell.x * (x + 0.5f), second = corner.y + cell.y * (y + 0.5f);
            const Vec3 center =
                layout.isVertical ? Vec3{first, second, layout.height} : Vec3{first, layout.height, second};
            AddCell(center, cell, layout.isVertical);
        }
    }
    FillMesh(holder);

    CellGrid grid;
    grid.Mesh = holder;
    // Leaves the height at 0 because GridLocalPos adds it. The blocks aren't recorded, so the
    // grid's range check counts left-out cells as part of the surface.
    grid.Start = layout.isVertical ? Vec3{corner.x, corner.y, 0} : Vec3{corner.x, 0, corner.y};
    grid.Size = layout.size;
    grid.Cell = cell;
    grid.Height = layout.height;
    grid.isVertical = layout.isVertical;
    return grid;
}

void CellMesh::Draw(const Holder& holder, std::span<const Vec3> centers, Vec2 cell) {
    ClearBuffers();
    for (const Vec3 center : centers) AddCell(center, cell, /*isVertical=*/false);
    FillMesh(holder);
}

std::vector<Engine::Ref<Engine::Material>> CellMesh::LoadMaterials(const std::vector<std::string>& paths, int later) {
    std::vector<Engine::Ref<Engine::Material>> copies;
    for (const std::string& path : paths) {
        const auto material = Assets::Load<Engine::Material>(path, Assets::Way::Temp10);
        // A missing material shortens the result, so its indices needn't match those of the paths.
        if (!material) continue;
        copies.push_back(material->Copy());
        copies.back()->SetQueue(material->Queue() + later);
        Engine::Resources::Adopt(copies.back());
        // Each cell shows the whole picture. One that needn't repeat is drawn several times as fast.
        if (const auto picture = material->MainTexture()) picture->wrap = Engine::TextureWrap::Clamp;
    }
    return copies;
}

void CellMesh::AddCell(Vec3 center, Vec2 cell, bool isVertical) {
    const int first = static_cast<int>(vertices.size());
    const Vec3 right{cell.x * 0.5f, 0, 0};
    const Vec3 up = isVertical ? Vec3{0, cell.y * 0.5f, 0} : Vec3{0, 0, cell.y * 0.5f};
    vertices.insert(vertices.end(),
                    {center - right - up, center - right + up, center + right - up, center + right + up});
    // The corners are lower left, upper left, lower right, upper right. Both triangles run round
    // in the same direction, so they face the same side.
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 1, first + 3, first + 2});
    uv.insert(uv.end(), {{0, 0}, {0, 1}, {1, 0}, {1, 1}});
}

void CellMesh::FillMesh(const Holder& holder) {
    const Engine::Ref<Engine::Mesh> mesh = holder->OwnMesh();
    mesh->Clear();
    mesh->SetVertices(vertices);
    mesh->SetTriangles(triangles);
    mesh->data.uv = uv;
    mesh->ComputeNormals();
    mesh->ComputeBounds();
    ClearBuffers();
}

Rect CoveredCells(Vec2 surface, SVector2 extent, int x, int y) {
    // The upper limit is applied last and wins. On 10 cells, a piece of 3 (extent 2) put at 9
    // begins at 8 and ends at 10, which CheckOutOfRange then refuses.
    const int startX = std::min(Cut(surface.x) - extent.x, std::max(0, x));
    const int startY = std::min(Cut(surface.y) - extent.y, std::max(0, y));
    return {static_cast<float>(startX), static_cast<float>(startY), static_cast<float>(extent.x),
            static_cast<float>(extent.y)};
}

std::uint32_t TurnedBy(std::uint32_t rotation, int delta) {
    // The remainder of a negative number is negative, so 360 is added before the last one: 0
    // turned by -90 gives 270. Reducing delta first keeps the sum from overflowing.
    return static_cast<std::uint32_t>((static_cast<int>(rotation % 360) + delta % 360 + 360) % 360);
}

TurnedFootprint::TurnedFootprint(Vec2 start, Vec2 size, float rotation, float delta) {
    const Vec2 turnedSize = RoomDiyTools::GetRotatedPoint(size, {}, -rotation);
    // A turned size can have negative sides: (2, 1) at 90 degrees becomes (1, -2), which covers 1
    // by 2 cells.
    const Vec2 end = start + Vec2{std::abs(turnedSize.x), std::abs(turnedSize.y)};
    const Vec2 center = (start + end) / 2;
    const Vec2 a = RoomDiyTools::GetRotatedPoint(start, center, -delta);
    const Vec2 b = RoomDiyTools::GetRotatedPoint(end, center, -delta);

    // Sine and cosine leave a rest, which would let a long piece creep.
    const auto toHalfCell = [](float value) { return Engine::Round(value * 2) * 0.5f; };
    // After the turn either corner may be the lower one on an axis.
    low = {toHalfCell(std::min(a.x, b.x)), toHalfCell(std::min(a.y, b.y))};
    high = {toHalfCell(std::max(a.x, b.x)), toHalfCell(std::max(a.y, b.y))};
}
} // namespace Game
