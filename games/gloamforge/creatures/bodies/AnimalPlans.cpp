/*
 * Plans the animals as bones and boxes, in pixels, and returns the rigs unfinished: none of these
 * functions calls Finish, so that is left to the caller. Quadruped lays down six bones in a fixed
 * order, the animal's own function adds its boxes, and AddEyes and AddLegs then find their bones
 * by number. The chicken lays its own bones, but keeps body and head in the same places so that
 * AddEyes fits it as well.
 */
#include "games/gloamforge/creatures/bodies/AnimalPlans.h"

#include "games/gloamforge/creatures/skins/AnimalSkin.h"

namespace Zuvo::Games::Gloamforge::AnimalPlans
{

using namespace AnimalSkin;

namespace
{

// These follow the order of AddBone in Quadruped. The chicken's bones 2 to 5 are two legs and two
// wings, so AddLegs must not be used on it.
constexpr int Body = 0, Head = 1, FirstLeg = 2, Legs = 4;
constexpr float Margin = 0.4f;    // metres around the boxes, for every pose

/// The front right leg says where all of them stand.
Rig Quadruped(std::string name, float scale, const Vec3& body, const Vec3& head, const Vec3& leg)
{
    Rig rig(std::move(name), Grid, scale, Margin);
    rig.AddBone("Body", -1, body);
    rig.AddBone("Head", Body, head);
    // Signs mirror the one given leg: the pig's {2.75, 6, 4.75} puts the back left one at {−2.75,
    // 6, −4.75}. The legs therefore stand evenly around z = 0.
    rig.AddBone("LegFrontLeft", Body, leg * Vec3(-1, 1, 1));
    rig.AddBone("LegFrontRight", Body, leg);
    rig.AddBone("LegBackLeft", Body, leg * Vec3(-1, 1, -1));
    rig.AddBone("LegBackRight", Body, leg * Vec3(1, 1, -1));
    return rig;
}

/// Both eyes, from the one on the right. The picture's left half is white, its right half black: they look at each other.
void AddEyes(Rig& rig, const Vec3& right, float width, float height, bool blackOnly)
{
    // Starting at 0.5 leaves out the white half. The left eye gets the same range the other way
    // round, 1 to 0.5, which mirrors it.
    const float from = blackOnly ? 0.5f : 0.0f;
    for (const float side : {1.0f, -1.0f})
    {
        // Eyes are 0.3 deep, so their centre belongs about 0.1 before the head's front. The pig's
        // head ends at 14.25 and its eyes span 14.2 to 14.5; further back they would sink into the
        // head.
        Rig::Box& eye = rig.Add(Head, right * Vec3(side, 1, 1), {width, height, 0.3}, Eye, Eye);
        eye.FrontFrom = side > 0.0f ? from : 1.0f;
        eye.FrontTo = side > 0.0f ? 1.0f : from;
        eye.Coat = Coat::Glow;
    }
}

void AddLegs(Rig& rig, float width, int tile, float foot, int footTile)
{
    for (int leg = FirstLeg; leg < FirstLeg + Legs; ++leg)
    {
        // The hip is taken from the bone, so the bones must be there first and foot must be less
        // than the hip's height. For the pig, 6 and 1.5 give a leg from 1.5 to 6 and a foot from 0
        // to 1.5. The four-legged plans set the hip at the underside of the body, which leaves no
        // gap.
        const Vec3 hip = rig.Bones[leg].Rest;
        rig.Add(leg, {hip.x, (hip.y + foot) / 2, hip.z}, {width, hip.y - foot, width}, tile);
        rig.Add(leg, {hip.x, foot / 2, hip.z}, {width + 0.1, foot, width + 0.1}, footTile);
    }
}

}

Rig Pig()
{
    Rig rig = Quadruped("Pig", 0.95f, {0, 10, 0}, {0, 11, 7.5}, {2.75, 6, 4.75});
    rig.Add(Body, {0, 10, 0}, {10, 8, 15}, PigSkin);
    rig.Add(Body, {0, 12, -7.9}, {1, 1, 1.5}, PigDark);
    rig.Add(Head, {0, 11, 10.75}, {8, 8, 7}, PigSkin);
    // The snout's picture goes on the front face and PigDark on the rest. Its back is 0.1 inside
    // the head.
    rig.Add(Head, {0, 9.5, 14.9}, {4, 3, 1.5}, PigDark, PigSnout);
    rig.Add(Head, {-3, 15.2, 12.5}, {2.5, 1, 2.5}, PigDark);
    rig.Add(Head, {3, 15.2, 12.5}, {2.5, 1, 2.5}, PigDark);
    AddEyes(rig, {2.25, 12.5, 14.35}, 2.0f, 1.0f, false);
    AddLegs(rig, 3.5f, PigSkin, 1.5f, PigDark);
    return rig;
}

Rig Cow()
{
    Rig rig = Quadruped("Cow", 0.92f, {0, 17, 0}, {0, 19, 9}, {3.75, 12, 6.5});
    rig.Add(Body, {0, 17, 0}, {12, 10, 18}, CowHide);
    rig.Add(Body, {0, 11.4, -4}, {4, 1.5, 4}, Pink);
    rig.Add(Body, {0, 17, -9.4}, {1, 8, 1}, CowHide);
    rig.Add(Body, {0, 12.6, -9.4}, {1.6, 2, 1.6}, Hoof);
    rig.Add(Head, {0, 19.5, 11.75}, {8, 8, 6}, CowHide, CowFace);
    rig.Add(Head, {0, 16.75, 15.4}, {6, 3.5, 1.5}, Pink, CowMuzzle);
    // Each horn is a stub and a thinner tip set half a pixel further out. The tip starts at 22.65,
    // inside the stub that ends at 23, so the two look joined.
    rig.Add(Head, {-4.6, 22.25, 12}, {1.5, 1.5, 1.5}, Horn);
    rig.Add(Head, {4.6, 22.25, 12}, {1.5, 1.5, 1.5}, Horn);
    rig.Add(Head, {-5.1, 23.75, 12}, {1.2, 2.2, 1.2}, Horn);
    rig.Add(Head, {5.1, 23.75, 12}, {1.2, 2.2, 1.2}, Horn);
    rig.Add(Head, {-4.9, 20.5, 10.25}, {2, 1.5, 1}, CowHide);
    rig.Add(Head, {4.9, 20.5, 10.25}, {2, 1.5, 1}, CowHide);
    AddEyes(rig, {2.5, 20.75, 14.85}, 2.0f, 1.0f, false);
    AddLegs(rig, 4.0f, CowHide, 2.0f, Hoof);
    return rig;
}

Rig Sheep()
{
    Rig rig = Quadruped("Sheep", 0.97f, {0, 15.5, 0}, {0, 17, 7.5}, {3, 11, 5.5});
    rig.Add(Body, {0, 15.5, 0}, {11, 9, 16}, Fleece);
    rig.Add(Body, {0, 16, -8.4}, {2.5, 3, 1.5}, Fleece);
    rig.Add(Head, {0, 17.5, 10.5}, {6, 6.5, 7}, SheepFace, SheepFace);
    // The cap of wool ends at z = 12.25, well behind the face at 14, and so leaves the eyes free.
    rig.Add(Head, {0, 20.25, 9.75}, {7, 2.5, 5}, Fleece);
    rig.Add(Head, {-3.9, 18.75, 9.5}, {2.5, 1, 1.5}, SheepFace);
    rig.Add(Head, {3.9, 18.75, 9.5}, {2.5, 1, 1.5}, SheepFace);
    AddEyes(rig, {1.75, 18.25, 14.1}, 1.5f, 1.0f, false);
    // Here the upper part is the wider one, which AddLegs can't do. Bare leg and fleece meet at 7,
    // and the fleece ends at the hip's 11; these heights are written out, so they must be changed
    // along with the hip.
    for (int leg = FirstLeg; leg < FirstLeg + Legs; ++leg)
    {
        const Vec3 hip = rig.Bones[leg].Rest;
        rig.Add(leg, {hip.x, 3.5, hip.z}, {3, 7, 3}, SheepFace);
        rig.Add(leg, {hip.x, 9, hip.z}, {4, 4, 4}, Fleece);
    }
    return rig;
}

Rig Chicken()
{
    Rig rig("Chicken", Grid, 0.72f, Margin);
    rig.AddBone("Body", -1, {0, 7.5, 0});
    rig.AddBone("Head", Body, {0, 9.5, 3});
    // Braced lists are evaluated from left to right, so the left bone is added first and has index
    // 0 in both arrays, as in Rig::Sides.
    const int legs[] = {rig.AddBone("LegLeft", Body, {-1.5, 4.5, 0.5}), rig.AddBone("LegRight", Body, {1.5, 4.5, 0.5})};
    const int wings[] = {rig.AddBone("WingLeft", Body, {-3.25, 10, 0}), rig.AddBone("WingRight", Body, {3.25, 10, 0})};
    rig.Add(Body, {0, 7.5, 0}, {6, 6, 8}, Feather);
    rig.Add(Body, {0, 10, -4.4}, {4, 3, 1.5}, Feather);
    rig.Add(Head, {0, 12, 4.25}, {4, 6, 3}, Feather);
    rig.Add(Head, {0, 12.5, 6.35}, {4, 2, 1.5}, Beak, Beak);
    rig.Add(Head, {0, 10.6, 6.1}, {2, 2, 1}, Comb);
    rig.Add(Head, {0, 15.6, 4.25}, {1.5, 1.5, 3}, Comb);
    AddEyes(rig, {1.25, 14.1, 5.85}, 1.0f, 1.0f, true);
    for (const int leg : legs)
    {
        const Vec3 hip = rig.Bones[leg].Rest;
        rig.Add(leg, {hip.x, 2.55, hip.z}, {1, 3.9, 1}, ChickenLeg);
        // Set forward by 0.6, the foot reaches 2.2 before the hip and 1 behind it.
        rig.Add(leg, {hip.x, 0.3, hip.z + 0.6}, {3, 0.6, 3.2}, ChickenLeg);
    }
    for (const auto& [side, s] : Rig::Sides)
        rig.Add(wings[side], {3.45 * s, 7.75, -0.25}, {1, 4.5, 6}, Feather);
    return rig;
}

Rig EmberBoar()
{
    Rig rig = Quadruped("EmberBoar", 1.0f, {0, 11.5, 0}, {0, 12, 8.5}, {3.4, 6.5, 5.6});
    rig.Add(Body, {0, 11.5, 0}, {12, 10, 18}, BoarHide);
    rig.Add(Body, {0, 15.5, 4.5}, {10, 3, 7}, BoarHide);
    // Both strips of mane are sunk a little: this one starts at 16.8 in a hump that ends at 17,
    // the next at 16.4 in a back that ends at 16.5.
    rig.Add(Body, {0, 17.6, 4}, {2.6, 1.6, 8}, BoarMane);
    rig.Add(Body, {0, 16.9, -3}, {2, 1, 9}, BoarMane);
    rig.Add(Body, {0, 13.6, -9.4}, {1, 3.5, 1}, BoarMane);
    rig.Add(Head, {0, 11.5, 12}, {9, 8, 7}, BoarHide, BoarFace);
    rig.Add(Head, {0, 9.6, 16.6}, {5, 4, 2.4}, BoarHide, BoarSnout);
    rig.Add(Head, {-3.1, 8.6, 16.4}, {1, 1, 2}, Tusk);
    rig.Add(Head, {3.1, 8.6, 16.4}, {1, 1, 2}, Tusk);
    // The tusk turns upwards here: this piece starts at 8.9, within the one before, which ends at
    // 9.1.
    rig.Add(Head, {-3.1, 10, 17.1}, {0.8, 2.2, 0.8}, Tusk);
    rig.Add(Head, {3.1, 10, 17.1}, {0.8, 2.2, 0.8}, Tusk);
    rig.Add(Head, {-3.6, 16, 10.5}, {2, 2, 1.2}, BoarMane);
    rig.Add(Head, {3.6, 16, 10.5}, {2, 2, 1.2}, BoarMane);
    AddEyes(rig, {2.6, 13.2, 15.65}, 1.4f, 1.0f, true);
    AddLegs(rig, 3.6f, BoarHide, 1.6f, Hoof);
    return rig;
}

}
