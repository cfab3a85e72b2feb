/*
 * Dresses blocky figures in layers: each function takes a kit, paints head, body, arms and legs,
 * then adds boxes for what stands out, such as hats and skirts. Later paint covers earlier paint,
 * so a base Fill comes first and the order of calls decides what shows. PaintedBox and PaintedLamp
 * hand back the new box's faces for further painting; Box and Lamp take a single colour. Texel
 * rows count down from a face's top, while box positions are in units with y up, +z forward and -x
 * to the figure's left. Nothing is kept between calls except in the kit.
 */
#include "platform/avatar/CostumeKit.h"

// Knight, astronaut, ninja, pirate, wizard, explorer, chef, lantern keeper.
namespace Zuvo::Platform
{

// The helmet box encloses the head, so the head gets one flat colour and no face. Steel limbs are
// built from a light fill, darker bands at the joints and a one-texel highlight down the front.
void DressKnight(Kit& k)
{
    constexpr Color SteelLight = Hex(0xC3CAD6), Steel = Hex(0x9AA3B3), SteelDark = Hex(0x5F6878), Shine = Hex(0xEEF2F7);
    constexpr Color Tabard = Hex(0x2F5DA8), Gold = Hex(0xE2B33C), PlumeRed = Hex(0xD8443A), PlumeDark = Hex(0xA8302A);
    constexpr Color Leather = Hex(0x5A3E2A), Slit = Hex(0x15161C);

    k.Head.Fill(SteelDark);
    k.Body.Fill(Steel);
    Mail(k.Body.Left, SteelDark);
    Mail(k.Body.Right, SteelDark);
    // The braced list holds copies of the two faces, so this relies on a SkinFace being a view:
    // painting through a copy has to reach the same skin.
    for (const SkinFace& f : {k.Body.Front, k.Body.Back})
    {
        f.Texels(3, 0, 10, 24, Tabard);
        f.Texels(3, 0, 1, 24, Gold);
        f.Texels(12, 0, 1, 24, Gold);
        f.Texels(3, 23, 10, 1, Gold);
    }
    Star(k.Body.Front, 8, 7, Gold);
    // Bands are measured in units from the top of the limb, at two texels to a unit. 8.5 is
    // therefore row 17, the row where the buckle below starts; move one and the other must follow.
    Band(k.Body, 8.5f, 1, Leather);
    k.Body.Front.Texels(7, 17, 2, 2, Gold);
    k.Body.Top.Fill(SteelLight);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(SteelLight);
        Band(arm, 6.5f, 1, SteelDark);
        Band(arm, 9.5f, 2.5f, Steel);
        // Starts at the same height as the band before it but is only half a unit high, so it
        // leaves a dark one-texel seam along the top edge of the cuff. Swapped, the wide band
        // would hide it.
        Band(arm, 9.5f, 0.5f, SteelDark);
        arm.Front.Texels(2, 1, 1, 11, Shine);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(SteelLight);
        Band(leg, 0, 1.5f, Steel);
        Band(leg, 5.5f, 1, SteelDark);
        Band(leg, 10, 2, Steel);
        Band(leg, 11.5f, 0.5f, SteelDark);
        leg.Front.Texels(2, 3, 1, 8, Shine);
        leg.Bottom.Fill(SteelDark);
    }

    // Centred at 4.3 and 8.6 high, the helmet runs from 0 to 8.6. Boxes are placed by their
    // centre, so a change of height needs half that change in y to keep the lower edge where it
    // is.
    const BoxUv helmet = k.PaintedBox(BHead, {0, 4.3f, 0}, {8.8f, 8.6f, 8.8f}, SteelLight);
    helmet.Front.Texels(2, 8, 14, 2, Slit);
    helmet.Front.Texels(8, 0, 2, 8, Shine);
    for (const int x : {4, 6, 11, 13})    // to breathe through
        for (const int y : {12, 14})
            helmet.Front.Texel(x, y, Slit);
    for (const SkinFace& f : helmet.Around())
        f.Texels(0, 16, 18, 2, Steel);
    helmet.Left.Texels(8, 9, 2, 2, Shine);
    helmet.Right.Texels(8, 9, 2, 2, Shine);
    // The crest spans 8.5 to 11.1 in height and so sinks 0.1 into the helmet top at 8.6, which
    // leaves no gap between them.
    k.Box(BHead, {0, 9.8f, -0.6f}, {1.6f, 2.6f, 8}, PlumeRed);
    k.Box(BHead, {0, 7.8f, -4.9f}, {1.6f, 4.2f, 1.4f}, PlumeDark);
    for (const int arm : {BArmL, BArmR})
        for (const SkinFace& f : k.PaintedBox(arm, Pauldron(arm), PauldronSize, SteelLight).Around())
        {
            f.Texels(0, f.H - 1, f.W, 1, SteelDark);
            f.Texel(f.W / 2, 2, Shine);
        }
    // Hung outside the left arm, so its Left face is the one seen from the side and carries the
    // emblem. The four narrow faces become a gold rim, and the face towards the arm keeps the
    // plain colour.
    const BoxUv shield = k.PaintedBox(BArmL, {-2.4f, -4.6f, 0}, {0.8f, 6.6f, 5.4f}, Tabard);
    Border(shield.Left, Gold);
    Star(shield.Left, shield.Left.W / 2, shield.Left.H / 2 - 1, Gold);
    for (const SkinFace& f : {shield.Front, shield.Back, shield.Top, shield.Bottom})
        f.Fill(Gold);
}

// As with any closed helmet here, the head below is one flat colour. The visor is only paint on
// the helmet's front, while the neck ring, pack and antenna are boxes of their own.
void DressAstronaut(Kit& k)
{
    constexpr Color White = Hex(0xF2F4F7), Grey = Hex(0xCBD3DE), Panel = Hex(0xA9B3C2), Glove = Hex(0x8D97A6), Sole = Hex(0x5F6878);
    constexpr Color VisorDark = Hex(0x1C2747), VisorMid = Hex(0x2A3F72), VisorLight = Hex(0x3A5A9A), Reflection = Hex(0xE4ECFF);
    constexpr Color Gold = Hex(0xE8B04A), Orange = Hex(0xF07F3C), Cyan = Hex(0x3FB6C9), Signal = Hex(0xE0473B);

    k.Head.Fill(Grey);
    k.Body.Fill(White);
    const SkinFace& chest = k.Body.Front;
    chest.Texels(4, 5, 8, 6, Panel);
    chest.Texels(5, 6, 2, 2, Signal);
    chest.Texels(7, 6, 2, 2, Cyan);
    chest.Texels(9, 6, 2, 2, Gold);
    chest.Texels(5, 9, 6, 1, Cyan);
    chest.Texels(11, 1, 3, 3, Orange);
    chest.Texel(12, 2, White);
    Band(k.Body, 9, 1, Panel);
    chest.Texels(7, 18, 2, 2, Gold);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(White);
        Band(arm, 2.5f, 0.5f, Cyan);
        Band(arm, 6.5f, 0.5f, Panel);
        Band(arm, 9.5f, 2.5f, Glove);
        Band(arm, 9.5f, 0.5f, Panel);
        arm.Bottom.Fill(Glove);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(White);
        leg.Front.Texels(2, 10, 4, 3, Grey);
        Band(leg, 9, 3, Glove);
        Band(leg, 9, 0.5f, Panel);
        Band(leg, 11.5f, 0.5f, Sole);
        leg.Bottom.Fill(Sole);
    }

    const BoxUv helmet = k.PaintedBox(BHead, {0, 4.7f, 0}, {10, 9.4f, 10}, White);
    // The gold frame covers columns 2 to 17 and rows 4 to 13. The three visor strips that follow
    // fill columns 3 to 16 and rows 5 to 12 (3 + 3 + 2 rows), which leaves a gold rim one texel
    // wide. The reflections come last, on top of the glass.
    helmet.Front.Texels(2, 4, 16, 10, Gold);
    helmet.Front.Texels(3, 5, 14, 3, VisorDark);
    helmet.Front.Texels(3, 8, 14, 3, VisorMid);
    helmet.Front.Texels(3, 11, 14, 2, VisorLight);
    helmet.Front.Texels(12, 6, 3, 1, Reflection);
    helmet.Front.Texels(14, 7, 2, 1, Reflection);
    helmet.Front.Texel(5, 11, Reflection);
    for (const SkinFace& f : {helmet.Left, helmet.Right})
    {
        f.Texels(7, 7, 6, 6, Panel);
        f.Texels(8, 8, 4, 4, Cyan);
    }
    helmet.Top.Texels(9, 0, 2, helmet.Top.H, Orange);
    helmet.Back.Texels(6, 6, 8, 6, Grey);
    k.Box(BChest, {0, 11.5f, 0}, {9, 1, 5.2f}, Panel);
    // The face is copied out of the temporary box, so it can still be used after this statement.
    // Back is the side that shows, since the pack sits behind the body at negative z.
    const SkinFace pack = k.PaintedBox(BChest, {0, 6.6f, -3.4f}, {7, 8.4f, 2.8f}, White).Back;
    pack.Texels(1, 1, 5, 13, Grey);
    pack.Texels(8, 1, 5, 13, Grey);
    // Crosses both tanks, whose rows end at 13, just below them on row 14; the orange patch then
    // starts on row 15.
    pack.Texels(0, 14, pack.W, 1, Cyan);
    pack.Texels(5, 15, 4, 2, Orange);
    // The mast is 0.5 wide and centred at -5.25, so its inner side lies at -5, exactly on the side
    // of the 10-wide helmet. It ends at 11.0 and the lamp begins at 10.8, so the two overlap
    // slightly.
    k.Box(BHead, {-5.25f, 8.8f, -2.2f}, {0.5f, 4.4f, 0.5f}, Panel);
    k.Lamp(BHead, {-5.25f, 11.3f, -2.2f}, {1, 1, 1}, Signal);
}

// The head is wrapped in cloth first and a strip of skin is then opened in it for the eyes, so the
// usual PaintHead is not called.
void DressNinja(Kit& k)
{
    constexpr Color Navy = Hex(0x3B4470), NavyLight = Hex(0x4C5688), NearBlack = Hex(0x1C2036), Wrap = Hex(0x6E78A6);
    constexpr Color Red = Hex(0xD63C3C), DarkRed = Hex(0x9E2A2A), Black = Hex(0x1A1A22), Gold = Hex(0xD7A24C);

    k.Head.Fill(Navy);
    const SkinFace& face = k.Head.Front;
    // Opens rows 6 to 10, with a dark edge on rows 5 and 11. PaintEyes has to come after this
    // fill, or the skin colour would cover the eyes.
    face.Texels(1, 6, 14, 5, k.L.Skin);
    face.Texels(1, 5, 14, 1, NearBlack);
    face.Texels(1, 11, 14, 1, NearBlack);
    PaintEyes(k, Look::White, k.L.SkinDark, k.L.HairDark);
    face.Texels(3, 13, 10, 1, NavyLight);
    k.Head.Back.Texels(6, 4, 4, 3, NearBlack);
    k.Body.Fill(Navy);
    // The fold of the jacket moves one column for every two rows: i = 0 gives column 3 and i = 14
    // gives column 10, ending above the sash, which starts on row 16.
    for (int i = 0; i < 15; ++i)
        k.Body.Front.Texel(3 + i / 2, i, NavyLight);
    k.Body.Front.Texels(6, 0, 4, 1, NearBlack);
    Band(k.Body, 8, 1.5f, Red);
    k.Body.Front.Texels(11, 19, 2, 4, DarkRed);
    k.Body.Front.Texels(13, 19, 1, 3, Red);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Navy);
        for (const float y : {7.5f, 8.5f, 9.5f})
            Band(arm, y, 0.5f, Wrap);
        Band(arm, 10.5f, 1.5f, NearBlack);
        arm.Bottom.Fill(NearBlack);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Navy);
        for (const float y : {6.5f, 7.5f, 8.5f})
            Band(leg, y, 0.5f, Wrap);
        Band(leg, 10, 2, NearBlack);
        // Splits the toe with a line in the trouser colour. It covers rows 20 to 23, the same rows
        // as the dark band before it, and so must be painted after that band.
        leg.Front.Texels(3, 20, 1, 4, Navy);
        leg.Bottom.Fill(NearBlack);
    }

    k.Box(BHead, {0, 6.6f, 0}, {8.5f, 1.2f, 8.5f}, Red);
    k.Box(BHead, {-0.84f, 5.6f, -5.42f}, {0.9f, 0.8f, 2.8f}, Red, {-35, 12, 0});
    k.Box(BHead, {0.81f, 5.09f, -5.28f}, {0.9f, 0.8f, 3}, DarkRed, {-48, -12, 0});
    // The sword lies across the back, its grip above the right shoulder.
    constexpr Vec3 Lean{0, 0, -35}, Sword{0.3f, 6.2f, -2.4f};
    // The blade's own upward direction after the tilt. Guard and grip are set off along it, so
    // they stay in line with the blade if Lean changes.
    const Vec3 along = Euler(Lean) * Up;
    k.Box(BChest, Sword, {1, 12.4f, 0.8f}, Black, Lean);
    // The blade is 12.4 long and ends 6.2 from its centre. The guard, 0.6 thick at 6.5, fills 6.2
    // to 6.8, and the grip, 3.2 long at 8.4, goes on from 6.8 to 10.0. A new blade length means
    // shifting both offsets.
    k.Box(BChest, Sword + along * 6.5f, {2.6f, 0.6f, 1.2f}, Gold, Lean);
    k.Box(BChest, Sword + along * 8.4f, {0.8f, 3.2f, 0.8f}, DarkRed, Lean);
}

// The ordinary head is painted first because patch and strap go over the face. The coat is part
// skin and part box: the skirt below the hips repeats the body's red and gold so that the two read
// as one garment.
void DressPirate(Kit& k)
{
    constexpr Color CoatRed = Hex(0xB8322F), CoatDark = Hex(0x7E1F1D), Gold = Hex(0xE2B33C), Shirt = Hex(0xF1EBDD);
    constexpr Color ShirtShadow = Hex(0xD8CFBC), Hat = Hex(0x1E1C24), Patch = Hex(0x141318), Belt = Hex(0x2E2420), Trousers = Hex(0x3B3B55);
    constexpr Color Boot = Hex(0x2A211C), BootCuff = Hex(0x4A3A30), Sole = Hex(0x16120F), Perch = Hex(0x5A5258), Beak = Hex(0xE8C34A);
    constexpr Color ParrotGreen = Hex(0x3FAE49), ParrotBelly = Hex(0x7FD07F), ParrotRed = Hex(0xE0473B), ParrotYellow = Hex(0xF2C230);

    PaintHead(k, "short");
    const SkinFace& face = k.Head.Front;
    // A patch of 6 by 4 texels whose two lower corners are turned back to skin to round it off.
    // The single texel at column 15 joins it to the strap on the left side of the head.
    face.Texels(9, 7, 6, 4, Patch);
    face.Texel(9, 10, k.L.Skin);
    face.Texel(14, 10, k.L.Skin);
    face.Texel(15, 7, Patch);
    k.HasPatch = true;
    for (int x = 0; x < 10; ++x)    // its strap runs around the head
        face.Texel(x, 7 - (10 - x) * 4 / 9, Patch);
    k.Head.Right.Texels(0, 3, k.Head.Right.W, 1, Patch);
    k.Head.Back.Texels(0, 3, k.Head.Back.W, 1, Patch);
    for (int x = 0; x < 16; ++x)
        k.Head.Left.Texel(x, 7 - x * 4 / 15, Patch);
    k.Body.Fill(CoatRed);
    const SkinFace& chest = k.Body.Front;
    chest.Texels(5, 0, 6, 24, Shirt);
    for (const int y : {1, 3, 5})
        chest.Texels(6, y, 4, 1, ShirtShadow);
    chest.Texels(4, 0, 1, 24, Gold);
    chest.Texels(11, 0, 1, 24, Gold);
    for (const int y : {6, 10, 14})
    {
        chest.Texel(2, y, Gold);
        chest.Texel(13, y, Gold);
    }
    Band(k.Body, 8.5f, 1, Belt);
    chest.Texels(6, 16, 4, 4, Gold);
    chest.Texels(7, 17, 2, 2, Belt);
    k.Body.Back.Texels(7, 12, 2, 12, CoatDark);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(k.L.Skin);
        // The arm is skin first, so what the sleeve leaves free, below 10.5, is the hand. Bands do
        // not reach the end of the arm, which is why Top gets the coat colour separately.
        Band(arm, 0, 8, CoatRed);
        Band(arm, 8, 1.5f, CoatDark);
        Band(arm, 8, 0.5f, Gold);
        Band(arm, 9.5f, 1, Shirt);
        arm.Top.Fill(CoatRed);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Trousers);
        Band(leg, 6, 6, Boot);
        Band(leg, 6, 1, BootCuff);
        Band(leg, 11.5f, 0.5f, Sole);
        leg.Bottom.Fill(Sole);
    }

    k.Box(BHead, {0, 8.4f, 0}, {8.4f, 0.8f, 8.4f}, Hat);
    const BoxUv crown = k.PaintedBox(BHead, {0, 9.9f, 0.2f}, {11.6f, 2.8f, 4.4f}, Hat);
    for (const SkinFace& f : crown.Around())
        f.Texels(0, 0, f.W, 1, Gold);
    // The skull is drawn around the middle column: three texels, then five with two eye holes at m
    // - 1 and m + 1, then three, then two teeth with a gap between. The holes must follow the
    // five-texel row they cut into.
    const int m = crown.Front.W / 2;    // of the skull
    crown.Front.Texels(m - 1, 1, 3, 1, Shirt);
    crown.Front.Texels(m - 2, 2, 5, 1, Shirt);
    crown.Front.Texel(m - 1, 2, Hat);
    crown.Front.Texel(m + 1, 2, Hat);
    crown.Front.Texels(m - 1, 3, 3, 1, Shirt);
    crown.Front.Texel(m - 1, 4, Shirt);
    crown.Front.Texel(m + 1, 4, Shirt);
    k.Box(BHead, {0, 11.8f, 0.2f}, {6.4f, 1.2f, 4}, Hat);

    // A parrot on the left shoulder
    const BoxUv parrot = k.PaintedBox(BChest, {-5.9f, 13.8f, -0.4f}, {2, 2.8f, 2.2f}, ParrotGreen);
    for (const SkinFace& f : {parrot.Left, parrot.Right})
    {
        f.Texels(1, 1, f.W - 2, f.H - 2, ParrotRed);
        f.Texels(1, f.H - 2, f.W - 2, 1, ParrotYellow);
    }
    parrot.Front.Texels(1, 1, parrot.Front.W - 2, parrot.Front.H - 2, ParrotBelly);
    const BoxUv head = k.PaintedBox(BChest, {-5.9f, 15.9f, 0.1f}, {1.8f, 1.8f, 1.8f}, ParrotGreen);
    head.Left.Texels(0, 1, 2, 2, Shirt);
    head.Left.Texel(1, 1, Look::Eye);
    head.Left.Texels(0, 3, 2, 1, ParrotYellow);
    // The two sides of the head run in opposite directions: the front is column 0 on Left but the
    // last column on Right. Counting from W - 2 puts the second eye near the beak as well.
    const int back = head.Right.W - 2;
    head.Right.Texels(back, 1, 2, 2, Shirt);
    head.Right.Texel(back, 1, Look::Eye);
    head.Right.Texels(back, 3, 2, 1, ParrotYellow);
    k.Box(BChest, {-5.9f, 15.6f, 1.3f}, {0.8f, 1, 0.9f}, Beak);
    k.Box(BChest, {-5.9f, 12.2f, -0.2f}, {1.2f, 0.4f, 0.8f}, Perch);
    k.Box(BChest, {-5.9f, 11.25f, -2.3f}, {1.2f, 2.8f, 0.7f}, ParrotRed, {35, 0, 0});

    const BoxUv skirt = k.PaintedBox(BHips, {0, -2.4f, -0.2f}, {9, 4.8f, 5}, CoatRed);
    for (const SkinFace& f : skirt.Around())
        f.Texels(0, f.H - 1, f.W, 1, Gold);
    // Opens the coat in front. The trouser colour runs the full height and so also cuts the gold
    // hem painted just before, and the columns on either side become the coat's gold edges.
    skirt.Front.Texels(7, 0, 4, skirt.Front.H, Trousers);
    skirt.Front.Texels(6, 0, 1, skirt.Front.H, Gold);
    skirt.Front.Texels(11, 0, 1, skirt.Front.H, Gold);
}

// The pointed hat is a pile of ever smaller boxes, each moved a little further back and to the
// right so that the tip droops. The staff is attached to the left forearm.
void DressWizard(Kit& k)
{
    constexpr Color Robe = Hex(0x3249A8), RobeShadow = Hex(0x22337A), Cuff = Hex(0x4C66C8), Gold = Hex(0xF4C84A), Yellow = Hex(0xFFE27A);
    constexpr Color Moon = Hex(0xF3EBC8), Belt = Hex(0xC9A55A), Boot = Hex(0x3A2B4F), Staff = Hex(0x6B4A2E), Orb = Hex(0x8FF0FF);

    PaintHead(k, "short");
    k.Body.Fill(Robe);
    const SkinFace &chest = k.Body.Front, &back = k.Body.Back;
    chest.Texels(7, 0, 2, 24, Gold);
    chest.Texels(0, 0, 16, 1, RobeShadow);
    Star(chest, 3, 5, Yellow);
    chest.Texel(4, 14, Yellow);
    chest.Texel(12, 19, Yellow);
    // Three strokes form a crescent: a column three high, with a short bar above and below that
    // both point the same way.
    chest.Texels(11, 3, 2, 1, Moon);
    chest.Texels(10, 4, 1, 3, Moon);
    chest.Texels(11, 7, 2, 1, Moon);
    Band(k.Body, 8, 0.5f, Belt);
    chest.Texels(9, 16, 2, 3, Belt);
    Star(back, 5, 6, Yellow);
    Star(back, 11, 15, Yellow);
    back.Texel(9, 3, Yellow);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(k.L.Skin);
        Band(arm, 0, 10.5f, Robe);
        Band(arm, 8.5f, 2, Cuff);
        Band(arm, 8.5f, 0.5f, Gold);
        arm.Back.Texel(3, 6, Yellow);
        arm.Top.Fill(Robe);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(RobeShadow);
        Band(leg, 10, 2, Boot);
        leg.Bottom.Fill(Boot);
    }

    const BoxUv brim = k.PaintedBox(BHead, {0, 8.3f, 0}, {12.6f, 0.8f, 12.6f}, Robe);
    for (const SkinFace& f : brim.Around())
        f.Fill(Gold);
    Border(brim.Top, Gold);
    for (const Int2& star : {Int2(4, 5), Int2(20, 8), Int2(6, 20), Int2(21, 19)})
        brim.Top.Texel(star.x, star.y, Yellow);
    // Centred at 10 and 2.6 high, it begins at 8.7, where the brim ends (8.3 + 0.4). The next two
    // tiers overlap the one below by 0.1, so a changed height has to be passed on up the stack.
    const BoxUv crown = k.PaintedBox(BHead, {0, 10, 0}, {7.2f, 2.6f, 7.2f}, Robe);
    for (const SkinFace& f : crown.Around())
        f.Texels(0, f.H - 2, f.W, 2, Gold);
    Star(crown.Front, crown.Front.W / 2, 2, Yellow);
    const BoxUv middle = k.PaintedBox(BHead, {0.3f, 12.3f, -0.4f}, {5.2f, 2.2f, 5.2f}, Robe);
    middle.Front.Texel(3, 1, Yellow);
    middle.Left.Texel(6, 2, Yellow);
    middle.Back.Texel(7, 3, Yellow);
    k.Box(BHead, {0.8f, 14.3f, -1.3f}, {3.4f, 2, 3.4f}, Robe, {-16, 0, -10});
    k.Lamp(BHead, {1.1f, 15.8f, -1.75f}, {1.3f, 1.3f, 1.3f}, Yellow, {0, 0, 45});
    const BoxUv skirt = k.PaintedBox(BHips, {0, -3, 0}, {9.4f, 6, 5.6f}, Robe);
    for (const SkinFace& f : skirt.Around())
        f.Texels(0, f.H - 2, f.W, 2, Gold);
    skirt.Front.Texels(skirt.Front.W / 2, 0, 1, skirt.Front.H, Gold);
    skirt.Front.Texel(4, 4, Yellow);
    skirt.Front.Texel(14, 3, Yellow);
    skirt.Back.Texel(6, 5, Yellow);
    skirt.Back.Texel(13, 2, Yellow);
    // The staff reaches 8 either way from -2.5, so its top is at 5.5. The gold collar fills 5.5 to
    // 6.3, and the tilted orb sits above that.
    k.Box(BForearmL, {-2.6f, -2.5f, 0.6f}, {0.8f, 16, 0.8f}, Staff);
    k.Box(BForearmL, {-2.6f, 5.9f, 0.6f}, {1.6f, 0.8f, 1.6f}, Gold);
    k.Lamp(BForearmL, {-2.6f, 7.3f, 0.6f}, {1.7f, 1.7f, 1.7f}, Orb, {35, 45, 0});
}

// Clothes are painted over skin, so bare forearms and knees are simply what the bands leave
// uncovered. What hangs from the straps, binoculars and satchel, is added as boxes at the end.
void DressExplorer(Kit& k)
{
    constexpr Color Khaki = Hex(0xC9B27A), DarkKhaki = Hex(0x9C8550), LightKhaki = Hex(0xDECB97), Olive = Hex(0x6E7B4A);
    constexpr Color DarkOlive = Hex(0x525C36), Sock = Hex(0xEFE6D2), Boot = Hex(0x5A3E2A), Sole = Hex(0x3E2A1C);
    constexpr Color Leather = Hex(0x7A5230), DarkLeather = Hex(0x5E3E22), Helmet = Hex(0xE6D7A8), Brass = Hex(0xD7A24C), Black = Hex(0x23232A);

    PaintHead(k, "short");
    k.Body.Fill(Khaki);
    const SkinFace& chest = k.Body.Front;
    for (const int x : {2, 10})
    {
        chest.Texels(x, 4, 4, 4, DarkKhaki);
        chest.Texels(x, 4, 4, 1, LightKhaki);
        chest.Texel(x + 1, 5, LightKhaki);
    }
    chest.Texels(7, 1, 1, 18, DarkKhaki);
    chest.Texels(4, 0, 8, 1, LightKhaki);
    // The open neck comes after placket and collar because it cuts into both.
    chest.Texels(7, 0, 2, 2, k.L.Skin);
    chest.Texels(5, 0, 1, 9, Black);    // the binoculars hang on these
    chest.Texels(10, 0, 1, 9, Black);
    for (int i = 0; i < 22; ++i)        // a strap from the shoulder to the satchel
    {
        // Over 22 rows the strap moves 13 columns: i = 0 gives column 1 and i = 21 gives column
        // 14, so two texels just fit the 16-wide chest. The back uses 13 minus the same step, its
        // mirror image, so both ends meet at the left hip. The belt is painted later and runs over
        // the strap.
        chest.Texels(1 + 13 * i / 21, i, 2, 1, Leather);
        k.Body.Back.Texels(13 - 13 * i / 21, i, 2, 1, Leather);
    }
    Band(k.Body, 9.5f, 1, Leather);
    chest.Texels(7, 19, 2, 2, Brass);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(k.L.Skin);
        Band(arm, 0, 5, Khaki);
        Band(arm, 4.5f, 1, LightKhaki);
        arm.Top.Fill(Khaki);
    }
    // Outside the loop because only the left arm has it, and after the loop because the arm's Fill
    // would wipe it out. 9.5 units is row 19, where the brass face sits.
    Band(k.ArmL, 9.5f, 0.5f, Leather);    // a watch
    k.ArmL.Left.Texels(3, 19, 2, 1, Brass);
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(k.L.Skin);
        Band(leg, 0, 4.5f, Olive);
        Band(leg, 4, 0.5f, DarkOlive);
        Band(leg, 7.5f, 2, Sock);
        Band(leg, 7.5f, 0.5f, DarkOlive);
        Band(leg, 9.5f, 2.5f, Boot);
        leg.Front.Texels(3, 20, 2, 1, Sock);
        leg.Front.Texels(3, 22, 2, 1, Sock);
        Band(leg, 11.5f, 0.5f, Sole);
        leg.Bottom.Fill(Sole);
        leg.Top.Fill(Olive);
    }

    k.Box(BHead, {0, 7.25f, 0.3f}, {10.8f, 0.6f, 11.4f}, Helmet);
    for (const SkinFace& f : k.PaintedBox(BHead, {0, 8.85f, 0}, {8.8f, 2.6f, 8.8f}, Helmet).Around())
        f.Texels(0, f.H - 2, f.W, 2, Leather);
    k.Box(BHead, {0, 10.5f, 0}, {5.8f, 0.8f, 5.8f}, Helmet);
    for (const float x : {-1.0f, 1.0f})
        for (const SkinFace& f : k.PaintedBox(BChest, {x, 6.8f, 2.75f}, {1.4f, 2.2f, 1.5f}, Black).Around())
            f.Texels(0, 2, f.W, 1, Brass);
    const BoxUv satchel = k.PaintedBox(BHips, {-5, -1.4f, 0.3f}, {1.8f, 3.8f, 4.2f}, Leather);
    satchel.Left.Texels(0, 0, 9, 4, DarkLeather);
    satchel.Left.Texels(3, 3, 3, 2, Brass);
}

// The apron is painted over jacket and trousers: a string around the waist, a bow at the back and
// a white panel on the front of the legs.
void DressChef(Kit& k)
{
    constexpr Color White = Hex(0xFAFAF5), LightGrey = Hex(0xDCDCD4), Grey = Hex(0xC4C4BC), Button = Hex(0x2A2A30), Red = Hex(0xD8443C);
    constexpr Color CheckDark = Hex(0x2A2A2E), CheckLight = Hex(0xE8E8E2), Wood = Hex(0xB8834A), Shoe = Hex(0x2A2A30);

    PaintHead(k, "short");
    k.Body.Fill(White);
    const SkinFace &chest = k.Body.Front, &back = k.Body.Back;
    for (const int y : {5, 9, 13, 17})
    {
        chest.Texel(3, y, Button);
        chest.Texel(12, y, Button);
    }
    chest.Texels(10, 2, 1, 20, LightGrey);
    chest.Texels(4, 0, 8, 1, LightGrey);
    chest.Texels(4, 2, 1, 2, Red);
    Band(k.Body, 10.5f, 0.5f, LightGrey);
    // The string went around on row 21, so the bow is painted after it, with its knot on that row
    // between the two loops.
    back.Texels(5, 20, 2, 3, Grey);    // the apron's bow
    back.Texels(9, 20, 2, 3, Grey);
    back.Texels(7, 21, 2, 1, Grey);
    back.Texel(7, 22, Grey);
    back.Texel(8, 23, Grey);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(k.L.Skin);
        Band(arm, 0, 10.5f, White);
        Band(arm, 9.5f, 1, LightGrey);
        arm.Top.Fill(White);
    }
    for (const BoxUv& leg : k.Legs())
    {
        for (const SkinFace& f : leg.Around())
            for (int y = 0; y < 20; y += 2)
                for (int x = 0; x < f.W; x += 2)
                    f.Texels(x, y, 2, 2, (x + y) % 4 == 0 ? CheckDark : CheckLight);
        leg.Front.Texels(0, 0, leg.Front.W, 13, White);    // the apron
        leg.Front.Texels(0, 12, leg.Front.W, 1, LightGrey);
        Band(leg, 10, 2, Shoe);
        leg.Bottom.Fill(Shoe);
        leg.Top.Fill(White);
    }

    for (const SkinFace& f : k.PaintedBox(BHead, {0, 8.6f, 0}, {8.6f, 2, 8.6f}, White).Around())
        for (int x = 1; x < f.W; x += 3)
            f.Texels(x, 0, 1, f.H, LightGrey);
    for (const SkinFace& f : k.PaintedBox(BHead, {0, 11.7f, 0}, {10.2f, 4.2f, 10.2f}, White).Around())
    {
        for (int x = 2; x < f.W; x += 5)
            f.Texels(x, 1, 1, f.H - 3, LightGrey);
        f.Texels(0, f.H - 1, f.W, 1, LightGrey);
    }
    k.Box(BChest, {0, 11.8f, 0}, {8.8f, 1.2f, 4.8f}, Red);
    k.Box(BChest, {-1.4f, 10.5f, 2.4f}, {2, 1.8f, 0.6f}, Red, {0, 0, -20});
    k.Box(BForearmL, {-2.5f, -2.4f, 0.8f}, {0.6f, 6, 0.6f}, Wood);
    k.Box(BForearmL, {-2.5f, 1.4f, 0.8f}, {1.4f, 1.8f, 0.8f}, Wood);
}

// Glowing trim lies on thin boxes of its own around hat, coat hem and forearms, each a little
// larger than what it wraps, and the lantern hangs from the left forearm.
void DressLanternKeeper(Kit& k)
{
    constexpr Color Navy = Hex(0x26304A), DarkNavy = Hex(0x1A2034), LightNavy = Hex(0x34405E), Leather = Hex(0x2E2622);
    constexpr Color Glow = Hex(0xFFC46B), Hat = Hex(0x1E1A26), Black = Hex(0x141119), Scarf = Hex(0x3E6E70);
    constexpr Color LightScarf = Hex(0x5A8E8F), Brass = Hex(0xC99A45), DarkBrass = Hex(0x8A6A2E), Lantern = Hex(0xFFE9A8);
    constexpr Color Flame = Hex(0xFFF6D6), Trousers = Hex(0x3A3530), Boot = Hex(0x2A2420);

    PaintHead(k, "short");
    k.Body.Fill(Navy);
    const SkinFace& chest = k.Body.Front;
    for (int i = 0; i < 10; ++i)    // lapels
    {
        // Both lapels move inwards one column every three rows. The left one goes from column 3 to
        // 6 and the right one from 11 to 8, so at i = 9 they fill columns 6 to 9 and meet in the
        // middle.
        chest.Texels(3 + i / 3, i, 2, 1, LightNavy);
        chest.Texels(11 - i / 3, i, 2, 1, LightNavy);
    }
    for (const int y : {12, 15, 18})
        chest.Texel(9, y, Brass);
    Band(k.Body, 9.5f, 1, Leather);
    chest.Texels(7, 19, 2, 2, Brass);
    k.Body.Back.Texels(7, 12, 2, 12, DarkNavy);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(k.L.Skin);
        Band(arm, 0, 10.5f, Navy);
        arm.Top.Fill(Navy);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Trousers);
        Band(leg, 7, 5, Boot);
        Band(leg, 7, 0.5f, Leather);
        Band(leg, 11.5f, 0.5f, Black);
        leg.Bottom.Fill(Black);
    }

    // Bands of glowing dashes on leather make the keeper easy to find at night.
    const auto dashed = [&](const BoxUv& b)
    {
        for (const SkinFace& f : b.Around())
            Dashes(f, Glow);
    };
    k.Box(BHead, {0, 8.2f, 0}, {11.6f, 0.6f, 11.6f}, Hat);
    k.PaintedBox(BHead, {0, 9.9f, 0}, {7.2f, 2.8f, 7.2f}, Hat).Top.Texels(2, 7, 11, 1, Black);
    dashed(k.PaintedLamp(BHead, {0, 8.95f, 0}, {7.5f, 0.6f, 7.5f}, Leather));
    for (const SkinFace& f : k.PaintedBox(BChest, {0, 11.7f, 0}, {9, 1.6f, 5}, Scarf).Around())
        f.Texels(0, 1, f.W, 1, LightScarf);
    DashesDown(k.PaintedLamp(BChest, {0.6f, 5.4f, 2.1f}, {0.5f, 10.2f, 0.2f}, Leather).Front, Glow);
    const SkinFace skirt = k.PaintedBox(BHips, {0, -3.3f, 0}, {9.2f, 6.6f, 5.4f}, Navy).Front;
    skirt.Texels(skirt.W / 2, 0, 1, skirt.H, DarkNavy);
    skirt.Texels(2, 3, 4, 1, DarkNavy);
    skirt.Texels(skirt.W - 6, 3, 4, 1, DarkNavy);
    // Level with the hem: the skirt ends at -6.6 and this strip covers -6.6 to -6.0. Being 0.3
    // wider and deeper, it stands out 0.15 on each side; at equal size the surfaces would coincide
    // and flicker.
    dashed(k.PaintedLamp(BHips, {0, -6.3f, 0}, {9.5f, 0.6f, 5.7f}, Leather));
    for (const int arm : {BForearmL, BForearmR})
        dashed(k.PaintedLamp(arm, {0, -2.8f, 0}, {4.4f, 0.8f, 4.4f}, Leather));
    // The lantern is a stack along z = 1.6: hook down to -6.2, cap to -6.8, glass to -9.8 and base
    // to -10.4. Each part starts where the last one ends, so a new length shifts those below it.
    k.Box(BForearmL, {0, -5.6f, 1.6f}, {0.4f, 1.2f, 0.4f}, Brass);
    k.Box(BForearmL, {0, -6.5f, 1.6f}, {2, 0.6f, 2}, DarkBrass);
    for (const SkinFace& f : k.PaintedLamp(BForearmL, {0, -8.3f, 1.6f}, {1.7f, 3, 1.7f}, Lantern).Around())
    {
        f.Texels(0, 0, 1, f.H, DarkBrass);
        f.Texels(f.W - 1, 0, 1, f.H, DarkBrass);
        // The flame fills only the columns between the two corner posts, on rows 2 to 4, so the
        // paler glass shows above and below it.
        f.Texels(1, 2, f.W - 2, 3, Flame);
    }
    k.Box(BForearmL, {0, -10.1f, 1.6f}, {2, 0.6f, 2}, DarkBrass);
}

}
