#pragma once
#include <string>
#include <string_view>
#include <vector>

// Takes texts apart into the caller's list, which can then serve for every line of a file. White space is taken off a
// piece only when the piece begins or ends with a blank.
namespace Lstring {
// At one character. A separator at the very end makes no empty last piece.
void StrSplitByChar(std::string_view source, char flg, std::vector<std::string>& res, bool removeEmpty);
// At any of several characters; no empty pieces.
void StrSplitByCharList(std::string_view source, std::string_view flg, std::vector<std::string>& res);
// At a longer text. Adds to the list; the pieces are trimmed, and empty ones left out.
void StrSplitNonAlloc(std::string_view source, std::string_view flg, std::vector<std::string>& res);
// Where `ps` occurs in `ts`, without overlaps.
std::vector<int> KMP(std::string_view ts, std::string_view ps);
} // namespace Lstring
