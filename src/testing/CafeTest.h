#pragma once
#include "features/cafe/items/NCafeItem.h"
#include "testing/GameTest.h"

namespace Testing {
// The sample's cafe, without an account: a house with nothing but its built-in pieces.
//
//     const auto table = AddPiece(RoundTable, 57);
//     ASSERT_TRUE(Place(57, CafeFloor, 3, 2));
class CafeTest : public GameTest {
  protected:
    // Ids of the sample's pieces. The guid of a floor or wall is its id.
    enum Piece : std::uint32_t {
        CafeFloor = 2,
        RestFloor = 10,
        RoundTable = 1001,
        Sofa,
        Plant,
        Vase,
        Carpet,
        Picture,
        Lamp,
        BlueCounter,
        Tiles,
        Wallpaper
    };

    void SetUp() override;
    void TearDown() override;

    // Loads the scene and enters it.
    void EnterCafe();
    void LeaveCafe();

    // Puts a piece into the store, as the server does.
    static Game::NCafeItemPtr AddPiece(std::uint32_t templateId, std::uint32_t guid);

    // Puts a stored piece onto another one, with its first cell there.
    static bool Place(std::uint32_t guid, std::uint32_t surface, int x, int y);
};
} // namespace Testing
