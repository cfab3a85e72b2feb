#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "games/quillnap/sounds/EggSound.h"

namespace Zuvo::Games::Quillnap
{

/// Everything that is heard of a living room. It sits on the runner's object wherever somebody listens, and each frame lets every
/// sound follow the room and every event reach them.
class EggSounds final : public Component
{
public:
    using Maker = std::function<std::unique_ptr<EggSound>(const EggSound::Means&)>;
    /// `const bool Joined = EggSounds::Join<FrogSound>();` in the sound's own file.
    template <typename Sound>
    static bool Join()
    {
        Makers().push_back([](const EggSound::Means& means) { return std::make_unique<Sound>(means); });
        return true;
    }

    /// After everything has moved.
    void LateUpdate() override;
    void Destroyed() override;

private:
    static std::vector<Maker>& Makers();

    void Begin(EggRunner& room);
    void ReadHearing();
    int ZoneAt(const Vec3& feet);
    void WarmUp();

    EggRunner* _room = nullptr;
    Ref<Object> _home;
    Speaker _out;
    std::vector<std::unique_ptr<EggSound>> _sounds;
    Subscription _events;
    Hearing _now;
    double _startedAt = 0.0;
    bool _zoneKnown = false;
    size_t _warm = 0;    ///< How many of the game's effects are made already.
};

}
