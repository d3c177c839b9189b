#pragma once
#include "testing/GameTest.h"

namespace Testing {
// The game's services, a world with a camera, and the comics' screen, which is opened as the scripts do.
//
//     Play("load text as words \n play onebyone words ui.story.skip");
//     EXPECT_TRUE(Comes("text(named('words')) == 'Skip'"));
//
// Scripts have `named(name)`, an object of the comic, `ui(path)`, a part of its screen, and `text(object)`.
class ComicTest : public GameTest {
  protected:
    // Adds files before the services start.
    void SetUp() override;

    // Plays a comic with these lines in its section "start".
    void Play(const std::string& lines);
    void PlayFile(const std::string& name);
    // Runs frames until a Lua expression is true. Returns false after some seconds.
    bool Comes(const std::string& expression, double maxSeconds = 5);
    // Touches the comic, later than the last touch by the time that it needs.
    static void Touch();

    int ends = 0;   // of plays
    int skips = -1; // what the last one told
};
} // namespace Testing
