#pragma once

#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/world/Ref.h"

namespace Zuvo::Platform
{

/// Hides a figure that would fill the picture, and leaves its shadow. Each user takes back only what it has hidden itself.
class ShadowOnly
{
public:
    /// Each frame, since the figure may take something new into its hands.
    void Hide(Object& figure);
    void Show();
    bool Hides() const { return !_parts.empty(); }

private:
    struct Part
    {
        Ref<Renderer> Shown;
        ShadowCasting Before;
    };
    std::vector<Part> _parts;
};

}
