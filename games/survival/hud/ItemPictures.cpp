#include "games/survival/hud/ItemPictures.h"

#include <span>

#include "platform/ui/IconGrid.h"

namespace Zuvo::Games::Survival::ItemPictures
{

using namespace Platform;

namespace
{

using Logic::ItemId;
using Platform::Icons::Grid;

// Colours. Paler than in the forest: slots are dark
constexpr uint32_t Wood = 0xB07A48, WoodEnd = 0xE6C38F, WoodDark = 0x7A5230, Steel = 0xAEB8C4, SteelDark = 0x6F7A88, Rust = 0xB8673F,
                   Cloth = 0xD9CBA8, ClothDark = 0xB39F74, Red = 0xE05A4E, Green = 0x6FB35A, GreenDark = 0x437A3B,
                   Amber = 0xFFC857, Black = 0x39404F, White = 0xF3EEE2, Meat = 0xD9605A, Roast = 0x9A5A34, Blue = 0x6FA5D8,
                   BlueDark = 0x3F6FA3, Orange = 0xEE8A34, Brown = 0x8D6A4C, Grey = 0x8E97A3;

enum Shape : uint8_t
{
    Box,     ///< Two corners, and how round.
    Disc,    ///< Middle and radius.
    Ring,    ///< Middle, radius and width.
    Line,    ///< Two ends and the width.
    Roof     ///< A triangle: its base from left to right, and its top.
};

/// One stroke of a picture, on a square of 100 by 100.
struct Mark
{
    Shape What;
    uint32_t Tint;
    float A, B, C, D, E = 0;
};

void Draw(const Grid& square, const Mark& m)
{
    Grid g = square;
    g.C = Color::Hex(m.Tint);
    switch (m.What)
    {
    case Box: return g.RoundRect(m.A, m.B, m.C, m.D, m.E);
    case Disc: return g.Disc(m.A, m.B, m.C);
    case Ring: return g.Ring(m.A, m.B, m.C, m.D);
    case Line: return g.Line(m.E, {{m.A, m.B}, {m.C, m.D}});
    case Roof: return g.Fill({{m.A, m.B}, {m.C, m.B}, {m.D, m.E}});
    }
}

constexpr Mark Log[] = {{Line, Wood, 28, 62, 74, 40, 34}, {Disc, WoodEnd, 26, 63, 16}, {Ring, Wood, 26, 63, 8, 3}};
constexpr Mark Gear[] = {{Ring, Steel, 50, 50, 24, 14}, {Line, Steel, 50, 14, 50, 24, 14}, {Line, Steel, 50, 76, 50, 86, 14},
                         {Line, Steel, 14, 50, 24, 50, 14}, {Line, Steel, 76, 50, 86, 50, 14}};
constexpr Mark Fabric[] = {{Box, ClothDark, 18, 52, 82, 80, 8}, {Box, Cloth, 18, 24, 82, 60, 12}, {Line, ClothDark, 28, 42, 72, 42, 4}};
constexpr Mark Can[] = {{Box, Steel, 28, 18, 72, 84, 9}, {Box, Red, 28, 34, 72, 68, 0}, {Disc, White, 50, 51, 10}};
constexpr Mark Fuel[] = {
    {Box, Red, 24, 30, 76, 86, 8}, {Line, Red, 38, 22, 60, 22, 8}, {Line, Amber, 40, 48, 60, 70, 7}, {Line, Amber, 60, 48, 40, 70, 7}};
constexpr Mark Bandage[] = {{Line, White, 24, 70, 76, 30, 34}, {Box, Red, 44, 36, 56, 64, 2}, {Box, Red, 36, 44, 64, 56, 2}};
constexpr Mark Antenna[] = {
    {Line, Steel, 50, 84, 50, 26, 7}, {Disc, Red, 50, 22, 9}, {Line, Steel, 30, 84, 70, 84, 9}, {Line, Steel, 34, 48, 66, 48, 5}};
constexpr Mark Battery[] = {
    {Box, Black, 20, 34, 80, 80, 6}, {Box, Amber, 20, 34, 80, 50, 6}, {Box, Steel, 28, 22, 40, 34, 2}, {Box, Steel, 60, 22, 72, 34, 2}};
constexpr Mark Tuner[] = {
    {Box, Wood, 16, 28, 84, 78, 8}, {Ring, White, 38, 53, 13, 5}, {Disc, Amber, 68, 44, 6}, {Disc, Amber, 68, 62, 6}};
constexpr Mark Lantern[] = {
    {Ring, Steel, 50, 24, 13, 5}, {Box, Black, 30, 30, 70, 40, 4}, {Box, Amber, 34, 40, 66, 74, 6}, {Box, Black, 28, 74, 72, 86, 4}};
constexpr Mark Trap[] = {
    {Ring, SteelDark, 50, 58, 30, 9}, {Roof, Steel, 24, 46, 38, 31, 20}, {Roof, Steel, 43, 38, 57, 50, 12},
    {Roof, Steel, 62, 46, 76, 69, 20}};
constexpr Mark Coal[] = {{Disc, Grey, 36, 62, 20}, {Disc, Black, 64, 62, 21}, {Disc, Grey, 52, 40, 18}, {Disc, Black, 50, 42, 12}};
constexpr Mark Sack[] = {{Disc, ClothDark, 50, 60, 28}, {Box, ClothDark, 38, 18, 62, 40, 5}, {Line, Red, 36, 34, 64, 34, 7}};
constexpr Mark LargeSack[] = {
    {Disc, Brown, 50, 56, 34}, {Box, Brown, 34, 10, 66, 32, 5}, {Line, Amber, 32, 27, 68, 27, 8}, {Box, ClothDark, 38, 52, 62, 74, 5}};
constexpr Mark Bolts[] = {{Ring, Steel, 34, 38, 13, 9}, {Ring, Steel, 66, 64, 13, 9}, {Line, SteelDark, 28, 76, 46, 62, 9}};
constexpr Mark Sheet[] = {
    {Box, Steel, 16, 26, 84, 76, 3}, {Line, SteelDark, 34, 28, 34, 74, 4}, {Line, SteelDark, 50, 28, 50, 74, 4},
    {Line, SteelDark, 66, 28, 66, 74, 4}};
constexpr Mark Fan[] = {
    {Ring, Steel, 50, 42, 28, 6}, {Line, Blue, 50, 42, 50, 22, 11}, {Line, Blue, 50, 42, 66, 54, 11}, {Line, Blue, 50, 42, 34, 54, 11},
    {Box, SteelDark, 34, 78, 66, 88, 4}};
constexpr Mark Phone[] = {{Box, Black, 20, 46, 80, 82, 10}, {Line, Red, 22, 32, 78, 32, 18}, {Ring, White, 50, 62, 10, 4}};
constexpr Mark Tire[] = {{Ring, Grey, 50, 50, 28, 18}, {Ring, Black, 50, 50, 28, 8}};
constexpr Mark Heater[] = {
    {Box, Rust, 18, 26, 82, 80, 6}, {Line, Amber, 34, 38, 34, 68, 7}, {Line, Amber, 50, 38, 50, 68, 7},
    {Line, Amber, 66, 38, 66, 68, 7}};
constexpr Mark Motor[] = {
    {Box, Rust, 20, 34, 70, 74, 12}, {Disc, SteelDark, 70, 54, 14}, {Line, Steel, 70, 54, 90, 54, 7},
    {Box, SteelDark, 28, 74, 64, 84, 2}};
constexpr Mark Fridge[] = {
    {Box, White, 28, 10, 72, 90, 6}, {Line, Grey, 30, 38, 70, 38, 4}, {Line, Grey, 38, 20, 38, 30, 5}, {Line, Grey, 38, 48, 38, 66, 5}};
constexpr Mark Axe[] = {{Line, Wood, 32, 86, 62, 22, 9}, {Box, Steel, 52, 16, 86, 48, 8}};
constexpr Mark StrongAxe[] = {{Line, WoodDark, 34, 88, 58, 20, 10}, {Box, Steel, 56, 12, 90, 48, 8}, {Box, Amber, 24, 12, 48, 38, 8}};
constexpr Mark RawMeat[] = {{Disc, Meat, 54, 46, 26}, {Disc, White, 60, 40, 9}, {Line, White, 34, 66, 20, 80, 10}};
constexpr Mark CookedMeat[] = {{Disc, Roast, 54, 46, 26}, {Line, Amber, 44, 40, 62, 34, 5}, {Line, White, 34, 66, 20, 80, 10}};
constexpr Mark Pelt(uint32_t tint, int part)
{
    constexpr Mark Hide[] = {{Box, 0, 28, 22, 72, 82, 14}, {Line, 0, 24, 26, 76, 26, 14}, {Line, 0, 24, 74, 76, 74, 14}};
    Mark made = Hide[part];
    made.Tint = tint;
    return made;
}
constexpr Mark BunnyPelt[] = {Pelt(Cloth, 0), Pelt(Cloth, 1), Pelt(Cloth, 2), {Line, White, 50, 36, 50, 66, 10}};
constexpr Mark WolfPelt[] = {Pelt(Grey, 0), Pelt(Grey, 1), Pelt(Grey, 2), {Line, White, 50, 36, 50, 66, 10}};
constexpr Mark AlphaPelt[] = {Pelt(SteelDark, 0), Pelt(SteelDark, 1), Pelt(SteelDark, 2), {Line, Amber, 50, 36, 50, 66, 10}};
constexpr Mark BearPelt[] = {Pelt(Brown, 0), Pelt(Brown, 1), Pelt(Brown, 2), {Line, WoodEnd, 50, 36, 50, 66, 10}};
constexpr Mark Coat[] = {
    {Box, Brown, 30, 20, 70, 86, 8}, {Line, Brown, 30, 32, 18, 66, 14}, {Line, Brown, 70, 32, 82, 66, 14},
    {Line, Cloth, 50, 24, 50, 84, 8}, {Line, Cloth, 36, 22, 64, 22, 11}};
constexpr Mark Key[] = {{Ring, Amber, 32, 36, 15, 8}, {Line, Amber, 42, 46, 78, 80, 9}, {Line, Amber, 66, 70, 76, 60, 8}};
constexpr Mark Medkit[] = {
    {Line, Grey, 40, 24, 60, 24, 7}, {Box, White, 16, 30, 84, 82, 8}, {Box, Red, 44, 40, 56, 72, 2}, {Box, Red, 34, 50, 66, 62, 2}};
constexpr Mark Kite[] = {{Roof, Red, 26, 42, 74, 50, 10}, {Roof, Amber, 26, 42, 74, 50, 74}, {Line, White, 50, 74, 64, 90, 4}};
constexpr Mark Harmonica[] = {
    {Box, Blue, 12, 36, 88, 68, 8}, {Line, Black, 24, 52, 24, 60, 6}, {Line, Black, 42, 52, 42, 60, 6}, {Line, Black, 59, 52, 59, 60, 6},
    {Line, Black, 76, 52, 76, 60, 6}};
constexpr Mark Boat[] = {
    {Roof, White, 50, 56, 78, 50, 14}, {Line, Wood, 50, 14, 50, 62, 5}, {Roof, Green, 12, 62, 88, 50, 98},
    {Box, Green, 22, 62, 78, 74, 4}};
constexpr Mark Chart[] = {
    {Box, BlueDark, 16, 20, 84, 82, 5}, {Disc, Amber, 32, 62, 6}, {Disc, Amber, 48, 38, 7}, {Disc, Amber, 70, 54, 6},
    {Line, White, 32, 62, 48, 38, 3}, {Line, White, 48, 38, 70, 54, 3}};
constexpr Mark Bow[] = {
    {Line, Wood, 30, 14, 66, 36, 9}, {Line, Wood, 66, 36, 66, 64, 9}, {Line, Wood, 66, 64, 30, 86, 9}, {Line, White, 30, 14, 30, 86, 3}};
constexpr Mark Crossbow[] = {
    {Line, Wood, 50, 24, 50, 88, 12}, {Line, Steel, 14, 40, 50, 22, 8}, {Line, Steel, 86, 40, 50, 22, 8},
    {Line, White, 14, 40, 86, 40, 3}};
constexpr Mark Arrows[] = {
    {Line, WoodEnd, 24, 80, 68, 30, 5}, {Roof, Steel, 58, 26, 76, 80, 16}, {Line, Red, 20, 72, 30, 86, 8},
    {Line, WoodEnd, 42, 86, 82, 44, 5}};
constexpr Mark Rod[] = {{Line, Wood, 20, 88, 72, 14, 7}, {Line, White, 72, 14, 78, 62, 3}, {Disc, Red, 78, 66, 7}};
constexpr Mark GoodRod[] = {
    {Line, Blue, 20, 88, 72, 14, 8}, {Disc, Steel, 34, 70, 10}, {Line, White, 72, 14, 78, 62, 3}, {Disc, Amber, 78, 66, 8}};
constexpr Mark RawFish[] = {{Line, Blue, 36, 50, 58, 50, 36}, {Roof, Blue, 68, 72, 94, 92, 28}, {Disc, Black, 30, 46, 5}};
constexpr Mark CookedFish[] = {
    {Line, Roast, 36, 50, 58, 50, 36}, {Roof, Roast, 68, 72, 94, 92, 28}, {Line, Amber, 42, 40, 42, 60, 4},
    {Line, Amber, 56, 40, 56, 60, 4}};
constexpr Mark BigFish[] = {{Line, BlueDark, 32, 50, 60, 50, 50}, {Roof, BlueDark, 72, 74, 98, 96, 26}, {Disc, White, 26, 44, 7}};
constexpr Mark CookedBigFish[] = {
    {Line, Roast, 32, 50, 60, 50, 50}, {Roof, Roast, 72, 74, 98, 96, 26}, {Line, Amber, 40, 36, 40, 64, 5},
    {Line, Amber, 56, 36, 56, 64, 5}};
constexpr Mark Carrot[] = {
    {Roof, Orange, 34, 36, 66, 50, 92}, {Disc, Orange, 50, 36, 16}, {Line, Green, 50, 26, 50, 8, 7}, {Line, Green, 50, 26, 36, 12, 7},
    {Line, Green, 50, 26, 64, 12, 7}};
constexpr Mark Pumpkin[] = {
    {Disc, Orange, 34, 58, 22}, {Disc, Orange, 66, 58, 22}, {Disc, Amber, 50, 58, 20}, {Line, GreenDark, 50, 38, 56, 20, 9}};
constexpr Mark CarrotSeeds[] = {{Box, Cloth, 24, 16, 76, 86, 5}, {Roof, Orange, 38, 42, 62, 50, 76}, {Line, Green, 50, 40, 50, 28, 7}};
constexpr Mark PumpkinSeeds[] = {{Box, Cloth, 24, 16, 76, 86, 5}, {Disc, Orange, 50, 58, 16}, {Line, Green, 50, 42, 50, 32, 7}};
constexpr Mark WateringCan[] = {
    {Box, Blue, 26, 40, 66, 82, 7}, {Line, Blue, 64, 68, 86, 38, 9}, {Ring, BlueDark, 34, 40, 16, 6},
    {Line, BlueDark, 80, 32, 94, 42, 8}};

/// By item.
constexpr std::span<const Mark> Pictures[] = {
    {}, Log, Gear, Fabric, Can, Fuel, Bandage, Antenna, Battery, Tuner, Lantern, Trap, Coal, Sack, LargeSack, Bolts, Sheet, Fan, Phone, Tire, Heater,
    Motor, Fridge, Axe, StrongAxe, RawMeat, CookedMeat, BunnyPelt, WolfPelt, AlphaPelt, BearPelt, Coat, Key, Medkit, Kite, Harmonica, Boat, Chart,
    Bow, Crossbow, Arrows, Rod, GoodRod, RawFish, CookedFish, BigFish, CookedBigFish, CarrotSeeds, PumpkinSeeds, Carrot, Pumpkin, WateringCan};
static_assert(std::size(Pictures) == static_cast<size_t>(ItemId::WateringCan) + 1);

}

std::shared_ptr<Element> Make(ItemId item)
{
    auto picture = std::make_shared<Element>();
    picture->SetPickable(false);
    picture->Style().Width(Percent(82)).Height(Percent(82));
    picture->SetDrawing([item](VectorPainter& painter)
    {
        const Grid square = Grid::In(painter.Content, painter, painter.TextColor);
        for (const Mark& mark : Pictures[static_cast<size_t>(item) % std::size(Pictures)])
            Draw(square, mark);
    });
    return picture;
}

}
