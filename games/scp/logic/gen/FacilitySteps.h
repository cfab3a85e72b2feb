#pragma once

#include "games/scp/logic/gen/GenTools.h"

// The steps of the facility's builder, in the order in which they run.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

void Carve(SiteMap& map, const SiteCell& cell, CarveStyle style, SimRandom& rng);
void Doorways(SiteMap& map, SimRandom& rng);
void Furniture(SiteMap& map, SimRandom& rng, const ZoneLayout& layout);
void Fills(SiteMap& map, SimRandom& rng, const ZoneLayout& layout);
void Lamps(SiteMap& map);
void Spots(SiteMap& map, SimRandom& rng);

// Fixtures of single games.
void Pocket(SiteMap& map);
void AcidRooms(SiteMap& map, SimRandom& rng);
void BellStand(SiteMap& map);
void TerminalDesk(SiteMap& map);
void PotStand(SiteMap& map);
int FarthestRoom(const SiteMap& map);
void Cameras(SiteMap& map, SimRandom& rng);
void Mirrors(SiteMap& map, SimRandom& rng);
void Teslas(SiteMap& map, SimRandom& rng);

}
