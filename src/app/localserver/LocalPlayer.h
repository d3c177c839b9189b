#pragma once
#include "app/localserver/LocalServer.h"
#include "protocol/gsproto/Items.h"
#include "protocol/gsproto/Player.h"
#include <map>

namespace Game {
class LocalPlayers;

// A player's account on the local game server, with all that the server keeps of her. Main thread only.
class LocalPlayer {
  public:
    using Session = LocalServer::Session;
    using Frame = LocalServer::Frame;
    using Item = std::shared_ptr<gsproto::ItemInfo>;

    // The four parts of an item's template id.
    struct Template {
        std::uint32_t genre = 0;
        std::uint32_t detail = 0;
        std::uint32_t particular = 1;
        std::uint32_t level = 1;

        bool IsOf(const gsproto::ItemInfo& item) const;
    };

    LocalPlayer(LocalPlayers& all, std::string account, gsproto::PlayerNtf& record)
        : all(all), account(std::move(account)), record(record) {}

    LocalPlayers& all; // the others
    const std::string account;
    gsproto::PlayerNtf& record;       // what she gets first at each login
    std::shared_ptr<Session> session; // of her latest login

    // Returns the message that is kept under this name with the account. It is empty at first; change it as you like.
    template <class Message>
    Message& Kept(const std::string& name) {
        Part& part = parts[name];
        if (!part.message) {
            const auto message = std::make_shared<Message>();
            message->Read(part.stored);
            part.message = message;
        }
        return static_cast<Message&>(*part.message);
    }

    // Items. SendItems tells the client what has changed.
    std::vector<Item>& Items() { return Kept<gsproto::ItemList>("items").items(); }

    Item FindItem(std::uint32_t guid); // null if she has none
    Item Give(const Template& kind, std::uint32_t count = 1);
    // Takes items of a template away and tells the client. Returns false, and takes none, if she has fewer.
    bool Take(const Template& kind, std::uint32_t count = 1);
    void SendItems(const std::vector<Item>& changed);

    // Task values are numbers that the client reads with Player.GetTask(group, task).
    int Task(std::uint32_t group, std::uint32_t task);
    void SetTask(std::uint32_t group, std::uint32_t task, int value);

    static constexpr std::uint32_t FullVigor = 100;
    std::vector<std::shared_ptr<gsproto::GirlInfo>>& Girls();
    // A girl joins her, of the first level and well rested, unless she is there already.
    void AddGirl(std::uint32_t id);

    static constexpr int GoldKind = 2; // among the kinds of money
    // Adds gold, or takes it if the number is below 0. Returns false, and takes none, if she has less.
    bool Earn(int gold);

    // These do nothing while she is offline.
    void Send(int id, const ProtoMessage& message);
    void Answer(const Frame& request, int id, const ProtoMessage& message, int retCode = 0);
    // Calls a function of the client's scripts: S2C.ProcCmd gets both texts.
    void CallClient(const std::string& function, const std::string& json);

    // Returns true until she has got what a new player gets.
    bool IsNew() { return Items().empty(); }

  private:
    friend LocalPlayers;

    struct Part {
        Engine::Bytes stored; // as loaded
        std::shared_ptr<ProtoMessage> message;
    };

    std::map<std::string, Part> parts;
};

// All accounts of a server.
class LocalPlayers {
  public:
    // Keeps the accounts in a folder, unless that is empty. A damaged file is put aside, under a name of its own; one
    // that can't be read just now is an error, since a new account would take its place.
    LocalPlayers(LocalServer& server, std::string folder);

    // Returns an account, which is made when there is none.
    LocalPlayer& Get(const std::string& account);

    // Returns true if the account's file was put aside.
    bool HasLost(const LocalPlayer& player) const;

    const std::map<std::string, std::unique_ptr<LocalPlayer>>& Accounts() const { return accounts; }

    // Returns what belongs to no player, such as comments that all may read.
    LocalPlayer& World() { return Get(""); }

    // Writes the accounts that have changed. After a crash each file is as it was before or after.
    void Save();

  private:
    struct File {
        std::string path;
        std::string text;
    };

    void Load(const std::string& path, const std::string& text);
    void PutAside(const std::string& path, const std::string& reason);
    std::string NameFor(const LocalPlayer& player) const;

    LocalServer& server;
    const std::string folder;
    std::map<std::string, std::unique_ptr<LocalPlayer>> accounts;
    std::map<std::string, File> files; // by account
    std::vector<std::string> lost;     // names of the files that were put aside
};

// Appends a new message to a repeated field, and returns it.
template <class Message>
Message& AddTo(std::vector<std::shared_ptr<Message>>& list) {
    return *list.emplace_back(std::make_shared<Message>());
}
} // namespace Game
