#include "platform/ui/session/Veil.h"

namespace Zuvo::Platform
{

Element& Veil::Add(Element& hud, const std::shared_ptr<Texture>& picture, const Color& tint, const Color& background)
{
    Element& veil = hud.Add(Ui::Column("hud-vignette"));
    veil.SetPickable(false);
    veil.SetImage(picture);
    veil.Style().ImageTint(tint).Background(background);
    Ui::Toggle(veil, false);
    return veil;
}

void Veil::SetStrength(Element& veil, float strength)
{
    constexpr float Seen = 0.002f;
    veil.Style().Opacity(strength);
    Ui::Toggle(veil, strength > Seen);
}

const std::shared_ptr<Texture>& Veil::Edge()
{
    static const auto texture = []
    {
        constexpr int Size = 128;
        Picture picture(Size, Size);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x)
            {
                const float out = glm::length((Vec2(x, y) + 0.5f) / (Size * 0.5f) - 1.0f) / 1.41421f;
                picture.At(x, y) = White.WithAlpha(SmoothStep(0.0f, 1.0f, (out - 0.3f) / 0.65f));
            }
        return MakeTexture("zuvo-vignette", std::move(picture), {.Wrap = TextureWrap::Clamp});
    }();
    return texture;
}

}
