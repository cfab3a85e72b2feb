#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// How eggs come into incubators: new ones of each kind, and those that a farm is owed until there is room.
class IncubatorFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    /// An egg from the laboratory.
    struct LabEgg
    {
        const Logic::Species& Species;
        bool ByPity;    ///< the counter was full
        bool Topped;    ///< this egg filled it
    };

    /// The lowest incubator that can take an egg, or -1.
    int FreeSlot(const SimPlayer& p) const;
    /// The UTC second at which an incubation that starts now ends.
    int64_t ReadyAt(double seconds) const;
    static int FarthestBiome(const FarmState& farm);

    void Make(SimPlayer& p, int slot, const Species& species, EggKind kind, int biome);
    const Species& MakeRiftEgg(SimPlayer& p, int slot, int biome);
    LabEgg MakeLabEgg(SimPlayer& p, int slot, int biome);
    void TellPityTop(const SimPlayer& p);
    std::optional<int> Give(SimPlayer& p, const Species& species);
    void PlaceChompy(SimPlayer& p, int slot);
    void PlaceRiftEgg(SimPlayer& p, int slot);
    void PlaceLabEgg(SimPlayer& p, int slot);
    void PlaceDue(SimPlayer& p);

private:
    void PlaceOwed(SimPlayer& p, int slot);

    SimRandom _riftRng = Stream(10);
    SimRandom _labRng = Stream(11);
};

}
