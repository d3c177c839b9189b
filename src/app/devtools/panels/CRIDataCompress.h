#pragma once
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

// Makes the project's lip-sync tables smaller by rounding their numbers to two decimals. Nothing in the game calls it.
class CRIDataCompress {
  public:
    // Writes each table in which that changes anything beside its source, as a .txt file.
    static void CompressCRIData();
    // Rounds in place, and returns whether any line has changed.
    static bool CompressCRILines(std::vector<std::string>& lines);

    DESCRIBE(CRIDataCompress, (), CompressCRIData, CompressCRILines)
};
