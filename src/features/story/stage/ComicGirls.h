#pragma once
#include "engine/routine/Callback.h"
#include <memory>
#include <utility>
#include <vector>

namespace Game::Cartoon {
class Cartoon;

// The Live2D girls that a comic borrows from their manager.
class ComicGirls {
  public:
    using Documents = std::vector<std::shared_ptr<Cartoon>>;
    using List = std::vector<std::pair<int, int>>; // girls and suits; below 1 the player's own choice of a suit

    // Loads the girls of all documents, hidden. With `spread`, one after the other.
    static void Preload(const Documents& documents, bool spread, const Engine::Callback<void()>& done);
    // Gives them back in their normal state, together with every further copy of a girl.
    static void Reset(const List& girls, bool isExit);

    // Girls are drawn through textures while a comic plays.
    static void BeginDrawing(bool isCartoonMode);
    static void EndDrawing();
};
} // namespace Game::Cartoon
