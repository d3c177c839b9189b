#pragma once
#include <memory>
#include <vector>

namespace Engine {
// Lets the player hear what the sound engine and the plain audio sources say is playing. While a loudspeaker exists, it
// catches up with them in every frame:
//
//     const Loudspeaker loudspeaker;
//     App::Run();
//
// It changes nothing: without it, or without a sound device, everything plays and ends just the same, unheard. The
// recordings stand in the banks (engine/sound/Banks.h) and clips. A sound comes from the place of its object, as the
// first AudioListener or else the main camera hears it; one without an object is equally loud everywhere.
class Loudspeaker {
  public:
    Loudspeaker(); // on the machine's usual device. If there is none, says so once, and waits for one

    // Plays into memory instead, for tests: 48,000 samples a second, left and right in turn.
    struct Loopback {};

    explicit Loudspeaker(Loopback);
    ~Loudspeaker();

    std::vector<float> Samples(int count); // the next ones of a loopback, for each channel

  private:
    class Device;
    std::unique_ptr<Device> device;
};
} // namespace Engine
