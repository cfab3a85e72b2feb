#pragma once

#include <memory>
#include <vector>

#include "engine/ui/Atlas.h"
#include "engine/ui/Label.h"

namespace Zuvo
{

/// A box with round corners, in pixels: nothing outside it is drawn.
struct RoundMask
{
    Rect Box{-1e6f, -1e6f, 2e6f, 2e6f};
    Vec4 Radii{0.0f};    ///< Top left, top right, bottom right, bottom left.

    bool operator==(const RoundMask&) const = default;
};

/// Quads that one draw call can draw.
struct DrawBatch
{
    std::shared_ptr<Texture> Image;    ///< None: the atlas.
    bool Premultiplied = false;        ///< The image's colours are, as the atlas's always are.
    RoundMask Shape;                   ///< The element's own, for pictures.
    RoundMask Clip;                    ///< The nearest parent's that clips with round corners.
    uint32_t FirstQuad = 0;
    uint32_t QuadCount = 0;
};

struct DrawVertex
{
    Vec2 Position;       ///< Pixels, y down.
    Vec2 Texture;        ///< Texels of the atlas, shares of an image.
    Color32 Tint;
};

/// Where a text's letters lie, from its element's corner in pixels.
struct TextQuads
{
    struct Quad
    {
        Vec2 Corner;
        Atlas::Region Source;
    };
    std::vector<Quad> Quads;
    Rect Bounds;
    float Scale = 0.0f;
    Vec2 Size{0.0f};
    uint32_t Age = 0;
};

/// Turns a tree of elements into quads, back to front. Elements are laid on whole pixels, so that edges and letters are sharp;
/// turned and stretched ones get soft edges instead.
class DrawBuilder
{
public:
    explicit DrawBuilder(Atlas& atlas) : _atlas(atlas) {}

    void Build(Element& root, const Vec2& pixels, float scale);
    const std::vector<DrawVertex>& Vertices() const { return _vertices; }
    const std::vector<DrawBatch>& Batches() const { return _batches; }

    // For elements that draw content of their own
    void DrawText(TextElement& element);
    /// A plain box in the element's space.
    void Fill(const Rect& local, const Color& color);

private:
    /// How the element being drawn lies on the screen.
    struct Place
    {
        Transform2D ToScreen;        ///< From pixels of its own to the screen's.
        float Scale = 1.0f;          ///< Pixels in a unit.
        Rect Box;                    ///< In its own pixels, which are the screen's when it is straight.
        bool Straight = true;        ///< Neither turned nor stretched.
    };

    void Draw(Element& element, const Transform2D& parent, float opacity);
    Place PlaceOf(const Element& element, const Transform2D& toPixels) const;
    void DrawBox(const Element& element);
    void DrawBorder(const ResolvedStyle& style, const Vec4& radii);
    void DrawImage(const Element& element, const Vec4& radii);
    void DrawOwn(Element& element);
    void LayText(TextElement& element, TextQuads& into);
    void Clip(const ResolvedStyle& style);

    void Round(const Rect& box, const Vec4& radii, const Color& color);
    void Corner(const Rect& cell, const Atlas::Region& mask, const Color& color, int which);
    void Solid(const Rect& box, const Color& color) { Quad(box, TexelsOf(_atlas.White()), color); }
    void Soften(const Rect& box, const Vec4& radii, const Color& color);
    /// The texture's rectangle may run backwards.
    void Quad(const Rect& box, const Rect& texture, const Color& color);
    void Emit(const DrawVertex (&corners)[4]);
    void EmitCut(const DrawVertex (&corners)[4]);
    void Use(const std::shared_ptr<Texture>& image, const Rect& covered, const RoundMask& shape = {}, bool premultiplied = false);
    static Rect TexelsOf(const Atlas::Region& region)
    {
        return {static_cast<float>(region.X), static_cast<float>(region.Y), static_cast<float>(region.Width),
                static_cast<float>(region.Height)};
    }

    Atlas& _atlas;
    std::vector<DrawVertex> _vertices;
    std::vector<DrawBatch> _batches;

    float _scale = 1.0f;
    Place _place;
    float _opacity = 1.0f;
    Rect _clip;
    RoundMask _roundClip;
};

}
