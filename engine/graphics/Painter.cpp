/*
 * Draws one camera's picture into a canvas. Paint raises Rendering, builds the view, gathers fog
 * and lights into a constants block, paints the shadow map if a sun casts shadows, then draws the
 * scene and resolves its samples. The shadow pass and the picture share one draw list and one
 * constants block, so each begins the list and uploads its own matrix before submitting.
 * GatherLights must run before PaintShadows, which relies on the sun it found.
 */
#include "engine/graphics/Painter.h"

#include <algorithm>
#include <cstring>

#include <GLES3/gl3.h>
#include <glm/ext/matrix_clip_space.hpp>

#include "engine/graphics/Environment.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/RenderScene.h"

namespace Zuvo
{

/// Buffers with several samples a pixel, shared by all cameras that draw at this size.
struct Painter::Samples
{
    GpuHandle Target{GpuKind::Framebuffer};
    GpuHandle Color{GpuKind::Renderbuffer};
    GpuHandle Depth{GpuKind::Renderbuffer};
    int Width;
    int Height;
    int Count;

    Samples(int width, int height, int count) : Width(width), Height(height), Count(count)
    {
        GLint most = 1;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        const auto attach = [&](GpuHandle& buffer, GLenum format, GLenum point)
        {
            buffer.Make();
            glBindRenderbuffer(GL_RENDERBUFFER, buffer.Name());
            // Count keeps what was asked for, not what the GPU allows: otherwise SamplesFor would
            // miss these buffers whenever a request exceeds the limit.
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(count, most), format, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, point, GL_RENDERBUFFER, buffer.Name());
        };
        Target.Make();
        glBindFramebuffer(GL_FRAMEBUFFER, Target.Name());
        attach(Color, GL_RGBA8, GL_COLOR_ATTACHMENT0);
        attach(Depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    }
};

Canvas Canvas::Of(RenderTexture& target, int samples)
{
    return {target.Target(), target.Width(), target.Height(), samples, samples > 1 ? target.SmoothTarget(samples) : 0};
}

Painter::Painter(World& world) : _scene(RenderScene::Of(world)) {}

Painter::~Painter() = default;

void Painter::Paint(Camera& camera, RenderTexture& target)
{
    Paint(camera, Canvas::Of(target, target.Samples()));
}

void Painter::Paint(Camera& camera, const Canvas& canvas)
{
    // Comes before the camera is read, so listeners can still move or change it for this picture.
    Camera::Rendering.Raise(camera);

    const float aspect = camera.Aspect > 0.0f ? camera.Aspect : static_cast<float>(canvas.Width) / static_cast<float>(canvas.Height);
    View view = LookThrough(camera, aspect, camera.Near, camera.Far);
    SetEnvironment();
    GatherLights(view);
    view.Lamps = _lamps;
    view.LampsPerDraw = static_cast<size_t>(Quality::Current().LightsPerObject);

    // Clearing obeys the scissor and the write masks, so leftovers from other code would leave
    // parts of the buffers uncleared.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    if (_shadowSun)
    {
        const bool isSoft = _shadowSun->Shadows == LightShadows::Soft && Quality::Current().SoftShadows;
        view.Shadows = isSoft ? DrawShadows::Soft : DrawShadows::Hard;
        PaintShadows(camera, aspect, view);
    }

    _list.Begin(view);
    _scene.Collect(_list, view);

    // Three ways: shared sample buffers, the target's own smooth framebuffer, or the canvas
    // directly. Looked up before the bind below because making new buffers binds a framebuffer.
    const Samples* samples = canvas.Samples > 1 && canvas.Smooth == 0 ? &SamplesFor(canvas) : nullptr;
    glBindFramebuffer(GL_FRAMEBUFFER, samples ? samples->Target.Name() : canvas.Smooth ? canvas.Smooth : canvas.Framebuffer);
    glViewport(0, 0, canvas.Width, canvas.Height);
    const Color& sky = camera.Background;
    glClearColor(sky.R, sky.G, sky.B, sky.A);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    // The cascades left their own matrix in the block.
    UploadConstants(view.ViewProjection);
    _list.Submit();

    // What nobody reads again need not leave the chip: on a phone that is most of what a picture writes.
    constexpr GLenum Done[] = {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT, GL_COLOR_ATTACHMENT0};
    if (samples)
    {
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, canvas.Framebuffer);
        glBlitFramebuffer(0, 0, canvas.Width, canvas.Height, 0, 0, canvas.Width, canvas.Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        // Colour can go too, now that it is copied. The other branch passes 2 to keep it, which is
        // why it stands last in Done.
        glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 3, Done);
    }
    else
        glInvalidateFramebuffer(GL_FRAMEBUFFER, 2, Done);
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.Framebuffer);
}

// Serves the whole picture and, with a narrower near and far, each shadow slice. Far is kept at
// least twice near, so for a positive near the depth range cannot collapse.
View Painter::LookThrough(const Camera& camera, float aspect, float near, float far) const
{
    View view;
    const Quat rotation = camera.Owner().Rotation();
    view.Position = camera.Owner().Position();
    view.Right = rotation * Right;
    view.Up = rotation * Up;
    view.Forward = rotation * Forward;
    view.Followed = camera.Followed;
    view.Clearing = camera.Clearing;
    // The camera looks along +z and screens have x to the right: the one place where our space meets that of the GPU.
    Mat4 projection = glm::perspectiveLH_NO(camera.FieldOfView * DegToRad, aspect, near, std::max(far, near * 2.0f));
    // A shift of 0.25 moves everything by 0.5 on the screen's −1 to 1, a quarter of its width.
    // Distance makes no difference: the perspective divide takes the depth out again.
    projection[2][0] = camera.Shift * 2.0f;
    view.ViewProjection = projection * glm::inverse(Compose(view.Position, rotation, One));
    view.FindPlanes();
    return view;
}

void Painter::SetEnvironment()
{
    const FogSettings& fog = Environment::Fog;
    _constants.FogTint = fog.Tint.ToVec4();
    _constants.FogTint.w = fog.Enabled ? 1.0f + static_cast<float>(fog.Mode) : 0.0f;
    // The 0.001 guards against an End at or before Start. Start 20 and End 70 give 0.02.
    _constants.FogShape = {fog.Density, fog.End, 1.0f / std::max(fog.End - fog.Start, 0.001f), 0.0f};
    const AmbientSettings& ambient = Environment::Ambient;
    _constants.Ambient[0] = ambient.Sky.ToVec4();
    _constants.Ambient[1] = ambient.Equator.ToVec4();
    _constants.Ambient[2] = ambient.Ground.ToVec4();
}

void Painter::GatherLights(const View& view)
{
    _constants.Eye = Vec4(view.Position, view.Clearing);
    // A plane through the eye: its dot product with a point's (x, y, z, 1) is the depth along the
    // view. An eye at z 5 looking along +z gives 12 − 5 = 7 for a point at z 12.
    _constants.Depth = Vec4(view.Forward, -glm::dot(view.Forward, view.Position));
    _constants.Followed = view.Followed;

    // The sun that throws shadows comes first: the shaders look for it there.
    _shadowSun = nullptr;
    _lampOrder.clear();
    int suns = 0;
    const auto addSun = [&](const Light& light)
    {
        if (suns == MostSuns)
            return;
        _constants.SunWay[suns] = Vec4(-light.Owner().ForwardAxis(), 0.0f);
        _constants.SunTint[suns++] = (light.Tint * light.Intensity).ToVec4();
    };
    const auto shines = [](const Ref<Light>& light) { return light && light->IsLive() && light->Intensity > 0.0f; };
    for (const Ref<Light>& light : _scene.Lights)
        if (!_shadowSun && shines(light) && light->Kind == LightKind::Directional && light->Shadows != LightShadows::None)
        {
            _shadowSun = light.Get();
            addSun(*light);
        }
    for (const Ref<Light>& light : _scene.Lights)
    {
        if (!shines(light) || light.Get() == _shadowSun)
            continue;
        if (light->Kind == LightKind::Directional)
        {
            addSun(*light);
            continue;
        }
        const Vec3 at = light->Owner().Position();
        // Intensity 2 with range 10 scores 20 / 5 = 4 at distance 4; the 1 avoids dividing by zero
        // at the eye. The inverse square below also depends on a range above zero.
        if (light->Range > 0.0f && view.Sees(Bounds::FromCenter(at, Vec3(light->Range * 2.0f))))
            _lampOrder.push_back({light->Intensity * light->Range / (1.0f + glm::length(at - view.Position)), light.Get()});
    }
    // Must follow both loops, since addSun writes 0 here.
    _constants.SunWay[0].w = static_cast<float>(suns);

    const size_t count = std::min<size_t>(_lampOrder.size(), MostLights);
    std::partial_sort(_lampOrder.begin(), _lampOrder.begin() + static_cast<ptrdiff_t>(count), _lampOrder.end(),
                      [](const auto& a, const auto& b) { return a.first > b.first; });
    _lamps.clear();
    for (size_t i = 0; i < count; ++i)
    {
        const Light& light = *_lampOrder[i].second;
        const Vec3 at = light.Owner().Position();
        // Index i means the same lamp here and in the constants. Weight counts here, not in the
        // ranking above or the brightness.
        _lamps.push_back({at, light.Range, light.Intensity * light.Weight});
        // Cosine * scale + offset fades a spot from 1 at the inner edge to 0 at the outer: whole
        // angles 0 and 120 have cosines 1 and 0.5, hence scale 2 and offset −1. A point light's 0
        // and 1 give 1 in every direction.
        float scale = 0.0f, offset = 1.0f;
        if (light.Kind == LightKind::Spot)
        {
            const float inner = std::cos(std::min(light.InnerAngle, light.OuterAngle) * 0.5f * DegToRad);
            const float outer = std::cos(light.OuterAngle * 0.5f * DegToRad);
            scale = 1.0f / std::max(inner - outer, 0.001f);
            offset = -outer * scale;
        }
        _constants.LightPlace[i] = Vec4(at, 1.0f / (light.Range * light.Range));
        _constants.LightTint[i] = Vec4(Vec3((light.Tint * light.Intensity).ToVec4()), scale);
        _constants.LightWay[i] = Vec4(-light.Owner().ForwardAxis(), offset);
    }
}

void Painter::PaintShadows(const Camera& camera, float aspect, const View& view)
{
    const QualityLevel& quality = Quality::Current();
    GLint widest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &widest);
    // The cascades lie side by side in one texture, so its width is what meets the GPU's limit
    // first.
    const int size = std::min(quality.ShadowMapSize, widest / ShadowCascades);
    const float reach = std::min(quality.ShadowDistance, camera.Far);
    // Needs one entry more than there are cascades. A reach of 50 gives the near slice, up to 11,
    // a full square to itself.
    const float ends[] = {camera.Near, reach * 0.22f, reach};

    if (_shadowMap.Make() || _shadowSize != size)
    {
        _shadowSize = size;
        glActiveTexture(GL_TEXTURE0 + UnitShadow);
        glBindTexture(GL_TEXTURE_2D, _shadowMap.Name());
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, size * ShadowCascades, size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        // OpenGL ES allows linear filtering of a depth texture only while it compares.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        _shadowTarget.Make();
        glBindFramebuffer(GL_FRAMEBUFFER, _shadowTarget.Name());
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _shadowMap.Name(), 0);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, _shadowTarget.Name());
    glClear(GL_DEPTH_BUFFER_BIT);
    // Pushes stored depths away from the sun, so lit surfaces do not shadow themselves.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2.0f);

    _constants.Shadow = {_shadowSun->ShadowStrength, ends[1], reach, 1.0f / static_cast<float>(size * ShadowCascades)};
    const Quat turn = _shadowSun->Owner().Rotation();
    const float slope = std::tan(camera.FieldOfView * 0.5f * DegToRad);
    const float spread = slope * slope * (1.0f + aspect * aspect);    // squared tangent of the angle to a corner of the picture
    for (int i = 0; i < ShadowCascades; ++i)
    {
        // The smallest ball around this slice of the picture: its size never changes as the camera turns, and its centre moves by
        // whole texels, so edges stand still.
        const float near = ends[i], far = ends[i + 1];
        // The point on the view axis equally far from the near and far corners, or on the far
        // plane if it would lie beyond. Near 2, far 10 and spread 0.5 give middle 9 and a radius
        // of √51, about 7.1, to either set of corners.
        const float middle = std::min((near + far) * 0.5f * (1.0f + spread), far);
        const float radius = std::sqrt(far * far * spread + (far - middle) * (far - middle));
        const float texel = 2.0f * radius / static_cast<float>(size);
        const Vec3 center = glm::inverse(turn) * (view.Position + view.Forward * middle);
        const Vec3 snapped{std::floor(center.x / texel) * texel, std::floor(center.y / texel) * texel, center.z};

        View sun;
        sun.IsShadow = true;
        sun.Position = turn * snapped;
        sun.Right = turn * Right;
        sun.Up = turn * Up;
        sun.Forward = turn * Forward;
        Mat4 toBox(1.0f / radius);
        toBox[3] = Vec4(-snapped / radius, 1.0f);
        sun.ViewProjection = toBox * glm::mat4_cast(glm::inverse(turn));
        sun.FindPlanes();
        const View slice = LookThrough(camera, aspect, near, far);
        // Points at a local, so this view must not be used beyond the round.
        sun.Receivers = &slice;
        sun.ShadowLength = 2.0f * radius;

        // Turns −1 to 1 into texture coordinates, with x squeezed into this cascade's column: of
        // two, the second covers 0.5 to 1.
        Mat4 toMap(0.5f);
        toMap[0][0] = 0.5f / ShadowCascades;
        toMap[3] = {(0.5f + static_cast<float>(i)) / ShadowCascades, 0.5f, 0.5f, 1.0f};
        _constants.ShadowPlace[i] = toMap * sun.ViewProjection;
        // In the world's units: coarse texels need more, and soft shadows read farther from the
        // point.
        _constants.ShadowLift[i] = texel * (view.Shadows == DrawShadows::Soft ? 2.0f : 1.2f);

        _list.Begin(sun);
        _scene.Collect(_list, sun);
        glViewport(i * size, 0, size, size);
        UploadConstants(sun.ViewProjection);
        _list.Submit();
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
    glActiveTexture(GL_TEXTURE0 + UnitShadow);
    glBindTexture(GL_TEXTURE_2D, _shadowMap.Name());
}

void Painter::UploadConstants(const Mat4& viewProjection)
{
    _constants.ViewProjection = viewProjection;
    _constantsBuffer.Make();
    glBindBuffer(GL_UNIFORM_BUFFER, _constantsBuffer.Name());
    // New storage with each upload, so the driver need not wait for draws that still read the
    // previous block.
    glBufferData(GL_UNIFORM_BUFFER, sizeof _constants, &_constants, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, BlockFrame, _constantsBuffer.Name());
}

// The reference holds until a later call evicts the buffers; the oldest made go first, however
// recently used. Matching the whole size lets a canvas change its drawn part and keep its buffers.
const Painter::Samples& Painter::SamplesFor(const Canvas& canvas)
{
    for (const auto& samples : _samples)
        if (samples->Width == canvas.WholeWidth && samples->Height == canvas.WholeHeight && samples->Count == canvas.Samples)
            return *samples;
    constexpr size_t SizesInUse = 3;    // the screen, a photo and a change of size
    if (_samples.size() == SizesInUse)
        _samples.erase(_samples.begin());
    return *_samples.emplace_back(std::make_unique<Samples>(canvas.WholeWidth, canvas.WholeHeight, canvas.Samples));
}

}
