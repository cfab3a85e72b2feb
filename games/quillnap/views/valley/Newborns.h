#pragma once

#include "games/quillnap/views/EggView.h"

namespace Zuvo::Games::Quillnap
{

/// Pets that have just hatched: each jumps out of its shell and onto its owner's head, shows itself, and trots off to the pen.
class Newborns
{
public:
    static constexpr float ShowSeconds = 2.6f, TrotSeconds = 3.0f, Seconds = ShowSeconds + TrotSeconds;

    explicit Newborns(ViewStage& stage);

    void Hatch(int plot, int slot, int species, const Moment& now);
    void Draw(const Moment& now);

private:
    struct Newborn
    {
        int Plot = 0, Slot = 0, Species = -1;
        float Since = 0.0f;    ///< By this device's clock.
        Vec3 Stage{0.0f};      ///< Where it shows itself, or has done so.
    };

    void DrawOne(Newborn& pet, const Moment& now);
    /// On its owner's head: behind their back nobody would see it.
    static Vec3 StageOf(int plot, const Vec3& incubator);
    /// Its lower half stays, the upper one flies off.
    void DrawShell(const Vec3& at, float age);
    /// As it stands in the pen: with its size and mutation. A plain one when it went into the storage.
    PenPetNet LookOf(const Newborn& pet) const;

    ViewStage& _stage;
    InstanceSet& _shells;
    std::vector<Newborn> _pets;
};

}
