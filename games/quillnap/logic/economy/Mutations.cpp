/*
 * Maps draws to mutations and decides whether a potion or serum is worth using at hatching. Luck
 * and night widen the winning ranges; the draws themselves come from the caller.
 */
#include "games/quillnap/logic/economy/Mutations.h"

namespace Zuvo::Games::Quillnap::Logic::Mutations
{

Mutation FromRoll(double u, bool night, double luck)
{
    const double odds = (night ? NightFactor : 1.0) * Luck(luck);
    if (u < odds * RainbowChance)
        return Mutation::Rainbow;
    if (u < odds * (RainbowChance + DiamondChance))
        return Mutation::Diamond;
    // The bounds add up to 0.0025, 0.0145 and 0.0745. At night with luck 2 they triple, so 0.2
    // still gives Gold.
    return u < odds * (RainbowChance + DiamondChance + GoldChance) ? Mutation::Gold : Mutation::None;
}

Mutation SpecialFromRolls(double u, double v, double w, const Origin& origin, double luck)
{
    const double odds = Luck(luck);
    if (origin.Monster && u < odds * MonsterMechaChance)
        return Mutation::Mecha;
    // Both sakura results share one draw: below 0.02 Spirit Bloom, below 0.14 Bloom, before luck.
    if (origin.Sakura && v < odds * SakuraSpiritBloomChance)
        return Mutation::SpiritBloom;
    if (origin.Sakura && v < odds * (SakuraSpiritBloomChance + SakuraBloomChance))
        return Mutation::Bloom;
    return origin.Blossom && w < odds * BlossomBloomChance ? Mutation::Bloom : Mutation::None;
}

HatchChoice AtHatch(Mutation rolled, bool luminous, bool potionHeld, bool serumHeld)
{
    if (luminous)
        return {Mutation::Luminous};
    HatchChoice best{rolled};
    if (serumHeld && Better(Mutation::Scrambled, best.Mutation))
        best = {Mutation::Scrambled, false, true};
    // Compared with the best so far, so at most one item is used: with both held and nothing
    // rolled, the serum's 9 beats the potion's 7. A rolled Rainbow at 12 uses neither.
    if (potionHeld && Better(Mutation::Fractured, best.Mutation))
        best = {Mutation::Fractured, true, false};
    return best;
}

}
