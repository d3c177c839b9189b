/*
 * Records, while switched on, which image is loaded from which atlas in which scene. Switching it
 * on empties the lists and reads the configuration, by which each image goes either to the
 * permitted ones or to the errors. Switching it off merges both lists into their tables on disk,
 * so that entries of earlier runs are kept.
 */
#include "app/devtools/panels/ImageStatistic.h"
#include "app/devtools/Gate.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <filesystem>
#include <tuple>

REGISTER(Game::ImageStatistic, Game::ImageStatistic::ImageInfo)

namespace Game {
using namespace Engine;

namespace {
// Header has two lines as well, so reading a saved table back skips just what SaveRecord has put
// above the entries, including the byte order mark. The configuration is read with the same
// offset.
constexpr std::size_t HeaderLines = 2;
constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
constexpr const char* Header =
    "场景\t引用界面\t引用控件\t图片\t图集\nSence\tRefPrefab\tRefRefComponent\tPicName\tAtlasName\n";

std::string FullPath(const std::string& path) { return std::filesystem::absolute(path).string(); }

std::string ActiveScene() { return Scene::Active() ? Scene::Active()->Name() : ""; }

// Fills a short line up with empty cells, so that callers may use any index below `count`. The
// carriage return must go, or it would stick to the last cell.
std::vector<std::string> Cells(const std::string& line, std::size_t count) {
    auto cells = Text::Split(Text::Replace(line, "\r", ""), "\t");
    if (cells.size() < count) cells.resize(count);
    return cells;
}

template <class List, class Item>
void AddOnce(List& list, Item item) {
    if (std::ranges::find(list, item) == list.end()) list.push_back(std::move(item));
}
} // namespace

// The scene is left out, and AddOnce compares by this. An image met in two scenes is therefore
// listed once, under the one that came first.
bool ImageStatistic::ImageInfo::operator==(const ImageInfo& other) const {
    return std::tie(PicName, AtlasName, RefPrefab, RefComponent) ==
           std::tie(other.PicName, other.AtlasName, other.RefPrefab, other.RefComponent);
}

void ImageStatistic::SetIsOpen(bool value) {
    // Permission is needed for switching on only; switching off goes through without it.
    if (value && !DevTools::Allow("ImageStatistic")) return;
    isOpen = value;
    if (value) {
        Initialize();
        Logger::Warn("图片加载统计：功能开启成功");
        return;
    }

    Logger::Warn("图片加载统计：关闭此功能！！！保存已统计到的信息");
    SaveAll();
    prefabConfigs.Clear();
    vantroConfigs.Clear();
}

// Starts the statistic afresh, too: Initialize drops what has been collected and not yet saved.
void ImageStatistic::SetConfPath(const std::string& path) {
    confPath = path;
    Initialize();
}

void ImageStatistic::Initialize() {
    images.clear();
    errors.clear();
    loadPrefab.clear();
    lastSName.clear();
    prefabConfigs.Clear();
    vantroConfigs.Clear();
    ReadConf();
}

void ImageStatistic::ReadConf() {
    const std::string path = FullPath(confPath);
    // Without the file both configurations stay empty, so no image counts as an error.
    if (!File::Exists(path)) {
        Logger::Error("图片加载统计：{0}配置说明文件不存在", path);
        return;
    }

    const auto lines = File::ReadLines(path);
    for (std::size_t i = HeaderLines; i < lines.size(); ++i) {
        const auto cells = Cells(lines[i], 3);
        const std::string key = Path::StemOf(cells[0]);
        // The ending decides whether a line is about a scene or a prefab. Lines with neither are
        // passed over.
        if (cells[0].find(".vantro") != std::string::npos)
            vantroConfigs.Add(key, cells[2]);
        else if (cells[0].find(".prefab") != std::string::npos)
            prefabConfigs.Add(key, cells[2]);
    }
}

bool ImageStatistic::Check(const std::string& file, std::string_view atlas) {
    // The entry is searched as one text, so an atlas is also found where its name is part of a
    // longer one.
    const auto blocks = [atlas](const std::string* names) { return names && names->find(atlas) != std::string::npos; };
    return blocks(prefabConfigs.Find(file)) || blocks(vantroConfigs.Find(ActiveScene()));
}

void ImageStatistic::NoteScene() {
    // The exchange stores the present scene and hands back the last one in a single step. The
    // noted prefabs belong to one scene and go when it changes.
    if (const std::string scene = ActiveScene(); std::exchange(lastSName, scene) != scene) loadPrefab.clear();
}

bool ImageStatistic::CheckAllImages(std::string_view atlas, std::string_view picName) {
    if (!isOpen) return false;

    NoteScene();
    // The caller gives only atlas and picture, so interface and component stay empty.
    ImageInfo info{std::string(picName), std::string(atlas), "", "", ActiveScene()};
    if (!Check("", atlas)) {
        AddOnce(images, std::move(info));
        return false;
    }
    Logger::Error("图片加载统计：资源缺失{0}，图集{1}，界面（无），控件（无）-请联系相关负责人", picName, atlas);
    AddOnce(errors, std::move(info));
    return true;
}

bool ImageStatistic::CheckAllImages(const ObjectPtr& ui) {
    if (!isOpen || !ui) return false;
    NoteScene();
    AddOnce(loadPrefab, ui->Name());
    return false;
}

// A list that can't be written is kept for the next time.
bool ImageStatistic::SaveAll() {
    // The lists are saved independently of each other; one success is enough for true.
    bool hasSaved = false;
    if (!images.empty() && SaveRecord(savePath, images)) {
        Logger::Warn("图片加载统计：正确加载统计信息成功保存到{0}", savePath);
        hasSaved = true;
    }
    if (!errors.empty() && SaveRecord(errPath, errors)) {
        Logger::Warn("图片加载统计：错误加载统计信息成功保存到{0}", errPath);
        hasSaved = true;
    }
    return hasSaved;
}

bool ImageStatistic::SaveRecord(const std::string& relative, Images& list) {
    const std::string path = FullPath(relative);
    const bool isWritten = Log::Guard("图片加载统计", [&] {
        if (File::Exists(path)) {
            const auto lines = File::ReadLines(path);
            for (std::size_t i = HeaderLines; i < lines.size(); ++i) {
                const auto cells = Cells(lines[i], 5);
                // The columns run scene, interface, component, picture, atlas, while the record
                // starts with the picture, hence the changed order. If writing fails later, these
                // old entries stay in the list, and AddOnce keeps them from doubling next time.
                AddOnce(list, ImageInfo{cells[3], cells[4], cells[1], cells[2], cells[0]});
            }
        }
        std::ranges::sort(list, {}, [](const ImageInfo& info) {
            return std::tie(info.SenceName, info.RefPrefab, info.RefComponent, info.PicName, info.AtlasName);
        });

        std::string text = std::string(ByteOrderMark) + Header;
        for (const ImageInfo& info : list)
            text += Text::Format("{0}\t{1}\t{2}\t{3}\t{4}\n", info.SenceName, info.RefPrefab, info.RefComponent,
                                 info.PicName, info.AtlasName);
        // The folder has to exist before the file can be written.
        Folder::Create(Path::FolderOf(path));
        File::Write(path, text);
    });
    if (isWritten)
        list.clear();
    else
        Logger::Error("图片加载统计：保存{0}失败，文件正在被使用", path);
    return isWritten;
}

std::string ImageStatistic::GetLayer(const ObjectPtr& object) {
    std::string path;
    // Climbs up to the object named "UI", which is left out: a Button in Main below UI gives
    // "Main/Button". The starting object is included even if that is its own name, and null gives
    // an empty path.
    for (ObjectPtr at = object; at && (at == object || at->Name() != "UI"); at = at->Parent())
        path = at->Name() + (path.empty() ? "" : "/" + path);
    return path;
}

std::string ImageStatistic::GetAtlasName(std::string_view path) {
    if (path.starts_with("Assets/_Game/AssetBundle/Textures/Num")) return "Num";
    if (path.starts_with("Assets/_Game/AssetBundle/Textures/Dynamic")) return "UI_CommonD";
    const auto parts = Text::Pieces(path, "/", Text::Empty::Drop);
    // The atlas is named after the folder that holds the file: "A/B/c.png" gives "B". A bare file
    // name has no folder and gives an empty name.
    return parts.size() < 2 ? "" : std::string(parts[parts.size() - 2]);
}
} // namespace Game
