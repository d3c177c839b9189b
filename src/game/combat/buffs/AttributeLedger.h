#pragma once
#include <vector>

namespace Game {
// What lasting attributes have done to one unit, so that each can be undone without a trace.
class AttributeLedger {
  public:
    // Adds thousandths to a float. Adding and subtracting floats would leave rounding errors behind, so the sum is kept
    // as a whole number; what others have written to the field meanwhile stays.
    void AddRate(float& field, int thousandths);

    // Counts one holder of an attribute more, or with `isEnd` less. Returns true if any is left.
    bool Hold(int magicId, int key, bool isEnd);

    // Notes what a skill's attribute has added, for when that can't be computed again; Recall forgets it.
    void Remember(int magicId, int skillId, int amount);
    int Recall(int magicId, int skillId);

  private:
    struct Rate {
        const void* field; // only tells the entries apart
        float base;
        float written;
        int thousandths;
    };

    struct Note {
        int magicId;
        int key;
        int number;
    };

    static std::vector<Note>::iterator Find(std::vector<Note>& notes, int magicId, int key);

    std::vector<Rate> rates;
    std::vector<Note> holders;
    std::vector<Note> amounts;
};
} // namespace Game
