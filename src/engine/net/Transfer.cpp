/*
 * Carries out transfers with libcurl on a single thread. Start, Cancel, Resume and ForgetCookies
 * only queue a command and wake that thread, which runs the commands in order, lets libcurl work
 * and collects what has finished. Data reaches OnData through the callbacks, and a transfer leaves
 * through End, which frees its handle, header list and file before it calls OnEnd. The list of
 * running transfers shares ownership, so a transfer lives on even if its starter lets go of it.
 * The lock guards just the queue of commands; the rest is left to the thread.
 */
#include "engine/net/Transfer.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/io/Worker.h"
#include <algorithm>
#include <cstring>
#include <curl/curl.h>
#include <filesystem>
#include <openssl/ssl.h>

namespace Engine {
using Clock = std::chrono::steady_clock;

// libcurl's view of a transfer.
struct TransferCalls {
    // libcurl passes 1 as the second argument, so the third is the number of bytes. The head is
    // read first, so that OnData already sees status and length. `take` starts as Refuse, which
    // stops the transfer if OnData fails before it answers. After a pause libcurl keeps the bytes
    // and delivers them again.
    static std::size_t Write(const char* data, std::size_t, std::size_t size, Transfer* transfer) {
        transfer->lastBytes = Clock::now();
        ReadHead(*transfer);
        auto take = Transfer::Take::Refuse;
        if (!Log::Guard("transfer", [&] { take = transfer->OnData({data, size}); }))
            transfer->error = "receiving failed";
        if (take == Transfer::Take::Later) return CURL_WRITEFUNC_PAUSE;
        return take == Transfer::Take::All ? size : CURL_WRITEFUNC_ERROR;
    }

    // Status stays 0 and length -1 as long as no reply has told them. Finish calls this as well,
    // because a reply without a body never gets to Write.
    static void ReadHead(Transfer& transfer) {
        long status = 0;
        curl_off_t length = -1;
        curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(transfer.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        transfer.status = int(status);
        transfer.length = length;
    }

    static std::size_t Read(char* buffer, std::size_t, std::size_t size, Transfer* transfer) {
        transfer->lastBytes = Clock::now();
        const auto count = std::fread(buffer, 1, size, transfer->upload);
        // fread gives 0 both at the end of the file and on an error; only the error may abort, as
        // a plain 0 tells libcurl that the body is complete.
        return count == 0 && std::ferror(transfer->upload) ? CURL_READFUNC_ABORT : count;
    }

    // libcurl rewinds the body with this when it has to send it again, for instance after some
    // redirects.
    static int Seek(Transfer* transfer, curl_off_t offset, int origin) {
        return fseeko(transfer->upload, offset, origin) == 0 ? CURL_SEEKFUNC_OK : CURL_SEEKFUNC_FAIL;
    }

    static CURLcode PrepareTls(CURL*, void* context, Transfer* transfer) {
        // Replaces OpenSSL's own check of the chain altogether, which is why CheckCertificate has
        // to call X509_verify_cert itself where that check is wanted.
        SSL_CTX_set_cert_verify_callback(static_cast<SSL_CTX*>(context), CheckCertificate, transfer);
        return CURLE_OK;
    }

    // Returns 1 to accept and 0 to reject. With standardCheck the chain must pass before the
    // callback is asked; without it the callback decides alone. The callback gets the server's
    // certificate in DER form, and `accepted` stays false if encoding or the callback fails.
    static int CheckCertificate(X509_STORE_CTX* store, void* transfer) {
        if (static_cast<Transfer*>(transfer)->standardCheck && X509_verify_cert(store) != 1) return 0;
        // A null pointer makes i2d_X509 allocate the buffer, which is then ours to free.
        unsigned char* der = nullptr;
        const int size = i2d_X509(X509_STORE_CTX_get0_cert(store), &der);
        bool accepted = false;
        if (size > 0)
            Log::Guard("certificate check", [&] {
                accepted = static_cast<Transfer*>(transfer)->certificateCheck(
                    {reinterpret_cast<const char*>(der), std::size_t(size)});
            });
        OPENSSL_free(der);
        // The stored result must agree with the returned one, since it can be asked for after the
        // handshake.
        X509_STORE_CTX_set_error(store, accepted ? X509_V_OK : X509_V_ERR_CERT_REJECTED);
        return accepted;
    }
};

// The thread that runs them all.
class Transfers {
  public:
    static Transfers& Get() {
        static auto& transfers = *new Transfers; // never destroyed: it may be asked until the very end
        return transfers;
    }

    // May be called from any thread. A wakeup that comes before the poll isn't lost: the next poll
    // returns at once, so a command queued just after Run took the others doesn't have to wait out
    // the poll's time.
    void Do(std::function<void()> command) {
        std::lock_guard guard(lock);
        commands.push_back(std::move(command));
        curl_multi_wakeup(multi);
    }

    void Start(const std::shared_ptr<Transfer>& transfer) {
        // A transfer that can't be prepared was never added to `multi`, so it goes straight to End
        // and still gets its OnEnd.
        if (!Prepare(*transfer)) return End(*transfer);
        running.push_back(transfer);
        curl_multi_add_handle(multi, transfer->easy);
    }

    // The common way out for success, failure, cancelling and idle timeout. A transfer that isn't
    // running is ignored, so cancelling twice or too late does nothing.
    void Finish(Transfer& transfer, std::string error) {
        const auto found = std::ranges::find(running, &transfer, &std::shared_ptr<Transfer>::get);
        if (found == running.end()) return;
        // The list may hold the last reference; without this copy, erasing would destroy the
        // transfer while it is still in use.
        const auto keep = *found;
        running.erase(found);
        curl_multi_remove_handle(multi, transfer.easy);
        TransferCalls::ReadHead(transfer);
        // An earlier text wins: the reason that OnData left says more than libcurl's general write
        // error.
        if (transfer.error.empty()) transfer.error = std::move(error);
        End(transfer);
    }

    void ForgetCookies(const std::string& host);

  private:
    static CURLM* MakeMulti() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        CURLM* made = curl_multi_init();
        // Further transfers to the same host wait inside libcurl until one of the 200 connections
        // is free.
        curl_multi_setopt(made, CURLMOPT_MAX_HOST_CONNECTIONS, 200L);
        return made;
    }

    static CURLSH* MakeCookies() {
        CURLSH* made = curl_share_init();
        curl_share_setopt(made, CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE); // only this thread uses it: no locks
        return made;
    }

    bool Prepare(Transfer& transfer);
    void SetBody(Transfer& transfer);
    void Run();
    void EndIdle();

    static void End(Transfer& transfer) {
        // The handle goes first, because it still refers to the header list and the file. The null
        // pointer makes a late Resume do nothing, and OnEnd comes last, when the resources are
        // released.
        curl_easy_cleanup(transfer.easy);
        curl_slist_free_all(transfer.headerList);
        if (transfer.upload) std::fclose(transfer.upload);
        transfer.easy = nullptr;
        Log::Guard("transfer", [&] { transfer.OnEnd(); });
    }

    CURLM* const multi = MakeMulti();
    CURLSH* const cookies = MakeCookies();
    std::mutex lock;
    std::vector<std::function<void()>> commands;
    std::vector<std::shared_ptr<Transfer>> running; // this and the rest belong to the thread
    // Has to stay the last member: it starts running while the object is being built and uses the
    // ones above.
    Worker thread{"transfers", [this] { Run(); }};
};

// "file://" and the files inside the package; their names are taken as they stand, or as an escaped address.
static std::string ResolveAddress(const std::string& address) {
    std::string path;
    if (address.starts_with("file://")) {
        path = address.substr(7);
    } else if (address.starts_with("jar:file://")) {
        path = address.substr(11);
        // Drops the slash after the exclamation mark: "/game.zip!/data/a.txt" becomes
        // "/game.zip!data/a.txt".
        if (const auto inner = path.find("!/"); inner != path.npos) path.erase(inner + 1, 1);
    } else {
        return address;
    }
    std::error_code ignored;
    if (!std::filesystem::exists(path, ignored)) return "file://" + path;
    std::string escaped = "file://";
    for (const char c : path) {
        const bool plain = std::isalnum(static_cast<unsigned char>(c)) || std::strchr("/-_.~!", c);
        // Holds '%', two digits and the final zero. The cast keeps bytes above 127 from being
        // extended to a negative number, so 0xC3 gives "%C3".
        char code[4];
        std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(c));
        escaped += plain ? std::string(1, c) : code;
    }
    return escaped;
}

// Returns false when the body can't be read. What was created by then stays in the transfer for
// End to free.
bool Transfers::Prepare(Transfer& transfer) {
    CURL* const easy = transfer.easy = curl_easy_init();
    // libcurl copies string options, apart from POSTFIELDS, so temporary strings will do. Numbers
    // must really be of type long or curl_off_t, as the function is variadic and converts nothing.
    const auto set = [easy](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_PRIVATE, &transfer);
    set(CURLOPT_URL, ResolveAddress(transfer.address).c_str());
    // Loopback addresses go past a proxy that the environment may name.
    if (transfer.address.find("://127.0.0.1") != std::string::npos) set(CURLOPT_NOPROXY, "127.0.0.1");
    set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, transfer.followsRedirects ? 1L : 0L);
    set(CURLOPT_MAXREDIRS, 20L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L); // cancelling doesn't wait for a name that is being looked up
    set(CURLOPT_TIMEOUT_MS, long(transfer.timeout.count()));
    set(CURLOPT_WRITEFUNCTION, TransferCalls::Write);
    set(CURLOPT_WRITEDATA, &transfer);
    // The share holds the common cookies, and COOKIEFILE is what switches on cookie handling for
    // this handle.
    if (transfer.cookies) set(CURLOPT_SHARE, cookies), set(CURLOPT_COOKIEFILE, "");
    // Without a callback libcurl's usual checks apply. With one, the host name is compared only if
    // the standard check is wanted too.
    if (transfer.certificateCheck) {
        set(CURLOPT_SSL_VERIFYHOST, transfer.standardCheck ? 2L : 0L);
        set(CURLOPT_SSL_CTX_FUNCTION, TransferCalls::PrepareTls);
        set(CURLOPT_SSL_CTX_DATA, &transfer);
        // A connection that another check accepted proves nothing here, and the other way round.
        set(CURLOPT_FRESH_CONNECT, 1L);
        set(CURLOPT_FORBID_REUSE, 1L);
        set(CURLOPT_SSL_SESSIONID_CACHE, 0L);
    }
    transfer.headerList = curl_slist_append(nullptr, "Expect:"); // bodies go out without asking first
    // Appending to a list that exists returns the same head, so the result isn't needed here.
    if (!transfer.bodyFile.empty()) curl_slist_append(transfer.headerList, "Content-Type:"); // leaves it out
    for (auto& header : transfer.headers) curl_slist_append(transfer.headerList, header.c_str());
    set(CURLOPT_HTTPHEADER, transfer.headerList);
    // Idle time counts from here, so looking up the name and connecting are part of it.
    transfer.lastBytes = Clock::now();
    SetBody(transfer);
    return transfer.error.empty();
}

void Transfers::SetBody(Transfer& transfer) {
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(transfer.easy, option, value); };
    if (!transfer.bodyFile.empty()) {
        std::error_code error;
        // The size is needed beforehand, as it is announced to the server.
        const auto size = std::filesystem::file_size(transfer.bodyFile, error);
        if (!error && !(transfer.upload = std::fopen(transfer.bodyFile.c_str(), "rb")))
            error.assign(errno, std::system_category());
        if (error) {
            transfer.error = "can't read " + transfer.bodyFile + ": " + error.message();
            return;
        }
        set(CURLOPT_POST, 1L);
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(size));
        set(CURLOPT_READFUNCTION, TransferCalls::Read);
        set(CURLOPT_READDATA, &transfer);
        set(CURLOPT_SEEKFUNCTION, TransferCalls::Seek);
        set(CURLOPT_SEEKDATA, &transfer);
    } else if (transfer.post || !transfer.body.empty()) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer.body.size()));
        set(CURLOPT_POSTFIELDS, transfer.body.c_str());
        // POSTFIELDS turns the request into a POST; this puts GET back for a request that merely
        // has a body. libcurl doesn't copy that body, so `body` mustn't change until the end.
        if (!transfer.post) set(CURLOPT_CUSTOMREQUEST, "GET");
    }
}

void Transfers::Run() {
    // Ends the poll below when a stop is asked for, which could otherwise take up to a minute.
    std::stop_callback onStop(Worker::Token(), [this] { curl_multi_wakeup(multi); });
    while (!Worker::Stopping()) {
        std::vector<std::function<void()>> due;
        {
            std::lock_guard guard(lock);
            // Taken out under the lock but run without it, so a command may queue another one, as
            // an OnEnd that starts a transfer does. That one runs in the next round.
            due.swap(commands);
        }
        for (auto& command : due) Log::Guard("transfers", command);
        int active = 0, left = 0;
        curl_multi_perform(multi, &active);
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            // Read before Finish, since removing the handle makes the message invalid.
            const auto result = message->data.result;
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            Finish(*transfer, result == CURLE_OK ? "" : curl_easy_strerror(result));
        }
        EndIdle();
        // While transfers run, a look every 100 ms at the latest lets EndIdle notice those without
        // bytes. With none running, a wakeup ends the long wait.
        curl_multi_poll(multi, nullptr, 0, running.empty() ? 60'000 : 100, nullptr);
    }
}

void Transfers::EndIdle() {
    const auto now = Clock::now();
    // Goes through a copy, because Finish erases from `running`.
    for (const auto transfers = running; auto& transfer : transfers)
        if (transfer->idleTimeout.count() && now - transfer->lastBytes >= transfer->idleTimeout)
            Finish(*transfer, "Timeout was reached: no bytes came");
}

// A cookie goes by getting an end in the past. Its line: domain, subdomains too, path, secure, end, name, value.
void Transfers::ForgetCookies(const std::string& host) {
    // Belongs to no transfer; it only gives access to the shared cookies.
    CURL* const easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_SHARE, cookies);
    // Empties the store, so the loop below then finds nothing.
    if (host.empty()) curl_easy_setopt(easy, CURLOPT_COOKIELIST, "ALL");
    curl_slist* list = nullptr;
    curl_easy_getinfo(easy, CURLINFO_COOKIELIST, &list);
    for (auto* entry = list; entry; entry = entry->next) {
        std::string line = entry->data;
        std::string_view domain(line.data(), line.find('\t'));
        if (domain.starts_with("#HttpOnly_")) domain.remove_prefix(10);
        if (domain.starts_with('.')) domain.remove_prefix(1);
        if (host != domain && !host.ends_with("." + std::string(domain))) continue;
        std::size_t end = 0;
        // After four tabs `end` is at the start of the fifth field. Its content becomes 1, a
        // second after the start of 1970, and handing the line back makes libcurl replace the
        // stored cookie with one that has expired.
        for (int tab = 0; tab < 4; ++tab) end = line.find('\t', end) + 1;
        line.replace(end, line.find('\t', end) - end, "1");
        curl_easy_setopt(easy, CURLOPT_COOKIELIST, line.c_str());
    }
    curl_slist_free_all(list);
    curl_easy_cleanup(easy);
}

void Transfer::Start() {
    // The captured pointer keeps the transfer alive until the command has run. It needs an owner
    // that is a shared_ptr, or shared_from_this throws.
    Transfers::Get().Do([self = shared_from_this()] { Transfers::Get().Start(self); });
}

void Transfer::Cancel() {
    // Returns before the transfer has ended. Commands keep their order, so a Cancel after Start
    // finds it running.
    Transfers::Get().Do([self = shared_from_this()] { Transfers::Get().Finish(*self, "the transfer was cancelled"); });
}

void Transfer::Resume() {
    Transfers::Get().Do([self = shared_from_this()] {
        self->lastBytes = Clock::now();
        // Null before the start and after the end. Unpausing may deliver the kept bytes right
        // away, so OnData can be called from within this line.
        if (self->easy) curl_easy_pause(self->easy, CURLPAUSE_CONT);
    });
}

void Transfer::ForgetCookies(std::string host) {
    Transfers::Get().Do([host = std::move(host)] { Transfers::Get().ForgetCookies(host); });
}

// "Name;" sends the header with an empty value, whereas "Name:" would make libcurl leave it out.
void Transfer::AddHeader(const std::string& name, const std::string& value) {
    // An empty value has a notation of its own in libcurl.
    const auto line = value.empty() ? name + ";" : name + ": " + value;
    // The length of 3 makes the zero byte one of the characters looked for. A line end would begin
    // another header, and a zero would cut the line short when it is passed on as a C string.
    if (line.find_first_of(std::string_view("\r\n\0", 3)) != line.npos) throw Error("a header can't hold a line end");
    headers.push_back(line);
}
} // namespace Engine
