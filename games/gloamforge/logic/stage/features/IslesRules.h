#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The far isles: the void below them, the gateways between them, echo fruit and thrown eyes.
class IslesRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Tick(float dt);
    bool NearTheVoid(int x, int z, int reach) const;
    int SolidInColumn(int x, int z) const;
    int FloorUnder(const Cell& c) const;
    bool UnderGateway(const Cell& c) const;
    void EchoBlink(CraftPlayer& p);
    ActionResult Throw(std::string_view id, const Cell& c);

private:
    void VoidTakesPlayers();
    void VoidTakesCreatures();
    void TickGates(float dt);
    std::optional<Cell> GateArrival(Cell gate) const;
    std::optional<Cell> EchoSpot(const CraftPlayer& p);
};

}
