#pragma once

#include <array>

#include "engine/audio/AudioSource.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Particles.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// The fire that everybody comes home to: stones, flames, sparks and light, and how the camp around it grows with its level.
class CampfireView final : public ForestView
{
public:
    CampfireView(const SurvivalRunner& runner, Object& root);

    void Show(const Moment& now) override;

private:
    void AddFlames();
    void AddEmbers();
    void SetFireLevel(int level);
    void BuildFireLook(int level);
    void BuildCampDecor(int level);
    void SetFlames(float size, float wobble, const Moment& now);
    void SetLight(float fill, float wobble, const Moment& now);

    static constexpr size_t Tongues = 7;

    const SurvivalRunner& _runner;
    Object& _root;
    Ref<Object> _look, _decor;    ///< As that level has it.
    int _level = 0;
    Ref<Object> _fire;
    std::array<Ref<Object>, Tongues> _flames;
    Ref<Object> _embers;
    Ref<Light> _light;
    Ref<ParticleSystem> _shine, _sparks, _smoke;
    AudioSource* _crackle;    ///< None without sound.
    float _flicker = 0;
};

}
