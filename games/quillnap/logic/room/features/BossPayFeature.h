#pragma once

#include <map>

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// What beaten bosses pay: tokens and mastery, samples and points, and gifts. While a farm loads, its pay waits here.
class BossPayFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    /// One player's part of a fight that was won.
    struct Winnings
    {
        int Tokens = 0;
        double Share = 0.0;    ///< of all damage
        int Biome = -1;
        bool Mech = false;
        int Samples = 0;
        bool Divine = false;
    };
    void Pay(SimPlayer& p, const Winnings& pay);
    void PayHeld(SimPlayer& p);

    /// Rewards that wait for a player whose farm is loading.
    struct HeldSum
    {
        int Amount = 0;
        int Count = 0;
    };
    HeldSum HeldRiftPay(std::string_view userId) const;    ///< tokens
    HeldSum HeldMechPay(std::string_view userId) const;    ///< samples

private:
    void PayRift(SimPlayer& p, const Winnings& pay);
    void PayMech(SimPlayer& p, const Winnings& pay);
    void GiveRiftEgg(SimPlayer& p);
    void GiveMilestone(SimPlayer& p, int milestone);
    void GiveDivine(SimPlayer& p);
    template <SimEventKind News>
    void GiveGift(SimPlayer& p, const Species& species, bool isLast);
    void GiveLabEgg(SimPlayer& p);
    HeldSum HeldPayOf(std::string_view userId, bool mech) const;

    std::map<std::string, std::vector<Winnings>, std::less<>> _held;
};

}
