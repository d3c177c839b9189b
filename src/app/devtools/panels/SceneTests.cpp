/*
 * Tries out cut-scenes, timelines, a 2D figure and meshes, with parts that do not depend on each
 * other. The components ask DevTools::Admit before they set themselves up. TestPlaySequence
 * replaces its copies at each play, GWPlayable steers a director and logs its events, and
 * ModelUtils takes the mesh data once and draws from it in each frame.
 */
#include "app/devtools/panels/SceneTests.h"
#include "app/devtools/Gate.h"
#include "core/Logger.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/config/records/Items.h"
#include "game/config/tables/CsvFile.h"
#include "game/utils/Utils.h"

REGISTER(TestPlaySequence, GWPlayable, Game::Animation2DTest, ModelUtils)

using namespace Engine;

// Cut-scenes

void TestPlaySequence::Started() {
    if (Game::DevTools::Admit(*this) && isAutoPlayInStart) Play();
}

void TestPlaySequence::Frame() {
    if (Input::KeyDown(static_cast<int>(Key::Space))) Play();
}

void TestPlaySequence::DeleteSequences() {
    // The exchange empties the list before anything is destroyed, so no reference to a destroyed
    // copy stays in it.
    for (const SequencePtr& copy : std::exchange(cloneSeqs, {}))
        if (copy) Scene::DestroyNow(copy->Object());
}

void TestPlaySequence::Play() {
    // The old copies must go before the search below: they stand beside their sources and could be
    // taken for sources themselves.
    DeleteSequences();
    if (sequences.empty()) sequences = Object()->AllBelow<CutScene>(Include::Inactive);
    for (const SequencePtr& source : sequences) {
        if (!source) continue;
        const SequencePtr copy = Scene::Copy(source, {.parent = source->Object()->Parent()});
        cloneSeqs.push_back(copy);
        // A copy that plays itself would copy without end.
        for (const auto& test : copy->Object()->AllBelow<TestPlaySequence>(Include::Inactive)) Scene::DestroyNow(test);
        // An inactive ancestor would keep the copy hidden, and the search also finds inactive
        // cut-scenes, so the whole chain up to the root is switched on.
        for (Ref<SceneObject> at = copy->Object(); at; at = at->Parent()) at->SetActive(true);
        copy->Stop();
        copy->Play();
    }
}

// Timelines

static void LogDirector(std::string_view label, const Director& director) {
    // Prints the director's own time beside the engine's, so that the two can be compared at each
    // event.
    Log::Info(Text::Format("{0} : directorTime={1} state={2} curTime={3}", label, director.Time(), director.State(),
                           Time::Now()));
}

void GWPlayable::Created() {
    if (!Game::DevTools::Admit(*this)) return;
    if (!pd) pd = Object()->Get<Director>();
    if (!pd) return;
    Log::Info(Text::Format("pd.duration : {0}  state: {1}", pd->Length(), pd->State()));
    pd->whenPlayed.Add({this, &GWPlayable::CallPlay});
    pd->whenStopped.Add({this, &GWPlayable::CallStop});
    pd->whenPaused.Add({this, &GWPlayable::CallPause});
}

void GWPlayable::CallPlay(const DirectorPtr& director) { LogDirector("CallPlay", *director); }

void GWPlayable::CallStop(const DirectorPtr& director) { LogDirector("CallStop", *director); }

void GWPlayable::CallPause(const DirectorPtr& director) { LogDirector("CallPause", *director); }

void GWPlayable::Play() {
    if (!pd) return;
    pd->Play();
    Log::Info(Text::Format(" Begin Play={0}", Time::Now()));
}

void GWPlayable::DrawGui() {
    constexpr float Step = 80;
    Rect place{100, 100, 200, 60};
    const auto isPressed = [&](std::string_view label) {
        // Drawing a button and testing it are one call, and each call moves the next place on:
        // yMin is 100, 180, 260 and then 340.
        const bool result = Gui::Button(place, label);
        place.yMin += Step;
        return result;
    };

    if (isPressed("Play")) Play();
    // isPressed stands before the test of pd, so that the button is drawn and the next one keeps
    // its place even without a director.
    if (isPressed("Stop") && pd) pd->Stop();
    if (isPressed("Pause") && pd) pd->Pause();
    if (isPressed("Resume") && pd) pd->Resume();
}

// A flat figure

namespace Game {
void Animation2DTest::Load() {
    Logger::Info("Load................111");
    const auto figure =
        AssetCache::Alloc("Assets/_Game/AssetBundle/2D Animation/prefab/login.prefab", AssetType::Object);
    if (!figure) return;
    Utils::ChangeLayer(figure, "UI", /*isContainChilds=*/true);

    const auto holder = Scene::New("test 2d animation");
    holder->SetPosition({9, -5, 1});
    figure->SetParent(holder);
    // Set after the parent, so that zero means the holder's place, (9, -5, 1).
    figure->SetLocalPosition({});
    Show();
}

void Animation2DTest::Show() { Logger::Info("load 2d animation ok."); }

void Animation2DTest::Fun() { CsvFile::Load<CharacterCardItemBaseInfo>("Item/CharacterCard.txt", 2); }
} // namespace Game

// Meshes

void ModelUtils::Started() {
    if (!Game::DevTools::Admit(*this)) return;
    // A skinned mesh is preferred to a plain one. If neither is found, a mesh named in the scene
    // stays.
    if (const auto skin = Object()->Below<SkinnedMeshRenderer>())
        mesh = skin->mesh;
    else if (const auto holder = Object()->Below<MeshHolder>())
        mesh = holder->SharedMesh();
    if (!mesh) return;
    // These are copies taken once: the lines follow the object as it moves, but not later changes
    // of the mesh or the bending of a skin.
    vertices = mesh->Vertices();
    normals = mesh->data.normals;
    tangents = mesh->data.tangents;
}

void ModelUtils::Frame() {
    if (!mesh || !Drawing::showsDebugLines) return;
    if (drawVetex) DrawVertex();
    if (drawNormal) DrawNormal();
    if (drawTangent) DrawTangent();
    if (drawBinormal) DrawBinormal();
}

// A star of three lines stands for each vertex.
void ModelUtils::DrawVertex() const {
    // With the default scale of 0.02 the arms reach 0.001 from the vertex. They lie along the
    // world's axes, so they do not turn with the object.
    const float radius = scale * 0.05f;
    for (const Vec3 vertex : vertices)
        for (const Vec3 axis : {Vec3::Right, Vec3::Up, Vec3::Forward}) {
            const Vec3 middle = Object()->ToWorld(vertex);
            Drawing::DebugLine(middle - axis * radius, middle + axis * radius, Color::Black);
        }
}

void ModelUtils::DrawRays(const std::vector<Vec3>& directions, Color color) const {
    // A mesh may lack normals or tangents. Each vertex needs a direction at its own index, so with
    // too few of them nothing is drawn.
    if (directions.size() < vertices.size()) return;
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const Vec3 from = Object()->ToWorld(vertices[i]);
        Drawing::DebugLine(from, from + Object()->DirectionToWorld(directions[i]) * scale, color);
    }
}

void ModelUtils::DrawNormal() const { DrawRays(normals, Color::Blue); }

void ModelUtils::DrawTangent() const {
    std::vector<Vec3> directions;
    for (const Vec4& tangent : tangents) directions.push_back({tangent.x, tangent.y, tangent.z});
    DrawRays(directions, Color::Green);
}

void ModelUtils::DrawBinormal() const {
    std::vector<Vec3> directions;
    // Stops at the shorter list: a mesh with 100 vertices and normals but no tangents gives no
    // directions, and DrawRays then returns at once.
    for (std::size_t i = 0; i < std::min(normals.size(), tangents.size()); ++i)
        directions.push_back(Cross(normals[i], {tangents[i].x, tangents[i].y, tangents[i].z}));
    DrawRays(directions, Color::Red);
}
