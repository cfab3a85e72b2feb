/*
 * Walks agents over a Detour mesh by means of a dtCrowd and writes the outcome to their objects.
 * Update cuts a frame into short steps: Plan hands new goals to the crowd, Steer copies the
 * agents' settings, the crowd moves its own points, and HoldUp pushes them out of barriers. After
 * the last step Place sets the objects once. An agent and its place in the crowd are tied by the
 * agent's index, which Add sets and which Remove and the destructor put back to -1.
 */
#include "engine/navigation/AgentCrowd.h"

#include <algorithm>

namespace Zuvo
{

namespace
{

constexpr int MostAgents = 256;
constexpr float LargestRadius = 1.0f;
/// Longer frames are walked in steps of this, in seconds: agents would run past corners and through barriers.
constexpr float LongestStep = 0.1f;
/// A goal that moves less than this is followed without looking for a new way, in metres.
constexpr float GoalStaysNear = 3.0f;
/// How many places a frame may look at for ways, beyond the few the crowd takes by itself. About 0.2 ms.
constexpr int SearchesEachFrame = 400;

Vec3 ToVec3(const float* v)
{
    return {v[0], v[1], v[2]};
}

/// What is left to walk; 1e9 while the goal is still behind several corners.
float DistanceToGoal(const dtCrowdAgent& state)
{
    if (state.ncorners == 0)
        return 0.0f;
    // The crowd holds just the next few corners. While the last of them isn't the end of the path,
    // the huge value keeps the agent from braking for a mere corner.
    if (!(state.cornerFlags[state.ncorners - 1] & DT_STRAIGHTPATH_END))
        return 1e9f;
    float distance = 0.0f;
    Vec3 from = ToVec3(state.npos);
    for (int i = 0; i < state.ncorners; ++i)
    {
        const Vec3 corner = ToVec3(state.cornerVerts + 3 * i);
        distance += std::hypot(corner.x - from.x, corner.z - from.z);
        from = corner;
    }
    return distance;
}

}

Vec3 PutOnGround(const Vec3& place, LayerMask ground, Physics& physics)
{
    constexpr float Reach = 1.5f;    // below the ceilings that anybody fits under
    const std::optional<RayHit> hit = physics.Ray(place + Up * Reach, -Up, 2.0f * Reach, ground);
    return hit ? hit->Point : place;
}

AgentCrowd::AgentCrowd(dtNavMesh& mesh, dtNavMeshQuery& query, LayerMask ground)
    : _crowd(dtAllocCrowd()), _query(query), _agents(MostAgents), _ground(ground)
{
    if (!_crowd || !_crowd->init(MostAgents, LargestRadius, &mesh))
        throw std::bad_alloc();
    // The values of AvoidanceQuality serve as slot numbers, here and in Steer. Low and High differ
    // in search depth alone.
    dtObstacleAvoidanceParams look = *_crowd->getObstacleAvoidanceParams(0);
    look.adaptiveDivs = 5;
    look.adaptiveRings = 2;
    look.adaptiveDepth = 1;
    _crowd->setObstacleAvoidanceParams(static_cast<int>(AvoidanceQuality::Low), &look);
    look.adaptiveDepth = 2;
    _crowd->setObstacleAvoidanceParams(static_cast<int>(AvoidanceQuality::High), &look);
}

AgentCrowd::~AgentCrowd()
{
    // Agents may outlive the crowd; with -1 they count as off the mesh and don't reach for it.
    for (NavigationAgent* agent : _agents)
        if (agent)
            agent->_index = -1;
}

bool AgentCrowd::Add(NavigationAgent& agent, const Vec3& position)
{
    dtCrowdAgentParams params{};
    params.radius = agent.Radius;
    params.height = agent.Height;
    const int index = _crowd->addAgent(&position.x, &params);
    if (index < 0)
        return false;
    // addAgent hands out a place even when no polygon is near, but marks the agent invalid. That
    // place must be given back.
    if (_crowd->getAgent(index)->state != DT_CROWDAGENT_STATE_WALKING)
    {
        _crowd->removeAgent(index);
        return false;
    }
    agent._index = index;
    _agents[index] = &agent;
    return true;
}

void AgentCrowd::Remove(NavigationAgent& agent)
{
    _crowd->removeAgent(agent._index);
    _agents[agent._index] = nullptr;
    agent._index = -1;
}

void AgentCrowd::LookAgain()
{
    for (NavigationAgent* agent : _agents)
        if (agent && StateOf(*agent).partial)
            agent->_goalIsNew = true;
}

void AgentCrowd::Update(float seconds, const std::vector<Ref<NavigationObstacle>>& barriers, Physics& physics)
{
    // A long hitch walks half a second at most. 0.25 s makes ceil(2.5) = 3 steps of 0.083 s; no
    // time makes no steps, so the division below isn't reached.
    const float time = std::min(seconds, 0.5f);
    const int steps = static_cast<int>(std::ceil(time / LongestStep));
    for (int step = 0; step < steps; ++step)
    {
        for (NavigationAgent* agent : _agents)
            if (agent)
            {
                dtCrowdAgent& state = *_crowd->getEditableAgent(agent->_index);
                Plan(*agent, state);
                Steer(*agent, state);
            }
        // The crowd looks at 100 places a frame for all agents together: a pack that hunts would wait for seconds.
        const_cast<dtPathQueue*>(_crowd->getPathQueue())->update(SearchesEachFrame);
        _crowd->update(time / static_cast<float>(steps), nullptr);
        for (const NavigationAgent* agent : _agents)
            for (const Ref<NavigationObstacle>& barrier : barriers)
                if (agent && barrier && !agent->SlipsThrough)
                    HoldUp(*_crowd->getEditableAgent(agent->_index), *barrier);
    }
    for (NavigationAgent* agent : _agents)
        if (agent)
            Place(*agent, StateOf(*agent), time, physics);
}

void AgentCrowd::Plan(NavigationAgent& agent, dtCrowdAgent& state)
{
    // An agent that can't get all the way has got where it is going: it would look for a way once a second, everywhere.
    if (state.partial && state.targetState == DT_CROWDAGENT_TARGET_VALID)
        state.targetRef = state.corridor.getLastPoly();
    if (!agent._goalIsNew)
        return;

    constexpr float Reach[] = {3.0f, 4.0f, 3.0f};
    dtPolyRef polygon = 0;
    Vec3 goal;
    _query.findNearestPoly(&agent._goal.x, Reach, &_everywhere, &polygon, &goal.x);
    const bool near =
        state.targetState == DT_CROWDAGENT_TARGET_VALID && glm::distance(ToVec3(state.targetPos), goal) < GoalStaysNear;
    // _goalIsNew stays set here, so a partial path is looked for again once the last plan is a
    // second old, not in every step.
    if (near && state.partial && state.targetReplanTime < 1.0f)
        return;
    agent._goalIsNew = false;
    if (!polygon)
        return;
    // The end of the path slides along the mesh towards the goal. A wall in between stops it
    // short, which the 0.2 m test notices; then a new search is needed.
    if (near && !state.partial && state.corridor.moveTargetPosition(&goal.x, &_query, &_everywhere) &&
        glm::distance(ToVec3(state.corridor.getTarget()), goal) < 0.2f)
    {
        state.targetRef = state.corridor.getLastPoly();
        std::copy_n(state.corridor.getTarget(), 3, state.targetPos);
        return;
    }
    _crowd->requestMoveTarget(agent._index, polygon, &goal.x);
}

void AgentCrowd::Steer(const NavigationAgent& agent, dtCrowdAgent& state)
{
    const float left = DistanceToGoal(state), toStop = left - agent.StoppingDistance;
    float speed = agent._stopped || toStop < 0.05f ? 0.0f : agent.Speed;
    // Braking follows v² = 2as: with Acceleration 8 and 0.5 m to go, the limit is sqrt(8) = 2.83
    // m/s. Without it the crowd's own slowing is divided out: with 0.5 m left and Radius 0.5, a
    // Speed of 3.5 becomes 7, which the crowd halves again.
    if (agent.AutoBraking)
        speed = std::min(speed, std::sqrt(2.0f * agent.Acceleration * std::max(toStop, 0.0f)));
    else
        speed /= std::clamp(left / (2.0f * agent.Radius), 0.1f, 1.0f);    // the crowd slows down over that distance

    dtCrowdAgentParams& params = state.params;
    params.radius = std::min(agent.Radius, LargestRadius);
    params.height = agent.Height;
    params.maxAcceleration = agent.Acceleration;
    params.maxSpeed = speed;
    params.collisionQueryRange = agent.Radius * 12.0f;
    params.pathOptimizationRange = agent.Radius * 30.0f;
    params.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO;
    if (agent.Avoidance != AvoidanceQuality::None)
        params.updateFlags |= DT_CROWD_OBSTACLE_AVOIDANCE;
    params.obstacleAvoidanceType = static_cast<unsigned char>(agent.Avoidance);
}

void AgentCrowd::HoldUp(dtCrowdAgent& state, const NavigationObstacle& barrier)
{
    const Mat4& place = barrier.Owner().LocalToWorld();
    const Vec3 at = ToVec3(state.npos) - TransformPoint(place, barrier.Center());
    const Vec3 side = Normalize(Vec3(place[0])), front = Normalize(Vec3(place[2]));
    const Vec3 half = barrier.Size() * 0.5f + Vec3(state.params.radius, 0.0f, state.params.radius);
    const float aside = glm::dot(at, side), ahead = glm::dot(at, front);
    const float overSide = half.x - std::abs(aside), overFront = half.z - std::abs(ahead);
    if (overSide <= 0.0f || overFront <= 0.0f || at.y > half.y || at.y + state.params.height < -half.y)
        return;
    // Out through the nearest face. Size 4 by 2 and radius 0.5 give half 2.5 and 1.5; at aside 2.3
    // and ahead 0 the depths are 0.2 and 1.5, so it moves 0.2 sideways.
    const Vec3 out = overFront < overSide ? front * std::copysign(overFront, ahead) : side * std::copysign(overSide, aside);
    const Vec3 free = ToVec3(state.npos) + out;
    // Moving the corridor keeps the agent on the mesh. It may stop short of free, so npos takes
    // the place that the corridor reached.
    state.corridor.movePosition(&free.x, &_query, &_everywhere);
    std::copy_n(state.corridor.getPos(), 3, state.npos);
    const Vec3 away = Normalize(out), velocity = ToVec3(state.vel);
    // Only the part that runs into the barrier goes, and the agent slides along it: away (1, 0, 0)
    // turns (-2, 0, 1) into (0, 0, 1).
    const Vec3 held = velocity - away * std::min(glm::dot(velocity, away), 0.0f);
    std::copy_n(&held.x, 3, state.vel);
}

void AgentCrowd::Place(NavigationAgent& agent, const dtCrowdAgent& state, float seconds, Physics& physics)
{
    Object& object = agent.Owner();
    object.SetPosition(PutOnGround(ToVec3(state.npos), _ground, physics));
    const Vec3 velocity = ToVec3(state.vel);
    // Below this speed the direction means little, so the object keeps facing as it did.
    if (std::hypot(velocity.x, velocity.z) > 0.1f)
        object.SetRotation(
            AngleAxis(MoveTowardsAngle(HeadingOf(object.ForwardAxis()), HeadingOf(velocity), agent.AngularSpeed * seconds), Up));
}

}
