/*
 * Runs nginx on a free loopback port with a small configuration of its own, and tells from its
 * access log which paths were asked for. The constructor repeats TryStart, which picks a port,
 * makes a home folder for it and waits until the server listens. TakeRequests then reads the log
 * on from where it last stopped.
 */
#include "testing/Nginx.h"
#include "engine/io/File.h"
#include "engine/net/Http.h"
#include "engine/net/Socket.h"
#include "engine/text/Text.h"
#include <filesystem>

namespace Testing {
using namespace Engine;
using namespace std::chrono_literals;

constexpr int MaxStarts = 5; // another program may take the port between our choice and nginx's start

// One process in the foreground, which writes nothing outside its home.
constexpr std::string_view Configuration = R"(
daemon off;
master_process off;
pid nginx.pid;
events {}
http {
    log_format paths '$uri';
    access_log access.log paths;
    client_body_temp_path temp;
    proxy_temp_path temp;
    fastcgi_temp_path temp;
    uwsgi_temp_path temp;
    scgi_temp_path temp;
    keepalive_requests 100000;
    server {
        listen 127.0.0.1:PORT;
        root "ROOT";
        location = /ping { access_log off; return 204; }
    }
}
)";

Nginx::Nginx(const std::string& folder) {
    for (int i = 0; i < MaxStarts; ++i)
        if (TryStart(std::filesystem::absolute(folder))) return;
    throw Error("nginx doesn't start: " + File::ReadText(home + "output.log"));
}

bool Nginx::TryStart(const std::string& folder) {
    // Port 0 lets the system choose a free one. The listener is gone at the end of this line,
    // which frees the port for nginx.
    port = Listener(Endpoint("127.0.0.1", 0)).Local().port;
    // With the port in its name, a new attempt on another port doesn't see the files of the last
    // one.
    home = Text::Format("{0}/nginx{1}/", Path::DataFolder(), port);
    Folder::Create(home);
    // PORT is replaced before the folder goes in, so a folder whose path contains "PORT" stays
    // intact.
    File::Write(home + "nginx.conf",
                Text::Replace(Text::Replace(Configuration, "PORT", Text::Of(port)), "ROOT", folder));

    const std::vector<std::string> command{"/usr/sbin/nginx", "-p", home, "-c", "nginx.conf", "-e", "stderr"};
    process.emplace(command, home + "output.log");
    // Ends in one of two ways: the pid file appears, or the process ends first and the start has
    // failed.
    while (!File::Exists(home + "nginx.pid")) // written once it listens
        if (process->Wait(2ms)) return false;
    return true;
}

std::string Nginx::Address() const { return Text::Format("http://127.0.0.1:{0}/", port); }

std::vector<std::string> Nginx::TakeRequests() {
    Http::Get(Address() + "ping"); // it logs each request before it answers the next
    std::vector<std::string> lines = File::ReadLines(home + "access.log");
    // With three lines taken earlier and five in the log now, the first three are dropped and two
    // returned.
    const std::size_t known = std::exchange(takenLines, lines.size());
    lines.erase(lines.begin(), lines.begin() + known);
    return lines;
}
} // namespace Testing
