/*
 * Sends the same requests to PatchServer and to a real nginx over one folder, so that nginx shows
 * what is expected. Both must serve escaped names, doubled slashes and queries, and refuse paths
 * that climb out of the folder.
 */
#include "app/localserver/PatchServer.h"
#include "engine/io/File.h"
#include "engine/net/Http.h"
#include "testing/Nginx.h"
#include <gmock/gmock.h>

using namespace Engine;

TEST(PatchServer, ServesAFolderAsARealServerDoes) {
    const std::string folder = Path::DataFolder() + "/server";
    // The length is given because the zero byte would otherwise end the string.
    const std::string bytes("\xEF\xBB\xBF\0\xFF", 5);
    Folder::Create(folder + "/a b");
    File::Write(folder + "/a b/c.u", bytes);
    File::Write(Path::DataFolder() + "/secret", "outside");
    const Game::PatchServer ours(folder);
    Testing::Nginx real(folder);

    for (const std::string& address : {ours.Address(), real.Address()}) {
        EXPECT_EQ(Http::Get(address + "a%20b//c.u?time=5").body, bytes) << address;
        for (const char* path : {"missing", "%2e%2e%2fsecret", "a%20b/%2e%2e%2f%2e%2e%2fsecret"})
            EXPECT_GE(Http::Get(address + path).status, 400) << address << path;
    }
    EXPECT_THAT(real.TakeRequests(), testing::IsSupersetOf({"/a b/c.u", "/missing"}));
    EXPECT_THAT(real.TakeRequests(), testing::IsEmpty());
}
