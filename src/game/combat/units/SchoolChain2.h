#pragma once
#include "engine/scene/Component.h"
#include <string>
#include <vector>

class SchoolAICharacter;

// The chain on which a monster is let down. It stands upright on a bone during the birth; afterwards it is pulled up
// and removed, and the component switches itself off.
class SchoolChain2 : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    ObjectRef StartObject; // prefab of the end piece
    ObjectRef LinkObject;  // prefab of a link
    float ObjLen = 0;      // metres of one link
    float Length = 0;      // metres of the whole chain
    std::string Socket;
    float BackTIme = 0; // seconds that the pull takes

    void Created() override;
    void Frame() override;

    // Returns the number of links.
    int ObjCount() const;
    // Destroys the pieces; the next frame lays them out anew.
    void Clear();

    DESCRIBE(SchoolChain2, (Engine::Component), StartObject, LinkObject, ObjLen, Length, Socket, BackTIme)

  private:
    void Init();
    void CallBackLine();
    void PlacePieces(float height);

    Engine::Ref<SchoolAICharacter> AICharacter;
    ObjectRef baseTrans; // holds the pieces
    ObjectRef endPiece;
    std::vector<ObjectRef> links;
    float leftBackTIme = 0;
};
