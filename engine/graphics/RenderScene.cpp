#include "engine/graphics/RenderScene.h"

#include <memory>
#include <unordered_map>

#include "engine/world/World.h"

namespace Zuvo
{

namespace
{

bool IsWanted(ShadowCasting casting, const View& view)
{
    return view.IsShadow ? casting != ShadowCasting::Off : casting != ShadowCasting::Only;
}

}

RenderScene& RenderScene::Of(World& world)
{
    static std::unordered_map<const World*, std::unique_ptr<RenderScene>> scenes;
    auto& scene = scenes[&world];
    if (!scene)
        scene = std::make_unique<RenderScene>();
    return *scene;
}

void RenderScene::Enter(Renderer& renderer)
{
    if (renderer._scene)
        return;
    renderer._scene = this;
    renderer._sceneIndex = _renderers.size();
    _renderers.push_back(&renderer);
}

void RenderScene::Leave(Renderer& renderer)
{
    Renderer& last = *_renderers.back();
    last._sceneIndex = renderer._sceneIndex;
    _renderers[renderer._sceneIndex] = &last;
    _renderers.pop_back();
    renderer._scene = nullptr;
}

void RenderScene::Collect(DrawList& list, const View& view)
{
    for (Renderer* renderer : _renderers)
        if (IsWanted(renderer->Casting, view) && view.Sees(renderer->WorldBounds()))
            renderer->Collect(list, view);
    for (const Copies& copies : _copies)
        if (IsWanted(copies.What.Casting, view) && view.Sees(copies.What.WorldBounds))
            list.AddCopies({*copies.What.Mesh, {&copies.What.Material, 1}, copies.What.WorldBounds, nullptr,
                            copies.What.ReceivesShadows, copies.What.SubMesh},
                           std::span(_places).subspan(copies.First, copies.Count));
}

void RenderScene::AddCopies(const InstancedDraw& draw, std::span<const Mat4> places)
{
    _copies.push_back({draw, _places.size(), places.size()});
    _places.insert(_places.end(), places.begin(), places.end());
}

void RenderScene::ForgetCopies()
{
    _copies.clear();
    _places.clear();
}

}
