#pragma once

#include <functional>
#include <string>

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "platform/core/Loc.h"

/// Lines that say how a player stands, and what eggs, pets and prizes are. A line without anything to say is empty: hide it then.
/// `brief` takes shorter texts, for phones.
namespace Zuvo::Games::Quillnap::EggHudFormat
{

using Platform::Loc;

// Lines about what a farm owns
/// Crystals, parasites, chests.
std::string Items(const Loc& loc, const FarmNet& farm, bool brief);
/// Tokens and rift skill.
std::string RiftLine(const Loc& loc, const FarmNet& farm, bool brief);
/// Samples, and parts of the vault until it is open.
std::string WhiskLine(const Loc& loc, const FarmNet& farm, bool brief);
/// Mech points, and how near the sure prize is.
std::string LabLine(const Loc& loc, const FarmNet& farm, bool brief);
/// Charm and boosters that run.
std::string EffectsLine(const Loc& loc, const FarmNet& farm, bool brief);
/// What the enchanted tree still wants.
std::string TreeLine(const Loc& loc, const FarmNet& farm, bool brief);
/// Butterflies, essences, stars.
std::string WingLine(const Loc& loc, const FarmNet& farm, bool brief);
/// `always`: also without any, as beyond the portal.
std::string CandyLine(const Loc& loc, const FarmNet& farm, bool always, bool brief);
/// What the lost dog remembers.
std::string EchoLine(const Loc& loc, const FarmNet& farm, bool brief);
/// Gift eggs that wait for an incubator.
std::string OwedNames(const Loc& loc, const FarmNet& farm);

// Descriptions
std::string IncubatorEgg(const Loc& loc, const IncubatorNet& egg);
std::string PetLine(const Loc& loc, const PetNet& pet);
std::string MountLine(const Loc& loc, const PetNet& mount);
/// How much faster riding that species makes a player.
float MountFactor(int species);
/// What this many mech points bring; empty for a number that brings nothing.
std::string MechMilestoneReward(const Loc& loc, int points);
/// What somebody who takes the train now will miss.
std::string TrainMissText(const Loc& loc, const EggRunner::Missed& missed, bool brief);
/// The first three who came in. `nameOf` names a player by their object; none: nobody is named.
std::string Podium(const Loc& loc, const RaceNet& race, uint64_t me, const std::function<std::string(const RacerNet&)>& nameOf = {});

}
