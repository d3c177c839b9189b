/*
 * Shows a texture in upright rows and columns by stretching each of its rows once and mixing two
 * of them for a row of the screen. Show must come first: it finds the two texels and the share for
 * each column. Row then asks Stretch for two rows of the texture, which it keeps from call to
 * call, and MixRows blends them.
 */
#include "engine/paint/StretchedPicture.h"

namespace Engine {
using namespace PixelWords;

WIDE_LOOPS void StretchedPicture::Show(const Sampler& source, double u, double perPixel, int pixels) {
    sampler = &source;
    for (std::vector<int>* const places : {&firsts, &seconds, &shares}) places->resize(pixels);
    // The stretched rows belong to the previous texture or columns, so they are marked as unknown.
    for (Stretched& row : rows) row.y = -1;

    int* __restrict const first = firsts.data();
    int* __restrict const second = seconds.data();
    int* __restrict const share = shares.data();
    const Sampler local = source; // stays in registers
    const int start = local.Across(u).first;
    int changes = 0;
    const auto set = [&](int i) __attribute__((always_inline)) {
        const Sampler::Place place = local.Across(u + perPixel * i);
        first[i] = place.first;
        second[i] = place.second;
        share[i] = place.share;
        // This stays 0 only if no column mixes texels and each one takes the texel after the last
        // column's. Stretch can then point straight into the texture.
        changes |= place.share | (place.first - i - start);
    };
    if (local.IsSmooth() && !local.Repeats())
        for (int i = 0; i < pixels; ++i) set(i); // without branches
    else
        for (int i = 0; i < pixels; ++i) set(i);
    isUnchanged = changes == 0;
}

const Word* StretchedPicture::Row(double v) {
    const Sampler::Place place = sampler->Up(v);
    const Word* const low = Stretch(place.first, place.second);
    if (place.share == 0) return low;

    // Each call names the other row as the one to keep, or the second could overwrite low. With
    // rows 4 and 5 known, going on to 5 and 6 finds 5 and puts 6 in the place of 4.
    MixRows(low, Stretch(place.second, place.first), place.share);
    return mixed.data();
}

WIDE_LOOPS void StretchedPicture::MixRows(const Word* low, const Word* high, int highShare) {
    mixed.resize(firsts.size());
    Word* __restrict const out = mixed.data();
    const int length = static_cast<int>(mixed.size());
    for (int i = 0; i < length; ++i) out[i] = Mix(low[i], high[i], highShare);
}

// Returns a row of the texture in the screen's columns. Of the two that are known, it may take the place of the one
// that isn't to be kept.
const Word* StretchedPicture::Stretch(int y, int keep) {
    if (isUnchanged) return sampler->Row(y) + firsts[0];

    for (const Stretched& row : rows)
        if (row.y == y) return row.colors.data();
    Stretched& row = rows[0].y == keep ? rows[1] : rows[0];
    row.y = y;
    Fill(row);
    return row.colors.data();
}

WIDE_LOOPS void StretchedPicture::Fill(Stretched& row) const {
    row.colors.resize(firsts.size());
    Word* __restrict const out = row.colors.data();
    const Word* __restrict const texels = sampler->Row(row.y);
    const int* __restrict const from = firsts.data();
    const int* __restrict const to = seconds.data();
    const int* __restrict const shares = this->shares.data();
    const int length = static_cast<int>(row.colors.size());
#pragma clang loop vectorize(assume_safety) vectorize_width(8) interleave_count(1)
    for (int i = 0; i < length; ++i) out[i] = Mix(texels[from[i]], texels[to[i]], shares[i]);
}
} // namespace Engine
