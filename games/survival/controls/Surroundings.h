#pragma once

#include <vector>

#include "games/survival/controls/Bag.h"
#include "games/survival/controls/ForestMap.h"
#include "games/survival/controls/PickUps.h"

namespace Zuvo::Games::Survival
{

/// Something to do in the forest, and how the prompt puts it.
struct Interaction
{
    InteractTarget Target;
    Vec3 Place = Zero;
    float Reach = 0;               ///< Metres over the ground.
    std::string_view Prompt;       ///< The key of its text,
    std::string_view Name = {};    ///< and the name of whom or what it is about, if it says so.
    ItemId Item = ItemId::None;    ///< That lies there, or that the work puts into the bag.
    bool IsIdle = false;           ///< Nothing to do about it now: its line only tells how it stands.

    explicit operator bool() const { return static_cast<bool>(Target); }
    /// Its panel is open for as long as one stands there.
    bool HasPanel() const { return Target.Kind == InteractKind::Workbench || Target.Kind == InteractKind::Peddler; }
    /// Done with one press, and not by working on it.
    bool IsDoneAtOnce() const
    {
        return Target.Kind == InteractKind::Ground || Target.Kind == InteractKind::Pond || HasPanel() ||
               (Target.Kind == InteractKind::Plot && Prompt != "survival.prompt.build_plot");
    }
};

/// What a survivor could do around it. It knows what a player can know.
class Surroundings
{
public:
    /// The fire's prompt for empty hands.
    static constexpr std::string_view NothingToBurn = "survival.prompt.fire";

    Surroundings(const SurvivalRunner& session, const SurvivorAgent& me, const PickUps& taken);

    /// What the one button means here: a friend who is down first, then what is nearest.
    Interaction Focus();
    /// Everything that a finger may point at, near or far.
    std::vector<Interaction> All();

private:
    void Find();
    void Add(const Interaction& thing);
    bool IsSpare(const Interaction& thing) const;
    void Friends();
    void Camp();
    void Scouts();
    void Beds();
    void Ponds();
    void Plots();
    void OnTheGround();
    void Nodes();
    Interaction PlotNow(int plot) const;
    bool IsInFog(const Vec3& place) const { return glm::length(Vec2(place.x, place.z)) > _clear; }

    const SurvivalRunner& _session;
    const SurvivorAgent& _me;
    const PickUps& _taken;
    const ForestMap& _map;
    const Bag _bag;
    const Vec3 _here;
    const float _reach;        ///< Metres for most things.
    const float _clear;        ///< How far from the camp the ground is free of fog.

    std::vector<Interaction>* _all = nullptr;    ///< None while only the focus counts.
    Interaction _best;
    float _bestDistance = 0;
};

}
