#pragma once

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Amethyst chimes now and then, a note of five.
class Geodes final : public IslandDetail
{
public:
    using IslandDetail::IslandDetail;

    void Update() override;

private:
    Every _chime;
};

}
