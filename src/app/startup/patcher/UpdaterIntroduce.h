#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/math/Vec.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include <optional>

namespace Engine {
class Bundle;
class Texture;
} // namespace Engine

namespace Game {
class PackageInfo;
class PlayVideo;
enum class LangType : int;
} // namespace Game

namespace Game::Update {
class ResIntroduce;

// The pictures and the movie that the entry screen offers during the first download. They are fetched before all else.
class UpdaterIntroduce {
  public:
    static constexpr const char* NameBGPic = "introduce/intro_pic0.u";
    static constexpr const char* NamePic = "introduce/intro_pic"; // then the number and ".u"
    static constexpr const char* NamePvBG = "bg/pv_bg_png.u";
    static constexpr const char* NamePlayerMovie = "p_pre.u";
    static constexpr const char* MP4 = "Raw/intro.mp4";
    // Four lines: the movie's version, the id of its music, and x and y of its button.
    static constexpr const char* MP4PVSound = "Raw/pv_sound.txt";
    static constexpr const char* NameKoreaSong = "wwisedata/theme_song_korea.u";
    static constexpr const char* NameSongChina = "";
    // Settings that hold the PVVersion which the player has seen.
    static constexpr const char* PVKey = "game_intro_pv";
    static constexpr const char* PVComicsKey = "game_intro_comics";

    static inline int PVVersion = 1; // GetBtnPosition reads it
    static inline bool downdFailed = false;
    static ResIntroduce resIntro;
    static inline Engine::OrderedMap<std::string, Engine::Ref<Engine::Texture>> dicTextures; // by asset path

    // Returns true if such a package has an intro.
    static bool IsOpen(const std::shared_ptr<PackageInfo>& info);
    // Returns true if this one has, or the updater is being debugged. The threaded updater is used exactly then.
    static bool IsEnable();
    static std::vector<std::string> lstFiles();
    static int PicCount();
    static std::string GetPVAudioBundleName(LangType langType);
    static bool IsExistIntroduceWwiseBank(std::string_view wwiseBundleName);

    // Whether the entry screen may offer the movie, and the pictures.
    static bool HasMovieDownloadEnd();
    static bool HasPicDownload();
    static int GetPvSoundId();
    static std::optional<Engine::Vec2> GetBtnPosition();

    static void UpdateIntroNewStatus() { GetBtnPosition(); }

    // Return whether the player has seen the current movie, and the current pictures.
    static bool IsReadIntroPv();
    static bool IsReadIntroComics();
    static void SetReadIntroPv();
    static void SetReadIntroComics();

    // These return null for what isn't there.
    static Engine::Ref<Engine::Texture> LoadTextureByIndex(int index);
    static Engine::Ref<Engine::Bundle> LoadBundle(std::string_view name); // only one that is open already
    static Engine::Ref<PlayVideo> LoadMovie();
    static void DestroyAll();

    // Fetches the server's list of the intro files.
    static Engine::Routine DownloadIntroJson();
    // Returns the bytes of those that are missing or changed.
    static std::int64_t GetNeedDownLoadSize();
    // Fetches them on the main thread and calls `pEnd`. After a failure the dialog offers to start again.
    static Engine::Routine Start(Engine::Callback<void()> pEnd);
    // Fetches one of them, as the manager's remote manifest lists it. A failure sets `downdFailed`.
    static Engine::Routine Download(std::string bundleName);
};
} // namespace Game::Update
