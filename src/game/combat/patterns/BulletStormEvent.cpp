/*
 * Reads pattern events from text, and applies them to a running pattern when their condition
 * holds. A BulletStormEvent is the plain rule; a BulletStormEventRInfo adds the firings left and
 * the next time for one run. In each step of the pattern it calls Check and then DoEvent, which
 * changes the pattern's public fields through the Apply overload that fits the field's type.
 */
#include "game/combat/patterns/BulletStormEvent.h"
#include "engine/text/Text.h"
#include "game/combat/patterns/BulletStorm.h"
#include "game/combat/units/SchoolBaseController.h"

namespace Text = Engine::Text;

namespace {
constexpr std::size_t RequiredItems = 6;

template <class Enum>
Enum ReadName(std::string_view item) {
    // Takes the number of a value as well as its name, so 3 reads as Less.
    return Text::Try<Enum>(item).value_or(Enum::None);
}

// Returns false if the item is no number. An empty one reads as 0.
template <class Number>
bool ReadNumber(std::string_view item, Number& into) {
    const auto number = item.empty() ? Number{0} : Text::Try<Number>(item);
    into = number.value_or(0);
    return number.has_value();
}

float Apply(BSEResultOperator operation, float operand, float value) {
    switch (operation) {
    case BSEResultOperator::Add:
        return operand + value;
    case BSEResultOperator::Set:
        return operand;
    case BSEResultOperator::Mul:
        return operand * value;
    default:
        // None and unknown operators leave the value as it was.
        return value;
    }
}

// An operand loses its fraction before it is added, a product afterwards.
int Apply(BSEResultOperator operation, float operand, int value) {
    // For a value of 3, Mul 1.5 gives 4.5 and so 4, where cutting the 1.5 first would have left 3.
    // Add 3.9 gives 6.
    const float used = operation == BSEResultOperator::Mul ? operand : std::trunc(operand);
    return Engine::Cut(Apply(operation, used, static_cast<float>(value)));
}

float Apply(BSEResultOperator operation, float operand, std::optional<float> value) {
    // An unset value counts as 0, so Add 3 makes it 3.
    return Apply(operation, operand, value.value_or(0));
}
} // namespace

std::vector<BulletStormEvent> BulletStormEvent::CreatAllEvents(std::string_view szCfg) {
    std::vector<BulletStormEvent> events;
    for (const std::string_view text : Text::Pieces(szCfg, "|")) {
        if (const auto event = CreatFromStr(text)) events.push_back(*event);
    }
    return events;
}

std::optional<BulletStormEvent> BulletStormEvent::CreatFromStr(std::string_view szCfg) {
    const auto items = Text::Pieces(szCfg, ",");
    if (items.size() < RequiredItems) return std::nullopt;

    BulletStormEvent event{.ConType = ReadName<BSEConditionType>(items[0]),
                           .ConOper = ReadName<BSEConditionOperator>(items[1]),
                           .ResType = ReadName<BSEResultType>(items[3]),
                           .ResOper = ReadName<BSEResultOperator>(items[4])};
    if (!ReadNumber(items[2], event.ConValue) || !ReadNumber(items[5], event.ResValue)) return std::nullopt;
    // A Count that is left out stays 1, but an empty item before a Delay, as in "5,,2", reads as
    // 0, and the event does not fire.
    if (items.size() > 6 && !ReadNumber(items[6], event.Count)) return std::nullopt;
    if (items.size() > 7 && !ReadNumber(items[7], event.Delay)) return std::nullopt;
    return event;
}

std::string BulletStormEvent::ToString() const {
    return Text::Format("{0},{1},{2:0.####},{3},{4},{5:0.####},{6},{7:0.####}", ConType, ConOper, ConValue, ResType,
                        ResOper, ResValue, Count, Delay);
}

bool BulletStormEvent::Check(const BulletStorm& bs) const {
    if (ConType != BSEConditionType::Time) return false;

    switch (ConOper) {
    case BSEConditionOperator::Greater:
        return bs.lifeTime > ConValue;
    case BSEConditionOperator::Equal:
        // The age is a sum of float steps and may miss the exact value, so Equal takes the first
        // step at or beyond it. With a Count of 1, that is the only firing.
        return bs.lifeTime >= ConValue;
    case BSEConditionOperator::Less:
        return bs.lifeTime < ConValue;
    default:
        return false;
    }
}

void BulletStormEvent::DoEvent(BulletStorm& bs) const {
    const auto change = [this](auto& value) { value = Apply(ResOper, ResValue, value); };

    using enum BSEResultType;
    switch (ResType) {
    case MoveSpeed:
        change(bs.moveSpeed);
        break;
    case MoveAcc:
        change(bs.moveAcc);
        break;
    case MoveAngle:
        // The operator plays no part here: the angle is added to the heading even with None.
        bs.AddMoveAngle(ResValue);
        break;
    case MoveAngleSpeed:
        change(bs.moveAngleSpeed);
        break;
    case MoveAngleAcc:
        change(bs.moveAngleAcc);
        break;
    case SelfRotaSpeed:
        change(bs.selfRotaSpeed);
        break;
    case SelfRotaAcc:
        change(bs.selfRotaAcc);
        break;
    case StopSpawnNum:
        change(bs.stopSpawnNum);
        break;
    case LineBulletSpeed:
        change(bs.lineBulletSpeed);
        break;
    case LineBulletAcc:
        change(bs.lineBulletAcc);
        break;
    case CastSkill:
        // ResValue holds the skill's id here, and the skill is cast at the pattern's level.
        if (const auto launcher = bs.Launcher()) launcher->CastSkill(Engine::Cut(ResValue), bs.Level());
        break;
    default:
        break;
    }
}

void BulletStormEventRInfo::OnFixedUpdate(BulletStorm& bs) {
    if (count == 0 || bs.CurrentTime() < nextTime || !baseInfo.Check(bs)) return;

    // A negative count is left alone and so never runs out.
    if (count > 0) --count;
    // Count and time are settled before the event acts, because it may cast a skill that ends the
    // pattern. With a Delay of 0, the event fires in each step in which its condition holds.
    nextTime = bs.CurrentTime() + baseInfo.Delay;
    baseInfo.DoEvent(bs);
}
