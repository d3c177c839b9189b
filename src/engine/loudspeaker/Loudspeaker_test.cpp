/*
 * Checks what a loopback loudspeaker gives out while the sound engine plays. The fixture writes
 * steady tones into the bank folder, loads a bank whose events name them, and only then makes the
 * loudspeaker. Each test posts or changes events, then lets Hear step the game and draw the same
 * span of samples, so that game time and heard time advance together. Results are judged by peak
 * loudness in tenths of a second, counted from the start of the call.
 */
#include "engine/io/File.h"
#include "engine/loudspeaker/Loudspeaker.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Banks.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>
#include <vorbis/vorbisenc.h>

using namespace Engine;

namespace {
// Matches the loopback's rate, so that Rate / 10 samples for each channel last exactly a tenth of
// a second.
constexpr int Rate = 48000;

// Writes a steady tone as an Ogg Vorbis file.
void WriteTone(const std::string& path, float seconds, float volume = 0.8f) {
    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, 1, Rate, 0.4f);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    Bytes file;
    // A page points into memory of the stream that later calls reuse, so its bytes are copied at
    // once.
    const auto write = [&](const ogg_page& page) {
        file.insert(file.end(), page.header, page.header + page.header_len);
        file.insert(file.end(), page.body, page.body + page.body_len);
    };

    // The three header packets must precede all audio. Flushing them ends their page, since Vorbis
    // wants audio to begin on a fresh one.
    ogg_packet packets[3];
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    ogg_page page;
    while (ogg_stream_flush(&stream, &page)) write(page);

    const int count = static_cast<int>(seconds * Rate);
    float* const samples = vorbis_analysis_buffer(&state, count)[0];
    // 0.06 radians a sample is about 458 Hz at 48,000 samples a second. A tenth of a second thus
    // holds some 45 waves, and its peak comes close to the volume.
    for (int i = 0; i < count; ++i) samples[i] = volume * std::sin(static_cast<float>(i) * 0.06f);
    vorbis_analysis_wrote(&state, count);
    // A count of 0 marks the end of the stream. Without it the encoder would keep back the last
    // blocks, waiting for more input.
    vorbis_analysis_wrote(&state, 0);
    ogg_packet packet;
    while (vorbis_analysis_blockout(&state, &block) == 1) {
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        while (vorbis_bitrate_flushpacket(&state, &packet)) {
            ogg_stream_packetin(&stream, &packet);
            while (ogg_stream_pageout(&stream, &page)) write(page);
        }
    }
    while (ogg_stream_flush(&stream, &page)) write(page);
    // The block and the encoder's state refer to what was set up before them, so they are cleared
    // first and the info last.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    File::Write(path, file);
}

struct LoudspeakerTest : testing::Test {
    std::optional<Loudspeaker> speaker;
    Ref<SceneObject> object = Scene::New("horn");

    LoudspeakerTest() {
        Folder::Create(Sound::BankFolder());
        WriteTone(Sound::BankFolder() + "tone.ogg", 1);
        WriteTone(Sound::BankFolder() + "song.ogg", 6);
        WriteTone(Sound::BankFolder() + "quiet.ogg", 6, /*volume=*/0.1f);
        File::Write(Sound::BankFolder() + "Horns.json", R"({"events": {
            "Play_Horn": {"length": 1, "recording": "tone.ogg", "bus": "Sound"},
            "Play_Near": {"length": 1, "recording": "tone.ogg", "range": 20},
            "Play_Song": {"length": 7, "recording": "song.ogg"},
            "Play_Siren": {"length": 1, "loop": true, "recording": "tone.ogg"},
            "Play_Mood": {"loop": true, "switch": "Mood", "parts": {"Calm": 6, "Loud": 1},
                          "recording": {"Calm": "quiet.ogg", "Loud": "tone.ogg"}},
            "Play_Broken": {"length": 1, "recording": "broken.ogg"}}})");
        Sound::Initialize();
        Sound::LoadBank("Horns");
        speaker.emplace(Loudspeaker::Loopback());
    }

    // Plays some seconds in steps, and returns how loud each tenth of a second is: the highest sample.
    std::vector<float> Hear(int tenths, double frameSeconds = Testing::FrameSeconds) {
        std::vector<float> peaks;
        // Each round steps 0.1 seconds of game time and then takes 4,800 samples for each channel.
        // Taking none would leave the device's clock behind the game's.
        for (int i = 0; i < tenths; ++i) {
            Testing::StepSeconds(0.1, frameSeconds);
            float peak = 0;
            for (const float sample : speaker->Samples(Rate / 10)) peak = std::max(peak, std::abs(sample));
            peaks.push_back(peak);
        }
        return peaks;
    }

    // Advances by 0.2 seconds and drops the first tenth, which may still hold what was heard
    // before a change.
    float Loudness() { return Hear(2).back(); }
};

TEST_F(LoudspeakerTest, APostedEventIsHeardUntilItEnds) {
    EXPECT_EQ(Loudness(), 0);
    Sound::Post("Play_Horn", object);
    // The horn lasts 1 second: peaks[8] covers 0.8 to 0.9 seconds, still inside it, and peaks[13]
    // covers 1.3 to 1.4, well past it.
    const std::vector<float> peaks = Hear(14);
    EXPECT_GT(peaks[1], 0.1f);
    EXPECT_GT(peaks[8], 0.1f);
    EXPECT_EQ(peaks[13], 0);
}

TEST_F(LoudspeakerTest, TheEndIsHeardOnce) {
    Sound::Post("Play_Horn", object);
    Hear(9);
    // The game stands at 0.9 seconds, but these 6,000 samples bring the device to 1.025, past the
    // recording's end. The event still plays for a tenth in the game, and must not start the tone
    // anew.
    speaker->Samples(Rate / 8); // the device's clock runs ahead
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(LoudspeakerTest, MusicIsInStepThoughItBeginsLate) {
    Sound::Post("Play_Song", object);
    // The recording lasts 6 seconds and its event 7. Had it begun from its start one frame late,
    // its tail would still be heard in peaks[60], from 6.0 to 6.1 seconds.
    const std::vector<float> peaks = Hear(61, /*frameSeconds=*/0.1); // the device hears of it after the first frame
    EXPECT_GT(peaks[58], 0.1f);
    EXPECT_EQ(peaks[60], 0) << "its limiter is some milliseconds late";
}

TEST_F(LoudspeakerTest, StopsPausesAndVolumesAreSilent) {
    const std::uint32_t siren = Sound::Post("Play_Siren", object);
    // The recording lasts 1 second, so a sound after 2.5 shows that it repeats.
    EXPECT_GT(Hear(25).back(), 0.1f);
    Sound::Act(SoundAction::Pause, siren);
    EXPECT_EQ(Loudness(), 0);
    Sound::Act(SoundAction::Resume, siren);
    EXPECT_GT(Loudness(), 0.1f);
    Sound::Suspend();
    EXPECT_EQ(Loudness(), 0);
    Sound::Wake();
    EXPECT_GT(Loudness(), 0.1f);
    Sound::Stop(siren);
    EXPECT_EQ(Loudness(), 0);

    // The parameter bears the name of the horn's bus. The horn is posted once and plays on
    // unheard, so raising the value 0.2 seconds later lets the same one be heard.
    Sound::SetParameter("Sound", 0);
    Sound::Post("Play_Horn", object);
    EXPECT_LT(Loudness(), 0.001f);
    Sound::SetParameter("Sound", 100);
    EXPECT_GT(Loudness(), 0.1f);
}

TEST_F(LoudspeakerTest, SoundsFadeWithTheirDistance) {
    const auto ear = Scene::New("ear");
    ear->Add("AudioListener");
    object->SetPosition({0, 0, 3});
    Sound::Post("Play_Near", object);
    // Three measurements take 0.6 seconds of the event's one, so the silence at the end comes from
    // the distance, beyond the range of 20, and not from the event's end.
    const float near = Loudness();
    object->SetPosition({0, 0, 15});
    const float far = Loudness();
    EXPECT_LT(far, near / 2);
    EXPECT_GT(far, 0);
    object->SetPosition({0, 0, 30});
    EXPECT_LT(Loudness(), 0.001f);
}

TEST_F(LoudspeakerTest, TheSameSoundAtOneMomentIsHeardOnce) {
    Sound::Post("Play_Horn", object);
    const float one = Loudness();
    Hear(12);
    // No step lies between these posts, so all five begin at the same moment. Mixed together they
    // would be louder than the one measured before.
    for (int i = 0; i < 5; ++i) Sound::Post("Play_Horn", object);
    EXPECT_NEAR(Loudness(), one, 0.01f);
    const std::vector<float> peaks = Hear(10);
    EXPECT_EQ(peaks[9], 0) << "none begins again when the heard one is over";
}

TEST_F(LoudspeakerTest, ASoundIsHeardOnWhenTheEqualOneEndsEarly) {
    const std::uint32_t first = Sound::Post("Play_Horn", object);
    Sound::Post("Play_Horn", object);
    Hear(3);
    // The second horn has 0.7 seconds left here, and must be heard even if only the first was
    // until now.
    Sound::Stop(first);
    EXPECT_GT(Loudness(), 0.1f);
}

TEST_F(LoudspeakerTest, AnotherPartPlaysItsOwnRecording) {
    Sound::Post("Play_Mood", object);
    const float calm = Loudness();
    EXPECT_GT(calm, 0);
    Sound::SetState("Mood", "Loud");
    // The tones are written with volumes 0.1 and 0.8, so a factor of 3 tells them apart with room
    // to spare.
    EXPECT_GT(Loudness(), calm * 3);
}

TEST_F(LoudspeakerTest, WhatEndsDuringASuspensionIsNeverHeard) {
    Sound::Suspend();
    Sound::Post("Play_Horn", object);
    Sound::Post("Play_Song", object);
    // Events go on while suspended: after 2 seconds the horn is over, and the song stands near
    // 2,000 milliseconds.
    Hear(20);
    EXPECT_EQ(Sound::AllPlaying().size(), 1u);
    Sound::Wake();
    EXPECT_NEAR(static_cast<float>(Sound::AllPlaying().at(0).position), 2000, 100) << "the song has gone on";
    EXPECT_GT(Loudness(), 0.1f);
    // This ends 6.4 seconds after the post, past the song's recording but within its event of 7
    // seconds.
    EXPECT_EQ(Hear(42).back(), 0);
}

TEST_F(LoudspeakerTest, ManyAtOnceDontClip) {
    // Posts 0.04 seconds apart don't count as the same moment. The last comes 0.92 seconds after
    // the first, which is then still playing.
    for (int i = 0; i < 24; ++i) {
        Sound::Post("Play_Horn", object);
        Testing::StepSeconds(0.04);
    }
    const float peak = std::ranges::max(Hear(6));
    EXPECT_GT(peak, 0.3f);
    EXPECT_LT(peak, 1.001f); // the limiter stops at 1, but for rounding
}

TEST_F(LoudspeakerTest, ABrokenRecordingStaysSilent) {
    // Only the four letters that begin an Ogg page are right here, so the file can't be opened as
    // a recording.
    File::Write(Sound::BankFolder() + "broken.ogg", "OggS, or so it says");
    Testing::ExpectError("broken.ogg");
    for (int i = 0; i < 2; ++i) Sound::Post("Play_Broken", object);
    EXPECT_EQ(Loudness(), 0);
}
} // namespace
