#pragma once

#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Beds, their heads all to the north.
class Beds final : public ModelBlocks
{
public:
    explicit Beds(IslandView& view);

private:
    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
};

}
