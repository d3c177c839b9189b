/*
 * Cuts texts at separators into a list that the caller can use again. The two splits at characters
 * share SplitAt, which finds the ends, and Pieces, which trims and stores; StrSplitNonAlloc
 * appends instead. For the first two, the source must not lie in the list itself, whose texts are
 * overwritten during the reading.
 */
#include "core/text/Lstring.h"
#include "engine/text/Text.h"

namespace Lstring {
// Writes over the list's old texts, whose memory then serves again.
class Pieces {
  public:
    Pieces(std::vector<std::string>& l, bool e) : list(l), removeEmpty(e) {}

    // Cuts off what is left of the old texts: after two pieces in a list of five, two remain.
    ~Pieces() { list.resize(count); }

    void Add(std::string_view piece) {
        if (!piece.empty() && (piece.front() == ' ' || piece.back() == ' ')) piece = Engine::Text::TrimmedPart(piece);
        if (piece.empty() && removeEmpty) return;
        if (count == list.size()) list.emplace_back();
        list[count++] = piece;
    }

  private:
    std::vector<std::string>& list;
    std::size_t count = 0;
    bool removeEmpty;
};

// `pieces` is built in place from a temporary, so its destructor shortens the list once, after the
// last piece.
static void SplitAt(std::string_view source, Pieces pieces, auto&& find) {
    for (std::size_t start = 0; start < source.size();) {
        const std::size_t end = std::min(find(start), source.size());
        pieces.Add(source.substr(start, end - start));
        start = end + 1;
    }
}

void StrSplitByChar(std::string_view source, char flg, std::vector<std::string>& res, bool removeEmpty) {
    SplitAt(source, Pieces(res, removeEmpty), [&](std::size_t start) { return source.find(flg, start); });
}

void StrSplitByCharList(std::string_view source, std::string_view flg, std::vector<std::string>& res) {
    // Without separators the whole text would come out as one piece; this way the list ends up
    // empty.
    if (flg.empty()) source = {};
    SplitAt(source, Pieces(res, true), [&](std::size_t start) { return source.find_first_of(flg, start); });
}

void StrSplitNonAlloc(std::string_view source, std::string_view flg, std::vector<std::string>& res) {
    for (std::string_view piece : Engine::Text::Pieces(source, flg))
        if (piece = Engine::Text::TrimmedPart(piece); !piece.empty()) res.emplace_back(piece);
}

std::vector<int> KMP(std::string_view ts, std::string_view ps) {
    std::vector<int> places;
    // An empty text would be found at the same place for ever, since the search moves on by its
    // length.
    if (ps.empty()) return places;
    for (std::size_t at = ts.find(ps); at != ts.npos; at = ts.find(ps, at + ps.size()))
        places.push_back(static_cast<int>(at));
    return places;
}
} // namespace Lstring
