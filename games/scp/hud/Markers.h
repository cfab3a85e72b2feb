#pragma once

#include <vector>

#include "platform/ui/Ui.h"

namespace Zuvo::Games::Scp
{

/// Dots on a map that come and go. They are kept and used again.
class Markers
{
public:
    explicit Markers(Element& on) : _on(on) {}

    /// A round one; `middle` as all places here in panel units from the upper left.
    static std::shared_ptr<Element> Make(const Color& color, float size);
    static void Place(Element& dot, const Vec2& middle, float size);

    /// All that are wanted now, between these two.
    void Begin() { _used = 0; }
    Element& Add(const Color& color, float size, const Vec2& middle);
    void End();

private:
    Element& _on;
    std::vector<Ref<Element>> _dots;
    size_t _used = 0;
};

namespace MarkerColors
{

inline constexpr Color Panel{1, 0.6f, 0.15f}, Exit{0.3f, 1, 0.45f}, Fuse{1, 0.82f, 0.2f}, Friend{0.45f, 0.75f, 1}, Thing{0.4f, 0.95f, 0.55f};

}

}
