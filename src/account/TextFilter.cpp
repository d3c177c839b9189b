/*
 * Turns full-width characters into their half-width forms, one by one in its own copy of the text,
 * so the length stays the same.
 */
#include "account/TextFilter.h"

namespace Game {
std::u16string TextFilter::ToDBC(std::u16string input) {
    for (char16_t& c : input) {
        // The wide space lies outside the range below, so the fixed distance would not turn it
        // into a normal space.
        if (c == u'\u3000') c = u' ';
        // The range lies 0xFEE0 above ASCII: U+FF21 becomes U+0041, "A". Everything outside it
        // stays as it is.
        if (c >= u'\uFF01' && c <= u'\uFF5E') c -= 0xFEE0;
    }
    return input;
}
} // namespace Game
