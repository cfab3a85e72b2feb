/*
 * Holds every species as one constant row, built while compiling, for the catalogue's lookups to
 * point into. A row's position carries meaning: biome stretches, banner arithmetic and the named
 * references all find species by row number, and `Index` repeats that number so that a species can
 * be traced back to its slot. For example, `ById` finds "woods.boarlet" at row 8, and `SlotOf`
 * subtracts biome 1's first row, 8, to get slot 0. The blocks follow row numbers, not biome
 * numbers, so special species sit between biomes.
 */
#include "games/quillnap/logic/economy/SpeciesCatalog.h"

namespace Zuvo::Games::Quillnap::Logic::SpeciesCatalog
{

// The header's `extern` declaration must be seen first: a `constexpr` variable is otherwise
// private to its own source file, and the catalogue could not link to it. A new species goes after
// the last row, with the next number as its `Index`, and `Count` goes up by one. Too many rows do
// not compile, while too few would leave zeroed rows with an empty id at the end, so the two
// change together. `using enum` lets rows write rarity and family bare, which works because those
// two enums share no name; sources keep the `From` prefix.
constexpr std::array<Species, Count> All = [] {
    using enum Rarity;
    using enum Family;
    using From = SpeciesSource;
    // Marks a species that no nest lays. Zero can't do this, since it is the number of a real
    // biome. In the table the mark goes with the source: rows with a biome number come from
    // `Nest`, and rows with `Special` from something else. `SlotOf` relies on the mark to answer
    // -1 before it looks up a stretch, as 255 would make that lookup throw. A new species without
    // a nest needs both the mark and its own source; with `Rift` or `LabBanner` as source, its row
    // must also lie in the block of those banners, because banner and slot are worked out from
    // `Index`.
    constexpr uint8_t Special = Species::SpecialBiome;
    // The outer braces are for `std::array`, the inner ones for the array inside it. Values are
    // matched to the fields of `Species` by position, and `Colour` and `Accent` share a type, so
    // swapping them still compiles. Within a nest pool or banner the rarity never falls from one
    // row to the next. Pools of eight hold two common, two uncommon and one each of rare to
    // mythic; pools of six hold one of each from common to mythic. Reordering a block changes what
    // its slot numbers mean. Changing an id makes `ById` return null for farms saved with the old
    // one.
    return std::array<Species, Count>{{
        // index, id, biome of the nests, rarity, family, source, colour, accent, names
        // Meadow
        {0, "meadow.chick", 0, Common, Bird, From::Nest, 0xF7D547, 0xF39C33, "Chick", "جوجه"},
        {1, "meadow.bunny", 0, Common, Small, From::Nest, 0xEDE3D6, 0xF2A7B5, "Bunny", "خرگوش"},
        {2, "meadow.duckling", 0, Uncommon, Bird, From::Nest, 0xF5E27A, 0xE88A2E, "Duckling", "جوجه‌اردک"},
        {3, "meadow.lamb", 0, Uncommon, Hoofed, From::Nest, 0xF4F1EA, 0x8A7F75, "Lamb", "بره"},
        {4, "meadow.foxkit", 0, Rare, Small, From::Nest, 0xE8823A, 0xFFF4E6, "Fox Kit", "توله‌روباه"},
        {5, "meadow.owlet", 0, Epic, Bird, From::Nest, 0xA88866, 0xF2D27A, "Owlet", "جغدک"},
        {6, "meadow.goldhen", 0, Legendary, Bird, From::Nest, 0xF2C14E, 0xC9302C, "Golden Hen", "مرغ طلایی"},
        {7, "meadow.clover", 0, Mythic, Spirit, From::Nest, 0x6BCB77, 0xE9FFDB, "Clover Sprite", "پری شبدر"},

        // Pine woods
        {8, "woods.boarlet", 1, Common, Hoofed, From::Nest, 0x8A5A3C, 0xE8C08A, "Boarlet", "بچه‌گراز"},
        {9, "woods.squirrel", 1, Common, Small, From::Nest, 0xC4682E, 0xF3DDBB, "Squirrel", "سنجاب"},
        {10, "woods.hedgehog", 1, Uncommon, Small, From::Nest, 0x7A5C44, 0xE9D3AE, "Hedgehog", "جوجه‌تیغی"},
        {11, "woods.raccoon", 1, Uncommon, Small, From::Nest, 0x8B8F96, 0x3A3D42, "Raccoon", "راکون"},
        {12, "woods.badger", 1, Rare, Small, From::Nest, 0x4A4D52, 0xF2F0EA, "Badger", "گورکن"},
        {13, "woods.mossdeer", 1, Epic, Hoofed, From::Nest, 0x9C7448, 0x7FB04A, "Moss Deer", "گوزن خزه"},
        {14, "woods.barkbear", 1, Legendary, Big, From::Nest, 0x6B4A30, 0x6E9E3C, "Bark Bear", "خرس پوست‌درخت"},
        {15, "woods.lanternmoth", 1, Mythic, Bug, From::Nest, 0x5C6B8A, 0xFFD76A, "Lantern Moth", "شب‌پرهٔ فانوس"},

        // Lake shore
        {16, "lake.gosling", 2, Common, Bird, From::Nest, 0xD9D27A, 0xE98A36, "Gosling", "جوجه‌غاز"},
        {17, "lake.frog", 2, Common, Reptile, From::Nest, 0x5FAF4E, 0xF2E06A, "Frog", "قورباغه"},
        {18, "lake.otter", 2, Uncommon, Small, From::Nest, 0x7D5A42, 0xE6D0B0, "Otter", "سمور آبی"},
        {19, "lake.turtle", 2, Uncommon, Reptile, From::Nest, 0x5E8F5A, 0xC9B26A, "Turtle", "لاک‌پشت"},
        {20, "lake.heron", 2, Rare, Bird, From::Nest, 0x9FB4C4, 0xF2B23A, "Heron", "حواصیل"},
        {21, "lake.beaver", 2, Epic, Small, From::Nest, 0x8A5A34, 0x4A3526, "Beaver", "سگ آبی"},
        {22, "lake.pearlswan", 2, Legendary, Bird, From::Nest, 0xF4F6FA, 0xC9E4F2, "Pearl Swan", "قوی مروارید"},
        {23, "lake.serpent", 2, Mythic, Fish, From::Nest, 0x2F7F9E, 0x8FE6D8, "Lake Serpent", "مار دریاچه"},

        // Red desert
        {24, "desert.lizard", 3, Common, Reptile, From::Nest, 0xC9974E, 0x7A4A26, "Lizard", "مارمولک"},
        {25, "desert.fennec", 3, Common, Small, From::Nest, 0xE8C48A, 0xFFF1DC, "Fennec", "فنک"},
        {26, "desert.camelcalf", 3, Uncommon, Hoofed, From::Nest, 0xD2A468, 0x8A5E34, "Camel Calf", "بچه‌شتر"},
        {27, "desert.tortoise", 3, Uncommon, Reptile, From::Nest, 0xB08A4E, 0x6E5230, "Tortoise", "لاک‌پشت کویر"},
        {28, "desert.vulture", 3, Rare, Bird, From::Nest, 0x5A4438, 0xE06A5A, "Vulture", "کرکس"},
        {29, "desert.sandcat", 3, Epic, Small, From::Nest, 0xE2BE84, 0x8E6238, "Sand Cat", "گربهٔ شنی"},
        {30, "desert.scarab", 3, Legendary, Bug, From::Nest, 0x2E6F7E, 0xF2C14E, "Scarab", "سرگین‌غلتان"},
        {31, "desert.dunewisp", 3, Mythic, Spirit, From::Nest, 0xF0C978, 0xFF8F4A, "Dune Wisp", "روح شنزار"},

        // Snow peaks
        {32, "snow.penguin", 4, Common, Bird, From::Nest, 0x2F3B4C, 0xF6A23A, "Penguin", "پنگوئن"},
        {33, "snow.hare", 4, Common, Small, From::Nest, 0xF5F7FA, 0xB9CBDC, "Snow Hare", "خرگوش برفی"},
        {34, "snow.arcticfox", 4, Uncommon, Small, From::Nest, 0xEEF3F8, 0xA9C6DE, "Arctic Fox", "روباه قطبی"},
        {35, "snow.sealpup", 4, Uncommon, Small, From::Nest, 0xD6DEE6, 0x8C9CAC, "Seal Pup", "بچه‌فک"},
        {36, "snow.snowyowl", 4, Rare, Bird, From::Nest, 0xFAFBFD, 0x8E99A6, "Snowy Owl", "جغد برفی"},
        {37, "snow.mammoth", 4, Epic, Big, From::Nest, 0x8C6A52, 0xDCE9F2, "Mammoth Calf", "بچه‌ماموت"},
        {38, "snow.frostlynx", 4, Legendary, Small, From::Nest, 0xBFD6E6, 0x5FB8E8, "Frost Lynx", "سیاه‌گوش یخی"},
        {39, "snow.icephoenix", 4, Mythic, Bird, From::Nest, 0x8FD8F7, 0xEAFBFF, "Ice Phoenix", "ققنوس یخ"},

        // Ember crater
        {40, "crater.newt", 5, Common, Reptile, From::Nest, 0xD9512C, 0xFFC24A, "Ember Newt", "سمندر اخگر"},
        {41, "crater.magmatoad", 5, Common, Reptile, From::Nest, 0x5A3A30, 0xFF7A2E, "Magma Toad", "وزغ گدازه"},
        {42, "crater.ashbat", 5, Uncommon, Bird, From::Nest, 0x4C4644, 0xE8793A, "Ash Bat", "خفاش خاکستر"},
        {43, "crater.cinderram", 5, Uncommon, Hoofed, From::Nest, 0x3F3836, 0xFF8A3A, "Cinder Ram", "قوچ اخگر"},
        {44, "crater.lavacrab", 5, Rare, Bug, From::Nest, 0xA8371F, 0xFFB03A, "Lava Crab", "خرچنگ گدازه"},
        {45, "crater.obsidianhound", 5, Epic, Small, From::Nest, 0x241F2A, 0xFF5A36, "Obsidian Hound", "سگ ابسیدین"},
        {46, "crater.flamedrake", 5, Legendary, Reptile, From::Nest, 0xC7361E, 0xFFD24A, "Flame Drake", "اژدهای شعله"},
        {47, "crater.titan", 5, Mythic, Big, From::Nest, 0x34282A, 0xFF6A1F, "Magma Titan", "غول گدازه"},

        // The rare egg of a cycle
        {48, "special.moonstag", Special, Divine, Hoofed, From::RareCycle, 0xDDE6FF, 0x9DB4FF, "Moon Stag", "گوزن ماه"},
        {49, "special.sunlion", Special, Divine, Big, From::RareCycle, 0xF6B93B, 0xFFF1A8, "Sun Lion", "شیر آفتاب"},
        {50, "special.nestmother", Special, Secret, Spirit, From::RareCycle, 0xF5E6FF, 0xC77DFF, "Nest Mother", "مادر لانه‌ها"},

        // Blossom garden
        {51, "blossom.petalbunny", 6, Common, Small, From::Nest, 0xF7DCE6, 0xF28BB0, "Petal Bunny", "خرگوش گلبرگ"},
        {52, "blossom.koi", 6, Common, Fish, From::Nest, 0xF6F1E8, 0xEE6A3A, "Koi", "ماهی کوی"},
        {53, "blossom.papercrane", 6, Uncommon, Bird, From::Nest, 0xFBFAF4, 0xE86A84, "Paper Crane", "درنای کاغذی"},
        {54, "blossom.tanuki", 6, Uncommon, Small, From::Nest, 0x9A7552, 0x4A3A30, "Tanuki", "سگ راکونی"},
        {55, "blossom.deer", 6, Rare, Hoofed, From::Nest, 0xD9A06E, 0xF59BBB, "Blossom Deer", "گوزن شکوفه"},
        {56, "blossom.moonhare", 6, Epic, Small, From::Nest, 0xDAD6F2, 0xF7E38A, "Moon Hare", "خرگوش ماه"},
        {57, "blossom.kitsune", 6, Legendary, Small, From::Nest, 0xF2A65A, 0xFFF3F6, "Kitsune", "روباه سه‌دم"},
        {58, "blossom.dragon", 6, Mythic, Reptile, From::Nest, 0xE87FA6, 0xFFE3A8, "Petal Dragon", "اژدهای گلبرگ"},

        // Giants' temple
        {59, "temple.stonepup", 7, Common, Small, From::Nest, 0x9A9A8C, 0x7FA04E, "Stone Pup", "تولهٔ سنگی"},
        {60, "temple.vinemonkey", 7, Common, Small, From::Nest, 0x7A5A3A, 0x6FB24A, "Vine Monkey", "میمون پیچک"},
        {61, "temple.mossturtle", 7, Uncommon, Reptile, From::Nest, 0x6E7A52, 0xA6C85A, "Moss Turtle", "لاک‌پشت خزه"},
        {62, "temple.templecat", 7, Uncommon, Small, From::Nest, 0xC9A46A, 0x2FA08A, "Temple Cat", "گربهٔ معبد"},
        {63, "temple.jadebeetle", 7, Rare, Bug, From::Nest, 0x2FA37A, 0xC8F2B8, "Jade Beetle", "سوسک یشم"},
        {64, "temple.nightflame", 7, Epic, Spirit, From::Nest, 0x3A3560, 0x7FD8FF, "Night Flame", "شعلهٔ شب"},
        {65, "temple.gorillaking", 7, Legendary, Big, From::Nest, 0x4A4640, 0xE0B84A, "Gorilla King", "شاه گوریل"},
        {66, "temple.titan", 7, Mythic, Big, From::Nest, 0x8C8870, 0x6FE0A8, "Temple Titan", "غول معبد"},

        // Rift banners
        {67, "rift.voidmoth", Special, Rare, Bug, From::Rift, 0x3B2A5C, 0xB57CFF, "Void Moth", "شب‌پرهٔ تهی"},
        {68, "rift.tidejelly", Special, Epic, Spirit, From::Rift, 0x4A8FD0, 0xA8F0FF, "Tide Jelly", "عروس دریایی"},
        {69, "rift.abyssray", Special, Legendary, Fish, From::Rift, 0x1F3A66, 0x4FE0D0, "Abyss Ray", "سفره‌ماهی ژرفا"},
        {70, "rift.krakenling", Special, Mythic, Fish, From::Rift, 0x6A2F7E, 0xFF8FC0, "Krakenling", "بچه‌کراکن"},
        {71, "rift.leviathan", Special, Divine, Fish, From::Rift, 0x16405A, 0x52F2C8, "Leviathan", "لویاتان"},

        {72, "rift.cometfox", Special, Rare, Small, From::Rift, 0xF2A03A, 0x9FE8FF, "Comet Fox", "روباه دنباله‌دار"},
        {73, "rift.nebulacat", Special, Epic, Small, From::Rift, 0x5A3F9E, 0xFF9AD8, "Nebula Cat", "گربهٔ سحابی"},
        {74, "rift.orbitowl", Special, Legendary, Bird, From::Rift, 0x34508A, 0xFFD98A, "Orbit Owl", "جغد مدار"},
        {75, "rift.quasarstag", Special, Mythic, Hoofed, From::Rift, 0x2A3470, 0x8FD0FF, "Quasar Stag", "گوزن اختروش"},
        {76, "rift.starwhale", Special, Divine, Fish, From::Rift, 0x1C2452, 0xFFE9A0, "Star Whale", "نهنگ ستاره"},

        {77, "rift.gloomtoad", Special, Rare, Reptile, From::Rift, 0x3E4A3C, 0x9CE05A, "Gloom Toad", "وزغ تاریکی"},
        {78, "rift.wispbat", Special, Epic, Bird, From::Rift, 0x4A3A5E, 0x8FF2D0, "Wisp Bat", "خفاش نورک"},
        {79, "rift.hollowwolf", Special, Legendary, Small, From::Rift, 0x3A3C48, 0x7AC8FF, "Hollow Wolf", "گرگ گودال"},
        {80, "rift.cryptdrake", Special, Mythic, Reptile, From::Rift, 0x4E3A52, 0xC6F25A, "Crypt Drake", "اژدهای سردابه"},
        {81, "rift.voidking", Special, Divine, Big, From::Rift, 0x1E1430, 0xC04AFF, "Void King", "شاه تهی"},

        // Hill: the light pool, then the shadow pool
        {82, "hill.dawnchick", 8, Common, Bird, From::Nest, 0xFFE39A, 0xFFB347, "Dawn Chick", "جوجهٔ سپیده"},
        {83, "hill.glowlamb", 8, Common, Hoofed, From::Nest, 0xFFF6E0, 0xFFD65C, "Glow Lamb", "برهٔ تابان"},
        {84, "hill.sunhare", 8, Uncommon, Small, From::Nest, 0xF8D98A, 0xFF9E3D, "Sun Hare", "خرگوش آفتاب"},
        {85, "hill.halodove", 8, Uncommon, Bird, From::Nest, 0xFFFDF4, 0xFFE27A, "Halo Dove", "کبوتر هاله"},
        {86, "hill.lightstag", 8, Rare, Hoofed, From::Nest, 0xF2E2BE, 0xFFF07A, "Light Stag", "گوزن نور"},
        {87, "hill.featherlynx", 8, Epic, Small, From::Nest, 0xEBD9B8, 0xFFC84A, "Feather Lynx", "سیاه‌گوش پردار"},
        {88, "hill.skysteed", 8, Legendary, Hoofed, From::Nest, 0xDCEBFF, 0xFFDF7E, "Sky Steed", "اسب آسمان"},
        {89, "hill.sunphoenix", 8, Mythic, Bird, From::Nest, 0xFFB52E, 0xFFF2A0, "Sun Phoenix", "ققنوس خورشید"},
        {90, "hill.duskchick", 8, Common, Bird, From::Nest, 0x5C4A6E, 0xD07AE8, "Dusk Chick", "جوجهٔ غروب"},
        {91, "hill.ashlamb", 8, Common, Hoofed, From::Nest, 0x6A6570, 0xFF8A4A, "Ash Lamb", "برهٔ خاکستر"},
        {92, "hill.nighthare", 8, Uncommon, Small, From::Nest, 0x3A3554, 0x9F8CFF, "Night Hare", "خرگوش شب"},
        {93, "hill.emberbat", 8, Uncommon, Bird, From::Nest, 0x3B2630, 0xFF7038, "Ember Bat", "خفاش اخگر"},
        {94, "hill.hornstag", 8, Rare, Hoofed, From::Nest, 0x4A3A48, 0xE0509A, "Horn Stag", "گوزن سیاه‌شاخ"},
        {95, "hill.shadelynx", 8, Epic, Small, From::Nest, 0x2E2A40, 0x7F6BFF, "Shade Lynx", "سیاه‌گوش سایه"},
        {96, "hill.cindersteed", 8, Legendary, Hoofed, From::Nest, 0x2A2026, 0xFF5C2A, "Cinder Steed", "اسب خاکستر"},
        {97, "hill.duskwyrm", 8, Mythic, Reptile, From::Nest, 0x33204A, 0xF25AC0, "Dusk Wyrm", "اژدهای غروب"},

        // Hill, special
        {98, "hill.archon", Special, Divine, Spirit, From::HillDivine, 0xFFF6D8, 0xFFD54A, "Light Archon", "شاهبال نور"},
        {99, "hill.burner", Special, Divine, Spirit, From::HillDivine, 0x231A2E, 0xFF5A1F, "Shadow Burner", "سوزانندهٔ سایه"},
        {100, "hill.aetheron", Special, Secret, Spirit, From::Shrine, 0xF0E6FF, 0x9C7BFF, "Aetheron", "اتریون"},

        // Lab banners
        {101, "lab.gearmouse", Special, Rare, Small, From::LabBanner, 0xA8ADB4, 0xD9A441, "Gear Mouse", "موش چرخ‌دنده"},
        {102, "lab.boltcat", Special, Epic, Small, From::LabBanner, 0x7F8C9A, 0xFFD23A, "Bolt Cat", "گربهٔ پیچی"},
        {103, "lab.coilsnake", Special, Legendary, Reptile, From::LabBanner, 0xC87533, 0x5AE0FF, "Coil Snake", "مار فنری"},
        {104, "lab.pistonbull", Special, Mythic, Hoofed, From::LabBanner, 0x8A4A3A, 0xDCE3EA, "Piston Bull", "گاو پیستونی"},
        {105, "lab.titanbot", Special, Divine, Big, From::LabBanner, 0x5E7FA8, 0xFFB02E, "Titan Bot", "ربات غول"},

        {106, "lab.slimepup", Special, Rare, Small, From::LabBanner, 0x7FD65A, 0xE4FFB0, "Slime Pup", "تولهٔ لزج"},
        {107, "lab.fizzfrog", Special, Epic, Reptile, From::LabBanner, 0x3FBFA8, 0xF7F28A, "Fizz Frog", "قورباغهٔ گازدار"},
        {108, "lab.potionowl", Special, Legendary, Bird, From::LabBanner, 0x7A52B8, 0x6FF2A0, "Potion Owl", "جغد معجون"},
        {109, "lab.mutantmoth", Special, Mythic, Bug, From::LabBanner, 0x8FB03A, 0xFF5AA8, "Mutant Moth", "شب‌پرهٔ جهش"},
        {110, "lab.elixirdragon", Special, Divine, Reptile, From::LabBanner, 0x2F9E8A, 0xFF8AE0, "Elixir Dragon", "اژدهای اکسیر"},

        {111, "lab.zapbunny", Special, Rare, Small, From::LabBanner, 0xF7E27A, 0x3AA8FF, "Zap Bunny", "خرگوش برقی"},
        {112, "lab.teslabat", Special, Epic, Bird, From::LabBanner, 0x5A5F7A, 0x9FE8FF, "Tesla Bat", "خفاش تسلا"},
        {113, "lab.voltwolf", Special, Legendary, Small, From::LabBanner, 0x4A5A86, 0xFFE84A, "Volt Wolf", "گرگ ولت"},
        {114, "lab.plasmaray", Special, Mythic, Fish, From::LabBanner, 0x6A3FC8, 0xFF9AF2, "Plasma Ray", "سفره‌ماهی برقی"},
        {115, "lab.stormgolem", Special, Divine, Big, From::LabBanner, 0x4A5468, 0x8FE9FF, "Storm Golem", "غول طوفان"},

        // Experiments
        {116, "lab.chompy", Special, Mythic, Small, From::Experiment, 0xF0A24A, 0x7A4A2A, "Chompy", "چمپی"},
        {117, "lab.prototype", Special, Divine, Spirit, From::Experiment, 0xC8D3E0, 0x4DFFB8, "Prototype", "نمونهٔ نخست"},

        // Extinct
        {118, "extinct.dodo", Special, Rare, Bird, From::Extinct, 0x8C8A84, 0xF2D27A, "Dodo", "دودو"},
        {119, "extinct.mammoth", Special, Rare, Big, From::Extinct, 0x6B4A33, 0xF1E6D8, "Woolly Mammoth", "ماموت پشمالو"},
        {120, "extinct.smilodon", Special, Epic, Small, From::Extinct, 0xC89A5A, 0xFFF4E0, "Sabertooth", "ببر دندان‌خنجری"},
        {121, "extinct.moa", Special, Epic, Bird, From::Extinct, 0x7A5E46, 0x3E5A3A, "Moa", "موآ"},
        {122, "extinct.glyptodon", Special, Legendary, Reptile, From::Extinct, 0x8A7356, 0xD9C39A, "Glyptodon", "گلیپتودون"},
        {123, "extinct.thylacine", Special, Mythic, Small, From::Extinct, 0xC9A06A, 0x4A3526, "Thylacine", "ببر تاسمانی"},

        // The last mech milestone
        {124, "lab.whisketernal", Special, Eternal, Spirit, From::MechMastery, 0xFFF3D6, 0xFF4FD8, "Whisk Eternal", "جاودانِ همزن"},

        // Enchanted forest
        {125, "forest.glassgecko", 9, Common, Reptile, From::Nest, 0x8FE0C0, 0xE8FFF4, "Glass Gecko", "گکوی شیشه‌ای"},
        {126, "forest.dewbeetle", 9, Common, Bug, From::Nest, 0x4AA0C8, 0xD8F8FF, "Dew Beetle", "سوسک شبنم"},
        {127, "forest.songjay", 9, Uncommon, Bird, From::Nest, 0x3F7FD0, 0xFFE08A, "Song Jay", "زاغ آوازخوان"},
        {128, "forest.hornhare", 9, Uncommon, Small, From::Nest, 0xB08A62, 0x8FD65A, "Horn Hare", "خرگوش شاخدار"},
        {129, "forest.mosspanda", 9, Rare, Big, From::Nest, 0xEDEFE4, 0x5E9A4A, "Moss Panda", "پاندای خزه"},
        {130, "forest.twinklefox", 9, Epic, Small, From::Nest, 0xC06AD8, 0xFFE9FF, "Twinkle Fox", "روباه چشمک"},
        {131, "forest.crystalbear", 9, Legendary, Big, From::Nest, 0x7A9AD0, 0xC8F2FF, "Crystal Bear", "خرس بلور"},
        {132, "forest.elderstag", 9, Mythic, Hoofed, From::Nest, 0x5E7A52, 0xFFE58A, "Elder Stag", "گوزن پیر"},

        // The mushroom ring
        {133, "forest.glimmercricket", Special, Secret, Bug, From::MushroomRing, 0x3E8C4A, 0xFFE97A, "Glimmer Cricket", "جیرجیرک درخشان"},

        // Graveyard
        {134, "graveyard.batling", 10, Common, Bird, From::Nest, 0x4A4258, 0xE05A6A, "Batling", "خفاشک"},
        {135, "graveyard.tombcat", 10, Uncommon, Small, From::Nest, 0x3E4248, 0x8FF27A, "Tomb Cat", "گربهٔ گور"},
        {136, "graveyard.bonepup", 10, Rare, Small, From::Nest, 0xEFE8D6, 0x6FC8FF, "Bone Pup", "تولهٔ استخوانی"},
        {137, "graveyard.candleowl", 10, Epic, Bird, From::Nest, 0x6A5A4E, 0xFFB84A, "Candle Owl", "جغد شمع"},
        {138, "graveyard.cryptraven", 10, Legendary, Bird, From::Nest, 0x22222E, 0xA86AFF, "Crypt Raven", "کلاغ سردابه"},
        {139, "graveyard.gravelord", 10, Mythic, Big, From::Nest, 0x5A5F5A, 0x7AFFB0, "Grave Lord", "ارباب گور"},

        // Haunted swamp
        {140, "swamp.bogtoad", 11, Common, Reptile, From::Nest, 0x6A7A3E, 0xC8D65A, "Bog Toad", "وزغ مرداب"},
        {141, "swamp.wisplet", 11, Uncommon, Spirit, From::Nest, 0x8FE8C0, 0xEFFFD0, "Wisplet", "سوسوک"},
        {142, "swamp.mossgator", 11, Rare, Reptile, From::Nest, 0x4E6E3A, 0xA8D04A, "Moss Gator", "تمساح خزه"},
        {143, "swamp.hexheron", 11, Epic, Bird, From::Nest, 0x5A4A78, 0xB8F25A, "Hex Heron", "حواصیل جادوگر"},
        {144, "swamp.mirehorse", 11, Legendary, Hoofed, From::Nest, 0x4A4A38, 0x8FB06A, "Mire Horse", "اسب لجن"},
        {145, "swamp.bogqueen", 11, Mythic, Spirit, From::Nest, 0x3F6A4E, 0xE0F27A, "Bog Queen", "ملکهٔ مرداب"},

        // Abandoned manor
        {146, "manor.dustmouse", 12, Common, Small, From::Nest, 0xA09A94, 0xDED6C8, "Dust Mouse", "موش گردگیر"},
        {147, "manor.portraitcat", 12, Uncommon, Small, From::Nest, 0x8A4A4E, 0xE0B45A, "Portrait Cat", "گربهٔ تابلو"},
        {148, "manor.chandelierbat", 12, Rare, Bird, From::Nest, 0x5E5470, 0xFFD98A, "Chandelier Bat", "خفاش چلچراغ"},
        {149, "manor.armorhound", 12, Epic, Small, From::Nest, 0x8C96A3, 0xC0392F, "Armor Hound", "سگ زره‌پوش"},
        {150, "manor.candelabra", 12, Legendary, Spirit, From::Nest, 0xC9A23E, 0xFF9A3A, "Candelabra", "شمعدان"},
        {151, "manor.phantomlord", 12, Mythic, Spirit, From::Nest, 0xCFD4F2, 0x7A6BFF, "Phantom Lord", "ارباب شبح"},

        // The giant pumpkin
        {152, "hollow.spookling", Special, Rare, Spirit, From::GiantPumpkin, 0xF4F1FF, 0xB9A8FF, "Spookling", "شبحک"},
        {153, "hollow.pumpkinpup", Special, Epic, Small, From::GiantPumpkin, 0xF28A2E, 0x3E7A2E, "Pumpkin Pup", "تولهٔ کدو"},
        {154, "hollow.witchcat", Special, Legendary, Small, From::GiantPumpkin, 0x1F1A26, 0xA74BFF, "Witch Cat", "گربهٔ جادوگر"},
        {155, "hollow.scarecrow", Special, Mythic, Big, From::GiantPumpkin, 0xC9A15A, 0xF28A2E, "Scarecrow King", "شاه مترسک"},
        {156, "hollow.headlesshorse", Special, Divine, Hoofed, From::GiantPumpkin, 0x1A1820, 0xFF6A2E, "Headless Steed", "اسب بی‌سر"},

        // The lost dog
        {157, "ghost.echo", Special, Secret, Small, From::Echo, 0xDDEBFF, 0x9DD8FF, "Echo", "اکو"},
    }};
}();

}
