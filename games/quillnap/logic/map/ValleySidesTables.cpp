/*
 * Gives the amounts and mixes with which one band of the sides is dressed, all fixed at compile
 * time. Each dress holds views onto the share tables above it; these are static, so the returned
 * reference and its views stay valid for the whole run.
 */
#include "games/quillnap/logic/map/ValleySides.h"

namespace Zuvo::Games::Quillnap::Logic
{

const SidesDress& ValleySides::DressOf(int band)
{
    using enum PropKind;
    using enum LandformKind;
    using Land = Share<LandformKind>;

    // The numbers are running totals in percent: haystacks take 40 of a hundred rolls, oaks 25,
    // rocks 15, stumps and barns 10 each. Totals must rise and end at 100, because the builder
    // rolls 0 to 99.
    static constexpr PropShare FarmsteadBlocking[] = {{Haystack, 40}, {Oak, 65}, {Rock, 80}, {Stump, 90}, {Barn, 100}};
    // The only cover table with crop fields.
    static constexpr PropShare FarmsteadCover[] = {{CropField, 40}, {Flower, 75}, {Bush, 100}};
    static constexpr Land FarmsteadLand[] = {{Grove, 60}, {Outcrop, 100}};

    // From here on, blocking and cover shares match the biome's table in ValleyLayout::PropTable,
    // split in two and each scaled to 100. There oak has 25, rock 15 and stump 10, together 50,
    // which makes 50, 80 and 100 here. Nothing links the two, so a change there must be repeated
    // here.
    static constexpr PropShare MeadowBlocking[] = {{Oak, 50}, {Rock, 80}, {Stump, 100}};
    static constexpr PropShare MeadowCover[] = {{Bush, 40}, {Flower, 100}};
    static constexpr Land MeadowLand[] = {{Outcrop, 60}, {Grove, 100}};

    // Scaled shares are rounded: pine's 45 of 65 becomes 69.
    static constexpr PropShare WoodsBlocking[] = {{Pine, 69}, {Stump, 84}, {Boulder, 100}};
    static constexpr PropShare WoodsCover[] = {{Fern, 57}, {Mushroom, 100}};
    static constexpr Land WoodsLand[] = {{Grove, 65}, {Outcrop, 100}};

    static constexpr PropShare LakeBlocking[] = {{Willow, 57}, {Rock, 100}};
    static constexpr PropShare LakeCover[] = {{Reed, 54}, {Bush, 77}, {Flower, 100}};
    static constexpr Land LakeLand[] = {{Outcrop, 50}, {Grove, 100}};

    static constexpr PropShare DesertBlocking[] = {{Cactus, 60}, {DesertRock, 100}};
    static constexpr PropShare DesertCover[] = {{Dune, 60}, {DeadBush, 100}};
    static constexpr Land DesertLand[] = {{Mesa, 60}, {Spur, 100}};

    static constexpr PropShare SnowBlocking[] = {{SnowPine, 57}, {IceRock, 86}, {Stump, 100}};
    // A single kind still needs the total of 100 to cover each roll.
    static constexpr PropShare SnowCover[] = {{Drift, 100}};
    // The only table with tarns, so ice appears in this band alone.
    static constexpr Land SnowLand[] = {{Tarn, 45}, {Spires, 100}};

    static constexpr PropShare CraterBlocking[] = {{LavaRock, 58}, {Basalt, 100}};
    static constexpr PropShare CraterCover[] = {{AshMound, 62}, {EmberVent, 100}};
    static constexpr Land CraterLand[] = {{Spires, 60}, {Mesa, 100}};

    static constexpr PropShare BlossomBlocking[] = {{CherryTree, 56}, {StoneLantern, 78}, {Rock, 100}};
    static constexpr PropShare BlossomCover[] = {{PetalBush, 43}, {PetalPatch, 100}};
    static constexpr Land BlossomLand[] = {{Grove, 60}, {Outcrop, 100}};

    static constexpr PropShare TempleBlocking[] = {{Column, 39}, {Rubble, 68}, {Brazier, 100}};
    static constexpr PropShare TempleCover[] = {{Terrace, 45}, {Vines, 100}};
    static constexpr Land TempleLand[] = {{Ruin, 65}, {Outcrop, 100}};

    static constexpr PropShare HillBlocking[] = {{TwinTree, 43}, {HillStone, 77}, {Obelisk, 100}};
    static constexpr PropShare HillCover[] = {{GlowTuft, 100}};
    static constexpr Land HillLand[] = {{Spires, 55}, {Outcrop, 100}};

    static constexpr PropShare ForestBlocking[] = {{GlowTree, 46}, {CrystalTree, 75}, {MossBoulder, 100}};
    static constexpr PropShare ForestCover[] = {{GlowFern, 68}, {Toadstool, 100}};
    static constexpr Land ForestLand[] = {{Grove, 60}, {Outcrop, 100}};

    // Blocking props, cover, landforms, orchards
    static constexpr std::array<SidesDress, BandCount> Dresses{{
        {60, 240, 3, 2, FarmsteadBlocking, FarmsteadCover, FarmsteadLand},
        {125, 320, 3, 0, MeadowBlocking, MeadowCover, MeadowLand},
        {155, 260, 3, 0, WoodsBlocking, WoodsCover, WoodsLand},
        {110, 280, 3, 0, LakeBlocking, LakeCover, LakeLand},
        {75, 200, 3, 0, DesertBlocking, DesertCover, DesertLand},
        {110, 220, 3, 0, SnowBlocking, SnowCover, SnowLand},
        {85, 180, 3, 0, CraterBlocking, CraterCover, CraterLand},
        {120, 300, 3, 0, BlossomBlocking, BlossomCover, BlossomLand},
        {95, 220, 3, 0, TempleBlocking, TempleCover, TempleLand},
        {95, 240, 3, 0, HillBlocking, HillCover, HillLand},
        {165, 300, 3, 0, ForestBlocking, ForestCover, ForestLand},
    }};
    // Row 0 is the farmstead, band -1, so the rows must stay in band order. A band outside -1 to 9
    // makes at() throw std::out_of_range.
    return Dresses.at(band + 1);
}

}
