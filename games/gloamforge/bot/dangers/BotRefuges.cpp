#include "games/gloamforge/bot/dangers/BotRefuges.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

Vec3 WailerMiddle(const MobNet& wailer)
{
    return wailer.Position() + Up * (MobKinds::BodyHeight(MobKind::Wailer) / 2.0f);
}

}

// Hiding places

bool BotRefuges::HideSpot(const Moment& m, const Cell& c) const
{
    return m.World.CanStand(c, 2) && !_badHides.contains(m.World.Index(c)) &&
           !(_bot.Index.HasLava() && (BotRoutes::LavaCell(m.World, c) || BotRoutes::LavaBeside(m.World, c))) && !_bot.Rooms.IsHot(c);
}

bool BotRefuges::GoHide(const Moment& m, std::optional<Cell>& place)
{
    constexpr float LastSteps = 1.6f, Rise = 0.6f;
    if (Flat::DistanceXZ(m.Feet, place->Center()) < LastSteps && std::abs(m.Feet.y - static_cast<float>(place->Y)) < Rise &&
        _bot.Legs.StepToward(m, *place))
        return true;
    _bot.Legs.Walk(m, *place, 0.0f, BotLegs::Errand::Flight);
    if (!_bot.Legs.FailedAt(m.Now))
        return _bot.Legs.IsUnderWay(m);
    _badHides.insert(m.World.Index(*place));
    _bot.Legs.Forget();
    place.reset();
    return false;
}

// Cover from a Wailer

void BotRefuges::NoteAim(uint16_t wailer)
{
    _aimedAt = _bot.Now();
    _aimMob = wailer;
    _bot.Say("a Wailer (creature {}) opens its eyes on me", wailer);
}

bool BotRefuges::FireComes(const Moment& m) const
{
    constexpr double AimedFor = 2.0;
    const double since = m.Now - _aimedAt - _bot.Reaction();
    return (since >= 0.0 && since < AimedFor) || _bot.Fireballs.Comes(m);
}

const MobNet* BotRefuges::FiringWailer(const Moment& m) const
{
    const MobNet* best = nullptr;
    float least = 34.0f;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        if (mob.Kind != MobKind::Wailer || mob.State == MobState::Crumble || mob.State == MobState::Rise)
            continue;
        if (mob.Id == _aimMob)
            return &mob;
        if (const float distance = glm::distance(m.Feet, mob.Position()); distance < least)
        {
            best = &mob;
            least = distance;
        }
    }
    return best;
}

/// Neither the eye nor, with something solid well before it, the chest can be seen from there.
bool BotRefuges::Covered(const VoxelGrid& world, const Vec3& feet, const Vec3& from)
{
    constexpr float CoverDepth = 1.5f;
    const Vec3 way = feet + Up * BotFireballs::FireChest - from;
    const float distance = glm::length(way);
    if (distance < 0.001f || world.LineOfSight(from, feet + Up * Gaze::EyeHeight))
        return false;
    const std::optional<VoxelHit> hit = world.Raycast(from, way, distance, true);
    return hit && hit->Distance <= distance - CoverDepth;
}

bool BotRefuges::CoverSpot(const Moment& m, const Cell& c, const Vec3& from) const
{
    return HideSpot(m, c) && Covered(m.World, c.Feet(), from);
}

std::optional<Cell> BotRefuges::FindCover(const Moment& m, const Vec3& from) const
{
    const Cell at = BotLegs::StandCell(m.World, m.Feet);
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    for (int dy = -2; dy <= 2; ++dy)
        for (int dz = -CoverRange; dz <= CoverRange; ++dz)
            for (int dx = -CoverRange; dx <= CoverRange; ++dx)
            {
                const float across = std::hypot(static_cast<float>(dx), static_cast<float>(dz));
                const float score = 1.5f * static_cast<float>(std::abs(dy)) + across;
                const Cell c = at.Offset(dx, dy, dz);
                if (across > CoverRange || score >= least || !CoverSpot(m, c, from))
                    continue;
                best = c;
                least = score;
            }
    return best;
}

bool BotRefuges::BeginCovering(const Moment& m)
{
    const MobNet* const wailer = m.Now >= _coverOffUntil ? FiringWailer(m) : nullptr;
    if (!wailer || Covered(m.World, m.Feet, WailerMiddle(*wailer)))
        return false;
    _bot.Interrupt();
    _covering = true;
    _cover.reset();
    _coverSince = m.Now;
    _nextCoverLook = 0.0;
    if (_bot.Fireballs.Comes(m))
        _bot.Say("a fireball comes at me: under cover");
    else
        _bot.Say("a Wailer (creature {}) aims at me: under cover", _aimMob);
    return true;
}

bool BotRefuges::TakeCover(const Moment& m)
{
    constexpr double CoverMost = 10.0, CoverQuiet = 1.0, LookEvery = 0.5;
    const bool comes = FireComes(m);
    if (comes)
        _firedAt = m.Now;
    if (!_covering && (!comes || !BeginCovering(m)))
        return false;
    const bool isQuiet = m.Now - _firedAt > CoverQuiet;
    const MobNet* const wailer = FiringWailer(m);
    if (isQuiet || m.Now - _coverSince > CoverMost || !wailer)
    {
        StopCover(m.Now, !isQuiet && wailer);
        return false;
    }

    const Vec3 from = WailerMiddle(*wailer);
    if (Covered(m.World, m.Feet, from))
    {
        m.LookAround();
        return true;
    }
    if (m.Now >= _nextCoverLook || (_cover && !CoverSpot(m, *_cover, from)))
    {
        _nextCoverLook = m.Now + LookEvery;
        if (const std::optional<Cell> found = FindCover(m, from); found != _cover)
        {
            _bot.Legs.Forget();
            _cover = found;
            if (_cover)
                _bot.Say("under cover from the Wailer at {}", *_cover);
        }
    }
    // While the way there is being worked out no job may ask for another: neither would ever be found.
    return _cover && (GoHide(m, _cover) || _bot.Legs.HasPath());
}

void BotRefuges::StopCover(double now, bool off)
{
    constexpr double CoverOff = 8.0;
    _bot.Legs.Forget();
    _covering = false;
    _cover.reset();
    if (off)
        _coverOffUntil = now + CoverOff;
    _bot.Say(off ? "under fire 10 s: on with the work a while" : "the Wailer's fire is over");
}

// A den from the Black Bone, which is three cells tall

bool BotRefuges::BoneFit(const Moment& m, bool again) const
{
    constexpr int BoneLow = 45, BoneWell = 60;
    return m.Me.Health >= (again ? BoneWell : BoneLow) && !_bot.Senses.Withered() && _bot.Plan.Armed();
}

const MobNet* BotRefuges::BoneNear(const Moment& m) const
{
    constexpr float BoneSmell = 4.5f, Rise = 3.0f;
    const MobNet* best = nullptr;
    float least = 10.0f;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        const float distance = Flat::DistanceXZ(m.Feet, mob.Position());
        if (mob.Kind != MobKind::BlackBone || distance >= least || mob.State == MobState::Crumble || mob.State == MobState::Burn ||
            std::abs(mob.Position().y - m.Feet.y) > Rise)
            continue;
        const bool hunts = mob.State == MobState::Chase || mob.State == MobState::Attack || mob.State == MobState::Stunned;
        if (distance > BoneSmell && !(hunts && BotSenses::InSight(m, mob)))
            continue;
        best = &mob;
        least = distance;
    }
    return best;
}

bool BotRefuges::BoneGone(const Moment& m, const MobNet& bone)
{
    constexpr float BoneSafe = 12.0f, Far = 18.0f, Rise = 6.0f;
    const float distance = Flat::DistanceXZ(m.Feet, bone.Position());
    if (bone.State == MobState::Crumble || bone.State == MobState::Burn || distance > Far || std::abs(bone.Position().y - m.Feet.y) > Rise)
        return true;
    return distance > BoneSafe && !BotSenses::InSight(m, bone);
}

bool BotRefuges::OutOfBoneReach(const VoxelGrid& world, const Cell& c)
{
    constexpr int Tall = MobKinds::BodyCells(MobKind::BlackBone), Reach2 = 5;
    for (int dz = -2; dz <= 2; ++dz)
        for (int dx = -2; dx <= 2; ++dx)
            for (int dy = -1; dy <= 1; ++dy)
                if (dx * dx + dz * dz <= Reach2 && world.CanStand(c.Offset(dx, dy, dz), Tall))
                    return false;
    return true;
}

std::optional<Cell> BotRefuges::FindDen(const Moment& m, const Vec3& bone) const
{
    constexpr float BoneClear = 2.5f, TowardIt = 3.0f;
    const Cell at = BotLegs::StandCell(m.World, m.Feet);
    const float away = Flat::DistanceXZ(m.Feet, bone);
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    for (int dy = -2; dy <= 2; ++dy)
        for (int dz = -BoneDen; dz <= BoneDen; ++dz)
            for (int dx = -BoneDen; dx <= BoneDen; ++dx)
            {
                const Cell c = at.Offset(dx, dy, dz);
                const float across = std::hypot(static_cast<float>(dx), static_cast<float>(dz)), clear = Flat::DistanceXZ(c.Center(), bone);
                const float score = 1.5f * static_cast<float>(std::abs(dy)) + across + (clear < away ? TowardIt : 0.0f);
                if (across > BoneDen || clear < BoneClear || score >= least || !m.World.IsSolid(c.Offset(0, 2, 0)) || !HideSpot(m, c) ||
                    !OutOfBoneReach(m.World, c))
                    continue;
                best = c;
                least = score;
            }
    return best;
}

bool BotRefuges::InDen(const Moment& m) const
{
    return _den && BotLegs::StandCell(m.World, m.Feet) == *_den && Flat::DistanceXZ(m.Feet, _den->Center()) <= 0.45f;
}

bool BotRefuges::BeginEscaping(const Moment& m)
{
    const MobNet* const bone = m.Now >= _escapeOffUntil && !BoneFit(m, false) ? BoneNear(m) : nullptr;
    if (!bone)
        return false;
    _bot.Interrupt();
    _escaping = true;
    _boneMob = bone->Id;
    _escapeSince = m.Now;
    _den.reset();
    _nextDenLook = 0.0;
    _bot.Say("a Black Bone (creature {}) {:.1f} m off, and I am not fit to fight it: away", bone->Id, Flat::DistanceXZ(m.Feet, bone->Position()));
    return true;
}

bool BotRefuges::EscapeBone(const Moment& m)
{
    constexpr double BoneMost = 12.0, DenMost = 20.0;
    if (!_escaping && !BeginEscaping(m))
        return false;
    const MobNet* const bone = _bot.FindMob(_boneMob);
    if (!bone || BoneGone(m, *bone) || BoneFit(m, true))
    {
        StopEscaping(m.Now, false);
        return false;
    }
    if (m.Now - _escapeSince > (InDen(m) ? DenMost : BoneMost))
    {
        StopEscaping(m.Now, true);
        return false;
    }
    LookForDen(m, bone->Position());
    if (InDen(m))
    {
        _bot.Strikes.HoldAndStrike(m, *bone);
        return true;
    }
    if (_den && GoHide(m, _den))
        return true;
    const std::optional<Vec3> way = _bot.Legs.SafeWay(m, _bot.Aim.AwayFrom(m, bone->Position()));
    if (!way)
        return false;
    m.Hands.Sprint = true;
    m.Step(*way);
    return true;
}

void BotRefuges::LookForDen(const Moment& m, const Vec3& bone)
{
    if (m.Now < _nextDenLook || InDen(m))
        return;
    _nextDenLook = m.Now + 1.0;
    const std::optional<Cell> found = FindDen(m, bone);
    if (!found || found == _den)
        return;
    _bot.Legs.Forget();
    _den = found;
    _bot.Say("a two-high spot from the Black Bone at {}", *_den);
}

void BotRefuges::StopEscaping(double now, bool off)
{
    constexpr double BoneOff = 4.0;
    _bot.Legs.Forget();
    _escaping = false;
    _den.reset();
    if (off)
        _escapeOffUntil = now + BoneOff;
    _bot.Say(off ? "no getting away from the Black Bone: on with the work a moment" : "clear of the Black Bone");
}

// Shelter from a storm

bool BotRefuges::ShelterSpot(const Moment& m, const Cell& c) const
{
    return m.World.CanStand(c, 2) && !Bodies::OpenSky(m.World, c.Feet()) && !_badShelters.contains(m.World.Index(c)) &&
           !(_bot.Index.HasLava() && (BotRoutes::LavaCell(m.World, c) || BotRoutes::LavaBeside(m.World, c))) &&
           !_bot.Footing.UnderIcicle(m.World, c.Feet());
}

std::optional<Cell> BotRefuges::FindShelter(const Moment& m) const
{
    constexpr float Unlit = 3.0f;
    const Cell at = BotLegs::StandCell(m.World, m.Feet);
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    for (int dz = -ShelterRange; dz <= ShelterRange; ++dz)
        for (int dx = -ShelterRange; dx <= ShelterRange; ++dx)
        {
            const float across = std::hypot(static_cast<float>(dx), static_cast<float>(dz));
            const int x = at.X + dx, z = at.Z + dz;
            if (across > ShelterRange || across >= least || !m.World.In(x, 0, z))
                continue;
            int top = m.World.SizeY() - 1;
            while (top >= 0 && !m.World.IsSolid(x, top, z))
                --top;
            for (int dy = -3; dy <= 3; ++dy)
            {
                const Cell c{x, at.Y + dy, z};
                if (top < c.Y + 2 || !m.World.CanStand(c, 2))
                    continue;
                const float score = across + 1.5f * static_cast<float>(std::abs(dy)) + (m.World.LitCell(c) ? 0.0f : Unlit);
                if (score >= least || !ShelterSpot(m, c))
                    continue;
                best = c;
                least = score;
            }
        }
    return best;
}

bool BotRefuges::Shelter(const Moment& m)
{
    constexpr double LookEvery = 4.0, WalkMost = 20.0;
    if (!Bodies::OpenSky(m.World, m.Feet))
    {
        _shelterSince = m.Now;
        m.LookAround();
        return true;
    }
    if (m.Now >= _nextShelterLook || (_shelter && !ShelterSpot(m, *_shelter)))
    {
        _nextShelterLook = m.Now + LookEvery;
        if (const std::optional<Cell> found = FindShelter(m); found != _shelter)
        {
            _bot.Legs.Forget();
            _shelterSince = m.Now;
            _shelter = found;
            if (_shelter)
                _bot.Say("a storm: under cover at {}", *_shelter);
        }
    }
    if (!_shelter)
        return false;
    _bot.Legs.Walk(m, *_shelter, 0.0f, BotLegs::Errand::Job);
    if (!_bot.Legs.FailedAt(m.Now) && m.Now - _shelterSince <= WalkMost)
        return true;
    _badShelters.insert(m.World.Index(*_shelter));
    _bot.Legs.Forget();
    _shelter.reset();
    return false;
}

}
