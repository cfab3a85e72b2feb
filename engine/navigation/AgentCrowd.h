#pragma once

#include <memory>
#include <vector>

#include <DetourCrowd.h>

#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/Physics.h"

namespace Zuvo
{

/// The mesh follows hills and stairs only roughly; feet belong on what it was baked from.
Vec3 PutOnGround(const Vec3& place, LayerMask ground, Physics& physics);

/// All agents of a mesh: steers them, and writes where they are to their objects.
class AgentCrowd
{
public:
    AgentCrowd(dtNavMesh& mesh, dtNavMeshQuery& query, LayerMask ground);
    ~AgentCrowd();

    /// False when there is no mesh near, or no room for another agent.
    bool Add(NavigationAgent& agent, const Vec3& position);
    void Remove(NavigationAgent& agent);
    const dtCrowdAgent& StateOf(const NavigationAgent& agent) const { return *_crowd->getAgent(agent._index); }

    /// Ways may have opened: agents that get no further look again.
    void LookAgain();
    /// Barriers hold agents up without being known to their paths.
    void Update(float seconds, const std::vector<Ref<NavigationObstacle>>& barriers, Physics& physics);

private:
    struct CrowdDeleter
    {
        void operator()(dtCrowd* crowd) const { dtFreeCrowd(crowd); }
    };

    void Plan(NavigationAgent& agent, dtCrowdAgent& state);
    void Steer(const NavigationAgent& agent, dtCrowdAgent& state);
    void HoldUp(dtCrowdAgent& state, const NavigationObstacle& barrier);
    void Place(NavigationAgent& agent, const dtCrowdAgent& state, float seconds, Physics& physics);

    std::unique_ptr<dtCrowd, CrowdDeleter> _crowd;
    dtNavMeshQuery& _query;
    dtQueryFilter _everywhere;
    std::vector<NavigationAgent*> _agents;    // by their index in the crowd
    LayerMask _ground;
};

}
