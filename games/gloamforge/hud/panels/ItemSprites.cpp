/*
 * Draws the items that aren't cubes from small letter grids. DrawingOf maps an item to its grid,
 * and several items may share one, told apart by the colour passed in. Draw walks the grid and
 * lets ColorOf turn each letter into a colour, either derived from the item's own or fixed. Has
 * must be asked first, since Draw relies on a grid being there; ItemPictures::Of does so and makes
 * a cube otherwise.
 */
#include <array>
#include <string_view>

#include "games/gloamforge/hud/panels/ItemPictures.h"

namespace Zuvo::Games::Gloamforge::ItemSprites
{

using Logic::Item;

namespace
{

/// Rows from the top, a letter for each pixel: '#' is the thing's own colour, '+' lighter, '-' darker; the others see `ColorOf`.
using Drawing = std::array<std::string_view, 12>;

// Every grid needs 12 rows of 12 letters, because Draw indexes both ways up to 12 without
// checking. Here the head takes the item's colour, while the handle in 'w' and 'W' is the same
// brown for all four pickaxes.
constexpr Drawing Pickaxe{"...+++++....", "..+#####+...", "...---##w...", "......w##+..", ".....wW-##+.", "....wW..-#+.",
                          "...wW...-#+.", "..wW....-#+.", ".wW.....-#..", "wW.......-..", "W...........", "............"};
// Blade in the item's colour; guard and grip are fixed, so all four swords share them.
constexpr Drawing Sword{"..........++", ".........+##", "........+##-", ".......+##-.", "......+##-..", ".....+##-...",
                        ".k..+##-....", ".kk+##-.....", "..kk#-......", "..wkkk......", ".wW..kk.....", "wW.........."};
constexpr Drawing Armor{"............", ".++......##.", "+###+..+###-", "+####++####-", "##+######-#-", ".-+######--.",
                        "..+######-..", "..+######-..", "..+######-..", "..+#####--..", "..-------...", "............"};
constexpr Drawing Gem{"............", ".....++.....", "....+++#....", "...+++##-...", "..+++###--..", "..++####--..",
                      "..+#####--..", "..+####---..", "...###---...", "....##--....", ".....--.....", "............"};
// Coal, iron ore and powder share this shape, so only their colour tells them apart.
constexpr Drawing Lump{"............", "............", "....+++.....", "..++###+....", ".+#####+++..", ".##-#####++.",
                       ".###+##-##-.", ".-######+#-.", "..-##-###--.", "...--##---..", ".....---....", "............"};
constexpr Drawing Ingot{"............", "............", "............", "...+++++++..", "..+#####+#-.", ".+#####+##--",
                        "+++++++##--.", "#######+--..", "#######--...", "--------....", "............", "............"};
// The bone and the pale spots are 'o' and stay the same for raw, cooked and rotten meat.
constexpr Drawing Meat{"............", ".....+++....", "...+####+...", "..-##oo##+..", "..-##oo###..", "..-#######..",
                       "..--#####-..", "...--###-...", "...oo---....", ".ooo........", ".oo.........", "............"};
constexpr Drawing Fruit{"......W.....", "......Wgg...", ".....Wggg...", "...++W##....", "..+o#####-..", ".+oo######-.",
                        ".+########-.", ".#########-.", ".-#######--.", "..-#####--..", "...--.--....", "............"};
constexpr Drawing Hide{"............", ".++......++.", ".+##+..+##-.", "..+######-..", "...######-..", "..+######-..",
                       "..+######-..", ".+########-.", ".##-####-#-.", ".--......--.", "............", "............"};
constexpr Drawing Feather{".........++.", "........+##.", ".......+###.", "......+##+#.", ".....+##+#-.", "....+##+#-..",
                          "...+##+#-...", "...##+#-....", "...#+--.....", "..k.........", ".k..........", "............"};
constexpr Drawing Bone{"............", ".......+o...", ".......o#oo.", "......+##o#.", ".....+##--..", "....+##-....",
                       "...+##-.....", "..+##-......", ".oo##.......", ".#o#o.......", "...o-.......", "............"};
// Has none of '#', '+' and '-', so the item's colour makes no difference here; the same goes for
// Bow and Torch.
constexpr Drawing Arrow{".........kk.", "........kkk.", ".......wWkk.", "......wW....", ".....wW.....", "....wW......",
                        "...wW.......", "o.wW........", "ooW.........", ".ooo........", "..oo........", "............"};
// Drawn in '+' alone, so the thread appears lighter than the item's own colour.
constexpr Drawing String{"............", "......+++...", "....++...+..", "...+...+.+..", "...+..+..+..", "....++..+...",
                         "..++...+....", ".+...++.....", ".+..+....+..", "..++....+...", "......++....", "............"};
constexpr Drawing Bow{"....wwww....", "...o...Ww...", "...o....Ww..", "...o.....w..", "...o.....Ww.", "...o.....Ww.",
                      "...o.....Ww.", "...o.....Ww.", "...o.....w..", "...o....Ww..", "...o...Ww...", "....wwww...."};
constexpr Drawing Bread{"............", "............", "............", "...+++++....", "..+#+##+#+..", ".+#+##+##+#.",
                        ".##########-", ".#########--", "..--------..", "............", "............", "............"};
constexpr Drawing Rod{"............", ".........+#.", "........+##.", ".......+#-..", "......+#-...", ".....+#-....",
                      "....+#-.....", "...+#-......", "..+#-.......", ".+#-........", ".#-.........", "............"};
constexpr Drawing Eye{"............", "....++++....", "..++oooo##..", ".+oooooooo#.", ".+ooo##ooo#.", "+ooo#kk#ooo#",
                      "+ooo#kk#ooo#", ".#ooo##ooo-.", ".#oooooooo-.", "..##oooo--..", "....----....", "............"};
constexpr Drawing Torch{".....yy.....", "....yoy.....", "....yooy....", "....yyyy....", ".....kk.....", ".....wW.....",
                        ".....wW.....", ".....wW.....", ".....wW.....", ".....wW.....", ".....wW.....", "............"};
constexpr Drawing Bed{"............", "............", "............", "W...........", "Woo+++++++..", "Wooo######+W",
                      "Woo########W", "WWWWWWWWWWWW", "W..........W", "W..........W", "............", "............"};
// Uses '+' but no '#': the item's colour shows just as a lightened rim around the fixed pale core.
constexpr Drawing LightRod{".....++.....", "....+oo+....", "....+oo+....", "....+oo+....", "....+oo+....", "....+oo+....",
                           "....+oo+....", "....+oo+....", ".....++.....", "....kkkk....", "...kkkkkk...", "............"};

// The grids are constants that live as long as the program, so the pointer can be kept. An item
// without a case gives null, which makes Has false and sends it to the cube drawing; a new item
// that isn't a block needs a case here.
const Drawing* DrawingOf(Item item)
{
    switch (item)
    {
    case Item::WoodPickaxe:
    case Item::StonePickaxe:
    case Item::IronPickaxe:
    case Item::DiamondPickaxe: return &Pickaxe;
    case Item::WoodSword:
    case Item::StoneSword:
    case Item::IronSword:
    case Item::DiamondSword: return &Sword;
    case Item::LeatherArmor:
    case Item::IronArmor:
    case Item::DiamondArmor: return &Armor;
    case Item::Crystal:
    case Item::Diamond: return &Gem;
    case Item::Coal:
    case Item::IronOre:
    case Item::Powder: return &Lump;
    case Item::IronIngot: return &Ingot;
    case Item::RawMeat:
    case Item::CookedMeat:
    case Item::RottenFlesh: return &Meat;
    case Item::Apple:
    case Item::EchoFruit: return &Fruit;
    case Item::Leather: return &Hide;
    case Item::Feather: return &Feather;
    case Item::Bone: return &Bone;
    case Item::Arrow: return &Arrow;
    case Item::String: return &String;
    case Item::Bow: return &Bow;
    case Item::Bread: return &Bread;
    case Item::Stick:
    case Item::FlameRod: return &Rod;
    case Item::WatcherEye: return &Eye;
    case Item::Torch: return &Torch;
    case Item::Bed: return &Bed;
    case Item::LightRod: return &LightRod;
    default: return nullptr;
    }
}

Color ColorOf(char letter, const Color& own)
{
    switch (letter)
    {
    case '#': return own;
    case '+': return Lerp(own, White, 0.35f);
    case '-': return Lerp(own, Black, 0.3f);
    case 'w': return Color::Hex(0xA9744A);
    case 'W': return Color::Hex(0x74492B);
    case 'o': return Color::Hex(0xF3EEE2);
    case 'k': return Color::Hex(0x39404F);
    case 'g': return Color::Hex(0x6FB35A);
    case 'y': return Color::Hex(0xFFC857);
    default: return Clear;
    }
}

}

bool Has(Item item)
{
    return DrawingOf(item) != nullptr;
}

// The item must have a drawing, as the pointer is dereferenced unchecked. The own colour is first
// made opaque, then lifted towards white if its green is below 0.25: by 0.3 at green 0, by 0.12 at
// 0.15, and not at all from 0.25 up. Green alone stands for brightness, so a strong red with
// little green is lifted too. The fixed letters aren't affected.
Picture Draw(Item item, const Color& color)
{
    const Drawing& drawing = *DrawingOf(item);
    const int side = static_cast<int>(drawing.size());
    Picture picture(side, side);
    // On the HUD's dark slots the darkest things would be lost
    const Color own = Lerp(color.WithAlpha(1.0f), White, std::max(0.0f, 0.25f - color.G) * 1.2f);
    // Grids are written from the top, but a picture's row 0 is at the bottom, so grid row 0 goes
    // to picture row 11.
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            picture.At(x, side - 1 - y) = ColorOf(drawing[static_cast<size_t>(y)][static_cast<size_t>(x)], own);
    return picture;
}

}
