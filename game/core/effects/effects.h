#pragma once

#include "engine/scene/game_object.h"

class Animator;

// An effect is an object with particles on itself and below.
namespace GameUtil {

void PlayEffect(GameObject& effect);
void StopEffect(Ref<GameObject> effect, float delay = 0);  // then it is inactive; its tweens can be killed until then
bool HasLoopingParticles(const GameObject& effect);
float EffectLength(const GameObject& effect);           // seconds until its last particle is gone
void ReleaseWhenDone(GameObject& effect, bool toPool);  // at its end, to the pool or only stopped; a looping one stays
void ScaleEffect(GameObject& effect, float scale);      // seen from its prefab, so it can be repeated

float GetClipLength(const Ref<Animator>& animator, const std::string& clip);  // 0 without such a clip

void PunchScale(Ref<GameObject> object);  // grows and shrinks a little, ends at scale 1
void PulseScale(Ref<GameObject> object);  // ends a little larger

}
