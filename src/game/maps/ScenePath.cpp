/*
 * Reads the table of scene paths from JSON, keeps one copy for Instance, and writes a table with
 * Save.
 */
#include "game/maps/ScenePath.h"
#include "core/text/TableText.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"

namespace Game {
REGISTER(ScenePath)

static std::optional<ScenePath> shipped;

const ScenePath& ScenePath::Instance() {
    if (!shipped) shipped = Load();
    return *shipped;
}

// Destroys the kept table, so a reference from Instance must not be used after this.
void ScenePath::Forget() { shipped.reset(); }

ScenePath ScenePath::Load() {
    ScenePath table;
    Engine::Log::Guard("ScenePath.txt", [&] {
        // A read without a result becomes an empty table.
        table = Engine::Json::Read<ScenePath>(TableText::Load(PathBundleScene)).value_or(ScenePath());
    });
    return table;
}

void ScenePath::Save(const std::string& file) const {
    Engine::Folder::Create(Engine::Path::FolderOf(file));
    Engine::File::Write(file,
                        Engine::Json::Write(*this, {.indented = true, .leaveOut = Engine::Json::LeaveOut::Defaults}));
}
} // namespace Game
