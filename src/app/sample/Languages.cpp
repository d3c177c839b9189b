#include "app/sample/Languages.h"
#include "engine/Error.h"
#include "engine/bundle/BundleFile.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <ranges>

namespace Sample {
using namespace Engine;
using Game::LangType;

namespace {
Languages KnownToTheGame() {
    Languages languages;
    for (int language = static_cast<int>(LangType::None) + 1; language < static_cast<int>(LangType::Max); ++language)
        languages[Text::Of(static_cast<LangType>(language))] = static_cast<LangType>(language);
    return languages;
}

// Adds the tables of a bundle. The game fetches a damaged one again.
void AddTables(const std::string& bundle, std::vector<std::string>& tables) try {
    const FileView view(bundle);
    const BundleFile file(view.Bytes());
    for (const BundleFile::Entry& entry : file.Entries()) tables.push_back(entry.path);
} catch (const Error&) {
}

// Returns the paths of all tables of texts.
std::vector<std::string> TextTables(const Options& options) {
    if (!options.content.empty()) return Folder::Files(options.content + "/Setting/Language/generate", ".txt");

    std::vector<std::string> bundles = Folder::Files(options.package, "/lang.u", Folder::Depth::All);
    for (const char* downloaded : {"/lang.u", "/Build/lang.u"})
        if (File::Exists(options.data + downloaded)) bundles.push_back(options.data + downloaded);

    std::vector<std::string> tables;
    for (const std::string& bundle : bundles) AddTables(bundle, tables);
    return tables;
}
} // namespace

Languages FindLanguages(const Options& options) {
    const Languages all = KnownToTheGame();
    if (!options.patchServer.empty()) return all;

    Languages found = all;
    const std::vector<std::string> tables = TextTables(options);
    std::erase_if(found, [&](const auto& language) {
        const std::string table = "/" + language.first + ".txt";
        return std::ranges::none_of(tables, [&](const std::string& path) { return path.ends_with(table); });
    });
    return found.empty() ? all : found;
}

LangType LanguageNamed(const std::string& name, const Options& options) {
    const Languages languages = FindLanguages(options);
    if (const auto found = languages.find(name); found != languages.end()) return found->second;

    const auto names = std::views::keys(languages);
    throw Error(Text::Format("There are no texts in the language \"{0}\". There are: {1}.", name,
                             Text::Join(std::vector<std::string>(names.begin(), names.end()), ", ")));
}
} // namespace Sample
