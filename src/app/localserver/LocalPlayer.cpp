/*
 * Keeps the state of each account on the local server and stores it as one JSON file per account.
 * A player's record lives in LocalServer, which sends it at login, while her items, tasks and
 * other parts are messages that Kept reads from their stored bytes at first use. LocalPlayers
 * loads the whole folder when it is made, and Save writes back the accounts whose text differs
 * from what the file held. Changes to items, tasks and girls are thus lost unless Save follows
 * them. Methods that change something tell the client only where they call Send.
 */
#include "app/localserver/LocalPlayer.h"
#include "app/localserver/CardSkills.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/io/Log.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "protocol/gsproto/Ids.h"

namespace Game {
using namespace gsproto;

namespace {
constexpr std::string_view AccountEnding = ".json";
constexpr std::uint32_t FirstPiledGenre = 5; // items of lower ones are single things
// A task's id holds the group above the lower 16 bits, so a task number has to stay below 65536 or
// it would run into the group.
constexpr int TaskGroupShift = 16;

// A file begins with the checksum of the rest, as in {"sum":"0aff12bc",…}. The first ones had none.
constexpr std::string_view SumStart = R"({"sum":")";
constexpr std::string_view SumEnd = R"(",)";
constexpr std::string_view StartWithoutSum = R"({"account")";

std::string SumOf(std::string_view json) {
    return Engine::Text::Format("{0:x8}", Engine::Crc32(Engine::Text::BytesOf(json)));
}

std::string WithSum(const std::string& json) {
    // The sum covers the JSON with its opening brace. That brace is then left out, since SumStart
    // brings its own.
    return std::string(SumStart) + SumOf(json) + std::string(SumEnd) + json.substr(1);
}

// Throws if the text isn't what was written.
std::string WithoutSum(const std::string& text) {
    // Nothing is compared for such a file, so only the parsing in Load can notice damage. The next
    // Save gives it a sum, because its text then differs.
    if (text.starts_with(StartWithoutSum)) return text;
    constexpr std::size_t SumLength = 8;
    // This is 8 + 8 + 2 = 18 characters, all that stands before the first field of the JSON
    // proper.
    constexpr std::size_t Rest = SumStart.size() + SumLength + SumEnd.size();
    if (text.size() < Rest) throw Engine::Error("It is cut off.");
    std::string json = "{" + text.substr(Rest);
    // Building the whole text again checks the start, the digits of the sum and the separators
    // too, not just the JSON behind them.
    if (text != WithSum(json)) throw Engine::Error("It isn't as it was written.");
    return json;
}
} // namespace

bool LocalPlayer::Template::IsOf(const ItemInfo& item) const {
    return item.genre() == genre && item.detail() == detail && item.particular() == particular && item.level() == level;
}

LocalPlayer::Item LocalPlayer::FindItem(std::uint32_t guid) {
    for (const Item& item : Items())
        if (item->guid() == guid) return item;
    return nullptr;
}

LocalPlayer::Item LocalPlayer::Give(const Template& kind, std::uint32_t count) {
    std::uint32_t guid = 1;
    for (const Item& item : Items()) {
        // Ends up one above the highest guid in use, or 1 if she has no items: guids 1 and 3 lead
        // to 4.
        guid = std::max(guid, item->guid() + 1);
        // Things that don't pile up get an entry of their own at each call. For the others the
        // first match takes the whole count, and the guid found so far goes unused.
        if (kind.genre < FirstPiledGenre || !kind.IsOf(*item)) continue;
        item->set_count(item->count() + count);
        return item;
    }

    const auto item = std::make_shared<ItemInfo>();
    item->set_guid(guid);
    item->set_genre(kind.genre);
    item->set_detail(kind.detail);
    item->set_particular(kind.particular);
    item->set_level(kind.level);
    item->set_count(count);
    if (kind.genre < FirstPiledGenre) item->set_enhancelevel(1);
    item->set_createtime(static_cast<std::uint32_t>(Engine::Date::UnixNow()));
    TeachCards({item});
    return Items().emplace_back(item);
}

bool LocalPlayer::Take(const Template& kind, std::uint32_t count) {
    std::uint32_t owned = 0;
    // Everything is counted before anything is taken, so a refusal leaves the items as they were.
    for (const Item& item : Items()) owned += kind.IsOf(*item) ? item->count() : 0;
    if (owned < count) return false;

    std::vector<Item> changed;
    for (const Item& item : Items()) {
        if (count == 0 || !kind.IsOf(*item)) continue;
        // With piles of 3 and 4 and a count of 5, the first pile gives 3 and the second 2, which
        // leaves 0 and 2.
        const std::uint32_t taken = std::min(count, item->count());
        item->set_count(item->count() - taken);
        count -= taken;
        changed.push_back(item);
    }
    // The used up items leave the account here, but `changed` still holds them, so the client gets
    // them with a count of 0.
    std::erase_if(Items(), [](const Item& item) { return item->count() == 0; });
    SendItems(changed);
    return true;
}

void LocalPlayer::SendItems(const std::vector<Item>& changed) {
    ItemUpdateNtf notice;
    notice.items() = changed;
    Send(CMD_ITEM_UPDATE_NTF, notice);
}

int LocalPlayer::Task(std::uint32_t group, std::uint32_t task) {
    for (const auto& value : Kept<TaskValueSyncRsp>("tasks").arr())
        if (value->id() == (group << TaskGroupShift | task)) return value->value();
    return 0;
}

void LocalPlayer::SetTask(std::uint32_t group, std::uint32_t task, int value) {
    const std::uint32_t id = group << TaskGroupShift | task;
    auto& tasks = Kept<TaskValueSyncRsp>("tasks").arr();
    const auto found = std::ranges::find_if(tasks, [&](const auto& one) { return one->id() == id; });
    // The id is set below in both cases, since a new entry has none yet.
    TaskInt& entry = found == tasks.end() ? AddTo(tasks) : **found;
    entry.set_id(id);
    entry.set_value(value);
}

std::vector<std::shared_ptr<GirlInfo>>& LocalPlayer::Girls() {
    // The list is made at first use. It is part of the record, so the client gets it with the next
    // login rather than at once.
    if (!record.girllist()) record.set_girllist(std::make_shared<GirlList>());
    return record.girllist()->girls();
}

void LocalPlayer::AddGirl(std::uint32_t id) {
    if (std::ranges::any_of(Girls(), [&](const auto& girl) { return girl->girlid() == id; })) return;
    GirlInfo& girl = AddTo(Girls());
    girl.set_girlid(id);
    girl.set_level(1);
    girl.set_exp(0);
    girl.set_modelid(1);
    girl.set_vigor(FullVigor);
}

bool LocalPlayer::Earn(int gold) {
    auto& kinds = record.moneyinfo();
    auto purse = std::ranges::find_if(kinds, [](const auto& money) { return money->id() == GoldKind; });
    if (purse == kinds.end()) {
        MoneyInfo& added = AddTo(kinds);
        added.set_id(GoldKind);
        added.set_curnum(0);
        // Adding may have moved the vector's contents, so the iterator from the search can't be
        // used any more.
        purse = std::prev(kinds.end());
    }
    // Nothing has been sent yet, and at most an empty purse has been added.
    if ((*purse)->curnum() + gold < 0) return false;
    (*purse)->set_curnum((*purse)->curnum() + gold);

    MoneyUpdateNtf notice;
    notice.set_info(*purse);
    Send(CMD_MONEY_UPDATE_NTF, notice);
    return true;
}

void LocalPlayer::Send(int id, const ProtoMessage& message) {
    // Only a session that has logged in gets notices, whereas Answer needs just a session, as
    // requests also come before the login.
    if (session && session->isLoggedIn) session->Send(id, message);
}

void LocalPlayer::Answer(const Frame& request, int id, const ProtoMessage& message, int retCode) {
    if (session) session->Answer(request, id, message, retCode);
}

void LocalPlayer::CallClient(const std::string& function, const std::string& json) {
    NtfS2CCall call;
    call.set_sFunction(function);
    call.set_sJsonParam(json);
    Send(NTF_S2C_CALL, call);
}

LocalPlayers::LocalPlayers(LocalServer& server, std::string savedIn) : server(server), folder(std::move(savedIn)) {
    if (folder.empty()) return;
    std::vector<std::string> paths = Engine::Folder::Files(folder, AccountEnding);
    // Load refuses an account that it already has, so the order decides which of two files stays
    // in use.
    std::ranges::stable_sort(paths, {}, &std::string::size); // "1234.json" before its copy "1234-old.json"
    for (const std::string& path : paths) {
        // Reading stays outside the try block: its error leaves the constructor, and the file
        // keeps its place. Only errors in the contents lead to PutAside.
        const Engine::Bytes bytes = Engine::File::ReadBytes(path);
        try {
            Load(path, {bytes.begin(), bytes.end()});
        } catch (const std::exception& error) {
            PutAside(path, error.what());
        }
    }
}

// Takes the account in only when all of it could be read.
void LocalPlayers::Load(const std::string& path, const std::string& text) {
    const auto json = Engine::Json::Parse(WithoutSum(text));
    const auto account = json["account"].As<std::string>();
    PlayerNtf record;
    if (record.Read(Engine::Text::FromBase64(json["record"].As<std::string>())) == ProtoMessage::eReading::Broken)
        throw Engine::Error("The player's record is broken.");
    std::map<std::string, LocalPlayer::Part> parts;
    // The parts stay bytes here, because their message types are known only to the callers of
    // Kept.
    for (const auto& [name, part] : json["parts"].Fields())
        parts[name].stored = Engine::Text::FromBase64(part.As<std::string>());
    // This has to come before Get and the assignments, or a copy would replace what the first file
    // brought.
    if (files.contains(account)) throw Engine::Error("It repeats \"" + files[account].path + "\".");

    LocalPlayer& player = Get(account);
    // The server derives the role id from the account's name, so a record with another id can't
    // have been saved for this account.
    if (record.roleid() != player.record.roleid()) throw Engine::Error("It belongs to another player.");
    // `player.record` refers to the server's own record, so this also changes what is sent at
    // login.
    player.record = std::move(record);
    player.parts = std::move(parts);
    // The text is kept as it was read, for Save to compare with.
    files[account] = {path, text};
}

void LocalPlayers::PutAside(const std::string& path, const std::string& reason) {
    std::string kept = path + ".broken";
    // Earlier damaged files are kept too: after ".broken" come ".broken2", ".broken3" and so on.
    for (int number = 2; Engine::File::Exists(kept); ++number) kept = path + ".broken" + std::to_string(number);
    Engine::File::Move(path, kept);
    lost.push_back(Engine::Path::StemOf(path));
    Engine::Log::Error("The account in \"" + path + "\" is put aside as \"" + kept + "\": " + reason);
}

LocalPlayer& LocalPlayers::Get(const std::string& account) {
    auto& player = accounts[account];
    if (!player) player = std::make_unique<LocalPlayer>(*this, account, server.Player(account));
    return *player;
}

bool LocalPlayers::HasLost(const LocalPlayer& player) const {
    // Compares with the bare file name, so "1234.json" counts for role 1234 but "1234-2.json"
    // doesn't.
    return std::ranges::count(lost, std::to_string(player.record.roleid())) > 0;
}

// Files that were renamed, or swapped, keep their names. So another account's may have the usual one.
std::string LocalPlayers::NameFor(const LocalPlayer& player) const {
    const std::string usual = Engine::Text::Format("{0}/{1}", folder, player.record.roleid());
    std::string path = usual + std::string(AccountEnding);
    // Captures the path by reference, so each round of the loop tests the name it has just made:
    // "1234.json", "1234-2.json", "1234-3.json".
    const auto isTaken = [&](const auto& file) { return file.second.path == path; };
    for (int number = 2; std::ranges::any_of(files, isTaken); ++number)
        path = Engine::Text::Format("{0}-{1}{2}", usual, number, AccountEnding);
    return path;
}

void LocalPlayers::Save() {
    if (folder.empty()) return;
    for (const auto& [account, player] : accounts) {
        using Engine::Json::Node;
        Node json = Node::Object({{"account", account}, {"record", Engine::Text::Base64(player->record.Serialize())}});
        Node& parts = json.Set("parts", Node::Object());
        // A part that nobody has opened through Kept goes back byte for byte.
        for (const auto& [name, part] : player->parts)
            parts.Set(name, Engine::Text::Base64(part.message ? part.message->Serialize() : part.stored));

        std::string text = WithSum(Engine::Json::Write(json));
        if (const auto old = files.find(account); old != files.end() && old->second.text == text) continue;
        const std::string path = files.contains(account) ? files[account].path : NameFor(*player);
        Engine::Folder::Create(folder);
        Engine::File::Write(path, text);
        // Set only after the write, so an account whose write threw is tried again by the next
        // Save.
        files[account] = {path, std::move(text)};
    }
}
} // namespace Game
