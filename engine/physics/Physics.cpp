/*
 * Answers ray, sweep and neighbourhood queries about a world's colliders, using only the
 * bounding-box tree from Bullet. A query first brings the tree up to date with the colliders noted
 * in _changed, so a collider that moves many times between two queries is worked out once. The
 * tree then offers those whose bounds are touched, and exact tests on their shapes decide. Queries
 * share the tree, its search stack and the _near list without a lock, so they must neither overlap
 * on two threads nor be started from within a visit.
 */
#include "engine/physics/Physics.h"

#include <unordered_map>

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

namespace Zuvo
{

struct Physics::Tree
{
    btDbvt Leaves;
    btNodeStack Stack;    // of a search, kept so that none allocates
    int Added = 0;        // since it was last built afresh

    /// Leaves added one by one make a poor tree: rays through it take four times as long. Rebuilding whenever it has grown
    /// by half costs little over time.
    void Balance()
    {
        // A tree of 128 leaves that gains 64 has 192, and 64 * 3 is no longer below that, so it is
        // rebuilt. Moved leaves don't count, and fewer than 64 new ones never cause a rebuild.
        if (Added < 64 || Added * 3 < Leaves.m_leaves)
            return;
        // Bullet replaces the inner nodes but keeps the leaf nodes, so the _leaf pointers held by
        // colliders stay valid.
        Leaves.optimizeTopDown(8);
        Added = 0;
    }
};

namespace
{

btVector3 ToBullet(const Vec3& v)
{
    return {v.x, v.y, v.z};
}

btDbvtVolume ToBullet(const Bounds& box)
{
    return btDbvtVolume::FromMM(ToBullet(box.Min), ToBullet(box.Max));
}

template <typename Visit>
struct LeafVisitor final : btDbvt::ICollide
{
    explicit LeafVisitor(const Visit& visit) : Call(visit) {}
    // The cast relies on Refresh, which inserts every leaf with its Collider as data.
    void Process(const btDbvtNode* leaf) override { Call(*static_cast<Collider*>(leaf->data)); }

    const Visit& Call;
};

}

Physics::Physics() : _tree(std::make_unique<Tree>()) {}
Physics::~Physics() = default;

Physics& Physics::In(World& world)
{
    // Colliders leave by themselves, so what is kept for a world that has ended is empty and serves the next one there.
    static std::unordered_map<const World*, std::unique_ptr<Physics>> ofWorld;
    // Repeated calls for the same world skip the map. The bare pointer stays good when the map
    // grows, because the map owns each Physics through a pointer of its own.
    static const World* lastWorld = nullptr;
    static Physics* last = nullptr;
    if (lastWorld != &world)
    {
        std::unique_ptr<Physics>& physics = ofWorld[&world];
        if (!physics)
            physics.reset(new Physics);
        lastWorld = &world;
        last = physics.get();
    }
    return *last;
}

void Physics::Refresh()
{
    // Goes by index and reads the size each time, so the loop stays valid should the list grow
    // meanwhile. Forget leaves null entries, which are skipped.
    for (size_t i = 0; i < _changed.size(); ++i)
        if (_changed[i])
            Refresh(*_changed[i]);
    _changed.clear();
    _tree->Balance();
}

void Physics::Refresh(Collider& collider)
{
    // Taking the flag down here means that a collider listed twice is worked out once.
    if (!std::exchange(collider._changed, false))
        return;
    collider._bounds = collider.IsLive() ? collider.Settle() : Bounds{};
    btDbvt& leaves = _tree->Leaves;
    // Without bounds there must be no leaf, so that searches don't come across the collider.
    if (collider._bounds.IsEmpty())
    {
        if (collider._leaf)
            leaves.remove(std::exchange(collider._leaf, nullptr));
        return;
    }
    btDbvtVolume volume = ToBullet(collider._bounds);
    if (collider._leaf)
    {
        leaves.update(collider._leaf, volume);
        return;
    }
    collider._leaf = leaves.insert(volume, &collider);
    ++_tree->Added;
}

void Physics::Forget(Collider& collider)
{
    // Entries are blanked rather than erased, which keeps the places of the others for a loop that
    // runs over the list by index.
    std::replace(_changed.begin(), _changed.end(), &collider, static_cast<Collider*>(nullptr));
    if (collider._leaf)
        _tree->Leaves.remove(std::exchange(collider._leaf, nullptr));
}

template <typename Counts>
const std::vector<NearSolid>& Physics::Collect(const Bounds& region, const Vec3& origin, const Counts& counts)
{
    // The result lives in _near, which SweepSphere and FindSolids share: a call to either one
    // overwrites the list the other returned.
    Refresh();
    _near.clear();
    const auto take = [&](Collider& collider)
    {
        if (counts(collider))
            collider.Collect(region, origin, _near);
    };
    LeafVisitor visitor(take);
    _tree->Leaves.collideTVNoStackAlloc(_tree->Leaves.m_root, ToBullet(region), _tree->Stack, visitor);
    return _near;
}

template <typename Visit>
void Physics::AlongRay(const Vec3& origin, const Vec3& way, LayerMask mask, Triggers triggers, const Visit& visit)
{
    if (way == Zero)
        return;
    Refresh();
    const auto consider = [&](Collider& collider)
    {
        if ((mask & Layers::Only(collider.Owner().Layer())) && (triggers == Triggers::Include || !collider.IsTrigger))
            visit(collider);
    };
    LeafVisitor visitor(consider);
    btVector3 inverse;
    unsigned int signs[3];
    for (int axis = 0; axis < 3; ++axis)
    {
        // A zero component gets a huge number instead of infinity, which could turn into NaN when
        // multiplied by 0. A way of (2, 0, -4) gives 0.5, BT_LARGE_FLOAT and -0.25, with only the
        // last sign set.
        inverse[axis] = way[axis] == 0.0f ? BT_LARGE_FLOAT : 1.0f / way[axis];
        signs[axis] = inverse[axis] < 0.0f;
    }
    const btVector3 none(0.0f, 0.0f, 0.0f);
    // The inverse belongs to the whole way, not to a unit direction, so the limit of 1 is the
    // ray's end. The two zero vectors leave the boxes unwidened.
    _tree->Leaves.rayTestInternal(_tree->Leaves.m_root, ToBullet(origin), ToBullet(origin + way), inverse, signs, 1.0f, none, none,
                                  _tree->Stack, visitor);
}

std::optional<RayHit> Physics::Ray(const Vec3& origin, const Vec3& direction, float length, LayerMask mask, Triggers triggers)
{
    const Vec3 along = Normalize(direction), way = along * length;
    Collider* first = nullptr;
    // Above any fraction of the way, so the first hit is taken. Of equal hits the one found first
    // stays.
    float nearest = 2.0f;
    AlongRay(origin, way, mask, triggers,
             [&](Collider& collider)
             {
                 const std::optional<float> fraction = collider.FindRayHit(origin, way);
                 if (!fraction || *fraction >= nearest)
                     return;
                 nearest = *fraction;
                 first = &collider;
             });
    return first ? std::optional(RayHit{first, origin + way * nearest, length * nearest}) : std::nullopt;
}

bool Physics::IsBlocked(const Vec3& from, const Vec3& to, LayerMask mask, Triggers triggers)
{
    const Vec3 way = to - from;
    bool blocked = false;
    // The tree search runs to its end regardless; once something blocks, the remaining colliders
    // merely skip their exact test.
    AlongRay(from, way, mask, triggers, [&](Collider& collider) { blocked = blocked || collider.FindRayHit(from, way); });
    return blocked;
}

void Physics::RayAll(const Vec3& origin, const Vec3& direction, float length, LayerMask mask, std::vector<RayHit>& hits,
                     Triggers triggers)
{
    hits.clear();
    const Vec3 along = Normalize(direction), way = along * length;
    AlongRay(origin, way, mask, triggers,
             [&](Collider& collider)
             {
                 if (const std::optional<float> fraction = collider.FindRayHit(origin, way))
                     hits.push_back({&collider, origin + way * *fraction, length * *fraction});
             });
}

std::optional<RayHit> Physics::SweepSphere(const Vec3& origin, float radius, const Vec3& direction, float length, LayerMask mask,
                                           Triggers triggers)
{
    const Vec3 along = Normalize(direction), way = along * length;
    // Everything is reckoned from the ball's start as origin. A radius of 0.5 and a way of (0, 0,
    // 3) give a box from (-0.5, -0.5, -0.5) to (0.5, 0.5, 3.5).
    const Bounds region{glm::min(Zero, way) - Vec3(radius), glm::max(Zero, way) + Vec3(radius)};
    const auto counts = [&](const Collider& collider)
    { return (mask & Layers::Only(collider.Owner().Layer())) && (triggers == Triggers::Include || !collider.IsTrigger); };

    const MovingBody ball{0.0f, radius};
    std::optional<RayHit> first;
    float nearest = 1.0f;
    for (const NearSolid& solid : Collect({region.Min + origin, region.Max + origin}, origin, counts))
    {
        // Solids that the ball overlaps at the start are passed over; FindImpact would stop it at
        // 0 if it moved deeper into one.
        if (const auto start = FindNearness(ball, Zero, solid.Shape); !start || start->Gap < 0.0f)
            continue;
        // The best fraction so far is the limit, so a later solid replaces the first only when it
        // is touched sooner.
        const std::optional<Impact> impact = FindImpact(ball, Zero, way, solid.Shape, nearest);
        if (!impact)
            continue;
        nearest = impact->Fraction;
        // The point comes back relative to the start and is moved into the world here.
        first = RayHit{solid.Of, origin + impact->Near.Point, length * nearest};
    }
    return first;
}

const std::vector<NearSolid>& Physics::FindSolids(const Bounds& region, const Vec3& origin, const Collider& body)
{
    const int layer = body.Owner().Layer();
    return Collect(region, origin,
                   [&](const Collider& other)
                   {
                       // Colliders of the same owner are left out, or a body would be stopped by
                       // its own parts.
                       return &other.Owner() != &body.Owner() && !other.IsTrigger &&
                              Layers::Collide(layer, other.Owner().Layer());
                   });
}

}
