/*
 * Holds a list of the shrieks under way, each tying a cell to its throat object and an end time;
 * an index given to End is good only until the list changes.
 */
#pragma once

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Blocks whose throats glow while they shriek.
class Screamers final : public IslandDetail
{
public:
    using IslandDetail::IslandDetail;

    void Removed(const Logic::Cell& cell, Logic::Block block) override;
    void Happens(const StageEventNet& event) override;
    void Update() override;

private:
    struct Shriek
    {
        Logic::Cell Cell;
        Object* Throat;
        double Until;
    };

    void Begin(const Vec3& at);
    void End(size_t index);

    std::vector<Shriek> _shrieks;
};

}
