#pragma once

#include <string>
#include <vector>

#include "games/survival/logic/camp/Farming.h"
#include "games/survival/logic/items/CampStock.h"

namespace Zuvo::Games::Survival::Logic
{

struct CampBarricade
{
    int Socket = 0;
    float Health = 0;
    bool operator==(const CampBarricade&) const = default;
};

/// What a player finds again: its sack without the class's bonus, and its axe.
struct CampKit
{
    std::string UserId;
    int Sack = 0;
    int Axe = 0;
    bool operator==(const CampKit&) const = default;
};

struct CampPlot
{
    int Plot = 0;
    CropKind Crop = CropKind::None;
    int Growth = 0;    ///< per cent
    bool Watered = false;
    bool operator==(const CampPlot&) const = default;
};

/// A camp between two evenings, as the backend keeps it. Masks have a bit for each scout or bed.
struct CampSave
{
    int Night = 0;    ///< the last one that was survived
    int Level = 1;    ///< of the fire
    float Fire = 0.5f;
    int Completions = 0;    ///< the backend's: carried through
    int Difficulty = 0;     ///< the backend's: never written here
    ItemCounts Stock;
    std::vector<CampBarricade> Barricades;
    std::vector<CampKit> Kits;    ///< least recently kept first
    int Seed = 0;                 ///< of the camp's forest; 0: not chosen yet
    int Epoch = 0;                ///< how often the chests were filled anew
    std::vector<int> Looted;      ///< nodes: open chests
    std::vector<int> Taken;       ///< start spots whose item is gone
    int Bench = 1;
    int Rescued = 0;
    int Clues = 0;
    int Beds = 0;
    int ScoutNights = 0;
    std::vector<CampPlot> Plots;

    bool operator==(const CampSave&) const = default;
};

}
