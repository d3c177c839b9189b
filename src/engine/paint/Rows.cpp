#include "engine/paint/Rows.h"
#include "engine/io/Worker.h"
#include <algorithm>
#include <latch>
#include <thread>

namespace Engine {
namespace {
constexpr int BandRows = 24;
constexpr int MaxThreads = 8;
constexpr double MinSharedPixels = 20'000; // of a picture that are worth waking another thread

struct Work {
    const std::function<void(int, int)>& fill; // is gone once no rows are left
    const int endRow;
    std::atomic<int> nextRow;
    std::atomic<int> helpersToWake;
    std::latch rowsLeft;
};

// Waking a thread takes as long as filling thousands of pixels, so everybody who comes wakes two others.
void TakePart(const std::shared_ptr<Work>& work) {
    for (int i = 0; i < 2 && work->nextRow < work->endRow && work->helpersToWake.fetch_sub(1) > 0; ++i)
        Worker::Run([work] { TakePart(work); });

    for (int row; (row = work->nextRow.fetch_add(BandRows)) < work->endRow;) {
        const int end = std::min(row + BandRows, work->endRow);
        work->fill(row, end);
        work->rowsLeft.count_down(end - row);
    }
}
} // namespace

void Rows::ParallelFill(int firstRow, int endRow, double pixelCount, const std::function<void(int, int)>& fill) {
    static const int mostHelpers = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, MaxThreads) - 1;
    const int helpers = static_cast<int>(std::min<double>(mostHelpers, pixelCount / MinSharedPixels));
    if (helpers == 0) return fill(firstRow, endRow);

    const std::shared_ptr<Work> work(new Work{fill, endRow, firstRow, helpers, std::latch(endRow - firstRow)});
    TakePart(work);
    work->rowsLeft.wait();
}
} // namespace Engine
