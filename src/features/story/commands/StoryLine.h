#pragma once
#include "features/story/script/Command.h"

namespace Game::Cartoon {
// A whole step of a dialogue on one line. It becomes other commands when the script is read:
//
//     story 3,1, , 5,2, 3 voice_01 1201 msg.hello yes,agree no,refuse
//
// Girls stand on the left, in the middle and on the right, each as "girl,suit,action"; "," is nobody. Then come the
// speaker, her voice, a sound, the message and up to three answers with their sections. Further blanks leave words out.
class StoryLine {
  public:
    // A new file begins: nobody stands on the screen yet.
    static void ForgetGirls();

    static std::vector<GeneratedLine> Expand(const Command& command, Cartoon& cartoon);
};
} // namespace Game::Cartoon
