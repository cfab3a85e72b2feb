#pragma once

#include <memory>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

class WeatherView;

/// Light, fog and sky: from a pale day over a violet dusk to a night that only stars, moon and fire light.
class SkyView final : public ForestView
{
public:
    SkyView(const SurvivalRunner& runner, Object& root, const WeatherView& weather);
    ~SkyView() override;

    void Show(const Moment& now) override;

private:
    /// Everything that changes with the hours.
    struct Hues
    {
        Color Sky, Fog, Sun;
    };

    void TakeCamera();
    void GiveBackCamera();
    Hues Mix(const Moment& now) const;
    float FogDensity(const Moment& now) const;
    void TurnSun(const Moment& now);
    void PaintSky(const Moment& now, const Hues& hues);

    const SurvivalRunner& _runner;
    const WeatherView& _weather;
    Ref<Light> _sun;
    Ref<Object> _sky;
    Ref<Camera> _camera;
    float _cameraNear = 0, _cameraFar = 0;    // as they were
    Color _cameraBackground;
};

}
