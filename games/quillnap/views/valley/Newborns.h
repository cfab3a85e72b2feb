#pragma once

#include "games/quillnap/views/EggView.h"

namespace Zuvo::Games::Quillnap
{

/// Pets that have just hatched: each jumps out of its shell, shows itself, and trots off to the pen.
class Newborns
{
public:
    static constexpr float ShowSeconds = 2.6f, TrotSeconds = 3.0f, Seconds = ShowSeconds + TrotSeconds;

    explicit Newborns(ViewStage& stage);

    void Hatch(int plot, int slot, const IncubatorNet& egg, const Moment& now);
    void Draw(const Moment& now);

private:
    struct Newborn
    {
        int Plot = 0, Slot = 0, Species = -1;
        float Since = 0.0f;    ///< By this device's clock.
    };

    void DrawOne(const Newborn& pet, const Moment& now);
    /// Its lower half stays, the upper one flies off.
    void DrawShell(const Vec3& at, float age);
    /// As it stands in the pen: with its size and mutation. A plain one when it went into the storage.
    PenPetNet LookOf(const Newborn& pet) const;

    ViewStage& _stage;
    InstanceSet& _shells;
    std::vector<Newborn> _pets;
};

}
