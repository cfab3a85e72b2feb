#pragma once

#include <map>

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/AnimalModels.h"
#include "games/survival/views/Follower.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// Bunnies, wolves, foxes and bears: how they run, bite, fall and sound.
class AnimalViews final : public ForestView
{
public:
    AnimalViews(const SurvivalRunner& runner, Object& root) : _runner(runner), _root(root) {}

    void Show(const Moment& now) override;
    /// None while it isn't shown.
    std::optional<Vec3> AnimalAt(int id) const;

private:
    struct AnimalView
    {
        AnimalModel Model;
        Follower Way;
        AnimalNetState Last;
        float Gait = 0;                       ///< Radians of its stride.
        float Lunge = 0, Hurt = 0;            ///< Seconds left.
        float Fall = 0;                       ///< 0 upright, 1 fallen.
        float NextGrowl = 0;
    };

    void Show(const AnimalNetState& state, const Moment& now);
    static void Sound(AnimalView& animal, const AnimalNetState& before, const Moment& now);
    static void Animate(AnimalView& animal, float dt);
    void Howl(const Moment& now);

    const SurvivalRunner& _runner;
    Object& _root;
    std::map<int, AnimalView> _animals;    ///< By id.
    float _nextHowl = 0;
};

}
