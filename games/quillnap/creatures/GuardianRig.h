#pragma once

#include "base/Event.h"
#include "games/quillnap/creatures/GuardianSpecies.h"
#include "games/quillnap/logic/room/GuardianBrain.h"

namespace Zuvo::Games::Quillnap
{

/// A guardian as players see it. Its view places the root each frame and then animates it.
class GuardianRig final : public Creature
{
public:
    GuardianRig(int biome, Object& parent, std::string name, const GuardianSpecies& species);

    const int Biome;
    const GuardianSpecies& Species;
    float Height = 0.0f;           ///< Metres.
    MaterialPtr Eyes, Tips;        ///< Only the fox has tips: of its tails.
    Color EyeColour = White;       ///< At night.
    std::vector<Ref<SkinnedRenderer>> Looks;    ///< The seraph has three, on the same bones.

    /// `speed`: over the ground, in metres a second. `dark`: 0 by day to 1 at night.
    void Animate(float dt, float speed, GuardianState state, bool stuck, float dark, bool asleep = false);
    /// 0 awake to 1 fast asleep.
    float Sleep() const { return _sleep; }

    SeraphLook Look() const { return _look; }
    void SetLook(SeraphLook look);

    /// A foot of the golem or the treant hits the ground: tells the biome and where.
    static Event<int, const Vec3&>& Stomped();

private:
    void Walk(float dt, float speed);
    void LieDown() const;
    void Shine(float dark) const;

    SeraphLook _look = SeraphLook::Light;
    float _time = 0.0f, _gait = 0.0f;
    float _moving = 0.0f, _alert = 0.0f, _chase = 0.0f, _stuck = 0.0f, _sleep = 0.0f;
    int _step = -1;    ///< Which foot came down last.
};

}
