#pragma once

#include <boost/describe/enum.hpp>

#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/rules/MobState.h"
#include "games/gloamforge/logic/stage/CraftPlayer.h"
#include "games/gloamforge/logic/stage/items/CraftHints.h"
#include "games/gloamforge/logic/stage/shared/ActionResult.h"
#include "games/gloamforge/logic/stage/sky/CraftClock.h"

// The names by which texts are found and logs speak: `TextKey("gloamforge.item.", Item::IronOre)` is "gloamforge.item.ironore".
namespace Zuvo::Games::Gloamforge::Logic
{

BOOST_DESCRIBE_ENUM(Item, None, Dirt, Stone, Log, Planks, Coal, Crystal, Torch, StonePickaxe, Stick, WoodPickaxe, IronPickaxe, DiamondPickaxe,
                    WoodSword, StoneSword, IronSword, DiamondSword, IronOre, IronIngot, Diamond, CraftingTable, Furnace, RawMeat, CookedMeat,
                    Apple, RottenFlesh, Wool, Leather, Feather, Bed, LeatherArmor, IronArmor, DiamondArmor, Powder, Bone, Arrow, String, Bow,
                    Pumpkin, CarvedPumpkin, JackOLantern, Tnt, Bread, SoulSand, GlowCluster, Obsidian, FlameRod, PurpleBrick, LightRod, EchoFruit,
                    WatcherEye)
BOOST_DESCRIBE_ENUM(ToolTier, Hand, Wood, Stone, Iron, Diamond)
BOOST_DESCRIBE_ENUM(MobKind, Zombie, SilentHead, Pig, Cow, Sheep, Chicken, Hisser, BoneArcher, Weaver, Watcher, NightFlyer, Listener, Wailer,
                    FlameSpirit, BlackBone, EmberBoar, Shell, ElderSilent)
BOOST_DESCRIBE_ENUM(MobState, Wander, Chase, Attack, Stunned, Crumble, Lurk, Watched, Take, Panic, Stare, Fuse, Aim, Leap, Angry, Carry, Swoop,
                    Circle, Burn, Emerge, Sniff, Charge, Sink, Rush, Rise, Shut, Peek)
BOOST_DESCRIBE_ENUM(Recipe, Planks, Torches, StonePickaxe, Sticks, CraftingTable, WoodPickaxe, IronPickaxe, DiamondPickaxe, WoodSword, StoneSword,
                    IronSword, DiamondSword, Furnace, Bed, LeatherArmor, IronArmor, DiamondArmor, SmeltIron, CookMeat, Charcoal, Tnt, Bow, Arrows,
                    CarvedPumpkin, JackOLantern)
BOOST_DESCRIBE_ENUM(Realm, Overworld, EmberDeep, FarIsles)
BOOST_DESCRIBE_ENUM(Biome, Meadow, Birch, Autumn, Taiga, Desert, Swamp, Mesa, Mushroom, Ashlands, PaleGarden, EmberWastes, CrimsonWood,
                    WarpedWood, SoulValley, BasaltDeltas, PaleIsles, EchoGrove, Spires, Shards, Hollows, LastIsle)
BOOST_DESCRIBE_ENUM(StageKind, Normal, Fog, Silent, Horde, Deep, DeepDark, Finale)
BOOST_DESCRIBE_ENUM(DayPart, Day, Dusk, Night, Dawn, Over)
BOOST_DESCRIBE_ENUM(Station, Hand, Table, Furnace)
BOOST_DESCRIBE_ENUM(SmeltStatus, Working, NoFuel, Away, NoInput, Full)
BOOST_DESCRIBE_ENUM(CraftHint, None, PunchTree, MakePlanks, MakeTable, PlaceTable, MakeSticks, MakeWoodPickaxe, MineStone, MakeStonePickaxe,
                    FindIron, MakeFurnace, PlaceFurnace, SmeltIron, MakeIronPickaxe, MakeTorches, Eat, BackToTable)
BOOST_DESCRIBE_ENUM(ActionResult, Ok, TooFar, NothingThere, Unbreakable, TooSoon, Occupied, NoItem, Full, NoSupport, Blocked, NotNow,
                    NotNearBeacon, NothingToHit, Cooldown, CannotCraft, OutOfWorld, Hidden, Protected, Asleep, NeedsTool, NeedsTable,
                    NeedsFurnace, NoFuel, NotHungry, NotFood, NotUsable, AlreadyOpen)

}
