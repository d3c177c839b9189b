// The readers of comic scripts and of their functions.
#include "features/live2d/Live2DInterface.h"
#include "features/story/script/CartoonFunc.h"
#include "features/story/script/Reader.h"
#include "testing/GameTest.h"

using namespace Game::Cartoon;

namespace {
struct Content : Testing::GameTest {
    void TestBody() override {}

    Content() { StartServices(); }

    // The same text is read as a comic and as its functions.
    void Read(const std::string& text) {
        AddFile("Setting/Cartoon/functions.txt", text);
        AddFile("Setting/Cartoon/fuzz.txt", "section start\n" + text);
        CartoonFunc::Init(/*force=*/true);
        Reader::Read("Cartoon/fuzz.txt");
    }
};
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static auto& content = *new Content;
    content.Read({data, data + size});
    return 0;
}
