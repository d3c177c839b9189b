#include "engine/paint/Rows.h"
#include "engine/io/Worker.h"
#include <algorithm>
#include <latch>
#include <thread>

namespace Engine {
namespace {
constexpr int BandRows = 16;
constexpr int MaxThreads = 8;

struct Progress {
    std::atomic<int> nextRow;
    std::latch rowsLeft;
};
} // namespace

void Rows::Share(int firstRow, int endRow, double pixelCount, const std::function<void(int, int)>& fill) {
    const std::shared_ptr<Progress> progress(new Progress{firstRow, std::latch(endRow - firstRow)});
    const auto work = [&fill, progress, endRow] { // touches `fill` only while rows are left
        for (int row; (row = progress->nextRow.fetch_add(BandRows)) < endRow;) {
            const int end = std::min(row + BandRows, endRow);
            fill(row, end);
            progress->rowsLeft.count_down(end - row);
        }
    };
    static const int mostHelpers = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, MaxThreads) - 1;
    const int helpers = std::min(mostHelpers, static_cast<int>(pixelCount / MinSharedPixels));
    for (int i = 0; i < helpers; ++i) Worker::Run(work);
    work();
    progress->rowsLeft.wait();
}
} // namespace Engine
