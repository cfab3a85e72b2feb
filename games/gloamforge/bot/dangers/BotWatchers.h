#pragma once

#include <array>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Watchers hunt whoever stares at them. The bot keeps its look off every one that doesn't hunt it already: it turns aside, and on the
/// far isles, where the pitch counts too, it would rather look down. This has the last word over every look of a frame.
class BotWatchers
{
public:
    explicit BotWatchers(BotMind& bot) : _bot(bot) {}

    void NoteAngry(uint16_t watcher);
    void ForgetWatcher(double now);
    /// Hunts the bot: nothing is to be lost by looking.
    bool MyWatcher(const MobNet& mob, const Vec3& feet) const;

    /// Whether a look along that yaw would meet a Watcher's eyes.
    bool IsInLine(const Moment& m, float yaw);

    void Guard(const Moment& m);
    /// On the far isles: tells the server of the pitch.
    void SendPitch(const Moment& m);

    /// The yaw nearest to the wanted one that keeps `keepOff` degrees off all bearings.
    static std::optional<float> FreeYaw(float wanted, std::span<const float> bearings, float keepOff);

private:
    struct Seen
    {
        float Bearing, Elevation;    ///< Degrees, from the eye.
        Vec3 Feet;
    };

    // Anywhere else
    void GuardWatchers(const Moment& m, float yaw) const;
    std::optional<float> WatcherInLine(const Moment& m, float yaw) const;
    // On the far isles
    void GuardIsleWatchers(const Moment& m, std::optional<float> yaw);
    const std::vector<Seen>& IsleWatchers(const Moment& m);
    std::vector<float> Blockers(float pitch) const;
    bool InCone(float yaw, float pitch) const;
    bool Stares(const Moment& m, float yaw, float pitch) const;
    float BasePitch(const Moment& m) const;

    BotMind& _bot;
    uint16_t _myWatcher = 0;
    double _myWatcherSince = 0.0;

    std::vector<Seen> _seen;           ///< Those that matter in this frame.
    double _seenAt = -1.0;
    float _stareFar = Gaze::StareFar;

    float _pitch = 18.0f;
    std::optional<float> _sentPitch;
    double _pitchSentAt = -100.0;
};

}
