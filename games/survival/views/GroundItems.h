#pragma once

#include <map>

#include "engine/graphics/Renderer.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// What lies on the ground to be picked up, and traps.
class GroundItems final : public ForestView
{
public:
    GroundItems(const SurvivalRunner& runner, Object& root) : _runner(runner), _root(root) {}

    void Show(const Moment& now) override;
    /// What is seen of it; none for what doesn't lie there.
    Object* Get(int id) const;

private:
    /// Made once for each kind of item.
    struct GroundLook
    {
        std::shared_ptr<Mesh> Shape;
        std::vector<std::shared_ptr<Material>> Materials;
    };
    const GroundLook& LookOf(ItemId item);
    Object& MakeGroundItem(int id, ItemId item, const Vec3& place);
    void ShowTraps();

    struct Lying
    {
        Ref<Object> Shown;
        bool IsThere = false;    ///< In this frame.
    };

    const SurvivalRunner& _runner;
    Object& _root;
    std::map<ItemId, GroundLook> _looks;
    std::map<int, Lying> _items;     ///< By the item's id.
    std::map<int, Lying> _traps;
    bool _isFirst = true;
};

}
