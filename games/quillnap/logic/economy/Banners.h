#pragma once

#include <string_view>

/// Which five species rift eggs and lab eggs hold: a banner changes every three hours of UTC, the lab's half-way between.
namespace Zuvo::Games::Quillnap::Logic
{

struct BannerName
{
    std::string_view Id, En, Fa;
};

namespace RiftBanners
{
inline constexpr double Seconds = 10800;
inline constexpr int Count = 3;
inline constexpr double Weights[] = {40, 30, 18, 9, 3};
inline constexpr BannerName Names[Count] = {
    {"deeptide", "Deep Tide", "جزر ژرفا"},
    {"starfall", "Starfall", "ستاره‌ریز"},
    {"shadowhollow", "Shadow Hollow", "گودال سایه"},
};

int InForce(double utc);
double SecondsLeft(double utc);
int SlotFor(double u);
double Chance(int slot);
}

namespace LabBanners
{
inline constexpr double Seconds = 10800, Offset = 5400;
inline constexpr int Count = 3;
inline constexpr double Weights[] = {40, 30, 18, 9, 3};
inline constexpr BannerName Names[Count] = {
    {"gearworks", "Gearworks", "چرخ‌دنده‌ها"},
    {"flasks", "Bubbling Flasks", "فلاسک‌های جوشان"},
    {"sparktower", "Spark Tower", "برج جرقه"},
};

int InForce(double utc);
double SecondsLeft(double utc);
int SlotFor(double u);
double Chance(int slot);
}

/// After 25 lab eggs without the rarest species, the next one is it.
namespace LabRules
{
inline constexpr int EggsOffered = 3;    ///< for one lab egg
inline constexpr int PityTop = 25;
inline constexpr int Fifth = 4;

int SlotFor(double u, int pity);
int PityAfter(int pity, int slot);
}

}
