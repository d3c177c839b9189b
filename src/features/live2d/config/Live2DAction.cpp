/*
 * Turns the text cells of a touch action into suits, a region and drag events, and answers which
 * suit, level and point they fit. SetDragEvent cuts its cell into groups and hands what follows
 * the first four parts to ReadDistance or ReadHandArguments, depending on the direction. SetSuit
 * and SetDragEvent add to what the Action holds, so they expect a fresh one. A wrong count of
 * numbers throws Error, and the groups read before it stay in dragEvent.
 */
#include "features/live2d/config/Live2DAction.h"
#include "engine/live2d/Live2DBody.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "features/live2d/model/Live2DModel.h"
#include <algorithm>

REGISTER(Live2D::DragEvent, Live2D::Region, Live2D::Action, Live2D::Action::Level, Live2D::Action::LevelKey)

using namespace Engine;

namespace Live2D {
namespace {
std::string Without(std::string_view text, std::string_view brackets) {
    std::string rest(text);
    std::erase_if(rest, [&](char c) { return brackets.find(c) != brackets.npos; });
    return rest;
}

std::vector<float> Numbers(std::string_view list, std::string_view separator) {
    std::vector<float> numbers;
    for (const std::string_view item : Text::Pieces(list, separator)) numbers.push_back(Text::To<float>(item));
    return numbers;
}

MoveDir DirectionNamed(std::string_view word) {
    for (const auto& entry : DescribeEnumerators(static_cast<MoveDir*>(nullptr)))
        if (Text::EqualInAnyCase(word, entry.name)) return static_cast<MoveDir>(entry.value);
    return MoveDir::Up;
}

std::vector<float> ReadDistance(std::string_view cell) {
    const std::vector<float> limits = Numbers(Without(cell, "()"), ";");
    // A lone number means no limits: "(0)" leaves the same empty list as a drag without this part.
    if (limits.size() == 1) return {};
    if (limits.size() != 2 && limits.size() != 4) throw Error("a drag has two or four limits");
    return limits;
}

// Two numbers, then a parameter and its value as long as there are both.
std::vector<Value> ReadHandArguments(const std::vector<std::string>& parts) {
    if (parts.size() < 6) throw Error("\"draghand\" needs two numbers after the time");
    std::vector<Value> args{Text::To<float>(parts[4]), Text::To<float>(parts[5])};
    // Parts 0 to 3 are the direction, the parameters, the factor and the time. With nine parts, 6
    // and 7 make a pair and the lone 8 is left out.
    for (std::size_t i = 6; i + 1 < parts.size(); i += 2) {
        args.emplace_back(parts[i]);
        args.emplace_back(Text::To<float>(parts[i + 1]));
    }
    return args;
}
} // namespace

Region::Region(std::string_view conf) {
    const std::string text = Text::Trim(conf);
    isCustom = text.size() > 1 && text.front() == '[' && text.back() == ']';
    if (!isCustom) {
        part = text;
        return;
    }
    points = Numbers(std::string_view(text).substr(1, text.size() - 2), ",");
    if (points.size() != 4) throw Error("a region has four numbers");
    // The cell gives both ends of x, then of y; the Rect takes a corner and a size. "[-1,1,0,2]"
    // becomes {-1, 0, 2, 2}.
    rect = {points[0], points[2], points[1] - points[0], points[3] - points[2]};
}

// isCustom has to be tested first, as a drawable has no points to index. The edges belong to the
// region.
bool Region::Contain(Vec2 pos) const {
    return isCustom && points[0] <= pos.x && pos.x <= points[1] && points[2] <= pos.y && pos.y <= points[3];
}

std::string Action::Level::GetMotion(int idx) const {
    return idx >= 0 && std::size_t(idx) < motions.size() ? motions[std::size_t(idx)] : "";
}

std::string Action::Level::GetDragMotion() const { return motions.size() > 1 ? motions.back() : ""; }

void Action::SetEventType(std::string_view type) { eventType = type; }

void Action::SetSuit(std::string_view text) {
    // "[0,3,,5]" gives 3 and 5. A cell with only 0 leaves suits empty, which ContainSuit takes as
    // every suit.
    for (const std::string& item : Text::Split(Without(text, "[]"), ",", Text::Empty::Drop))
        if (const int suit = Text::To<int>(item); suit > 0) suits.push_back(suit);
}

void Action::SetDragEvent(std::string_view text) {
    for (const std::string_view group : Text::Pieces(text, "]")) {
        const std::vector<std::string> parts = Text::Split(Without(group, "[]"), ",");
        // An empty rest behind the last "]" has too few parts and ends the reading here. So does a
        // short group, even with more groups behind it.
        if (parts.size() < 4) return;

        const auto event = std::make_shared<DragEvent>();
        event->dir = DirectionNamed(Text::Trim(parts[0]));
        event->arrId = Text::Split(parts[1], ";");
        event->factor = Text::To<float>(parts[2]);
        event->backTime = Text::To<float>(parts[3]);
        if (event->dir == MoveDir::DragHand)
            event->args = ReadHandArguments(parts);
        else if (parts.size() > 4 && !parts[4].empty())
            event->Distance = ReadDistance(parts[4]);
        dragEvent.push_back(event);
    }
}

bool Action::ContainSuit(int suitId) const { return suits.empty() || std::ranges::find(suits, suitId) != suits.end(); }

std::shared_ptr<Action::Level> Action::GetLevel(int girlLevel) const {
    // Both ends count, and the first match wins where ranges overlap.
    for (const auto& entry : levels)
        if (entry->min <= girlLevel && girlLevel <= entry->max) return entry;
    return levels.empty() ? nullptr : levels.front();
}
} // namespace Live2D
