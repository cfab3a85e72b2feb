/*
 * Decides whether a look counts as a stare at a watcher or as one that holds or slows the Elder.
 * StareFarFor and StareUsesPitch turn the stage into the range and pitch flag that LooksAt takes,
 * while ElderHold and ElderSeen give ranges for LooksAtElder. Both checks do the cheap geometry
 * first and trace sight through the grid last.
 */
#include "games/gloamforge/logic/stage/shared/Gaze.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge::Logic::Gaze
{

namespace Flat = Platform::Logic::Flat;

float FacingCos(float yaw, const Vec3& offset)
{
    // Divides by the ground length only, so callers must first rule out an offset straight up or
    // down.
    return glm::dot(HeadingVector(yaw), offset) / std::sqrt(offset.x * offset.x + offset.z * offset.z);
}

float StareFarFor(const StageSpec* spec, float fog, bool dayWatcher)
{
    constexpr float IslesStareBase = 12.0f, IslesStareClear = 20.0f;
    if (!StareUsesPitch(spec))
        return StareFar;
    // At night 32 m in clear air shrinks to 12 m in full fog.
    return dayWatcher ? IslesStareBase : IslesStareBase + IslesStareClear * (1.0f - Clamp01(fog));
}

bool StareUsesPitch(const StageSpec* spec)
{
    return spec && spec->Realm == Realm::FarIsles;
}

bool LooksAt(const VoxelGrid& world, const Look& look, const Vec3& watcherFeet, float far, bool usePitch)
{
    constexpr float StareNear = 4.0f, StarePitch = 25.0f;
    constexpr float StareCos = 0.9945219f;    // 6 degrees
    const Vec3 head = watcherFeet + Up * WatcherHead, way = head - look.Eye;
    const float distance = glm::length(way), across = Flat::DistanceXZ(look.Eye, head);
    if (distance < StareNear || distance > far || across < 0.3f || FacingCos(look.Yaw, way) < StareCos)
        return false;
    // Pitch counts downwards and the angle to the head upwards, so they cancel on target: 10 up
    // and a pitch of -10 give 0.
    if (usePitch && std::abs(std::atan2(way.y, across) * RadToDeg + look.Pitch) > StarePitch)
        return false;
    return world.LineOfSight(look.Eye, head);
}

float ElderHold(float fog)
{
    return 12.0f + 8.0f * (1.0f - Clamp01(fog));
}

float ElderSeen(float fog)
{
    return 12.0f + 33.0f * (1.0f - Clamp01(fog));
}

bool LooksAtElder(const VoxelGrid& world, const Look& look, const Vec3& elderFeet, float range)
{
    constexpr float ElderFacingCos = 0.84f;
    const Vec3 head = elderFeet + Up * ElderHead;
    if (glm::distance(look.Eye, head) > range)
        return false;
    // Nearly underneath, the ground direction means little, so any facing counts.
    if (Flat::DistanceXZ(look.Eye, head) > 0.5f && FacingCos(look.Yaw, head - look.Eye) < ElderFacingCos)
        return false;
    // One visible height is enough, so cover over the head alone doesn't break the look.
    for (float mark : {ElderHead, 4.25f, 1.8f})
        if (world.LineOfSight(look.Eye, elderFeet + Up * mark))
            return true;
    return false;
}

}
