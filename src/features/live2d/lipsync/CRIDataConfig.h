#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// The shapes of a mouth during a voice, as a sound tool writes them: one row for each sixtieth of a second. For
// instance:
//
//     if (const auto mouth = CRIDataConfig::GetInstance()->GetData("Live2D/cri/Hello.csv", 0.5f)) Open(mouth->height);
class CRIDataConfig {
  public:
    struct CRIData {
        int frame = 0;
        int msec = 0;
        float width = 0.583f; // of the mouth, 0 to 1
        float height = 0;
        float tongue = 0;
        float A = 0, I = 0, U = 0, E = 0, O = 0; // how much of each vowel
        float Vol = 0;

        DESCRIBE(CRIData, (), frame, msec, width, height, tongue, A, I, U, E, O, Vol)
    };

    using Row = std::shared_ptr<CRIData>;
    using Rows = std::shared_ptr<std::vector<CRIData>>;

    static const std::shared_ptr<CRIDataConfig>& GetInstance();

    std::string defaultPath = "Live2D/cri/Sound_Mouth_Test_1.csv"; // for an empty path

    bool Load(const std::string& path);
    Rows GetDatas(const std::string& path); // null when there is no such file

    // Returns the mouth at a time in seconds; null past the end.
    Row GetData(const std::string& path, float time) { return GetData(GetDatas(path), time); }

    static Row GetData(const Rows& rows, float time);

    // Reads a file in a folder of the program's data, whose cells the next three methods give.
    void loadFile(const std::string& path, const std::string& fileName);
    std::string getString(int row, int col) const; // empty without such a cell
    int getInt(int row, int col) const;            // … or 0

    float Number(int row, int col) const;

    Rows Parse(const std::string& text);

    void Clear() { dicConfig.clear(); }

  private:
    Engine::OrderedMap<std::string, Rows> dicConfig;
    std::vector<std::vector<std::string>> arrayData; // the cells of the file read last

    DESCRIBE_CLASS(CRIDataConfig, ()); // in the source
};
} // namespace Game
