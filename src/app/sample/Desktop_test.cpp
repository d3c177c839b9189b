#include "engine/io/File.h"
#include "engine/io/Process.h"
#include <gmock/gmock.h>

using testing::HasSubstr;

// Runs the real program on a virtual display; Desktop_test.sh plays it.
TEST(Desktop, TheLevelIsWonWithMouseAndKeysInAWindow) {
    const std::string program = Engine::Path::FolderOf(Engine::Process::OwnProgram()) + "/squad";
    const std::string folder = Engine::Path::DataFolder();
    const int status = std::system(("xvfb-run -a src/app/sample/Desktop_test.sh " + program + " " + folder).c_str());
    const std::string told = Engine::File::ReadText(folder + "/told.txt");
    EXPECT_EQ(status, 0) << told;
    EXPECT_THAT(told, HasSubstr("Won after"));
}
