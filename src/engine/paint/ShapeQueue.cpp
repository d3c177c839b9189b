/*
 * Holds shapes back until somebody needs their pixels, then fills them row by row on several
 * threads. Add puts shapes into a queue, which hangs in a static list while it holds any, and
 * counts the queue in the waitingReaders of the textures that it shows. Painting into such a
 * texture first flushes its readers, so that they still show the old pixels. Flush sorts the
 * queues that it depends on into stages, Fill lays their rows one below another for the threads,
 * and Unlink then takes back the list entry and the counts.
 */
#include "engine/paint/ShapeQueue.h"
#include "engine/paint/PixelWords.h"
#include "engine/paint/Rows.h"
#include <algorithm>
#include <atomic>
#include <bit>
#include <thread>

namespace Engine {
namespace {
// For a picture that is painted, but never read.
constexpr std::size_t MaxWaiting = 50'000;
constexpr int MaxWaitingClears = 4;

// Gives an area one colour.
class Blank final : public ShapeQueue::Shapes {
  public:
    Blank(const RenderTexture::Canvas& target, ClipArea::Pixels place, Color32 value)
        : canvas(target), color(std::bit_cast<std::uint32_t>(value)) {
        area = place;
        // A pixel counts as a quarter here: an area of 100 by 40 has an effort of 1000.
        effort = static_cast<double>(area.right - area.left) * (area.top - area.bottom) / 4;
    }

    void Fill(int firstRow, int endRow) const override {
        auto* const pixels = reinterpret_cast<PixelWords::Word*>(canvas.pixels.data());
        for (std::ptrdiff_t row = firstRow; row < endRow; ++row)
            std::fill(pixels + row * canvas.width + area.left, pixels + row * canvas.width + area.right, color);
    }

  private:
    RenderTexture::Canvas canvas;
    std::uint32_t color;
};
} // namespace

void ShapeQueue::Add(std::unique_ptr<const Shapes> shapes, std::initializer_list<const Texture*> shown) {
    if (shapes->area.IsEmpty()) return;
    if (target.waitingReaders > 0) FlushReadersOf(target); // they show the picture as it is now
    if (std::ranges::find(shown, &target) != shown.end()) return FillWithItself(*shapes, shown);
    // A queue is linked only when it goes from empty to holding something. Linking it twice would
    // make the list run in a circle.
    if (waiting.empty()) next = std::exchange(firstWaiting, this);
    painted.Include(shapes->area);
    waiting.push_back(std::move(shapes));
    for (const Texture* texture : shown) {
        // Only a repeat of the last entry is left out, so a texture can stand here more than once:
        // A, A, B, A gives three entries, two of them for A. Unlink takes the counts back entry by
        // entry, which keeps them equal.
        if (!texture || (!textures.empty() && textures.back() == texture)) continue;
        textures.push_back(texture);
        ++texture->waitingReaders;
    }
    if (waiting.size() == MaxWaiting) Flush();
}

// Shapes that show the picture that they are painted into: a single thread fills them at once, in the order of rows.
void ShapeQueue::FillWithItself(const Shapes& shapes, std::initializer_list<const Texture*> shown) {
    // What was painted earlier must be in the pixels before these shapes read them.
    Flush();
    for (const Texture* texture : shown)
        if (texture) texture->FlushShapes();
    painted.Include(shapes.area);
    shapes.Fill(shapes.area.bottom, shapes.area.top);
}

void ShapeQueue::Clear(const RenderTexture::Canvas& canvas, Color32 color) {
    // The fifth clear since the last flush fills what waits, and Unlink sets the count back to 0.
    if (++waitingClears > MaxWaitingClears) Flush();
    const ClipArea::Pixels all{0, canvas.width, 0, canvas.height};
    // If the colour is the same as last time, the picture still has it outside the painted area,
    // so only that area is filled. Add includes the blank's own area in painted, so painted can be
    // emptied only afterwards.
    Add(std::make_unique<Blank>(canvas, background == color ? painted : all, color));
    background = color;
    painted = {};
}

ClipArea::Pixels ShapeQueue::VisibleArea() const {
    if (background && background->a == 0) return painted;
    return {0, target.Width(), 0, target.Height()};
}

void ShapeQueue::Unlink() {
    // An empty queue isn't in the list, and the search below would run past the list's end.
    if (waiting.empty()) return;
    ShapeQueue** link = &firstWaiting;
    while (*link != this) link = &(*link)->next;
    *link = next;
    for (const Texture* texture : textures) --texture->waitingReaders;
    textures.clear();
    waiting.clear();
    waitingClears = 0;
}

bool ShapeQueue::Shows(const Texture& texture) const {
    return texture.waitingReaders > 0 && std::ranges::find(textures, &texture) != textures.end();
}

void ShapeQueue::FlushReadersOf(const Texture& texture) {
    for (ShapeQueue* queue = firstWaiting; queue;) {
        const bool isReader = queue->Shows(texture);
        if (isReader) queue->Flush();
        // Flush may have unlinked other queues too, among them the next one, so the search starts
        // again at the head. It ends because each flush takes at least one queue out of the list.
        queue = isReader ? firstWaiting : queue->next;
    }
}

void ShapeQueue::Flush() {
    if (waiting.empty()) return;

    // The pictures that its shapes show come before it, and before these those that they show.
    std::vector<Queues> stages{{this}};
    // A queue that is needed again by a later stage moves there. If P shows Q and R, and Q shows
    // R, the stages go from {P}, {Q, R} to {P}, {Q}, {R}, and are then reversed. The loop ends
    // because Add flushes the readers of a picture before painting into it, so queues never show
    // each other in a ring.
    for (;;) {
        Queues sources;
        for (ShapeQueue* source = firstWaiting; source; source = source->next)
            if (std::ranges::any_of(stages.back(), [&](auto* queue) { return queue->Shows(source->target); }))
                sources.push_back(source);
        if (sources.empty()) break;
        for (Queues& stage : stages)
            std::erase_if(stage, [&](auto* queue) { return std::ranges::find(sources, queue) != sources.end(); });
        stages.push_back(std::move(sources));
    }
    std::ranges::reverse(stages);
    Fill(stages);
    for (const Queues& stage : stages)
        for (ShapeQueue* queue : stage) queue->Unlink();
}

void ShapeQueue::Fill(const std::vector<Queues>& stages) {
    // The rows of all pictures, one below another.
    struct Part {
        const ShapeQueue& queue;
        int firstRow;
        int begin;
        int end;
        int needed; // rows that must be ready before
    };

    std::vector<Part> parts;
    int rows = 0;
    double effort = 0;
    for (const Queues& stage : stages) {
        // Pictures of one stage don't wait for each other. With 100 rows in the first stage and
        // pictures of 50 and 30 rows in the second, these begin at 100 and 150, and both need 100.
        const int needed = rows;
        for (const ShapeQueue* queue : stage) {
            ClipArea::Pixels area;
            for (const auto& shapes : queue->waiting) {
                area.Include(shapes->area);
                effort += shapes->effort;
            }
            parts.push_back({*queue, area.bottom, rows, rows + area.top - area.bottom, needed});
            rows = parts.back().end;
        }
    }

    // Rows are taken in their order, so that a thread waits at most for those that others are filling just now.
    std::atomic<int> ready = 0;
    Rows::ParallelFill(0, rows, effort, [&](int begin, int end) {
        for (const Part& part : parts) {
            const int from = std::max(begin, part.begin);
            const int to = std::min(end, part.end);
            if (from >= to) continue;

            while (ready < part.needed) std::this_thread::yield();
            part.queue.FillRows(from - part.begin + part.firstRow, to - part.begin + part.firstRow);
            // Rows are counted once they are filled. None of a stage can count before all of the
            // earlier stages have, so reaching needed means that exactly those are done.
            ready += to - from;
        }
    });
}

// Shapes are filled in the order they were added, so that later ones cover earlier ones.
void ShapeQueue::FillRows(int firstRow, int endRow) const {
    for (const auto& shapes : waiting) {
        const int bottom = std::max(firstRow, shapes->area.bottom);
        const int top = std::min(endRow, shapes->area.top);
        if (bottom < top) shapes->Fill(bottom, top);
    }
}
} // namespace Engine
