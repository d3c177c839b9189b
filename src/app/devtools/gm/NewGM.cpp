// The commands: their table, and how one is performed.
#include "app/devtools/gm/NewGM.h"
#include "app/devtools/gm/CmdParams.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/text/Text.h"
#include "game/config/tables/CsvFile.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"
#include <array>

REGISTER(Game::NewGM, Game::NewGM::Table, Game::NewGM::ParamsNode, Game::NewGM::CmdTemplate, Game::NewGM::CmdTmpClass,
         Game::NewGM::HistoryNote)

namespace Game {
using namespace Engine;

// NewGM::Enabled reads History->Type->Type without a check, so neither History nor the Type of a
// note may be null.
SCRIPT_LIMITS(NewGM).NotNull({"History"});
SCRIPT_LIMITS(NewGM::HistoryNote).NotNull({"Type"});

namespace {
constexpr int RowsAboveNames = 2;
constexpr std::string_view None = "null";

// Splits a cell at "|" into description and value. With choices, "ENUM.kind|Low:1:High:2" gives
// the choices Low with 1 and High with 2, and the first choice's value, 1, becomes the parameter's
// own. A plain value of "null" becomes a space.
NewGM::ParamsNode ReadParameter(std::string_view item) {
    const auto parts = Text::Split(item, "|");
    const std::string value = parts.size() > 1 ? parts[1] : "";
    if (!NewGM::Again(item)) return {parts[0], value == None ? " " : value, {}};

    NewGM::ParamsNode parameter{parts[0]};
    const auto choices = Text::Split(value, ":");
    if (choices.size() % 2 != 0) Logger::Error("The value is null");
    for (std::size_t i = 0; i + 1 < choices.size(); i += 2)
        parameter.Family.push_back({choices[i], choices[i + 1], {}});
    if (!parameter.Family.empty()) parameter.Value = parameter.Family[0].Value;
    return parameter;
}

// Takes over the remembered values. Returns true if there were none, so that the memory has changed.
bool Recall(NewGM::CmdTemplate& command) {
    auto& table = CmdParams::Data->Table;
    // Remembered values are taken only if their number fits the parameters. If the row has gained
    // or lost one since, the command's own values replace them.
    if (const auto* known = table.Find(command.Desc); known && known->size() == command.Params.size()) {
        for (std::size_t i = 0; i < known->size(); ++i) command.Params[i].Value = (*known)[i].value;
        return false;
    }

    CmdParams::Values values;
    for (const auto& parameter : command.Params) values.push_back({parameter.Value});
    table[command.Desc] = values;
    return true;
}

std::string Filled(const std::string& code, const std::vector<std::string>& values) {
    const std::vector<Text::Argument> arguments(values.begin(), values.end());
    const auto text = Text::TryFormatList(code, arguments);
    if (!text) throw Error("The command \"" + code + "\" can't be filled with its parameters.");
    // A text in quotes loses that one pair. A lone quote is kept, since both ends would be the
    // same character.
    const bool isQuoted = text->size() > 1 && text->front() == '"' && text->back() == '"';
    return isQuoted ? text->substr(1, text->size() - 2) : *text;
}

// Type 1 and index 7 give "1-7". CmdListOnClick builds the same key itself, so the two formats
// must change together.
std::string SavedName(const NewGM::CmdTemplate& command, int index) {
    return Text::Format("{0}-{1}", static_cast<int>(command.Type), index);
}
} // namespace

// Without a dot, find returns npos and the whole text is compared, so "ENUM|a:1" doesn't count as
// a parameter with choices.
bool NewGM::Again(std::string_view text) { return text.substr(0, text.find('.')) == "ENUM"; }

std::vector<NewGM::ParamsNode> NewGM::GetPair(const Table& row) {
    std::vector<ParamsNode> parameters;
    for (const std::string* item :
         {&row.Desc_Value0, &row.Desc_Value1, &row.Desc_Value2, &row.Desc_Value3, &row.Desc_Value4, &row.Desc_Value5}) {
        if (item->empty()) break;
        parameters.push_back(ReadParameter(*item));
    }
    return parameters;
}

std::shared_ptr<NewGM::CmdTmpClass> NewGM::input(const std::string& path) {
    CmdParams::load();
    const auto commands = std::make_shared<CmdTmpClass>();
    bool hasChanged = false;
    for (const auto& row : CsvFile::Load<Table>(path, RowsAboveNames)) {
        // A row without code takes no index, so indexes count the commands kept and not the
        // table's rows.
        if (row->Code.empty()) continue;
        const auto command =
            std::make_shared<CmdTemplate>(CmdTemplate{static_cast<CmdType>(row->Type), row->Lan, row->Desc, row->Code,
                                                      static_cast<szType>(row->Target), GetPair(*row)});
        // The |= evaluates Recall even when hasChanged is already true. With || it would be
        // skipped, and later commands would miss their remembered values.
        if (!command->Params.empty()) hasChanged |= Recall(*command);
        commands->cmdTemplate.push_back(command);
    }
    if (hasChanged) CmdParams::Save();
    return commands;
}

bool NewGM::Perform(const CmdPtr& command, int index, const std::vector<std::string>& typed) {
    if (!command || command->Code.empty() || !Game::Lua::GetInPath<LuaFunction>("GM.DoCommand")) return false;

    std::string text = command->Code;
    std::vector<std::string> values;
    if (!command->Params.empty()) {
        auto& remembered = CmdParams::Data->Table[command->Desc];
        bool hasChanged = false;
        for (std::size_t i = 0; i < command->Params.size(); ++i) {
            const std::string own = i < remembered.size() ? remembered[i].value : command->Params[i].Value;
            const bool isTyped = i < typed.size() && !typed[i].empty() && typed[i] != None;
            values.push_back(isTyped ? typed[i] : own);
            if (!isTyped) continue;
            if (remembered.size() <= i) remembered.resize(i + 1);
            remembered[i].value = typed[i];
            hasChanged = true;
        }
        // Saved before Filled, which throws if the code can't be filled, so what was typed is
        // remembered even then.
        if (hasChanged) CmdParams::Save();
        text = Filled(command->Code, values);
    }

    const auto problem = Game::Lua::Call<std::string>("GM.DoCommand", Text::Format("{0}", command->Target), text);
    // The leading "null" puts parameter i at place i + 1, where CmdListOnClick reads it: the
    // values 5 and 10 are saved as "null|5|10". This happens even if the script reported a
    // problem.
    if (!values.empty()) SaveCmd(SavedName(*command, index), std::string(None) + "|" + Text::Join(values, "|"));
    return problem.empty();
}

// What stays between two runs

std::string NewGM::FileName() { return Dir::Storage() + "GMHistory.json"; }

void NewGM::FileInit() {
    Folder::Create(Dir::Storage());
    SaveType(History);
}

void NewGM::SaveType(const Engine::Value& note) { Utils::SaveObject(FileName(), note); }

// Returns null if there is no file, so the caller must check before it puts the result into
// History.
std::shared_ptr<NewGM::HistoryNote> NewGM::Read() {
    std::shared_ptr<HistoryNote> note;
    Log::Guard(FileName(), [&] {
        if (File::Exists(FileName())) note = Utils::LoadObject<HistoryNote>(FileName());
    });
    return note;
}

void NewGM::SaveCmd(const std::string& id, const std::string& value) { Settings::SetText(id, value); }

std::string NewGM::GetSaveCmd(const std::string& id) { return Settings::GetText(id); }
} // namespace Game
