#pragma once
#include "features/live2d/config/Live2DAction.h"
#include "features/live2d/config/Live2DMotionCfg.h"
#include <unordered_set>

namespace Game {
class CsvFile;
class Live2DModel;

// Every table that drives the Live2D girls. Records are shared: a motion holds the rows of its effects, which the
// lookups return as well.
class Live2DConfig {
  public:
    template <class T>
    using Ptr = std::shared_ptr<T>;
    template <class T>
    using List = std::vector<std::shared_ptr<T>>;
    template <class T>
    using ById = Engine::OrderedMap<int, std::shared_ptr<T>>;
    template <class T>
    using ByGirl = Engine::OrderedMap<int, List<T>>;

    // The size of a model's own mask texture.
    struct MaskConfig {
        int textureSize = 0;
        int subdivisions = 0;
        DESCRIBE(MaskConfig, (), textureSize, subdivisions)
    };

    static inline Engine::OrderedMap<int, Engine::OrderedMap<std::string, List<Live2D::MotionCfg>>> motions;
    static inline ByGirl<Live2D::UIPos> uipos;
    static inline ByGirl<Live2D::Action> actions;
    static inline Engine::OrderedMap<std::string, Ptr<Live2D::SequenceInfo>> sequences;
    static inline ById<Live2D::TextTexure> texts;
    static inline ById<Live2D::Effets> effects;
    static inline ById<Live2D::Replace> replaces;
    static inline ById<Live2D::CameraFake> fakes;
    static inline ById<Live2D::CameraBlur> blurs;
    static inline List<Live2D::L2DGyroscope> gyroscopes;
    static inline List<Live2D::Harmonic> harmonics;
    static inline List<Live2D::LoopInfo> loops;
    static inline ById<Live2D::PunishInfo> punishs;
    static inline List<Live2D::GameInfo> games;
    static inline List<Live2D::Game15_20Info> game1520;
    static inline ById<Live2D::ShaderEffect> shaderEffects;
    static inline Engine::OrderedMap<std::int64_t, Ptr<Live2D::Paopao>> paopaoEffects; // see GetPaopaoEffect
    static inline List<Live2D::LookAtCfg> lookats;
    static inline List<Live2D::L2dMaterialEffect> bodyEffect;
    static inline List<Live2D::L2dCartoon> l2dCartoons;
    static inline std::vector<std::string> l2dControllers; // "girl03l2d01NAME" for each comic with its own animator
    static inline List<Live2D::IdleInfo> UIMainIdles;
    static inline ByGirl<Live2D::L2dMouth> l2dMouths;
    static inline Engine::OrderedMap<std::string, Ptr<Live2D::L2dMotionVoice>> l2dMotionVoices;
    static inline ById<Live2D::L2dCardAdp> L2dCardAdps;
    static inline Engine::OrderedMap<int, std::unordered_set<int>> MadeWith2DAnimation; // suits
    static inline ById<Live2D::L2DCloth> ClothCfg;                                      // by girl × 100 + suit
    static inline int loop_main_normal_audio_weight = 0;
    static inline int loop_main_audio_cd = 10; // seconds
    static inline Engine::OrderedMap<std::string, Ptr<MaskConfig>> maskConfigs;

    static constexpr std::string_view ResRoot = "Assets/_Game/AssetBundle/Materials/Live2D/";

    // Reads everything.
    static void Initialize();
    // Frees the pictures that were made of texts.
    static void Clear();

    // The tables that can be read anew, alone. They are read in this order, since motions look up their effects.
    enum class Table {
        Action, // with the sequences
        UIPos,
        Texts,
        Effects,
        Replaces,
        Fakes,
        Blurs,
        Harmonic,
        ShaderEffect,
        PaopaoEffect,
        LookAt,
        BodyEffect,
        Cartoon,
        Gyroscope,
        Controller,
        Motions,
        Game,
        Punish,
        Game15_20,
        Mouth,
        MotionVoice,
        L2dCardAdp,
        Animation2D,
        ClothCfg,
        Count
    };

    // `path` is that of the changed file, and empty at the first reading. Then what depends on the table is read again.
    static void Reload(Table table, const std::string& path);
    static void ReloadLoopType(); // from config.txt

    // Sets Live2DMgr::IsEncrypt from the content's mark. Content without the mark changes nothing.
    static void InitEncrypt();
    static void OnLanguageReload(const std::vector<Engine::Value>& args);

    // Rows by their id. Those down to GetPunishInfo log it when there is none.
    static Ptr<Live2D::TextTexure> GetTextTexture(int id);
    static Ptr<Live2D::Effets> GetEffets(int id);
    static Ptr<Live2D::Replace> GetReplace(int id);
    static Ptr<Live2D::CameraFake> GetFake(int id);
    static Ptr<Live2D::CameraBlur> GetBlur(int id);
    static Ptr<Live2D::ShaderEffect> GetShaderEffect(int id);
    static Ptr<Live2D::PunishInfo> GetPunishInfo(int id);
    static Ptr<Live2D::L2dMotionVoice> GetMotionVoice(const std::string& motion);
    static Ptr<Live2D::L2DCloth> GetClothCfg(int girl, int suit);
    static Ptr<Live2D::Game15_20Info> GetGame1520Info(int girlId, int suitId);
    static Ptr<Live2D::GameInfo> GetGameConfig(int gameType, int win);

    static bool HasGame1520(int girlId, int suitId) { return GetGame1520Info(girlId, suitId) != nullptr; }

    static const List<Live2D::Harmonic>& GetHarmonics() { return harmonics; }

    static const List<Live2D::L2DGyroscope>& GetLive2DGyroscope() { return gyroscopes; }

    static bool IsMadeWith2DAnimation(int girlid, int suitId);

    // What a girl plays. A row for her suit goes before one for all, and that before one for other suits.
    static Ptr<Live2D::MotionCfg> GetMotionCfg(int girlId, int suitId, const std::string& name);
    static List<Live2D::MotionCfg> GetMotionCfgs(int girlId, int suitId); // one for each name, none of other suits
    static List<Live2D::Action> GetActions(int girlId, int suitId);
    // The girl's mood chooses the sequence: "idle" becomes "idle_happy". Scripts pass the girl's id, which changes
    // nothing.
    static Live2D::RandomMotions GetSequence(const Engine::Ref<Live2DModel>& model, int id, const std::string& type);
    static std::string GetMotion(const Engine::Ref<Live2DModel>& model, int id, const std::string& type);

    static bool IsSequence(const std::string& name) { return sequences.contains(name); }

    static std::string GetLoopType(); // the idle loop of this hour; empty when there is none

    // The best row that there is.
    static Ptr<Live2D::UIPos::Info> GetUIPos(int girlId, int suitId, const std::string& ui_name); // never null
    static List<Live2D::L2dMouth> GetLive2DMouths(int girlId, int suitId);
    static Ptr<Live2D::L2dMaterialEffect> GetL2dMaterialEffect(int id, int nGirl, int nSuit);
    static Ptr<Live2D::Paopao> GetPaopaoEffect(int id, int dressId, int type);
    static Ptr<Live2D::L2dCardAdp> GetL2dCardAdp(); // for this screen; never null

    static void AddMaskConfig(const std::string& name, Ptr<MaskConfig> cfg) { maskConfigs[name] = std::move(cfg); }

    static Ptr<MaskConfig> GetMaskConfigByName(const std::string& name) { return maskConfigs.Get(name); }

    // Returns a table's text, or its bytes for the type "Bytes".
    static Engine::Value BuiltinLoadAssetAtPath(const std::string& assetType, const std::string& assetPath);

  private:
    struct Source;
    static const Source& SourceOf(Table table);

    template <Table table>
    static void ReloadFromScript(const std::string& path) {
        Reload(table, path);
    }

    template <auto* rows, Table table, int header = 1>
    static void ReadById();
    template <auto* rows, Table table, int header>
    static void ReadList();
    static void ReadTexts();
    static void ReadActions();
    static std::vector<Live2D::Action::LevelKey> LevelColumns(const CsvFile& table);
    static void ReadSequences();
    static void ReadMotions();
    static void ReadUIPos();
    static void ReadPaopao();
    static void ReadController();
    static void ReadMouths();
    static void ReadVoices();
    static void Read2DAnimation();
    static void ReadCloth();

    DESCRIBE_CLASS(Live2DConfig, ()); // in the source
};
} // namespace Game
