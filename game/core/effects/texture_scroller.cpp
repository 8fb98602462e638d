#include "game/core/effects/texture_scroller.h"
#include "engine/base/clock.h"
#include "engine/picture/picture.h"

void TextureScroller::Update() { gameObject.Get<Line>()->textureOffset += speed * DeltaTime(); }
