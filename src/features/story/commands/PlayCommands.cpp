/*
 * Starts the changes that take time. A command reads its words, with the pace usually last, and
 * then goes through the objects of its first word, taking a fresh id for each one that it passes
 * to CartoonAnimation. Several commands set the end at once through CartoonObjects when the time
 * is not above 0, and then take no id. Motions, sequences and image edges never take one. Typing
 * gets its speed earlier, when the script is read.
 */
#include "engine/text/Text.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/Cartoon.h"
#include "features/story/stage/CartoonObjects.h"
#include "features/story/stage/StageObject.h"
#include "game/config/settings/Localization.h"
#include "game/utils/Utils.h"

// What moves and changes over time. Each object gets an animation of its own; the command's name stands for the last.
namespace Game::Cartoon {
namespace {
constexpr float GirlScale = 9.5f; // the usual one
// For the lens effects and the dissolve when the script gives no time.
constexpr float LensSeconds = 2;

Engine::Color ColorAt(const Execution& run, int index) {
    // Four words in a row, from 0 to 255, become shares from 0 to 1: 255 gives 1 and 51 gives 0.2.
    return {run.Float(index) / 255, run.Float(index + 1) / 255, run.Float(index + 2) / 255, run.Float(index + 3) / 255};
}

Pace PaceAt(const Execution& run, int index) { return Pace::Named(run.Text(index, "")); }

CartoonAnimation::Bend BendAt(const Execution& run, int index) {
    // Takes two words, the curve and its distance. A curve that can't be loaded is replaced by an
    // empty one, so the move still runs.
    return {Pace::LoadCurve(run.Text(index)).value_or(Engine::Curve()), run.Float(index + 1)};
}

// In a group, small girls move as far as others seem to.
void PlayMove(Execution& run) {
    const Objects objects = run.Named(0);
    const float x = run.Float(1);
    const float y = run.Float(2);
    const Pace pace = PaceAt(run, 4);
    for (const ObjectPtr& object : objects) {
        const StageObject view(object);
        // In a group, a girl at scale 4.75 gets a share of 9.5 / 4.75 = 2, so an x of 10 becomes
        // 20. Alone she moves by exactly what is written, as do objects that aren't girls.
        const float share = view.girl && objects.size() > 1 ? GirlScale / view.Scale() : 1;
        CartoonAnimation::Move(run.NewId(), object, x * share, y * share, run.Float(3), pace);
    }
}

void PlayMoveTo(Execution& run) {
    const float seconds = run.Float(3);
    const Pace pace = PaceAt(run, 4);
    for (const ObjectPtr& object : run.Named(0)) {
        // Converted for each object by itself, since the result may depend on what the object is.
        const auto [x, y] = CartoonObjects::ConvertPosition(object, run.Float(1), run.Float(2));
        if (seconds > 0)
            CartoonAnimation::MoveTo(run.NewId(), object, x, y, seconds, pace);
        else
            CartoonObjects::SetPosition(object, x, y, 0);
    }
}

template <auto move>
void PlayCurvedMove(Execution& run) {
    // The bend takes words 4 and 5, which pushes the pace to 6.
    const auto bend = BendAt(run, 4);
    const Pace pace = PaceAt(run, 6);
    for (const ObjectPtr& object : run.Named(0))
        move(run.NewId(), object, run.Float(1), run.Float(2), run.Float(3), bend, pace);
}

void PlayColor(Execution& run) {
    const Engine::Color color = ColorAt(run, 1);
    // Words 1 to 4 are the colour and 5 is the time, so the pace is word 6.
    const Pace pace = PaceAt(run, 6);
    for (const ObjectPtr& object : run.Named(0))
        CartoonAnimation::DoColor(run.NewId(), object, color, run.Float(5), pace);
}

void PlayFade(Execution& run) {
    const float seconds = run.Float(2);
    const Pace pace = PaceAt(run, 3);
    for (const ObjectPtr& object : run.Named(0)) {
        if (seconds > 0)
            CartoonAnimation::DoFade(run.NewId(), object, run.Float(1), seconds, pace);
        else
            CartoonObjects::SetFade(object, run.Float(1));
    }
}

void PlayScale(Execution& run) {
    const float seconds = run.Float(2);
    const Pace pace = PaceAt(run, 3);
    for (const ObjectPtr& object : run.Named(0)) {
        // Converted once, so that the timed and the immediate way end at the same scale.
        const float scale = CartoonObjects::ConvertScale(object, run.Float(1));
        if (seconds > 0)
            CartoonAnimation::DoScale(run.NewId(), object, scale, seconds, pace);
        else
            CartoonObjects::SetScale(object, scale);
    }
}

void PlayScaleX(Execution& run) {
    const float factor = run.Float(1);
    const float seconds = run.Float(2);
    const Pace pace = PaceAt(run, 3);
    for (const ObjectPtr& object : run.Named(0)) {
        // The word is a factor of the present scale: 2 on an object at 1.5 ends at 3. Repeating
        // the command multiplies again.
        if (seconds > 0)
            CartoonAnimation::DoScale(run.NewId(), object, factor * StageObject(object).Scale(), seconds, pace);
        else
            CartoonObjects::SetScaleX(object, factor);
    }
}

template <auto rotate>
void PlayRotate(Execution& run) {
    const Pace pace = PaceAt(run, 3);
    // The number is an angle to reach for playrotate and an angle to add for playrotate_r.
    for (const ObjectPtr& object : run.Named(0)) rotate(run.NewId(), object, run.Float(1), run.Float(2), pace);
}

void PlayImageRect(Execution& run) {
    // Words 1 to 4 are the edges at the start, 5 to 8 those at the end, and 9 is the time. Without
    // time the start is ignored and the end is set.
    const auto edges = [&](int index) {
        return Engine::Vec4{run.Float(index), run.Float(index + 1), run.Float(index + 2), run.Float(index + 3)};
    };
    const Engine::Vec4 end = edges(5);
    for (const ObjectPtr& object : run.Named(0)) {
        if (run.Float(9) > 0)
            CartoonAnimation::DoRect(object, edges(1), end, run.Float(9));
        else
            CartoonObjects::SetRect(object, end.x, end.y, end.z, end.w);
    }
}

// Typing takes its time by the language in which the script is read.
void ChooseSpeed(Command& command, Cartoon&) {
    // A third word is a speed chosen by the script and is kept. Otherwise one is added, and as the
    // object and the text come before it, it lands at index 2, where PlayOneByOne reads it.
    if (command.words.size() > 2) return;
    const LangType language = Localization::GetLang();
    // 210 characters take 30 seconds in Korean, 7 in English and 21 in any other language.
    command.words.emplace_back(language == LangType::ko_KR ? "7" : language == LangType::en_US ? "30" : "10");
}

void PlayOneByOne(Execution& run) {
    const std::string text = CartoonObjects::GetMsg(run.Text(1));
    for (const ObjectPtr& object : run.Named(0)) CartoonAnimation::PlayText(run.NewId(), object, text, run.Float(2));
}

template <bool isPlain>
void PlayTextFade(Execution& run) {
    constexpr int charactersPerSecond = 10; // that a player reads
    const CartoonAnimation::TextFade fade{CartoonObjects::GetMsg(run.Text(1)), run.Float(2), run.Float(3), isPlain};
    const Pace pace = PaceAt(run, 5);
    for (const ObjectPtr& object : run.Named(0))
        CartoonAnimation::DoTextFade(run.NewId(), object, fade, run.Float(4), pace);
    // Whole seconds, rounded down: 25 characters give 2, and fewer than 10 give 0. The value
    // depends on the text alone, not on the fade's length or the number of objects, and a later
    // fade overwrites it.
    const int seconds = static_cast<int>(Engine::Text::Length(fade.text)) / charactersPerSecond;
    Utils::cartoonAutoPlayTime = static_cast<float>(seconds);
}

// "play motion GIRL MOTION", then optionally a fade; or the seconds of its start and end, and optionally a fade
void PlayMotion(Execution& run) {
    constexpr float DefaultFadeSeconds = 0.3f;
    // While the comic is being skipped, motions aren't started at all.
    if (run.Count() < 2 || CartoonMgr::IsSkipMode) return;
    const auto second = [&](int index) { return Engine::Text::Try<float>(run.Text(index)).value_or(0); };
    // A fade that is missing or left empty falls back to the second argument.
    const auto fade = [&](int index, float otherwise) {
        return index < run.Count() && !run.Text(index).empty() ? run.Float(index) : otherwise;
    };
    const std::string& motion = run.Text(1);
    for (const ObjectPtr& object : run.Named(0)) {
        const auto girl = object->Get<Live2DModel>();
        if (!girl) continue;
        // Drops a sequence set earlier, which would otherwise compete with the single motion.
        girl->ClearSequence();
        // The number of words picks the call: two play with a fade of 0.3 seconds, three with the
        // fade given, four between a start and an end, and five or more between those with a fade.
        // An empty third word out of three means 0, not 0.3.
        if (run.Count() < 4)
            girl->Play(motion, run.Count() == 3 ? fade(2, 0) : DefaultFadeSeconds);
        else if (run.Count() == 4)
            girl->PlayWithStop(motion, second(2), second(3));
        else
            girl->PlayWithStopWithFade(motion, second(2), second(3), fade(4, 0));
        girl->SetLastMotionPlay(motion);
    }
}

void PlaySequence(Execution& run) {
    // At least one motion has to follow the name, because motions[0] is read below.
    if (run.Count() < 2) return;
    const Words motions(run.command.words.begin() + 1, run.command.words.end());
    for (const ObjectPtr& object : run.Named(0)) {
        if (const auto girl = object->Get<Live2DModel>()) {
            girl->SetSequence(motions);
            // The first motion is noted as the last one played, whatever follows it in the
            // sequence.
            girl->SetLastMotionPlay(motions[0]);
        }
    }
}

void PlayParameter(Execution& run) {
    // The check comes before NewId, so objects without a model take no id, and PlayLive2DParameter
    // can rely on finding one.
    for (const ObjectPtr& object : run.Named(0))
        if (object->Get<Live2DModel>())
            CartoonAnimation::PlayLive2DParameter(run.NewId(), object, run.Text(1), run.Float(2), run.Float(3));
}

template <CartoonAnimation::Lens lens>
void PlayLens(Execution& run) {
    // Concerns no object, so one id is enough and the time is the first word.
    CartoonAnimation::PlayLensAnimation(run.NewId(), run.Float(0, LensSeconds), lens);
}

void PlayDiss(Execution& run) {
    // Both names go into a single animation with one id, unlike the commands that start one for
    // each object.
    CartoonAnimation::PlayDiss(run.NewId(), run.Named(0), run.Named(1), run.Float(2, LensSeconds));
}

using Animation = CartoonAnimation;

constexpr CommandKind playCommands[] = {
    {"playmove", "*os", &PlayMove},
    {"playmoveto", "*os", &PlayMoveTo},
    {"playmovebycurve", "*os", &PlayCurvedMove<&Animation::MoveByCurve>},
    {"playmovetobycurve", "*os", &PlayCurvedMove<&Animation::MoveToByCurve>},
    {"playcolor", "*os", &PlayColor},
    {"playfade", "*os", &PlayFade},
    {"playscale", "*os", &PlayScale},
    {"playscalex", "*os", &PlayScaleX},
    {"playrotate", "*os", &PlayRotate<&Animation::DoRotation>},
    {"playrotate_r", "*os", &PlayRotate<&Animation::DoRotation_R>},
    {"playimagerect", "offfffffff", &PlayImageRect},
    {.name = "playonebyone", .arguments = "ot?f", .run = &PlayOneByOne, .whenRead = &ChooseSpeed},
    {"playtextfade", "*ots", &PlayTextFade</*isPlain=*/false>},
    {"playtextfadenotaphla", "*ots", &PlayTextFade</*isPlain=*/true>},
    {"playmotion", "*oms", &PlayMotion},
    {"playsequence", "*om", &PlaySequence},
    {"playparameter", "osff", &PlayParameter},
    {"playspeedline", "*", &PlayLens<Animation::Lens::Speedline>},
    {"playblur", "*", &PlayLens<Animation::Lens::Blur>},
    {"playcut", "*", &PlayLens<Animation::Lens::Cut>},
    {"playdiss", "*os", &PlayDiss},
};
} // namespace

std::span<const CommandKind> PlayCommands() { return playCommands; }
} // namespace Game::Cartoon
