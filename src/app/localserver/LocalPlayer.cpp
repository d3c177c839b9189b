#include "app/localserver/LocalPlayer.h"
#include "engine/io/File.h"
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
constexpr int TaskGroupShift = 16;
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
        guid = std::max(guid, item->guid() + 1);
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
    return Items().emplace_back(item);
}

bool LocalPlayer::Take(const Template& kind, std::uint32_t count) {
    std::uint32_t owned = 0;
    for (const Item& item : Items()) owned += kind.IsOf(*item) ? item->count() : 0;
    if (owned < count) return false;

    std::vector<Item> changed;
    for (const Item& item : Items()) {
        if (count == 0 || !kind.IsOf(*item)) continue;
        const std::uint32_t taken = std::min(count, item->count());
        item->set_count(item->count() - taken);
        count -= taken;
        changed.push_back(item);
    }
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
    TaskInt& entry = found == tasks.end() ? AddTo(tasks) : **found;
    entry.set_id(id);
    entry.set_value(value);
}

void LocalPlayer::AddGirl(std::uint32_t id) {
    if (!record.girllist()) record.set_girllist(std::make_shared<GirlList>());
    GirlInfo& girl = AddTo(record.girllist()->girls());
    girl.set_girlid(id);
    girl.set_level(1);
    girl.set_exp(0);
    girl.set_modelid(1);
    girl.set_vigor(FullVigor);
}

bool LocalPlayer::Earn(int gold) {
    constexpr int GoldKind = 2;
    auto& kinds = record.moneyinfo();
    auto purse = std::ranges::find_if(kinds, [](const auto& money) { return money->id() == GoldKind; });
    if (purse == kinds.end()) {
        MoneyInfo& added = AddTo(kinds);
        added.set_id(GoldKind);
        added.set_curnum(0);
        purse = std::prev(kinds.end());
    }
    if ((*purse)->curnum() + gold < 0) return false;
    (*purse)->set_curnum((*purse)->curnum() + gold);

    MoneyUpdateNtf notice;
    notice.set_info(*purse);
    Send(CMD_MONEY_UPDATE_NTF, notice);
    return true;
}

void LocalPlayer::Send(int id, const ProtoMessage& message) {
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

std::string LocalPlayer::Save() const {
    using Engine::Json::Node;
    Node file = Node::Object({{"account", account}, {"record", Engine::Text::Base64(record.Serialize())}});
    Node& all = file.Set("parts", Node::Object());
    for (const auto& [name, part] : parts)
        all.Set(name, Engine::Text::Base64(part.message ? part.message->Serialize() : part.stored));
    return Engine::Json::Write(file);
}

void LocalPlayer::Load(std::string_view file) {
    const auto json = Engine::Json::Parse(file);
    record.Read(Engine::Text::FromBase64(json["record"].As<std::string>()));
    for (const auto& [name, part] : json["parts"].Fields())
        parts[name].stored = Engine::Text::FromBase64(part.As<std::string>());
}

LocalPlayers::LocalPlayers(LocalServer& server, std::string savedIn) : server(server), folder(std::move(savedIn)) {
    if (folder.empty()) return;
    for (const std::string& path : Engine::Folder::Files(folder, AccountEnding)) {
        try {
            const std::string file = Engine::File::ReadText(path);
            const auto account = Engine::Json::Parse(file)["account"].As<std::string>();
            Get(account).Load(file);
            files[account] = file;
        } catch (const std::exception& error) {
            Engine::Log::Error("The account in \"" + path + "\" is put aside: " + error.what());
            Engine::File::Move(path, path + ".broken");
        }
    }
}

LocalPlayer& LocalPlayers::Get(const std::string& account) {
    auto& player = accounts[account];
    if (!player) player = std::make_unique<LocalPlayer>(*this, account, server.Player(account));
    return *player;
}

void LocalPlayers::Save() {
    if (folder.empty()) return;
    for (const auto& [account, player] : accounts) {
        std::string file = player->Save();
        if (file == files[account]) continue;

        Engine::Folder::Create(folder);
        Engine::File::Write(Engine::Text::Format("{0}/{1}{2}", folder, player->record.roleid(), AccountEnding), file);
        files[account] = std::move(file);
    }
}
} // namespace Game
