#include "features/live2d/config/Live2DMotionCfg.h"
#include "engine/math/Arithmetic.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "features/live2d/config/Live2DConfig.h"
#include <algorithm>

REGISTER(Live2D::SoundCfg, Live2D::MotionCfg, Live2D::NextMotionCfg, Live2D::RandomMotion, Live2D::SequenceInfo)

using namespace Engine;
using Game::Live2DConfig;

namespace Live2D {
constexpr int FramesPerSecond = 30;

int MotionCfg::FloatToFrame(float value) {
    const int digits = Cut(value * 100 + 0.1f);
    return digits / 100 * FramesPerSecond + digits % 100;
}

float MotionCfg::Share(float time) const {
    const int total = FloatToFrame(totalFrame);
    return total == 0 ? 0 : static_cast<float>(FloatToFrame(time)) / static_cast<float>(total);
}

// Returns the rows of these ids; unknown ones are left out.
template <class Row>
static std::vector<std::shared_ptr<Row>> RowsOf(const std::vector<int>& ids, std::shared_ptr<Row> (*find)(int),
                                                int total) {
    std::vector<std::shared_ptr<Row>> rows;
    for (const int id : ids) {
        const std::shared_ptr<Row> row = find(id);
        if (!row) continue;
        row->SetTotalFrame(static_cast<float>(total));
        rows.push_back(row);
    }
    return rows;
}

void MotionCfg::Init() {
    const int total = FloatToFrame(totalFrame);
    lstEffs = RowsOf(effectIds, &Live2DConfig::GetEffets, total);
    lstCloseEffs = RowsOf(closeEffectIds, &Live2DConfig::GetEffets, total);
    lstTexs = RowsOf(textsIds, &Live2DConfig::GetTextTexture, total);
    lstReplace = RowsOf(replaceIds, &Live2DConfig::GetReplace, total);
    lstFakes = RowsOf(fakeIds, &Live2DConfig::GetFake, total);
    lstBlurs = RowsOf(blurIds, &Live2DConfig::GetBlur, total);
    lstShaderEffect = RowsOf(shaderEffectIds, &Live2DConfig::GetShaderEffect, total);

    for (std::vector<float>& span : customMouth)
        for (float& time : span) time = Share(time);

    lstSound.clear();
    for (const std::string_view entry : Text::Pieces(sound, ";", Text::Empty::Drop)) {
        const auto parts = Text::Pieces(entry, ",", Text::Empty::Drop);
        if (parts.size() < 2) continue;
        SoundCfg& added = lstSound.emplace_back();
        added.startTime = Share(Text::To<float>(parts[0]));
        if (const auto id = Text::Try<int>(parts[1]))
            added.audio = *id;
        else
            added.path = parts[1];
    }
}

bool MotionCfg::HasSuit(int id) const { return std::ranges::find(arrSuitIds, id) != arrSuitIds.end(); }

bool MotionCfg::ContainSuit(int id) const { return arrSuitIds.empty() || HasSuit(id); }

// Draws an entry of a list by the weights that `weightOf` returns; `total` is the range of the draw. Returns the end
// when it lies beyond all entries.
template <class List, class WeightOf>
static auto Draw(const List& list, int total, WeightOf weightOf) {
    const int drawn = Random::Int(0, total);
    int sum = 0;
    auto entry = list.begin();
    while (entry != list.end() && (sum += weightOf(*entry)) <= drawn) ++entry;
    return entry;
}

std::string RandomMotion::GetName() const {
    const auto weightOf = [](const auto& entry) { return entry.second; };
    int total = 0;
    for (const auto& entry : name) total += weightOf(entry);
    const auto drawn = Draw(name, total, weightOf);
    return drawn == name.end() ? "" : (*drawn).first;
}

std::string SequenceInfo::GetMotion() const {
    const auto drawn = Draw(motions, totalWeight, [](const auto& entry) { return entry->weight; });
    return drawn == motions.end() ? "" : (*drawn)->GetName();
}

void SequenceInfo::Add(std::string_view cell) {
    const auto entry = std::make_shared<RandomMotion>();
    std::optional<int> ownWeight;
    std::string doubled;
    for (const std::string_view item : Text::Pieces(cell, ";", Text::Empty::Drop)) {
        ownWeight = Text::Try<int>(item);
        if (ownWeight) break; // it ends the cell

        const auto parts = Text::Pieces(item, ",");
        const int weight = parts.size() > 1 ? Text::To<int>(parts[1]) : 100;
        const std::string motion = Text::Trim(parts[0]);
        if (entry->name.contains(motion))
            doubled = motion;
        else
            entry->name[motion] = weight;
    }
    if (ownWeight) {
        entry->weight = *ownWeight;
        totalWeight += *ownWeight;
    }
    motions.push_back(entry);
    if (!doubled.empty()) throw Error("the motion \"" + doubled + "\" stands there twice; the first counts");
}
} // namespace Live2D
