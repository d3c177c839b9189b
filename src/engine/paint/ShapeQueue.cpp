#include "engine/paint/ShapeQueue.h"
#include "engine/paint/PixelWords.h"
#include "engine/paint/Rows.h"
#include <algorithm>
#include <bit>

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
    const bool readsTarget = std::ranges::find(shown, &target) != shown.end();
    if (readsTarget) Flush();
    if (waiting.empty()) next = std::exchange(firstWaiting, this);
    painted.Include(shapes->area);
    waiting.push_back(std::move(shapes));
    for (const Texture* texture : shown) {
        if (!texture || texture == &target || (!textures.empty() && textures.back() == texture)) continue;
        textures.push_back(texture);
        ++texture->waitingReaders;
    }
    if (readsTarget || waiting.size() == MaxWaiting) Flush();
}

void ShapeQueue::Clear(const RenderTexture::Canvas& canvas, Color32 color) {
    if (++waitingClears > MaxWaitingClears) Flush();
    const ClipArea::Pixels all{0, canvas.width, 0, canvas.height};
    Add(std::make_unique<Blank>(canvas, background == color ? painted : all, color));
    background = color;
    painted = {};
}

ClipArea::Pixels ShapeQueue::VisibleArea() const {
    if (background && background->a == 0) return painted;
    return {0, target.Width(), 0, target.Height()};
}

void ShapeQueue::Unlink() {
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
        queue = isReader ? firstWaiting : queue->next;
    }
}

void ShapeQueue::Flush() {
    if (!waiting.empty()) Fill({this});
}

// Fills several queues at the same time; none of them may show another one's picture.
void ShapeQueue::Fill(const Queues& queues) {
    Queues sources;
    for (ShapeQueue* source = firstWaiting; source; source = source->next)
        if (std::ranges::any_of(queues, [&](const ShapeQueue* queue) { return queue->Shows(source->target); }))
            sources.push_back(source);
    if (!sources.empty()) Fill(sources);
    FillRows(queues);
    for (ShapeQueue* queue : queues) queue->Unlink();
}

void ShapeQueue::FillRows(const Queues& queues) {
    // The rows of all pictures, one below another.
    struct Part {
        const ShapeQueue& queue;
        int firstRow;
        int begin;
        int end;
    };

    std::vector<Part> parts;
    int rows = 0;
    double effort = 0;
    for (const ShapeQueue* queue : queues) {
        if (queue->waiting.empty()) continue;
        ClipArea::Pixels area;
        for (const auto& shapes : queue->waiting) {
            area.Include(shapes->area);
            effort += shapes->effort;
        }
        parts.push_back({*queue, area.bottom, rows, rows + area.top - area.bottom});
        rows = parts.back().end;
    }

    Rows::Share(0, rows, effort, [&](int begin, int end) {
        for (const Part& part : parts) {
            const int first = std::max(begin, part.begin) - part.begin + part.firstRow;
            const int last = std::min(end, part.end) - part.begin + part.firstRow;
            for (const auto& shapes : part.queue.waiting) {
                const int bottom = std::max(first, shapes->area.bottom);
                const int top = std::min(last, shapes->area.top);
                if (bottom < top) shapes->Fill(bottom, top);
            }
        }
    });
}
} // namespace Engine
