#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// A block of TNT that burns.
struct TntFuse
{
    Logic::Cell Cell;
    float Fuse = 0.0f;            ///< seconds left
    CraftPlayer* By = nullptr;    ///< who lit the first of the chain
};

/// What players do to blocks: mine, place, open and light them, and what follows from that.
class HandRules final : public StageFeature
{
public:
    explicit HandRules(CraftStage& stage);

    ActionResult StartMine(std::string_view id, const Cell& c);
    ActionResult Break(std::string_view id, const Cell& c);
    ActionResult Place(std::string_view id, const Cell& c, Item item);
    ActionResult Interact(std::string_view id, const Cell& c);
    ActionResult Wear(std::string_view id, bool on);
    void LightTnt(const Cell& c, CraftPlayer* by, float fuse);
    void TickLitTnt(float dt);
    void PutOutTnt();

private:
    ActionResult CanReach(const CraftPlayer& p, const Cell& c) const;
    Item FruitOfLeaves();
    void DropLooseTorches(const Cell& broken, CraftPlayer& p);
    void Broken(CraftPlayer& p, const Cell& c, Block b);
    void OpenChest(CraftPlayer& p, const Cell& chest);

    std::vector<ItemCount> _chestLoot;
    std::vector<TntFuse> _litTnt;
};

}
