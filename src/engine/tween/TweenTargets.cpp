// The ready-made targets, and the ways that aren't straight.
#include "engine/Error.h"
#include "engine/random/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Text.h"
#include "engine/tween/MemberPath.h"
#include "engine/tween/TweenRun.h"
#include <algorithm>

namespace Engine {
namespace {
using Object3D = Ref<SceneObject>;

template <class T>
Tween Pose(const Object3D& object, T (SceneObject::*get)() const, void (SceneObject::*set)(T), T end, float seconds) {
    // Both functions hold their own copy of the reference and go through the object at each call,
    // so a change made elsewhere is seen by the next read.
    return Tween::To([=] { return ((*object).*get)(); }, [=](T value) { ((*object).*set)(value); }, end, seconds)
        .For(object);
}

struct MemberChannel final : TweenChannel {
    Ref<Object> target;
    MemberPath member;

    TweenValue Read() override { return member.Read(*target); }

    void Write(const TweenValue& value) override { member.Write(*target, value); }
};

// The value is the number of characters shown.
struct TextChannel final : TweenChannel {
    Callback<void(std::string)> set;
    std::string text;
    // Starts with 0 for no characters, so the index is the number of characters and the size is
    // always one more.
    std::vector<std::size_t> ends{0}; // of the part to show, in bytes, by the number of characters

    TweenValue Read() override { return {}; }

    void Write(const TweenValue& value) override {
        Alive(set);
        // An ease that overshoots can ask for fewer than no characters or more than all.
        const auto shown = Clamp(value.As<int>(), 0, static_cast<int>(ends.size()) - 1);
        set(text.substr(0, ends[static_cast<std::size_t>(shown)]));
    }
};

// A tag goes with the character before it, and the first ones with the first character.
std::vector<std::size_t> EndsOf(std::string_view text) {
    // For "<b>Hi</b>" this gives 0, 4 and 9: the opening tag comes with the H, and the closing one
    // with the i. A '<' without a later '>' counts as an ordinary character.
    std::vector<std::size_t> ends{0};
    for (std::string_view rest = text; !rest.empty();) {
        const auto tag = rest.front() == '<' ? rest.find('>') : rest.npos;
        if (tag != rest.npos)
            rest.remove_prefix(tag + 1);
        else
            Text::TakeCharacter(rest), ends.push_back(0);
        if (ends.size() > 1) ends.back() = text.size() - rest.size();
    }
    // Gives Text one step, at whose end the tags are written.
    if (ends.size() == 1) ends.push_back(text.size()); // nothing but tags
    return ends;
}

Rotation Turned(Rotation from, Rotation to, float way) {
    // Returns the exact end, free of the rounding in the steps below.
    if (way == 1) return to;
    Rotation turn = to * from.Inverse();
    // A rotation and its negation are the same turn, but a negative w describes the long way
    // round. A turn of 270 degrees thus becomes one of 90 the other way.
    if (turn.w < 0) turn = {-turn.x, -turn.y, -turn.z, -turn.w};
    const Vec3 axis{turn.x, turn.y, turn.z};
    const float degrees = 2 * Atan2(axis.Length(), turn.w) * DegreesPerRadian;
    // Without an angle the axis has no length and so no direction to turn about.
    return degrees > 0 ? Rotation::About(axis, degrees * way) * from : from;
}

struct ShortestWay final : TweenShape {
    TweenValue At(const TweenValue& start, const TweenValue& end, float way) override {
        return Turned(start.As<Rotation>().OrIdentity(), end.As<Rotation>().OrIdentity(), way);
    }
};

struct Looking final : TweenShape {
    Object3D object;
    Vec3 point;

    TweenValue At(const TweenValue& start, const TweenValue&, float way) override {
        // Worked out anew at every step, so the aim stays right while the object itself moves.
        const Vec3 direction = point - object->Position();
        // An object right on the point has no direction to look in and keeps its start.
        if (direction == Vec3{}) return start;
        return Turned(start.As<Rotation>(), Rotation::Along(direction), way);
    }
};

// A Catmull-Rom curve from the start through all points, at an even speed.
struct SmoothWay final : TweenShape {
    static constexpr int Pieces = 16; // of each section, to measure it
    std::vector<Vec3> points;         // the first is the start
    // Begins with 0 for the start itself, so piece i runs from entry i - 1 to entry i.
    std::vector<float> lengths;       // up to the end of each piece

    Vec3 Point(float at) const { // by the number of the section and the share of it
        const int last = static_cast<int>(points.size()) - 1;
        // The very end belongs to the last section with a share of 1, as there is no section after
        // it.
        const int section = Clamp(Floor(at), 0, last - 1);
        const float t = at - static_cast<float>(section);
        auto point = [&](int i) {
            // Beyond either end a neighbour is made up by mirroring, so the curve needs at least
            // two points.
            if (i < 0) return points[0] * 2 - points[1];
            if (i > last) return points[std::size_t(last)] * 2 - points[std::size_t(last) - 1];
            return points[std::size_t(i)];
        };
        const Vec3 a = point(section - 1), b = point(section), c = point(section + 1), d = point(section + 2);
        // A share of 0 gives b and a share of 1 gives c, which is why the curve passes through the
        // points and sections join without a gap.
        return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
               0.5f;
    }

    void Measure() {
        // Adds up straight chords, 16 to a section, as an approximation of the curve's length.
        lengths.assign(1, 0);
        Vec3 before = points[0];
        for (std::size_t i = 1; i <= (points.size() - 1) * Pieces; ++i) {
            const Vec3 next = Point(static_cast<float>(i) / Pieces);
            lengths.push_back(lengths.back() + Distance(before, next));
            before = next;
        }
    }

    TweenValue At(const TweenValue& start, const TweenValue& end, float way) override {
        // With only the start in the list there is no curve to follow.
        if (way == 1 || points.size() < 2) return end;
        // The first entry is a placeholder until the real start is known, and a different start
        // later changes the curve, so it is measured again.
        if (lengths.empty() || points[0] != start.As<Vec3>()) {
            points[0] = start.As<Vec3>();
            Measure();
        }
        const float distance = Clamp01(way) * lengths.back();
        // The first entry beyond the distance. Entry 0 is 0 and never lies beyond it, so piece[-1]
        // exists; at the full distance there is none, and the end is returned.
        const auto piece = std::ranges::upper_bound(lengths, distance);
        if (piece == lengths.end()) return end;
        const float length = *piece - piece[-1];
        const float share = length > 0 ? (distance - piece[-1]) / length : 0;
        // Halfway through piece 20 the number is 19.5 / 16, about 1.22, so the point lies in
        // section 1 with a share of 0.22.
        return Point((static_cast<float>(piece - lengths.begin() - 1) + share) / Pieces);
    }
};

// Goes from one shift off the start to the next, and back to the start at last.
struct Swinging final : TweenShape {
    std::vector<Vec3> shifts{Vec3{}};

    TweenValue At(const TweenValue& start, const TweenValue&, float way) override {
        // With five shifts there are four swings, so a way of 0.6 gives 2.4: between shifts 2 and
        // 3, with a share of 0.4.
        const float at = Clamp01(way) * static_cast<float>(shifts.size() - 1);
        const auto before = static_cast<std::size_t>(at);
        // At the full way no next shift exists, and the value is exactly the start again.
        if (before + 1 >= shifts.size()) return start;
        const float t = at - static_cast<float>(before);
        // The smoothing is flat at both ends, so each swing slows down before it turns.
        return start + Lerp(shifts[before], shifts[before + 1], t * t * (3 - 2 * t));
    }
};

// Gives the shape as many shifts as its length and the vibrations a second ask for, and a last one of nothing.
template <class Shift>
std::unique_ptr<Swinging> Swings(double seconds, int vibrations, Shift shift) {
    auto shape = std::make_unique<Swinging>();
    // At least 2, so that one real shift lies between the start and the return to it. One second
    // with 10 vibrations gives 9 shifts and the closing one; their strength falls from 1 to 1/9.
    const int count = Clamp(Round(seconds * vibrations), 2, 10000);
    for (int i = 1; i < count; ++i)
        shape->shifts.push_back(shift(i, 1 - static_cast<float>(i - 1) / static_cast<float>(count - 1)));
    shape->shifts.emplace_back();
    return shape;
}

Tween Along(Tween tween, const std::vector<Vec3>& points, GlideRun& run) {
    auto shape = std::make_unique<SmoothWay>();
    // Keeps the place for the start, which SmoothWay fills in once it is known.
    shape->points.push_back({});
    shape->points.insert(shape->points.end(), points.begin(), points.end());
    run.shape = std::move(shape);
    return tween;
}
} // namespace

Tween Tween::Member(const Ref<Object>& target, std::string_view name, const TweenValue& end, float seconds) {
    auto channel = std::make_unique<MemberChannel>();
    channel->target = target;
    channel->member = MemberPath(target->DynamicType(), name);
    // Checked before Make, so a wrong name leaves no tween behind.
    if (!channel->member || channel->member.IsText())
        throw Error(target->Describe() + " has no number \"" + std::string(name) + "\" that can glide.");
    return Make(std::move(channel), end, seconds).For(target);
}

Tween Tween::Text(Callback<void(std::string)> set, std::string text, float seconds) {
    auto channel = std::make_unique<TextChannel>();
    channel->set = std::move(set);
    // Has to read the text before the next line moves it away.
    channel->ends = EndsOf(text);
    channel->text = std::move(text);
    // The glide ends at the number of characters, the last index of ends.
    const auto characters = static_cast<double>(channel->ends.size() - 1);
    return Make(std::move(channel), characters, seconds);
}

Tween Tween::Text(const Ref<Object>& target, std::string_view name, std::string text, float seconds) {
    const MemberPath member(target->DynamicType(), name);
    // Fails when the tween is made instead of at its first write.
    if (!member.IsText()) throw Error(target->Describe() + " has no text \"" + std::string(name) + "\".");
    return Text([=](std::string shown) { member.WriteText(*target, shown); }, std::move(text), seconds).For(target);
}

Tween Tween::Move(const Object3D& object, Vec3 point, float seconds) {
    return Pose(object, &SceneObject::Position, &SceneObject::SetPosition, point, seconds);
}

Tween Tween::MoveLocal(const Object3D& object, Vec3 point, float seconds) {
    return Pose(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, point, seconds);
}

Tween Tween::Scale(const Object3D& object, Vec3 scale, float seconds) {
    return Pose(object, &SceneObject::LocalScale, &SceneObject::SetLocalScale, scale, seconds);
}

Tween Tween::Turn(const Object3D& object, Rotation rotation, float seconds) {
    return Pose(object, &SceneObject::Rotation, &SceneObject::SetRotation, rotation, seconds);
}

Tween Tween::TurnLocal(const Object3D& object, Rotation rotation, float seconds) {
    return Pose(object, &SceneObject::LocalRotation, &SceneObject::SetLocalRotation, rotation, seconds);
}

Tween Tween::Spin(const Object3D& object, Vec3 angles, float seconds) {
    // Glides the angles themselves and not a rotation, so an end beyond 360 isn't cut down to the
    // shortest turn.
    return Pose(object, &SceneObject::LocalAngles, &SceneObject::SetLocalAngles, angles, seconds);
}

Tween Tween::LookAt(const Object3D& object, Vec3 point, float seconds) {
    // The rotation given here is only a filler, since Looking ignores the end and finds its own.
    Tween tween = Turn(object, Rotation::Identity, seconds);
    auto shape = std::make_unique<Looking>();
    shape->object = object;
    shape->point = point;
    static_cast<GlideRun&>(*tween.run).shape = std::move(shape);
    return tween;
}

Tween Tween::Follow(const Object3D& object, const std::vector<Vec3>& points, float seconds) {
    // Without points the object's present position is the end, and SmoothWay returns just that.
    Tween tween = Move(object, points.empty() ? object->Position() : points.back(), seconds);
    return Along(tween, points, static_cast<GlideRun&>(*tween.run));
}

Tween Tween::FollowLocal(const Object3D& object, const std::vector<Vec3>& points, float seconds) {
    Tween tween = MoveLocal(object, points.empty() ? object->LocalPosition() : points.back(), seconds);
    return Along(tween, points, static_cast<GlideRun&>(*tween.run));
}

Tween Tween::ShakeLocal(const Object3D& object, float seconds, Vec3 strength, int vibrations, float randomness,
                        bool fadesOut) {
    // The end is never used, because the swings count from the start; without them the object
    // would glide to the local origin.
    return MoveLocal(object, {}, seconds).Shaking(strength, vibrations, randomness, fadesOut);
}

Tween Tween::PunchScale(const Object3D& object, Vec3 amount, float seconds, int vibrations, float elasticity) {
    // As in ShakeLocal, the empty end has no effect once the swings are in place.
    return Scale(object, {}, seconds).Punching(amount, vibrations, elasticity);
}

Tween Tween::ShortestTurn() const {
    // A sequence has no shape to set and is left as it is.
    if (auto* glide = dynamic_cast<GlideRun*>(run.get())) glide->shape = std::make_unique<ShortestWay>();
    return *this;
}

Tween Tween::Shaking(Vec3 strength, int vibrations, float randomness, bool fadesOut) const {
    auto* glide = dynamic_cast<GlideRun*>(run.get());
    if (!glide) return *this;
    float angle = Random::Float(0, 360);
    // The number of swings comes from the length at this moment, so a length set later wouldn't
    // change it.
    glide->shape = Swings(glide->length, vibrations, [&](int i, float rest) {
        // With a randomness of 0 each shift lies exactly opposite the one before, and the shake
        // runs along one line.
        angle += 180 + Random::Float(-randomness, randomness); // to the other side, more or less
        // The depth changes sides each time. A randomness of 90 gives it a size from 0.5 to 1, and
        // 0 always gives 1.
        const float depth = (i % 2 ? 1.0f : -1.0f) * Random::Float(1 - Clamp01(randomness / 180), 1);
        return strength * Vec3{Cos(angle * Degree), Sin(angle * Degree), depth} * (fadesOut ? rest : 1.0f);
    });
    // Each swing is smoothed by itself; another ease over the whole would crowd the swings
    // together.
    return Ease(Engine::Ease::Linear);
}

Tween Tween::Punching(Vec3 amount, int vibrations, float elasticity) const {
    auto* glide = dynamic_cast<GlideRun*>(run.get());
    if (!glide) return *this;
    glide->shape = Swings(glide->length, vibrations, [&](int i, float rest) {
        // With an elasticity of 1 and ten swings, the shares are 1, -8/9, 7/9 and so on. An
        // elasticity of 0 returns to the start each time without passing it.
        return amount * (i % 2 ? rest : -rest * elasticity); // first all the way
    });
    return Ease(Engine::Ease::Linear);
}
} // namespace Engine
