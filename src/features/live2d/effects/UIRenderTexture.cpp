/*
 * Turns a written text into a PNG file and gives the picture to whoever asked. LoadRenderTexture
 * answers from the file if it can; otherwise it opens the script screen, whose component enters
 * itself as Ins, and leaves style, callback and size there. Enabled starts a countdown, at whose
 * end Frame saves the render target, closes the screen and calls back with the picture read from
 * the new file. An active Ins means that a picture is being taken, so there is one at a time.
 */
#include "features/live2d/effects/UIRenderTexture.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::UIRenderTexture, Game::UIRenderTextureStyle)

namespace Game {
int UIRenderTextureStyle::GetHashValue() {
    if (hashValue != 0) return hashValue;
    if (type != UIRenderTextureType::live2d9book) {
        Logger::Error("必须实现{0}的 GetHashValue 函数", type);
        return 0;
    }
    // Whole hundredths keep tiny differences from making a new file: 1.25 and 1.2501 both give
    // 125. The 0.05 lifts a product that falls just short of a whole number.
    const auto hundredths = [](float value) { return Cut(value * 100 + 0.05f); };
    const std::string key = Text::Format("{0}_{1}_{2}_{3}_{4}_{5}", static_cast<int>(type), fontSize,
                                         hundredths(offset.x), hundredths(offset.y), hundredths(lineSpacing), content);
    return hashValue = TextHash(key);
}

std::string UIRenderTexture::GetRootPath() { return Dir::storage() + "RenderTextures"; }

std::string UIRenderTexture::GetPath(const Style& style) {
    // LoadRenderTexture and Frame test the style before they come here; other callers get the
    // error.
    if (!style) throw Error("A texture needs a style.");
    return Text::Format("{0}/{1}_{2}.png", GetRootPath(), style->type, style->GetHashValue());
}

// Before the first request this is a notice to be displayed, not a path.
std::string UIRenderTexture::GetNowPath() { return nowTexpath.empty() ? "当前未生成贴图" : nowTexpath; }

void UIRenderTexture::DeleteAllLive2DTextTexture() {
    if (!Folder::Exists(GetRootPath())) return;
    // Relies on GetPath putting the style's type at the front of the file name.
    for (const std::string& file : Dir::GetFiles(GetRootPath()))
        if (Path::NameOf(file).starts_with("live2d")) File::Delete(file);
}

// Returns the picture of a file; null when there is none, or when it can't be read.
static Ref<Texture> ReadPicture(const std::string& path) {
    if (!File::Exists(path)) return nullptr;
    const Ref<Texture> picture = new Texture(1, 1, Path::StemOf(path));
    // An unreadable file counts as none: the texture is destroyed again, and LoadRenderTexture
    // goes on to take the picture anew.
    if (Log::Guard(path, [&] { picture->Read(File::ReadBytes(path)); })) return picture;
    Scene::DestroyNow(picture);
    return nullptr;
}

void UIRenderTexture::LoadRenderTexture(const Style& style, const Got& pGet) {
    if (!style) return;
    nowTexpath = GetPath(style);
    if (const auto known = ReadPicture(nowTexpath)) {
        pGet(known);
        return;
    }
    if (Ins && Ins->Object()->IsActive()) {
        Logger::Warn("UIRenderTexture贴图正在生成中，调用失败");
        return;
    }

    Lua::Call("UI.Open", "UI_RenderTexture", style);
    // Created sets Ins while the screen opens. If it didn't come up, the request ends here without
    // a call back.
    if (!Ins) return;
    // Scale from the 1280 by 720 layout to the real screen. Matched by height, a screen 1080 high
    // gives 1.5, so a sizeX of 256 becomes 384.
    const float pixels = Utils::IsWidthMatchMode() ? Screen::Size().x / 1280 : Screen::Size().y / 720;
    Ins->style = style;
    Ins->pOk = pGet;
    Ins->sizeX = Cut(pixels * static_cast<float>(style->sizeX));
    Ins->sizeY = Cut(pixels * static_cast<float>(style->sizeY));
}

void UIRenderTexture::Created() {
    Ins = this;
    const int width = Screen::Width();
    const int height = Screen::Height();
    const bool isByWidth = Utils::IsWidthMatchMode();
    // One side is fixed and the other follows the screen's shape. Multiplying first matters with
    // integers: 720 * 1920 / 1080 is 1280, while 1920 / 1080 alone would be cut to 1.
    renderTexture = RenderTexture::Temporary(isByWidth ? 1280 : 720 * width / height,
                                             isByWidth ? 1280 * height / width : 720, 0, TextureFormat::Argb32);
    if (camera) camera->target = renderTexture;
}

void UIRenderTexture::Enabled() {
    constexpr int framesToLayOut = 2;
    nReady = framesToLayOut;
}

void UIRenderTexture::Frame() {
    // From 2, the first frame counts down to 1 and the second takes the picture. The count then
    // runs on to -1 and rests there until the next Enabled.
    if (nReady < 0 || nReady-- != 1) return;
    // Whatever happens, the screen closes: an open one refuses all further requests.
    const Got then = std::exchange(pOk, nullptr);
    const std::string path = style ? GetPath(style) : "";
    Log::Guard("writing a text's picture", [&] {
        if (style) SaveToFile(renderTexture, path);
    });
    Lua::Call("UI.Close", "UI_RenderTexture");
    // The screen is closed by now, so the callback may ask for the next picture. If nothing could
    // be saved or read, it isn't called.
    if (const auto picture = ReadPicture(path)) then(picture);
}

void UIRenderTexture::SaveToFile(const Ref<RenderTexture>& source, const std::string& path) const {
    if (!source) return;
    // The middle of the picture, as much of it as there is.
    const int width = Clamp(sizeX, 1, source->Width());
    const int height = Clamp(sizeY, 1, source->Height());
    const Ref<Texture> cut = new Texture(width, height, "text");
    const auto previous = RenderTexture::Active();
    RenderTexture::SetActive(source);
    // Starts half the cut's size before the centre: 256 by 256 out of 1280 by 720 begins at 512,
    // 232.
    cut->ReadTarget({static_cast<float>(source->Width() / 2 - width / 2),
                     static_cast<float>(source->Height() / 2 - height / 2), static_cast<float>(width),
                     static_cast<float>(height)},
                    0, 0);
    // ReadTarget needed source as the active target; the former one is put back for whoever draws
    // next.
    RenderTexture::SetActive(previous);

    std::vector<Color32> pixels(cut->Pixels().begin(), cut->Pixels().end());
    // Just pure white becomes transparent. A pixel of 254 stays, and so do the soft edges of
    // letters, but purely white letters would vanish with the paper.
    for (Color32& pixel : pixels)
        if (pixel.r == 255 && pixel.g == 255 && pixel.b == 255) pixel = {0, 0, 0, 0}; // the paper
    cut->SetPixels(pixels);
    const Bytes file = cut->ToPng();
    Scene::DestroyNow(cut);

    Folder::Create(GetRootPath());
    File::Write(path, file);
    Logger::Info("[UIRenderTexture] save to file: {0}", path);
}

void UIRenderTexture::Destroyed() {
    if (Ins == Ref(this)) Ins = nullptr;
    // The target was borrowed with Temporary, so it is given back rather than destroyed.
    if (renderTexture) RenderTexture::GiveBack(renderTexture);
}
} // namespace Game
