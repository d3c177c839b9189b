#pragma once
#include "engine/math/Color32.h"
#include "engine/paint/ClipArea.h"
#include "engine/render/Texture.h"
#include <memory>
#include <optional>
#include <vector>

namespace Engine {
// What has been painted into a picture, but isn't in its pixels yet. It gets there as soon as somebody reads or changes
// these pixels, or changes a texture that a shape shows. The rows are then shared among threads, and each thread fills
// all shapes in its rows, one after another. Only the main thread paints.
class ShapeQueue {
  public:
    // Some shapes of one surface.
    class Shapes {
      public:
        virtual ~Shapes() = default;

        // Fills what lies in these rows. Threads call it at the same time, each for rows of its own.
        virtual void Fill(int firstRow, int endRow) const = 0;

        ClipArea::Pixels area; // that they may change
        double effort = 0;     // in pixels of a large picture
    };

    explicit ShapeQueue(const Texture& picture) : target(picture) {}

    ~ShapeQueue() { Unlink(); }

    ShapeQueue(const ShapeQueue&) = delete;

    // `shown` are the textures whose pixels the shapes read; null ones are left out. What these have waiting themselves
    // is filled first, when the time comes.
    void Add(std::unique_ptr<const Shapes> shapes, std::initializer_list<const Texture*> shown = {});
    void Flush();

    // Gives the whole picture one colour.
    void Clear(const RenderTexture::Canvas& canvas, Color32 color);

    // Returns the part of the picture outside which it is transparent.
    ClipArea::Pixels VisibleArea() const;

    // For whoever changes the pixels directly: the next Clear then fills the whole picture.
    void ForgetBackground() { background = {}; }

    // Fills all shapes that show a texture.
    static void FlushReadersOf(const Texture& texture);

  private:
    using Queues = std::vector<ShapeQueue*>;

    void FillWithItself(const Shapes& shapes, std::initializer_list<const Texture*> shown);
    static void Fill(const std::vector<Queues>& stages); // each shows only pictures of those before
    void FillRows(int firstRow, int endRow) const;
    bool Shows(const Texture& texture) const;
    void Unlink();

    const Texture& target;
    std::vector<std::unique_ptr<const Shapes>> waiting;
    int waitingClears = 0;
    std::vector<const Texture*> textures; // that they show; each of them counts its places here

    // What the picture was last cleared to, and the area that has been painted since.
    std::optional<Color32> background;
    ClipArea::Pixels painted;

    // The queues that hold shapes.
    ShapeQueue* next = nullptr;
    static inline ShapeQueue* firstWaiting = nullptr;
};
} // namespace Engine
