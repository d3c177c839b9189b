/*
 * Builds a chain of copied pieces below a bone once the character is initialised, then raises it
 * over BackTIme seconds when the birth is complete. An empty baseTrans means that nothing is
 * built, which is how Frame knows to call Init.
 */
#include "game/combat/units/SchoolChain2.h"
#include "engine/scene/Scene.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(SchoolChain2)

void SchoolChain2::Created() { AICharacter = Object()->Get<SchoolAICharacter>(); }

void SchoolChain2::Frame() {
    if (!StartObject || !LinkObject || !AICharacter || !AICharacter->isInited) return;

    if (!baseTrans) Init();
    if (AICharacter->isBirthComplete) CallBackLine();
}

// A Length of 5 with an ObjLen of 0.5 gives 10 links.
int SchoolChain2::ObjCount() const { return ObjLen != 0 ? Round(Length / ObjLen) : 0; }

void SchoolChain2::Init() {
    leftBackTIme = BackTIme;
    baseTrans = Scene::New("SchoolChain2", Game::Utils::SearchHierarchyForBone(Object(), Socket));

    const Placement upright{
        .parent = baseTrans, .position = baseTrans->Position(), .rotation = Rotation::Along(Vec3::Up)};
    endPiece = Scene::Copy(StartObject, upright);
    links.clear();
    for (int i = 0; i < ObjCount(); ++i) links.push_back(Scene::Copy(LinkObject, upright));
    PlacePieces(/*height=*/0);
}

void SchoolChain2::CallBackLine() {
    // Also catches a BackTIme of zero before it can become a divisor below.
    if (leftBackTIme <= 0) {
        Clear();
        SetEnabled(false);
        return;
    }

    baseTrans->SetParent(Object(), Keep::Local); // the bone's animation no longer swings the chain
    leftBackTIme -= Time::Delta();
    // With a Length of 6 and 1.5 of 2 seconds left, the height is 1.5.
    PlacePieces(Length * (1 - leftBackTIme / BackTIme));
}

void SchoolChain2::PlacePieces(float height) {
    const Vec3 bottom = baseTrans->Position() + Vec3::Up * height;
    endPiece->SetPosition(bottom);
    for (std::size_t i = 0; i < links.size(); ++i)
        links[i]->SetPosition(bottom + Vec3::Up * (ObjLen * static_cast<float>(i)));
}

void SchoolChain2::Clear() {
    if (!baseTrans) return;
    baseTrans->SetActive(false);
    // The pieces are children of baseTrans and go with it.
    Scene::Destroy(std::exchange(baseTrans, nullptr));
}
