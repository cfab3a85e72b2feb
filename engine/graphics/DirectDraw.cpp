#include <GLES3/gl3.h>

#include "engine/device/Screen.h"
#include "engine/graphics/GraphicsDevice.h"

namespace Zuvo
{

namespace
{

DirectDraw* Innermost = nullptr;

}

DirectDraw::DirectDraw(RenderTexture* target)
    : _drawing(!GraphicsDevice::IsNull()), _width(target ? target->Width() : Screen::Width()),
      _height(target ? target->Height() : Screen::Height()), _outer(Innermost)
{
    Innermost = this;
    if (!_drawing)
        return;
    _framebuffer = target ? target->Target() : GraphicsDevice::ScreenTarget();
    Enter();
}

DirectDraw::~DirectDraw()
{
    Innermost = _outer;
    if (_outer && _outer->_drawing)
        _outer->Enter();
}

void DirectDraw::Enter()
{
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(0, 0, _width, _height);
    for (const GLenum feature : {GL_DEPTH_TEST, GL_STENCIL_TEST, GL_SCISSOR_TEST, GL_CULL_FACE, GL_BLEND, GL_POLYGON_OFFSET_FILL})
        glDisable(feature);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glFrontFace(GL_CCW);
    glUseProgram(0);
    glBindVertexArray(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_UNIFORM_BUFFER, 0);
    glActiveTexture(GL_TEXTURE0);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

}
