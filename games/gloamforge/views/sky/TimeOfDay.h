#pragma once

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/IslandView.h"
#include "games/gloamforge/views/sky/LandSky.h"
#include "games/gloamforge/views/sky/SkyDome.h"

namespace Zuvo::Games::Gloamforge
{

/// The light of the hour: sun, ambient light, fog and sky.
class TimeOfDay final : public IslandDetail
{
public:
    explicit TimeOfDay(IslandView& view);
    ~TimeOfDay() override;

    void Update() override;

private:
    /// What the hour comes to in one realm.
    struct Hour
    {
        Color Sky, Ambient, SunTint;
        float SunIntensity = 0.0f;
        Vec3 SunAngles{0.0f};
        float Density = 0.0f;
    };

    Hour Overworld(float dark, float deep, float ambientDark) const;
    Hour Ember(float dark, float deep, float ambientDark) const;
    Hour Isles(float dark, float deep, float ambientDark) const;
    void Apply(const Hour& hour);
    void ShowSky(const Hour& hour, float dark);

    const LandSky _land;
    Light& _sun;
    SkyDome _dome;
};

}
