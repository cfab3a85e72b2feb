#include "games/quillnap/logic/economy/Banners.h"

#include <algorithm>
#include <cmath>

#include "games/quillnap/logic/economy/WeightedPick.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

/// The number of the stretch of UTC time that a moment lies in.
double StretchAt(double utc, double seconds, double offset) { return std::floor((utc + offset) / seconds); }

int BannerAt(double utc, double seconds, double offset, int count)
{
    if (!std::isfinite(utc))
        return 0;
    const double stretch = StretchAt(utc, seconds, offset);
    return static_cast<int>(stretch - std::floor(stretch / count) * count);
}

double Left(double utc, double seconds, double offset)
{
    return std::isfinite(utc) ? (StretchAt(utc, seconds, offset) + 1.0) * seconds - offset - utc : seconds;
}

}

int RiftBanners::InForce(double utc) { return BannerAt(utc, Seconds, 0.0, Count); }
double RiftBanners::SecondsLeft(double utc) { return Left(utc, Seconds, 0.0); }
int RiftBanners::SlotFor(double u) { return PickWeighted(u, Weights); }
double RiftBanners::Chance(int slot) { return ShareOf(slot, Weights); }

int LabBanners::InForce(double utc) { return BannerAt(utc, Seconds, Offset, Count); }
double LabBanners::SecondsLeft(double utc) { return Left(utc, Seconds, Offset); }
int LabBanners::SlotFor(double u) { return PickWeighted(u, Weights); }
double LabBanners::Chance(int slot) { return ShareOf(slot, Weights); }

int LabRules::SlotFor(double u, int pity) { return pity < PityTop ? LabBanners::SlotFor(u) : Fifth; }
int LabRules::PityAfter(int pity, int slot) { return slot == Fifth ? 0 : std::clamp(pity + 1, 0, PityTop); }

}
