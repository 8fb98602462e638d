#include "engine/picture/picture.h"

void RegisterPicture(Types& types) {
    types.Add<Renderer>().Fields<&Renderer::color, &Renderer::order>();
    types.Add<Figure, Renderer>()
        .Fields<&Figure::recipe, &Figure::pose, &Figure::flashColor, &Figure::flash, &Figure::lean, &Figure::lift,
                &Figure::shadow, &Figure::outline>();
    types.Add<Sprite, Renderer>()
        .Fields<&Sprite::picture, &Sprite::size, &Sprite::flipX, &Sprite::onGround, &Sprite::glows, &Sprite::turn>();
    types.Add<Line, Renderer>()
        .Fields<&Line::points, &Line::startWidth, &Line::endWidth, &Line::endColor, &Line::loop, &Line::glows,
                &Line::texture, &Line::textureOffset>();
    types.Add<Trail, Renderer>()
        .Fields<&Trail::startColor, &Trail::endColor, &Trail::seconds, &Trail::width, &Trail::minDistance>();
    types.Add<Particles, Renderer>()
        .Fields<&Particles::picture, &Particles::loop, &Particles::duration, &Particles::delay, &Particles::lifetime,
                &Particles::rate, &Particles::burst, &Particles::speed, &Particles::size, &Particles::turn,
                &Particles::spin, &Particles::endSize, &Particles::gravity, &Particles::radius, &Particles::cone,
                &Particles::endColor, &Particles::glows, &Particles::playOnEnable>()
        .Methods<&Particles::Play, &Particles::Stop>();
    types.Add<Camera>().Fields<&Camera::size>();
}
