#pragma once

#include <array>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// What flies at the bot: knows which fireball or orb will pass closest soonest, and strikes it back.
class BotFireballs
{
public:
    explicit BotFireballs(BotMind& bot) : _bot(bot) {}

    void OnFlight(const LaunchNet& launch);
    void MarkReturned(uint16_t id);
    void ForgetFire(uint16_t id);

    void Watch(const Moment& m);
    /// A fireball comes, and the bot has had the time to notice.
    bool Comes(const Moment& m) const;
    /// True while it waits for one to strike.
    bool ReturnFire(const Moment& m);
    void OnResult(ActionResult result, uint32_t request);

    static constexpr float FireChest = 1.2f;    ///< Metres above the feet, where they aim.

private:
    struct Fire
    {
        bool Live = false;
        LaunchNet Launch;
        double At = 0.0;
        std::optional<double> SeenAt;

        Vec3 Place(double now) const { return Launch.From + Launch.Velocity * static_cast<float>(now - At); }
    };

    BotMind& _bot;
    std::array<Fire, 8> _fires;
    const Fire* _threat = nullptr;
    float _threatIn = 0.0f;       ///< Seconds until it is closest.
    Vec3 _threatAt = Zero;
    uint32_t _returnSeq = 0;
};

}
