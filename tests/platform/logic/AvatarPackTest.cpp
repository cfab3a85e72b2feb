#include <gtest/gtest.h>

#include "base/Random.h"
#include "base/Text.h"
#include "platform/logic/AvatarConfig.h"

using namespace Zuvo;
using namespace Zuvo::Platform::Logic;

namespace
{

bool Stands(AvatarIds::List items, const std::string& id)
{
    return AvatarConfig::Index(items, id) >= 0;
}

bool Stands(AvatarIds::List items, const std::optional<std::string>& id)
{
    return !id || Stands(items, *id);
}

/// Everything the look names exists.
bool CanBeWorn(const AvatarConfig& look)
{
    const auto within = [](int color, int count) { return color >= 0 && color < count; };
    return within(look.Skin, AvatarIds::SkinTones) && within(look.HairColor, AvatarIds::HairColors) &&
           within(look.TopColor, AvatarIds::ClothColors) && within(look.BottomColor, AvatarIds::ClothColors) &&
           Stands(AvatarIds::Hair, look.Hair) && Stands(AvatarIds::Top, look.Top) && Stands(AvatarIds::Bottom, look.Bottom) &&
           Stands(AvatarIds::Eyes, look.Eyes) && Stands(AvatarIds::Hat, look.Hat) && Stands(AvatarIds::Accessory, look.Accessory) &&
           Stands(AvatarIds::Costume, look.Costume);
}

}

TEST(AvatarPack, WritesWhatReadersUnderstand)
{
    EXPECT_EQ(AvatarConfig().Pack(), "2,1,1,0,4,0,2,-1,0,0,-1");
    EXPECT_EQ(AvatarConfig::Unpack("2,1,1,0,4,0,2,-1,0,0,-1"), AvatarConfig());

    AvatarConfig odd;
    odd.Skin = 99;
    odd.TopColor = -5;
    odd.BottomColor = 20;
    odd.Hair = "wig";
    odd.Accessory.reset();
    odd.Costume = "KNIGHT";
    EXPECT_EQ(odd.Pack(), "7,-1,1,0,0,0,11,-1,-1,0,-1");
    EXPECT_EQ(AvatarConfig::Unpack(odd.Pack()).Hair, "short");
    EXPECT_EQ(AvatarConfig::Unpack(odd.Pack()).Accessory, std::nullopt);
    EXPECT_THROW(AvatarPack::Size(AvatarPack::Fields), std::out_of_range);
    EXPECT_THROW(AvatarPack::Keep(-1, 0), std::out_of_range);
}

TEST(AvatarPack, ReadsWhatOthersWrote)
{
    struct Case
    {
        const char* Text;
        const char* Means;
    };
    const char* standard = "2,1,1,0,4,0,2,-1,0,0,-1";
    for (const Case& one : {Case{"", standard}, {"1,2,3", standard}, {"1,2,3,0,4,0,2,-1,0", standard},
                            {"3,2,1,0,4,0,2,-1,0,0", "3,2,1,0,4,0,2,-1,0,0,-1"},                  // from before there were costumes
                            {"3, 2 ,+1,0,4,0,2,-1,0,0,4", "3,2,1,0,4,0,2,-1,0,0,4"},
                            {"3,x,1,0,4,0,2,x,0,0,x", "3,0,1,0,4,0,2,0,0,0,-1"},
                            {"3,2,1,0,4,0,2,-1,0,0,4,9,9", "3,2,1,0,4,0,2,-1,0,0,4"},
                            {"99,99,-7,-9,99,4,12,7,6,-1,16", "7,1,0,0,11,0,11,-1,-1,0,-1"},
                            {"+-3,1 0,1e1,0x1,4.0,99999999999,2,,0,0,", "0,0,0,0,0,0,2,0,0,0,-1"}})
        EXPECT_EQ(AvatarConfig::Unpack(one.Text).Pack(), one.Means) << one.Text;
}

TEST(AvatarPack, AnyTextIsALook)
{
    Random random(7);
    constexpr std::string_view Likely = ",,,,,,,,0123456789-+ .x\t\xD9\xA3\xFF";
    for (int round = 0; round < 20000; ++round)
    {
        std::string text;
        for (int i = random.Below(60); i > 0; --i)
            text += round % 4 == 0 ? static_cast<char>(random.Below(256)) : Likely[static_cast<size_t>(random.Below(Likely.size()))];
        const AvatarConfig look = AvatarConfig::Unpack(text);
        ASSERT_TRUE(CanBeWorn(look)) << text;
        ASSERT_EQ(AvatarConfig::Unpack(look.Pack()), look) << text;
        ASSERT_LE(look.Pack().size(), size_t{AvatarPack::MaxBytes});
    }
    EXPECT_TRUE(CanBeWorn(AvatarConfig::Unpack(std::string(1 << 20, ','))));
}
