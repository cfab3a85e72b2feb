#pragma once

#include <unordered_set>

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Places nearby where a danger can't get at the bot: behind blocks from a Wailer's fire, under a low roof from a Black Bone, under any
/// roof from a storm.
class BotRefuges
{
public:
    explicit BotRefuges(BotMind& bot) : _bot(bot) {}

    void NoteAim(uint16_t wailer);
    /// True while it is under cover or on its way there.
    bool TakeCover(const Moment& m);
    /// True while it gets away from a Black Bone that it isn't fit to fight.
    bool EscapeBone(const Moment& m);
    /// True while it shelters from a storm.
    bool Shelter(const Moment& m);

    void Forget() { _covering = _escaping = false; }
    void ForgetBad()
    {
        _badHides.clear();
        _badShelters.clear();
    }

private:
    static constexpr int CoverRange = 5, BoneDen = 6, ShelterRange = 12;    ///< Cells around the bot that are looked at.

    // A place that it walks to, once one is found
    bool GoHide(const Moment& m, std::optional<Cell>& place);
    bool HideSpot(const Moment& m, const Cell& c) const;

    // Cover
    bool FireComes(const Moment& m) const;
    bool BeginCovering(const Moment& m);
    void StopCover(double now, bool off);
    const MobNet* FiringWailer(const Moment& m) const;
    static bool Covered(const VoxelGrid& world, const Vec3& feet, const Vec3& from);
    bool CoverSpot(const Moment& m, const Cell& c, const Vec3& from) const;
    std::optional<Cell> FindCover(const Moment& m, const Vec3& from) const;

    // The den
    bool BoneFit(const Moment& m, bool again) const;
    const MobNet* BoneNear(const Moment& m) const;
    static bool BoneGone(const Moment& m, const MobNet& bone);
    bool BeginEscaping(const Moment& m);
    void StopEscaping(double now, bool off);
    bool InDen(const Moment& m) const;
    void LookForDen(const Moment& m, const Vec3& bone);
    std::optional<Cell> FindDen(const Moment& m, const Vec3& bone) const;
    static bool OutOfBoneReach(const VoxelGrid& world, const Cell& c);

    // The shelter
    bool ShelterSpot(const Moment& m, const Cell& c) const;
    std::optional<Cell> FindShelter(const Moment& m) const;

    BotMind& _bot;
    std::unordered_set<int> _badHides, _badShelters;    ///< It didn't get there.

    double _aimedAt = -100.0;     ///< When a Wailer last aimed at the bot.
    uint16_t _aimMob = 0;
    bool _covering = false;
    std::optional<Cell> _cover;
    double _coverSince = 0.0, _firedAt = 0.0, _coverOffUntil = 0.0, _nextCoverLook = 0.0;

    bool _escaping = false;
    std::optional<Cell> _den;
    uint16_t _boneMob = 0;
    double _escapeSince = 0.0, _escapeOffUntil = 0.0, _nextDenLook = 0.0;

    std::optional<Cell> _shelter;
    double _shelterSince = 0.0, _nextShelterLook = 0.0;
};

}
