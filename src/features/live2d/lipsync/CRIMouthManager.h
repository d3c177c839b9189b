#pragma once
#include "engine/scene/Component.h"
#include "features/live2d/lipsync/CRIDataConfig.h"

namespace Engine {
class AudioSource;
class SkinnedMeshRenderer;
} // namespace Engine

namespace Game {
// A face whose mesh has these shapes: 0 opens the mouth, 1 widens it, 2 narrows it, and 4 to 8 speak A, I, U, E and O.
class CRIFace : public Engine::Component {
  public:
    Engine::Ref<Engine::SkinnedMeshRenderer> mesh;
    float width = 0; // of the mouth, in percent
    float height = 0;
    bool lipsyncon = false;
    bool japanesemodel = false; // it has the shapes of the vowels

    void SetBlendShapeWeight(int idx, float val);
    void ModelChange(); // to a face of the other kind

  protected:
    void Close();
    float Show(const CRIDataConfig::CRIData& mouth); // returns the weight of its width; -1 for vowels
};

// Moves a face's mouth along a voice.
class CRIMouthManager : public CRIFace {
  public:
    DEFINE_NESTED_ENUM(Vowel, int, None, A, I, U, E, O)

    static inline Engine::Ref<CRIMouthManager> Instance; // the newest one
    static inline bool useCRI = false;

    Engine::Ref<Engine::AudioSource> audio;
    std::string testPath = "Live2D/cri/Sound_Mouth_Test_1.csv";
    std::string voiceName = "Play_Vo_Girl07_Main01_02b_008";
    float beginTime = 0;

    // Returns how a voice's vowels turn the parameters of a mouth. Empty past the voice's end.
    static std::vector<float> UpdateMouth(std::string path, float timePos);

    // Adds v times `origin` to `ret`.
    static void VowelParamDot(float v, std::vector<float>& ret, const std::vector<float>& origin);

    static CRIDataConfig::Rows GetCRIData(const std::string& path) {
        return CRIDataConfig::GetInstance()->GetDatas(path);
    }

    static std::string VoiceName();

    float UpdateMouth(float timePos);
    void lipsync();

    void Created() override;
    void Started() override;

  private:
    DESCRIBE_CLASS(CRIMouthManager, (Engine::Component)); // in the source
};

// Moves a face's mouth while its voice plays, by one row of the data in every second frame.
class CRIModleControler : public CRIFace {
  public:
    Engine::Ref<Engine::AudioSource> criaudio;
    int date = 3; // the row

    void lipsync();

    void Started() override;
    void Frame() override;

  private:
    bool rests = false;

    DESCRIBE_CLASS(CRIModleControler, (Engine::Component)); // in the source
};
} // namespace Game
