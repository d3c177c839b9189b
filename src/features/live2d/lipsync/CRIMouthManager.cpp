/*
 * Turns the rows of a mouth table into weights on a face's mesh, in two ways. One component asks
 * for the row at a given time and reports the weight it set; its static variant touches no mesh
 * and returns numbers for a mouth's parameters instead. The other component walks the table by row
 * number from its own frame update. Both meet in Show, which sets the shapes, and in Close, which
 * clears them. The flag lipsyncon gates both: starting a voice raises it, and running out of rows
 * lowers it.
 */
#include "features/live2d/lipsync/CRIMouthManager.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/sound/AudioSource.h"
#include "engine/time/Time.h"
#include <algorithm>

namespace Game {
using namespace Engine;

template <class Reader>
void CRIMouthManager::DescribeMembers(Reader& d) {
    using Self = CRIMouthManager;
    // UpdateMouth has two overloads, so its address is ambiguous without a signature; both are
    // therefore registered by hand below.
    MEMBERS(Self, Instance, useCRI, mesh, audio, width, height, lipsyncon, japanesemodel, testPath, voiceName,
            beginTime, VowelParamDot, GetCRIData, SetBlendShapeWeight, lipsync, ModelChange)
    d.Member("UpdateMouth", Overload<std::vector<float>(std::string, float)>(&Self::UpdateMouth));
    d.Member("UpdateMouth", Overload<float(float)>(&Self::UpdateMouth));
    d.Property("VoiceName", &Self::VoiceName);
}

template <class Reader>
void CRIModleControler::DescribeMembers(Reader& d) {
    using Self = CRIModleControler;
    MEMBERS(Self, mesh, criaudio, date, width, height, lipsyncon, japanesemodel, lipsync, ModelChange)
}

REGISTER(CRIMouthManager, CRIModleControler)

// The face

void CRIFace::SetBlendShapeWeight(int idx, float val) {
    if (mesh) mesh->SetBlendShapeWeight(idx, val);
}

void CRIFace::Close() {
    constexpr int shapes = 9;
    for (int i = 0; i < shapes; ++i) SetBlendShapeWeight(i, 0);
}

// Closes first because Show touches only the shapes of the present kind: after the switch, nothing
// would reset those left over from the old one.
void CRIFace::ModelChange() {
    Close();
    japanesemodel = !japanesemodel;
}

// With vowel shapes, the fields width and height keep their former values, since that branch
// returns before they are set.
float CRIFace::Show(const CRIDataConfig::CRIData& mouth) {
    constexpr int openingShape = 0, wideShape = 1, narrowShape = 2, firstVowelShape = 4;
    constexpr float DefaultWidth = 58.3f;
    constexpr float percent = 100;
    if (japanesemodel) {
        int shape = firstVowelShape;
        for (const float vowel : {mouth.A, mouth.I, mouth.U, mouth.E, mouth.O})
            SetBlendShapeWeight(shape++, vowel * percent);
        return -1;
    }
    width = mouth.width * percent;
    height = mouth.height * percent;
    SetBlendShapeWeight(openingShape, height);
    const bool isWide = width >= DefaultWidth;
    // A width of 0.8 becomes 80 and gives (80 - 58.3) * 2.4 = 52.08 on the wide shape; 0.5 becomes
    // 50 and gives 50 * -1.72 + 100 = 14 on the narrow one.
    const float weight = isWide ? (width - DefaultWidth) * 2.4f : width * -1.72f + percent;
    SetBlendShapeWeight(isWide ? wideShape : narrowShape, weight);
    // Without this, a mouth that goes from wide to narrow would keep both weights.
    SetBlendShapeWeight(isWide ? narrowShape : wideShape, 0);
    return weight;
}

static void StartVoice(const Ref<AudioSource>& voice, bool& speaks) {
    if (voice) voice->Play();
    speaks = true;
}

// By time

void CRIMouthManager::Created() { Instance = Ref(this); }

void CRIMouthManager::Started() {
    CRIDataConfig::GetInstance()->Load(testPath);
    beginTime = Time::Now();
    lipsyncon = true;
}

std::string CRIMouthManager::VoiceName() { return Instance ? Instance->voiceName : "Play_Vo_Girl07_Main01_02b_008"; }

void CRIMouthManager::lipsync() { StartVoice(audio, lipsyncon); }

// The first time without a row closes the mouth and lowers the flag, so later calls leave the mesh
// alone until lipsync raises it again. A result of -1 also comes from a face with vowel shapes.
float CRIMouthManager::UpdateMouth(float timePos) {
    if (!lipsyncon) return -1;
    if (const auto mouth = CRIDataConfig::GetInstance()->GetData(testPath, timePos)) return Show(*mouth);
    Close();
    lipsyncon = false;
    return -1;
}

void CRIMouthManager::VowelParamDot(float v, std::vector<float>& ret, const std::vector<float>& origin) {
    for (std::size_t i = 0; i < std::min(ret.size(), origin.size()); ++i) ret[i] += v * origin[i];
}

std::vector<float> CRIMouthManager::UpdateMouth(std::string path, float timePos) {
    using Mouth = CRIDataConfig::CRIData;
    static const std::pair<float Mouth::*, std::vector<float>> vowels[] = {{&Mouth::A, {1, -1, 0, 0}},
                                                                           {&Mouth::E, {0.4f, -1, 0.3f, 0}},
                                                                           {&Mouth::I, {0.2f, -0.2f, 0.4f, 0}},
                                                                           {&Mouth::O, {1, 0, 0, -1}},
                                                                           {&Mouth::U, {0.2f, 0.3f, -1, -1}}};
    // The shapes hold four numbers and VowelParamDot stops at the shorter list, so the fifth stays
    // 0.
    std::vector<float> turn(5);
    if (!Instance) return turn;
    // A bare name will do: "Hello" becomes "Live2D/cri/Hello.csv".
    if (!path.starts_with("Live2D/cri/")) path.insert(0, "Live2D/cri/");
    if (!path.ends_with(".csv")) path += ".csv";
    const auto mouth = CRIDataConfig::GetInstance()->GetData(path, timePos);
    if (!mouth) return {};
    // Negative vowels count as 0. With A and O at 0.5 and the others at 0, the sum is {1, -0.5, 0,
    // -0.5, 0}.
    for (const auto& [vowel, shape] : vowels) VowelParamDot(std::max((*mouth).*vowel, 0.0f), turn, shape);
    // The length tells the cases apart: four zeros for a closed mouth, five numbers for a moving
    // one, none without a row.
    const bool isClosed = std::ranges::all_of(turn, [](float value) { return value == 0; });
    if (isClosed) turn.pop_back();
    return turn;
}

// Row by row

void CRIModleControler::Started() { CRIDataConfig::GetInstance()->loadFile("Resources", "WellcometoCRIwareChina.csv"); }

void CRIModleControler::lipsync() { StartVoice(criaudio, lipsyncon); }

void CRIModleControler::Frame() {
    constexpr int firstRow = 3;
    constexpr int lastFrame = 193;
    // The exchange comes first, so a rest is used up after one frame even when no voice is
    // running.
    if (std::exchange(rests, false) || !lipsyncon) return;

    const auto& data = CRIDataConfig::GetInstance();
    // Looks one row ahead: the walk ends when the next row is missing or its number exceeds 193,
    // so the row before that end isn't shown. Going back to row 3 readies the next voice.
    if (data->getString(date + 1, 0).empty() || data->getInt(date + 1, 0) > lastFrame) {
        Close();
        date = firstRow;
        lipsyncon = false;
        return;
    }
    const auto cell = [&](int column) { return data->Number(date, column); };
    CRIDataConfig::CRIData mouth;
    mouth.width = cell(2);
    mouth.height = cell(3);
    mouth.A = cell(5);
    mouth.I = cell(6);
    mouth.U = cell(7);
    mouth.E = cell(8);
    mouth.O = cell(9);
    Show(mouth);
    ++date;
    rests = true;
}
} // namespace Game
