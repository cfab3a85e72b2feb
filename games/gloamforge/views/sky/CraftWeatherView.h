#pragma once

#include "engine/audio/AudioSource.h"
#include "games/gloamforge/views/IslandView.h"
#include "games/gloamforge/views/sky/Lightning.h"

namespace Zuvo::Games::Gloamforge
{

/// Rain, snow and storms over the overworld, as they follow from the stage's clock. It tells the view how wet and stormy it is.
class CraftWeatherView final : public IslandDetail
{
public:
    explicit CraftWeatherView(IslandView& view) : IslandDetail(view), _lightning(view) {}

    void Update() override;
    void Happens(const StageEventNet& event) override { _lightning.Happens(event, _covered); }

    /// Whether a point has a roof over it: three blocks that aren't a tree's.
    static bool IsCovered(const Logic::VoxelGrid& world, const Vec3& at);

private:
    bool Snows() const { return View.Spec.Biome == Logic::Biome::Taiga; }
    void FollowSky();
    void Fall();
    void MakeFall();
    void Sound();

    bool _covered = false;
    ParticleSystem* _fall = nullptr;    ///< Made with the first drop.
    Ref<AudioSource> _rain;
    float _volume = 0.0f;
    Lightning _lightning;
};

}
