#pragma once
#include "engine/paint/Sampler.h"
#include <vector>

namespace Engine {
// The short way for what a screen mostly consists of: pictures that stand upright, whose pixels in a column all have
// the same u, and those in a row the same v. Each row of the texture is stretched once, and the rows of the screen are
// mixed from two of those. The colours are those that the Sampler gives.
class StretchedPicture {
  public:
    // Takes a texture, and the columns of the screen that it is shown in: the first one's u, and the way to the next
    // one's. The sampler must outlive that.
    WIDE_LOOPS void Show(const Sampler& source, double u, double perPixel, int pixels);

    // Returns the colours of a row of the screen; they hold until the next call.
    const PixelWords::Word* Row(double v);

  private:
    struct Stretched {
        int y = -1; // the texture's row
        std::vector<PixelWords::Word> colors;
    };

    const PixelWords::Word* Stretch(int y, int keep);
    WIDE_LOOPS void Fill(Stretched& row) const;
    WIDE_LOOPS void MixRows(const PixelWords::Word* low, const PixelWords::Word* high, int highShare);

    const Sampler* sampler = nullptr;
    bool isUnchanged = false; // the texels lie on the pixels

    // For each column of the screen, the two texels that it lies between, and the share of the second one.
    std::vector<int> firsts;
    std::vector<int> seconds;
    std::vector<int> shares; // in 256ths

    Stretched rows[2];
    std::vector<PixelWords::Word> mixed;
};
} // namespace Engine
