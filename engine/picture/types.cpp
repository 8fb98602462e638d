#include "engine/picture/flat_picture.h"
#include "engine/picture/picture.h"
#include "engine/picture/recipe.h"
#include "engine/picture/room.h"

using namespace Workshop;

void RegisterPicture(Types& types) {
    types.Add<Renderer>().Fields<&Renderer::color, &Renderer::order, &Renderer::nearer>();
    types.Add<Figure, Renderer>()
        .Fields<&Figure::recipe, &Figure::pose, &Figure::flashColor, &Figure::flash, &Figure::glaze, &Figure::blush,
                &Figure::lean, &Figure::lift, &Figure::shadow, &Figure::still>();
    types.Add<Sprite, Renderer>()
        .Fields<&Sprite::picture, &Sprite::size, &Sprite::flipX, &Sprite::onGround, &Sprite::glows, &Sprite::shadow,
                &Sprite::turn>();
    types.Add<Line, Renderer>()
        .Fields<&Line::points, &Line::startWidth, &Line::endWidth, &Line::endColor, &Line::loop, &Line::onGround,
                &Line::glows, &Line::texture, &Line::textureOffset>();
    types.Add<Trail, Renderer>()
        .Fields<&Trail::startColor, &Trail::endColor, &Trail::seconds, &Trail::width, &Trail::minDistance>();
    types.Add<Particles, Renderer>()
        .Fields<&Particles::picture, &Particles::loop, &Particles::duration, &Particles::delay, &Particles::lifetime,
                &Particles::rate, &Particles::burst, &Particles::speed, &Particles::size, &Particles::turn,
                &Particles::spin, &Particles::endSize, &Particles::gravity, &Particles::radius, &Particles::cone,
                &Particles::endColor, &Particles::glows, &Particles::playOnEnable>()
        .Methods<&Particles::Play, &Particles::Stop>();
    types.Add<PaintRow>().Fields<&PaintRow::color, &PaintRow::finish>();
    types.Add<FlatShape>()
        .Fields<&FlatShape::kind, &FlatShape::at, &FlatShape::size, &FlatShape::turn, &FlatShape::color,
                &FlatShape::soft, &FlatShape::hole, &FlatShape::fade, &FlatShape::points, &FlatShape::depth,
                &FlatShape::gaps, &FlatShape::gap>();
    types.Add<FlatPicture>().Fields<&FlatPicture::pixels, &FlatPicture::shapes>();
    types.Add<Room>().Fields<&Room::theme, &Room::cells, &Room::hasGate, &Room::gateOpen, &Room::pictures>();
    types.Add<SparePiece>().Fields<&SparePiece::figure, &SparePiece::place, &SparePiece::size>();
    types.Add<RoomTheme>()
        .Fields<&RoomTheme::cell, &RoomTheme::otherCell, &RoomTheme::groove, &RoomTheme::shallows, &RoomTheme::depths,
                &RoomTheme::shore, &RoomTheme::waves, &RoomTheme::table, &RoomTheme::frame, &RoomTheme::wall,
                &RoomTheme::otherWall, &RoomTheme::gate, &RoomTheme::print, &RoomTheme::printColor,
                &RoomTheme::spare>();
    types.Add<Camera>().Fields<&Camera::size>();
}
