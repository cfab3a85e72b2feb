#pragma once

#include "games/gloamforge/views/AtlasBox.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Blue fires of the ember realm. All that are near are one mesh that is built anew several times a second. Clusters hum beside them,
/// and soul sand gives under one's steps.
class SoulFlames final : public IslandDetail
{
public:
    explicit SoulFlames(IslandView& view);
    ~SoulFlames() override;

    void Placed(const Logic::Cell&, Logic::Block block) override { _changed |= block == Logic::Block::SoulFlame; }
    void Removed(const Logic::Cell&, Logic::Block block) override { _changed |= block == Logic::Block::SoulFlame; }
    void Update() override;

private:
    void Build();
    void Add(MeshData& mesh, const Logic::Cell& cell) const;

    LiveMesh _flames;
    Vec3 _builtAt{1e9f};
    bool _changed = false, _anyNear = false;
    NearLoop _crackle, _hum;
    Every _look, _flicker;
};

}
